/*
 * Shows a message board as pages of marked-up text, and sends what the player writes there.
 * updateAll() joins the entries into one markup string, lays it out and cuts it into pages; board
 * events and the loaded emoticons lead back to it. The links in that text carry numbers, which
 * onLink() reads to show a card, delete an entry or begin an answer. The entry being answered is
 * kept as a copy and looked up again when needed. The text being written lives as the draft in
 * MessageBoard, and the input field follows it.
 */
#include "features/messages/UIMessage.h"

#include <SDL_keycode.h>

#include <algorithm>
#include <ctime>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "base/Text.h"
#include "features/friends/IFriendList.h"
#include "features/profile/IPlayerCards.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/legacy/PopUp.h"
#include "ui/trelis/Wheel.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

// Size of the letters on the board. Emoticons::markup() gets the same number for what stands among
// them.
constexpr int kLetters = 15;

// The colour is written as a decimal number, so 0xffb400 becomes 16757760. The markup goes in
// unescaped because link() nests tags in it; plain text has to be escaped before.
std::string coloured(const std::string& markup, std::uint32_t colour) {
  return "<font color='" + std::to_string(colour) + "'>" + markup + "</font>";
}

// The numbers stand in the order in which onLink() reads them. Deleting entry 7 gives "2-7-" and
// then the number of the kind, as OP_DEL is 2. A change of this form has to be made in both
// places.
std::string link(int does, const Message& message, int kind, const std::string& text, std::uint32_t colour) {
  const std::string what =
      std::to_string(does) + "-" + std::to_string(message.index) + "-" + std::to_string(kind);
  return "<a href='event:" + what + "'>" + coloured("<b><u>" + text + "</u></b>", colour) + "</a>";
}

/// "12-23 09:05", on this device's clock.
std::string timeOf(std::uint32_t seconds) {
  // localtime_r() wants the address of a time_t, so the 32-bit seconds are widened first.
  const std::time_t time = seconds;
  std::tm local{};
  localtime_r(&time, &local);
  // tm_mon counts from 0, so December is 11 and needs the 1 added.
  return TimeUtil::addZero(local.tm_mon + 1) + "-" + TimeUtil::addZero(local.tm_mday) + " " +
         TimeUtil::addZero(local.tm_hour) + ":" + TimeUtil::addZero(local.tm_min);
}

// Only the friend list is asked. For somebody it doesn't know the result is "", and the callers
// put their own words there.
std::string nameOf(std::uint32_t uin) {
  const auto friendly = g_friendList->getBuddyInfo(uin);
  return friendly ? friendly->name() : "";
}

void refuse(const std::string& why) {
  GameUtil::showUIOK(why);
}

}  // namespace

// setUpText() has to run before setUpPanels(): it finds input_, which takes the first colour and
// which the face picker writes to.
void UIMessage::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  setUpText();
  setUpPanels();
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_liuyan", [this] {
    rt::Runtime::current().stage().setFocus(input_);
    send();
  });
  // The two buttons go round in a circle: back from page 0 leads to the last page, and on from the
  // last one leads to page 0.
  button("btn_shangyiye", [this] { showPage(page_ == 0 ? pages_ - 1 : page_ - 1); });
  button("btn_xiayiye", [this] { showPage(page_ + 1 == pages_ ? 0 : page_ + 1); });
  // The wheel stops at both ends instead of going round. The clamp needs pages_ to be at least 1,
  // which updateAll() keeps true even for an empty board.
  trelis::onWheel(scope, *getRes(),
                  [this](int notches) { showPage(std::clamp(page_ + notches, 0, pages_ - 1)); });
  // Whether this button can be seen is settled once, when the window is set up, by whose board it
  // is then.
  button("btn_qingkong", [] {
    MessageBoard& board = rt::the<MessageBoard>();
    board.getMsgRecord().empty() ? refuse("你的留言板为空，不用清除") : board.clearAll();
  })->setVisible(rt::the<MessageBoard>().isOwn());
  auto& tick = dynamic_cast<rt::Clip&>(control("btn_duoxuankuang"));
  tick.gotoAndStop(1);
  tick.on(scope, rt::PointerEvent::Click, [this, &tick] {
    isPrivate_ = !isPrivate_;
    tick.gotoAndStop(isPrivate_ ? 2 : 1);
    rt::Runtime::current().stage().setFocus(input_);
  });
  text("label_xitong").setText("注意：官方不会在此发布任何获奖信息");
  showRecipient();

  for (const auto change :
       {EventDef::MESSAGE_BOARD_GETALL, EventDef::MESSAGE_BOARD_SEND, EventDef::MESSAGE_BOARD_CLEAR}) {
    listen(scope, change, [this] { updateAll(); });
  }
  // Draws what the board holds already; the events above bring later changes, and the line below
  // draws again once the emoticons are loaded.
  updateAll();
  Emoticons::load(scope, [this] { updateAll(); });
}

