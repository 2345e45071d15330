#include "tests/Playing.h"

#include "runtime/text/TextField.h"
#include "ui/trelis/Label.h"

namespace velora {

namespace {

/// Goes over all that can be seen, from back to front.
void each(const rt::Container& in, const std::function<void(rt::DisplayObject&)>& call) {
  for (const Ref<rt::DisplayObject>& held : in.children()) {
    rt::DisplayObject& child = *held;
    if (!child.visible() || child.alpha() <= 0) continue;
    call(child);
    if (const auto* container = dynamic_cast<const rt::Container*>(&child)) each(*container, call);
  }
}

}  // namespace

Playing::Playing(std::function<void(Playing&)> prepare) {
  startServers();
  if (prepare) prepare(*this);
  restart();
}

Playing::~Playing() {
  game.reset();
  runtime.reset();
}

void Playing::restart() {
  game.reset();
  runtime.reset();
  rt::Folders folders = rt::Folders::below(folder.path());
  folders.application = VELORA_APP;
  runtime = std::make_unique<rt::Runtime>(rt::Runtime::Outside{
      .clock = clock, .seed = 1, .folders = folders, .native = native, .networkInterfaces = [] {
        return std::vector<rt::NetworkInterface>{{"eth0", true}};
      }});
  runtime->stage().fit(800, 480);
  steering_ = std::make_unique<Steering>(*runtime, [this](std::int64_t time) { clock.advance(time); });
  steering_->silence = [this] { return servers->game.silent(); };
  game = std::make_unique<VantorMobile>(builtInServers);
}

void Playing::restartServers() {
  game.reset();
  runtime.reset();
  startServers();
  restart();
}

void Playing::startServers() {
  servers.reset();
  servers = std::make_unique<sandbox::Sandbox>(VELORA_APP, clock, folder.path() / "world.db");
}

trelis::Component* Playing::control(const std::string& name) const {
  const std::size_t slash = name.rfind('/');
  const std::string own = slash == std::string::npos ? name : name.substr(slash + 1);
  const rt::Container* in = &runtime->stage();
  if (slash != std::string::npos) in = control(name.substr(0, slash));
  if (!in) return nullptr;
  trelis::Component* found = nullptr;
  each(*in, [&](rt::DisplayObject& object) {
    if (object.name() != own) return;
    if (auto* component = dynamic_cast<trelis::Component*>(&object)) found = component;
  });
  return found;
}

void Playing::tapAt(rt::Point stage) {
  runtime->input().press(stage);
  pass(runtime->frameLength());
  runtime->input().release(stage);
  pass(2 * runtime->frameLength());
}

bool Playing::tap(const std::string& name) {
  trelis::Component* target = control(name);
  if (!target) return false;
  const rt::Rect place = target->boundsIn(runtime->stage());
  const rt::Point middle{place.x + place.width / 2, place.y + place.height / 2};
  const rt::DisplayObject* hit = runtime->stage().hit(middle);
  if (!hit || !(target->holds(hit) || hit->holds(target))) return false;
  tapAt(middle);
  return true;
}

void Playing::type(const std::string& name, const std::string& text) {
  if (auto* input = dynamic_cast<trelis::Label*>(control(name))) input->setText(text);
  pass(runtime->frameLength());
}

void Playing::signIn(const std::string& account, const std::string& password) {
  until([this] { return control("btn_login") && runtime->tweens().count() == 0; });
  type("input_uinInput", account);
  type("input_passWordInput", password);
  tap("btn_login");
}

bool Playing::enterClub(const std::string& account) {
  const bool there = steering_->enterClub(account);
  settle();
  return there;
}

std::string Playing::texts() const {
  std::string all;
  each(runtime->stage(), [&](rt::DisplayObject& object) {
    if (const auto* text = dynamic_cast<const rt::TextField*>(&object)) all += text->text() + "\n";
  });
  return all;
}

bool Playing::sees(const std::string& text) const {
  return texts().find(text) != std::string::npos;
}

void Playing::save(const std::string& file, int width, int height) {
  runtime->stage().fit(width, height);
  pass(4 * runtime->frameLength());
  const auto canvas = rt::Canvas::inMemory(width, height);
  runtime->stage().draw(*canvas);
  canvas->present();
  canvas->read()->savePng(file);
  runtime->stage().fit(800, 480);
}

}  // namespace velora
