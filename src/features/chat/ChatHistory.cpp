/*
 * Turns a talk into a stored value and back, and a line into markup. eachField() and eachPart()
 * name each field once; Keeping and Reading are the two visitors that write and read them, so both
 * directions use the same keys.
 */
#include "features/chat/ChatHistory.h"

#include "core/Emoticons.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"
#include "shell/SpokenColours.h"

namespace velora {

namespace {

/// The fields of a profile with the names under which they are kept.
template <class Info, class Each>
void eachField(Info& info, Each each) {
  // Info is const when saving and mutable when loading. These strings are the keys in the player's
  // files: a renamed one no longer finds what was saved before.
  each("uin", info.uin);
  each("name", info.name);
  each("gender", info.gender);
  each("birthYear", info.birthYear);
  each("birthMonth", info.birthMonth);
  each("birthDay", info.birthDay);
  each("city", info.city);
  each("signature", info.signature);
  each("charmLv", info.charmLv);
  each("vipLv", info.vipLv);
  each("vermoLv", info.vermoLv);
  each("calixLv", info.calixLv);
  each("dunmarLv", info.dunmarLv);
  each("kxLv", info.kxLv);
  each("isCalixLuxury", info.isCalixLuxury);
  each("headIcon", info.headIcon);
  each("photo", info.photo);
  each("avatarID", info.avatarID);
  each("roomID", info.roomID);
}

template <class Line, class Each>
void eachPart(Line& line, Each each) {
  each("name", line.name);
  each("time", line.time);
  each("colour", line.colour);
  each("text", line.text);
  each("own", line.isOwn);
}

struct Keeping {
  rt::Object& object;
  template <class Field>
  void operator()(const char* name, const Field& field) const {
    object.fields.emplace(name, field);
  }
};

// The overload is picked by the field's type. The references are mutable, so a field of another
// type, such as int, doesn't compile until it has an overload here.
struct Reading {
  const rt::Value& kept;
  void operator()(const char* name, std::string& field) const { field = kept.field(name).text(); }
  void operator()(const char* name, bool& field) const { field = kept.field(name).boolean(); }
  void operator()(const char* name, std::uint32_t& field) const {
    field = static_cast<std::uint32_t>(kept.field(name).integer());
  }
};

}  // namespace

std::string ShakeUsrInfo::zodiac() const {
  // Either part being 0 means that the birthday isn't known.
  return birthMonth == 0 || birthDay == 0 ? "" : GameUtil::getZodiacByBirth(birthMonth, birthDay);
}

std::string ChatLine::markup() const {
  constexpr int kEmoticon = 18;
  // The name is escaped, so a "<" in it is shown and doesn't open a tag. The colour is written as
  // a decimal number: 0xFFC600 would be 16762368.
  return "<b><font color='#7bc6ff'>" + rt::escapeMarkup(name) + "  " + time +
         "</font></b><br/><font color='" + std::to_string(onDark(colour)) + "'>" +
         Emoticons::markup(text, kEmoticon) + "</font>";
}

void ChatHistory::addMsg(ChatLine line) {
  // Makes room before adding: with 100 lines kept, the first goes and the new one becomes the
  // hundredth.
  if (chatMsgRecord.size() >= MAX_LENGTH) chatMsgRecord.erase(chatMsgRecord.begin());
  chatMsgRecord.push_back(std::move(line));
}

rt::Value ChatHistory::kept() const {
  rt::Object partner{"chatUsr", {}};
  eachField(usrInfo, Keeping{partner});
  rt::List lines;
  for (const ChatLine& each : chatMsgRecord) {
    rt::Object line{"chatLine", {}};
    eachPart(each, Keeping{line});
    lines.push_back(std::move(line));
  }
  return rt::Object{"chatHistory", {{"usrInfo", std::move(partner)}, {"chatMsgRecord", std::move(lines)}}};
}

ChatHistory ChatHistory::from(const rt::Value& kept) {
  ChatHistory history;
  eachField(history.usrInfo, Reading{kept.field("usrInfo")});
  for (const rt::Value& each : kept.field("chatMsgRecord").list()) {
    ChatLine line;
    eachPart(line, Reading{each});
    // Goes through addMsg(), so a file with more lines than MAX_LENGTH is cut to its latest ones.
    history.addMsg(std::move(line));
  }
  return history;
}

}  // namespace velora