// Puts a text field of its own in the place of the skin's area, then ties the input field to the
// draft.
void UIMessage::setUpText() {
  rt::DisplayObject& area = control("liuyantext");
  board_ = make<rt::TextField>();
  board_->setPictureSource(Emoticons::picture);
  board_->setWordWrap(true);
  // The wheel turns whole pages in show(). A field that scrolled by itself would no longer match
  // page_.
  board_->setWheelScrolls(false);
  board_->setPosition(area.x(), area.y());
  board_->setWidth(area.width());
  board_->setHeight(area.height());
  // As many lines as a page has fill the area.
  rt::TextFormat format{.size = kLetters, .colour = 0xFFFFFF};
  board_->setFormat(format);
  // One line is measured without leading, and the leading then makes up the difference. If 340
  // pixels are left between the gutters and a line is 18 high, it is 340 / 17 - 18 = 2.
  board_->setText("高");
  format.leading = (area.height() - 2 * rt::TextField::kGutter) / WordsNumPerPage - board_->line(1).height;
  board_->setFormat(format);
  board_->on(scope, rt::LinkEvent::Link, [this](rt::LinkEvent& event) { onLink(event.text); });
  auto* parent = dynamic_cast<rt::Container*>(area.parent());
  // Taking the index of the old area keeps the depth, so that what lay above the area also lies
  // above the text.
  parent->addAt(board_, parent->indexOf(&area));
  area.remove();

  input_ = dynamic_cast<rt::InputField*>(&text("liuyanputin"));
  // Without an input field the board can still be read; send() and the panels check for it too.
  if (!input_) return;
  input_->setMostCharacters(GDef::MAX_MESSAGE_BOARD);
  input_->setText(rt::the<MessageBoard>().draft());
  // Comes when the draft was changed from elsewhere than the field. If the player has chosen
  // another entry to answer since sending, answered_ differs from sent_ and the new choice stays.
  rt::the<MessageBoard>().written.listen(scope, [this] {
    input_->setText(rt::the<MessageBoard>().draft());
    if (answered_ == sent_) answered_.reset();  // what is written next is no other answer to it
    showRecipient();
  });
  // Each change goes into the draft at once, so a window opened later can begin with it.
  input_->on(scope, rt::Event::Change, [this] { rt::the<MessageBoard>().draft() = input_->text(); });
  input_->on(scope, rt::KeyEvent::Down, [this](rt::KeyEvent& event) {
    if (event.key == SDLK_RETURN || event.key == SDLK_KP_ENTER) send();
  });
}

