#include <charconv>

#include "base/Text.h"
#include "features/login/kit/LoginMessages.h"

namespace velora::login {

using Json = nlohmann::json;

namespace {

/// Where the signatures stand in a reply.
struct SignatureEntry {
  int id;
  const char *name, *tag, *member;
  const char *keyTag = nullptr, *keyMember = nullptr;
};
constexpr SignatureEntry kSignatures[] = {
    {6, "A2", "0x10a", "A2", "0x10d", "GTKey_TGT"},
    {7, "ST", "0x114", "ST", "0x10e", "GTKey_ST"},
    {0, "A4", "0x101", "A4"},
    {1, "A5", "0x10b", "A5"},
    {2, "mimiA2", "0x115", "miniA2"},
    {4, "A8", "0x102", "A8"},
    {5, "STweb", "0x103", "STweb"},
    {9, "lSKey", "0x11c", "lSKey"},
    {12, "SKey", "0x120", "SKey"},
    {13, "Sig64", "0x121", "Sig64"},
};

/// The ticket of one app: its id, the ticket's key, and the ticket with its length before it.
std::optional<ZrLoginSubSigInfo> appTicket(ByteView bytes) {
  constexpr std::size_t kHead = 22;
  if (bytes.size() < kHead) return {};
  const std::size_t length = numberAt(bytes, 20, 2);
  if (bytes.size() - kHead < length) return {};
  const auto part = [&](std::size_t at, std::size_t size) {
    const ByteView view = bytes.subspan(at, size);
    return Bytes(view.begin(), view.end());
  };
  return ZrLoginSubSigInfo{static_cast<std::uint32_t>(numberAt(bytes, 0, 4)), part(kHead, length),
                           part(4, 16)};
}

std::optional<Bytes> opened(const std::optional<std::string>& text, const Key& key) {
  const auto frame = text ? fromBase64(*text) : std::nullopt;
  return frame ? decipher(*frame, key) : std::nullopt;
}

std::optional<std::string> plainText(const std::optional<std::string>& text) {
  const auto bytes = text ? fromBase64(*text) : std::nullopt;
  if (!bytes) return {};
  return validUtf8(rt::textOf(*bytes));
}

}  // namespace

std::string Tickets::sessionKey() const {
  const auto found = signatures.getSig(ZrLoginSigInfo::BitSKEY);
  return found.empty() ? "" : validUtf8(rt::textOf(found.front().value));
}

std::optional<Reply> Reply::read(ByteView body, const Key& key) {
  const auto text = opened(rt::textOf(body), key);
  if (!text) return {};
  Json json = Json::parse(text->begin(), text->end(), nullptr, false);
  if (!json.is_object()) return {};
  return Reply(std::move(json));
}

std::optional<std::string> Reply::textOf(const Json* value) {
  if (!value || !value->is_string()) return {};
  return value->get<std::string>();
}

std::optional<std::int64_t> Reply::numberOf(const Json* value) {
  if (!value) return {};
  if (value->is_number_integer()) return value->get<std::int64_t>();
  if (!value->is_string()) return {};
  const auto& text = value->get_ref<const std::string&>();
  std::int64_t number = 0;
  const char* const end = text.data() + text.size();
  const auto [stopped, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc{} || stopped != end) return {};
  return number;
}

const Json* Reply::find(std::string_view member) const {
  const auto found = json_.find(std::string(member));
  return found == json_.end() ? nullptr : &*found;
}

std::vector<const Json*> Reply::findAll(std::string_view tag, std::string_view name) const {
  std::vector<const Json*> all;
  const Json* const entries = find("TLV");
  if (!entries || !entries->is_array()) return all;
  for (const Json& entry : *entries) {
    if (!entry.is_object()) continue;
    const auto members = entry.find(std::string(tag));
    if (members == entry.end() || !members->is_object()) continue;
    const auto member = members->find(std::string(name));
    if (member != members->end()) all.push_back(&*member);
  }
  return all;
}

std::optional<std::string> Reply::text(std::string_view tag, std::string_view name) const {
  const auto all = findAll(tag, name);
  return textOf(all.empty() ? nullptr : all.front());
}

std::optional<std::int64_t> Reply::number(std::string_view tag, std::string_view name) const {
  const auto all = findAll(tag, name);
  return numberOf(all.empty() ? nullptr : all.front());
}

std::optional<Bytes> Reply::secret(std::string_view tag, std::string_view name, const Key& key) const {
  return opened(text(tag, name), key);
}

std::string Reply::error() const {
  return plainText(text("0xa", "Error")).value_or("");
}

std::optional<IpSignature> Reply::ipSignature() const {
  const auto signature = text("IpSig");
  if (!signature) return {};
  return IpSignature{*signature, static_cast<std::uint32_t>(number("Time").value_or(0)),
                     dottedNumber(text("Ip").value_or(""))};
}

void Reply::readTickets(const LoginSettings& settings, const Key& key, const Bytes* oldA2,
                        Tickets& tickets) const {
  for (const SignatureEntry& entry : kSignatures) {
    if (!(settings.bitmap >> entry.id & 1)) continue;
    auto value = secret(entry.tag, entry.member, key);
    if (!value) continue;
    auto itsKey = entry.keyTag ? secret(entry.keyTag, entry.keyMember, key) : Bytes{};
    tickets.signatures.updateSig(
        {entry.id, entry.name, std::move(*value), std::move(itsKey).value_or(Bytes{})});
  }

  const auto a2 = secret("0x10a", "A2", key);
  const auto a2Key = secret("0x10d", "GTKey_TGT", key);
  if (const Bytes* const holder = oldA2 ? oldA2 : a2 ? &*a2 : nullptr; holder && !settings.appIds.empty()) {
    const Key inner = md5(*holder);
    tickets.signatures.subAppList.clear();
    for (const Json* value : findAll("0x11e", "D3-2")) {
      const auto outer = opened(textOf(value), key);
      const auto record = outer ? decipher(*outer, inner) : std::nullopt;
      if (auto ticket = record ? appTicket(*record) : std::nullopt)
        tickets.signatures.subAppList.push_back(std::move(*ticket));
    }
  }
  if (a2 && a2Key && (!oldA2 || settings.appId == settings.gotoAppId)) {
    tickets.a2 = *a2;
    tickets.key = keyOf(*a2Key);
  }

  ZrLoginUserInfo& user = tickets.user;
  const auto take = [this](int& field, std::string_view tag, std::string_view name) {
    if (const auto value = number(tag, name)) field = static_cast<int>(*value);
  };
  take(user.flag, "0x118", "Flag");
  take(user.face, "0x11a", "Face");
  take(user.age, "0x11a", "Age");
  take(user.gender, "0x11a", "Gender");
  if (const auto name = text("0x118", "Name")) user.name = *name;
  if (const auto nick = plainText(text("0x11a", "Nick"))) user.nick = *nick;
}

}  // namespace velora::login
