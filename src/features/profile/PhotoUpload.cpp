/*
 * Uploads a picture in two requests: the first asks the store for a host, the second posts the
 * JPEG there. Between them the host is checked against the store's domain, so no picture leaves
 * before that. Replies are read by small helpers that turn anything unexpected into null or an
 * empty string, which lets the lookups be chained without checks. What comes of it reaches the
 * caller as one Outcome.
 */
#include "features/profile/PhotoUpload.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/Servers.h"
#include "base/Log.h"
#include "runtime/Runtime.h"
#include "runtime/net/WebAddress.h"

namespace velora {

namespace {

using Json = nlohmann::json;

/// From the first brace to the last; null when that is no object.
Json objectIn(const std::string& text) {
  const std::size_t begin = text.find('{'), end = text.rfind('}');
  // Text such as "}{" has both braces but in the wrong order, and would give a reversed range.
  if (begin == text.npos || end == text.npos || end < begin) return {};
  // The last argument turns exceptions off. Broken JSON then gives a discarded value, which is no
  // object and so becomes null.
  Json object = Json::parse(text.begin() + begin, text.begin() + end + 1, nullptr, false);
  return object.is_object() ? object : Json();
}

Json member(const Json& object, const std::string& name) {
  return object.is_object() && object.contains(name) ? object[name] : Json();
}

std::string textOf(const Json& value) {
  return value.is_string() ? value.get<std::string>() : "";
}

constexpr const char* kPath =
    "/cgi-bin/upload/cgi_upload_post?needcompress=0&charset=utf-8&output_charset=utf-8&albumid=&refer=Torvix"
    "&picname=club&desc=club";

}  // namespace

std::string PhotoUpload::hostIn(const std::string& route) {
  const Json object = objectIn(route);
  // The reply names a default entry, and the host is that entry's "u": with "default" being "b",
  // it is taken from "b".
  const std::string chosen = textOf(member(member(object, "domain"), "default"));
  return textOf(member(member(object, chosen), "u"));
}

PhotoUpload::Outcome PhotoUpload::outcomeIn(const std::string& reply) {
  const Json object = objectIn(reply);
  // An error outranks an address that stands in the same reply.
  if (object.is_object() && object.contains("error")) {
    const Json& error = object["error"];
    // An error that is no string is shown as compact JSON. The replace handler matters because
    // dump() would otherwise throw on invalid UTF-8.
    return {Outcome::Refused, error.is_string() ? error.get<std::string>()
                                                : error.dump(-1, ' ', false, Json::error_handler_t::replace)};
  }
  const std::string address = textOf(member(object, "url"));
  // Being a string is not enough: an empty one or a file: address ends as Failed.
  return rt::webAddress(address) ? Outcome{Outcome::Stored, address} : Outcome{Outcome::Failed};
}

void PhotoUpload::start(Scope& scope, rt::Bytes jpeg, Done done) {
  const Servers& servers = Servers::current();
  const std::string route = servers.photos + "/GetRoute?UIN=" + std::to_string(InterfaceMgr::g_user->userid) +
                            "&type=json&version=2";
  rt::Http& http = rt::Runtime::current().http();
  // The lambda is mutable so that the JPEG can be moved on into the second request instead of
  // being copied. The scope is held by reference and must still exist when the reply comes.
  http.send(scope, {.url = route},
            [&scope, &http, jpeg = std::move(jpeg), done](rt::HttpReply reply) mutable {
              // A failed request and a reply without a host both end up empty, and so as NotSent.
              const std::string host = reply.ok() ? hostIn(rt::textOf(reply.body)) : "";
              if (host.empty()) {
                trace("the photo store names no host: ", reply.error);
                return done({Outcome::NotSent});
              }
              if (!Servers::belongs(host, Servers::current().photoDomain)) {
                trace("the photo store names a host of somebody else: ", host);
                return done({Outcome::Untrusted});
              }
              http.send(scope,
                        {.url = "http://" + host + kPath,
                         .headers = {{"Content-Type", "application/octet-stream"}},
                         .body = std::move(jpeg)},
                        [done](const rt::HttpReply& reply) {
                          if (!reply.ok()) trace("the photo store takes no picture: ", reply.error);
                          done(reply.ok() ? outcomeIn(rt::textOf(reply.body)) : Outcome{Outcome::Failed});
                        });
            });
}

}  // namespace velora