void UIMessage::setUpPanels() {
  rt::DisplayObject &colours = control("group_zise"), &faces = control("group_biaoqin");
  popUp(scope, button("btn_zise", {}), colours);
  popUp(scope, button("btn_biaoqing", {}), faces);
  // One listener serves the whole panel and finds the swatch by its bounds. A click between the
  // swatches chooses nothing and doesn't hide the panel here.
  colours.on(scope, rt::PointerEvent::Click, [this, &colours](rt::PointerEvent& event) {
    for (std::uint32_t i = 0; i < kColours.size(); ++i) {
      if (!control("btn_clor" + std::to_string(i)).bounds().contains(event.local())) continue;
      chooseColour(i);
      colours.setVisible(false);
      rt::Runtime::current().stage().setFocus(input_);
    }
  });
  // Puts the frame and the colour of the input field in line with colour_ from the start.
  chooseColour(0);

  auto& panel = dynamic_cast<rt::Container&>(faces);
  if (input_) faces_.emplace(panel, "rect_biaoqing", panel, "label_fenyeshop", *input_);
}

// The index must be below kColours.size(), as it is used unchecked. The frame is centred on the
// swatch: a frame 26 wide around a swatch 20 wide at x 100 goes to 97.
void UIMessage::chooseColour(std::uint32_t index) {
  colour_ = index;
  const rt::DisplayObject& swatch = control("btn_clor" + std::to_string(index));
  rt::DisplayObject& frame = control("pic_xuanzhong");
  frame.setPosition(swatch.x() - (frame.width() - swatch.width()) / 2,
                    swatch.y() - (frame.height() - swatch.height()) / 2);
  if (input_) input_->setColour(kColours[index]);
}

/// None when it has been deleted, or nothing is being answered.
const MessageTopic* UIMessage::answered() const {
  return answered_ ? rt::the<MessageBoard>().findTopic(*answered_) : nullptr;
}

// While an entry is being answered its writer is named, otherwise the owner of the board. If that
// entry has been deleted, answered() gives none and the owner is named again.
void UIMessage::showRecipient() {
  const MessageBoard& board = rt::the<MessageBoard>();
  if (const MessageTopic* topic = answered()) {
    const std::string name = nameOf(topic->topic.uin);
    return text("liuyanduixiang").setText(name.empty() ? "留言对象并非您的好友" : "回复 玩家" + name);
  }
  const std::string name = nameOf(board.owner());
  text("liuyanduixiang").setText(board.isOwn() ? "" : "留言给玩家：" + (name.empty() ? "未知玩家" : name));
}

// --- the text ---

std::string UIMessage::lineOf(const Message& message, MessageBoard::Kind kind) const {
  // The result is "" for an entry that the player may not see, and updateAll() leaves it out.
  const bool isOwn = rt::the<MessageBoard>().isOwn(), isAnswer = kind == MessageBoard::RSP_MSG;
  // A private entry is for the owner of the board and for the account whose uin it bears.
  if (message.isPrivate && !isOwn && message.uin != InterfaceMgr::g_user->userid) return "";
  std::string line = isAnswer ? "&nbsp;&nbsp;&nbsp;&nbsp;" : "";
  line += coloured(timeOf(message.time), 0xffb400) + " ";
  if (isAnswer) {
    line += coloured("主人回复说:", 0xfcff00);
  } else {
    const std::string known = message.name.empty() ? nameOf(message.uin) : message.name;
    line += link(OP_QUERY, message, kind, rt::escapeMarkup(known.empty() ? "未知玩家" : known), 0xfcff00) +
            coloured("说:", 0xffffff);
  }
  // The index comes with the message, so one past the table, such as 10, falls back to colour 0.
  const std::uint32_t colour = kColours[message.colorIndex < kColours.size() ? message.colorIndex : 0];
  line += coloured(Emoticons::markup(message.content, kLetters), colour);
  // Only the owner gets these links: an answer can be deleted, but not answered again.
  if (isOwn && !isAnswer) line += " " + link(OP_REPLY, message, kind, "回复", 0x1eff00);
  if (isOwn) line += " " + link(OP_DEL, message, kind, "删除", 0x1eff00);
  if (message.isPrivate) {
    line +=
        " " + Emoticons::markup("/qqh", kLetters) + "&nbsp;&nbsp;&nbsp;&nbsp;" + coloured("悄悄话", 0x1eff00);
  }
  return line;
}

