/*
 * Runs the sandbox servers, the runtime and the game in one process on one manual clock, and plays
 * the game through its display tree. Each step of time goes through Steering, which moves the
 * clock and lets the servers catch up. A control is looked up by name among what is visible,
 * reach() checks that a finger at its middle would get to it, and only then do press, move and
 * release go to the input, with frames between them. The game has to end before its runtime, and
 * both before their servers are replaced.
 */
#include "tests/Playing.h"

#include <cxxabi.h>

#include <set>

#include "runtime/input/Touch.h"
#include "runtime/text/InputField.h"
#include "sandbox/Answers.h"
#include "sandbox/TaskBook.h"
#include "ui/trelis/Label.h"

namespace velora {

namespace {

/// Goes over all that can be seen, from back to front.
void each(const rt::Container& in, const std::function<void(rt::DisplayObject&)>& call) {
  // Something hidden or fully transparent hides all it holds, so nothing below it is visited. A
  // container comes before its children, and the root itself is not passed on.
  for (const Ref<rt::DisplayObject>& held : in.children()) {
    rt::DisplayObject& child = *held;
    if (!child.visible() || child.alpha() <= 0) continue;
    call(child);
    if (const auto* container = dynamic_cast<const rt::Container*>(&child)) each(*container, call);
  }
}

/// Without its namespaces.
std::string classOf(const rt::DisplayObject& object) {
  // The demangled name is allocated with malloc and has to go back through free. If demangling
  // fails, the name is empty.
  const std::unique_ptr<char, decltype(&std::free)> whole(
      abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr), &std::free);
  const std::string name = whole ? whole.get() : "";
  // "velora::CropEditor" becomes "CropEditor". Without a colon rfind gives npos, and adding 1
  // wraps to 0, which keeps the whole name.
  return name.substr(name.rfind(':') + 1);
}

/// Whether "screen/control" means this object.
bool isCalled(const rt::DisplayObject& object, const std::string& path) {
  // Compares from the end. For "A/B/c" the object has to be c, and some ancestor has to answer to
  // "A/B" in the same way. Other containers may lie between them.
  const std::size_t slash = path.rfind('/');
  const std::string own = path.substr(slash + 1);
  if (object.name() != own && classOf(object) != own) return false;
  if (slash == std::string::npos) return true;
  for (const rt::Container* in = object.parent(); in; in = in->parent()) {
    if (isCalled(*in, path.substr(0, slash))) return true;
  }
  return false;
}

/// Who gets a tap on the object when nothing lies over it. Pictures and texts answer through what holds them.
const rt::DisplayObject* takerOf(const rt::DisplayObject& object) {
  const bool answers =
      dynamic_cast<const rt::Container*>(&object) || dynamic_cast<const rt::InputField*>(&object);
  const rt::DisplayObject* taker = answers ? &object : nullptr;
  // Goes all the way up and does not stop at the first match: an ancestor that keeps its children
  // from the pointer takes over from whatever was found further down.
  for (const rt::Container* in = object.parent(); in; in = in->parent()) {
    if (!in->childrenTakePointer()) taker = in;
    if (!taker || !taker->takesPointer()) taker = in;
  }
  return taker;
}

/// Where it is, as one may call it.
std::string pathOf(const rt::DisplayObject* object) {
  std::string path;
  // Ends below the stage, which has no parent. The stage alone and null both give "nothing".
  for (; object && object->parent(); object = object->parent()) {
    path = (object->name().empty() ? classOf(*object) : object->name()) + (path.empty() ? "" : "/") + path;
  }
  return path.empty() ? "nothing" : path;
}

}  // namespace

Playing::Playing(std::function<void(Playing&)> prepare) {
  startServers();
  // The servers are up by now but there is no runtime or game yet, so prepare may change the first
  // and must not touch the others.
  if (prepare) prepare(*this);
  restart();
}

Playing::~Playing() {
  // Left to themselves, the members would go in reverse order of declaration, and the servers
  // would end before the runtime that is connected to them.
  game.reset();
  runtime.reset();
}

void Playing::restart() {
  game.reset();
  runtime.reset();
  // The folders lie in the temporary folder of this object, so what the game has saved is found
  // again after a restart.
  rt::Folders folders = rt::Folders::below(folder.path());
  folders.application = VELORA_APP;
  runtime = std::make_unique<rt::Runtime>(rt::Runtime::Outside{
      .clock = clock, .seed = 1, .folders = folders, .native = native, .networkInterfaces = [] {
        return std::vector<rt::NetworkInterface>{{"eth0", true}};
      }});
  runtime->stage().fit(800, 480);
  // Made anew with every runtime, as it holds a reference to it. The servers get their turn with
  // each step of time, but only while a connection is open.
  steering_ = std::make_unique<Steering>(*runtime, [this](std::int64_t time) {
    clock.advance(time);
    if (runtime->tcp().open() > 0) servers->catchUp();
  });
  steering_->silence = [this] { return servers->game.silent(); };
  // The default function looks at the servers when it is called, so a game started after a change
  // finds the new ones.
  game = std::make_unique<VantorMobile>(builtInServers);
}

void Playing::restartServers() {
  game.reset();
  runtime.reset();
  startServers();
  restart();
}

void Playing::startServers() {
  // The old servers have to be gone before the new ones open the same world.db. Assignment alone
  // would build the new ones first.
  servers.reset();
  servers = std::make_unique<sandbox::Sandbox>(VELORA_APP, clock, folder.path() / "world.db");
}

Playing::Outcome Playing::until(const std::function<bool()>& condition, int seconds) {
  if (steering_->until(condition, seconds)) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "not within " << seconds << " s. On the screen:\n" << texts();
}