void UIMessage::updateAll() {
  showRecipient();
  std::string all;
  for (const MessageTopic& each : rt::the<MessageBoard>().getMsgRecord()) {
    const std::string line = lineOf(each.topic, MessageBoard::GIVE_MSG);
    // A hidden entry takes its answer with it, since the answer would make no sense alone.
    if (line.empty()) continue;
    all += line + "<br>";
    const std::string answer = each.reply ? lineOf(*each.reply, MessageBoard::RSP_MSG) : "";
    if (!answer.empty()) all += answer + "<br>";
  }
  if (all.empty()) all = coloured("还没有留言", 0xc9b3e8) + "<br>";
  // Wrapping decides how many lines there are, so the text has to be laid out once before they can
  // be counted.
  board_->setMarkup(all);
  // The last line is empty. Whole pages, so that the last one begins at its top.
  const int lines = std::max(board_->lineCount() - 1, 1);
  // Rounds up: 35 lines give (35 + 16) / 17 = 3 pages, and the loop adds 16 empty lines to make
  // 51.
  pages_ = (lines + WordsNumPerPage - 1) / WordsNumPerPage;
  for (int i = lines; i < pages_ * WordsNumPerPage; ++i) all += "<br>";
  board_->setMarkup(all);
  // The player stays on the same page unless the board has become shorter than that.
  showPage(std::min(page_, pages_ - 1));
}

void UIMessage::showPage(int page) {
  page_ = page;
  board_->setFirstLine(page * WordsNumPerPage + 1);
  text("label_fenyeshop").setText(std::to_string(page + 1) + "/" + std::to_string(pages_));
}

void UIMessage::onLink(const std::string& link) {
  int does = 0, index = 0, kind = 0;
  // A link without all three numbers is ignored.
  if (std::sscanf(link.c_str(), "%d-%d-%d", &does, &index, &kind) != 3) return;
  MessageBoard& board = rt::the<MessageBoard>();
  const MessageTopic* topic = board.findTopic(index);
  if (!topic) return;
  if (does == OP_QUERY) return g_playerCards->showCard(topic->topic.uin);
  if (does == OP_DEL) return board.delMsg(static_cast<MessageBoard::Kind>(kind), index);
  // What remains is OP_REPLY. The player's own entries are not answered.
  if (topic->topic.uin == InterfaceMgr::g_user->userid) return;
  answered_ = topic->topic;
  showRecipient();
  if (input_) rt::Runtime::current().stage().setFocus(input_);
}

// Checks the text and hands it to the board, as an answer if an entry is being answered, else as a
// new entry. A refusal leaves the text in the field and starts no pause.
void UIMessage::send() {
  if (pause_.active() || !input_) return;
  MessageBoard& board = rt::the<MessageBoard>();
  const std::string written = input_->text();
  const MessageTopic* answered = this->answered();
  // On the own board the player can only answer.
  if (board.isOwn() && !answered) return refuse("不能给自己发留言信息");
  if (written.find('<') != std::string::npos) return refuse("发送内容中不能有尖括号");
  // Counts UTF-16 units, not bytes: "高" is one unit but three bytes in UTF-8.
  if (utf16Length(written) > GDef::MAX_MESSAGE_BOARD) return refuse("内容不能超过50字");
  if (isBlank(written)) return refuse("不能发空消息");
  // Kept for the listener in setUpText(), which compares it with answered_ when the draft has been
  // changed.
  sent_ = answered_;
  // Until it stands there it stays here.
  answered ? board.replyToFriend(*answered, written, colour_, isPrivate_)
           : board.sendToFriend(written, colour_, isPrivate_);
  // The timer does nothing when it ends; that it is still active is what holds back the next
  // message for two seconds.
  pause_ = rt::Runtime::current().timers().after(scope, SEND_DELAY, [] {});
}

namespace {
// The function asks for the board of the player's own account.
const OlderScreen<UIMessage> window(UIDefines::UIID_MESSAGE,
                                    [] { rt::the<MessageBoard>().reqAllMsg(InterfaceMgr::g_user->userid); });
}

}  // namespace velora