std::vector<rt::DisplayObject*> Playing::called(const std::string& name) const {
  std::vector<rt::DisplayObject*> found;
  each(runtime->stage(), [&](rt::DisplayObject& object) {
    // Putting each find at the front turns the walk from back to front around, so control() meets
    // the front-most first.
    if (isCalled(object, name)) found.insert(found.begin(), &object);
  });
  return found;
}

Playing::Outcome Playing::reach(const std::string& name, rt::Point& middle) const {
  const rt::DisplayObject* target = control<rt::DisplayObject>(name);
  if (!target) {
    // A set, so that each visible name is listed once and in order.
    std::set<std::string> names;
    each(runtime->stage(), [&](rt::DisplayObject& object) { names.insert(object.name()); });
    auto failure = testing::AssertionFailure() << "no " << name << " can be seen, only";
    for (const std::string& other : names) failure << " " << other;
    return failure;
  }
  middle = target->boundsIn(runtime->stage()).centre();
  const rt::DisplayObject* hit = runtime->stage().hit(middle);
  // takerOf() can climb as far as the stage or a layer right below it. A hit there means that the
  // finger went past the control, so it does not count.
  const bool isLayer = hit && (!hit->parent() || hit->parent() == &runtime->stage());
  if (target->holds(hit) || (hit == takerOf(*target) && !isLayer)) {
    return testing::AssertionSuccess();
  }
  return testing::AssertionFailure() << pathOf(target) << " takes no finger at " << middle.x << ", "
                                     << middle.y << "; there it meets " << pathOf(hit);
}

Playing::Outcome Playing::hold(const std::string& name, std::int64_t milliseconds) {
  rt::Point middle;
  const Outcome there = reach(name, middle);
  if (!there) return there;
  // Who means something else than before at the same place has seen it come.
  constexpr int kLook = 300;
  const Ref<rt::DisplayObject> target(control<rt::DisplayObject>(name));
  // Keeps the new place and measures how far it is from the last one. Another object within kSlip
  // waits 300 ms first, while a second tap on the same object follows at once, as a double click
  // does. An object that has died since counts as another.
  const rt::Point away = middle - std::exchange(tappedAt_, middle);
  if (tapped_.get() != target && std::hypot(away.x, away.y) <= rt::kSlip) pass(kLook);
  tapped_ = target;
  runtime->input().press(middle);
  pass(milliseconds);
  runtime->input().release(middle);
  pass(2 * runtime->frameLength());
  return there;
}

Playing::Outcome Playing::drag(const std::string& name, rt::Point by) {
  constexpr int kSteps = 6;
  rt::Point at;
  const Outcome there = reach(name, at);
  if (!there) return there;
  runtime->input().press(at);
  for (int i = 0; i < kSteps; ++i) {
    pass(runtime->frameLength());
    // Six equal steps: 60 to the right makes 10 with each frame. The last step gets a frame of its
    // own before the release.
    at = {at.x + by.x / kSteps, at.y + by.y / kSteps};
    runtime->input().move(at);
  }
  pass(runtime->frameLength());
  runtime->input().release(at);
  pass(2 * runtime->frameLength());
  return there;
}

void Playing::tapAt(rt::Point stage) {
  runtime->input().press(stage);
  pass(runtime->frameLength());
  runtime->input().release(stage);
  pass(2 * runtime->frameLength());
}

void Playing::type(const std::string& name, const std::string& text) {
  // Setting the text of a plain field here is followed by a Change event sent by hand. If neither
  // kind is found, nothing happens and nothing fails.
  if (auto* label = control<trelis::Label>(name)) {
    label->setText(text);
  } else if (auto* field = control<rt::TextField>(name)) {
    field->setText(text);
    field->send(rt::Event(rt::Event::Change.name));
  }
  pass(runtime->frameLength());
}

void Playing::signIn(const std::string& account, const std::string& password) {
  // While something still moves, the middle that reach() finds may be left behind by the time of
  // the press.
  until([this] { return control("btn_login") && runtime->tweens().count() == 0; });
  type("input_uinInput", account);
  type("input_passWordInput", password);
  tap("btn_login");
}

Playing::Outcome Playing::enterClub(const std::string& account) {
  // Written into the world before signing in. The account has to be a number, or stoul throws.
  if (!guided) {
    servers->game.change([&](sandbox::World& world) {
      world.the<sandbox::TaskBook>().passGuide(world.player(static_cast<std::uint32_t>(std::stoul(account))));
    });
  }
  const bool there = steering_->enterClub(account);
  settle();
  pass(2000);  // the first question how things stand has crossed others, and is asked again
  settle();
  if (there) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "the club of " << account << " stays closed. On the screen:\n"
                                     << texts();
}

std::string Playing::texts() const {
  std::string all;
  each(runtime->stage(), [&](rt::DisplayObject& object) {
    // Each text ends with a line break, so a test can look for "1992\n" to be sure that nothing
    // follows.
    if (const auto* text = dynamic_cast<const rt::TextField*>(&object)) all += text->text() + "\n";
  });
  return all;
}

bool Playing::sees(const std::string& text) const {
  return texts().find(text) != std::string::npos;
}

void Playing::save(const std::string& file, int width, int height) {
  // The stage is fitted to the picture for a few frames, and then goes back to 800 by 480,
  // whatever it was before.
  runtime->stage().fit(width, height);
  pass(4 * runtime->frameLength());
  const auto canvas = rt::Canvas::inMemory(width, height);
  runtime->stage().draw(*canvas);
  canvas->present();
  canvas->read()->savePng(file);
  runtime->stage().fit(800, 480);
}

}  // namespace velora
