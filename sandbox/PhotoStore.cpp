/*
 * Takes in JPEGs over HTTP, keeps them under new names and serves them again. offer() adds three
 * pages: one tells a game where to upload, one passes what is posted through isJpeg() to keep(),
 * and one hands pictures out through read(). Features store names only; addressOf() and
 * uploadedTo() translate between those and addresses. Without a folder the pictures stay in
 * memory, where the mutex guards them.
 */
#include "sandbox/PhotoStore.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

#include "base/Log.h"
#include "runtime/display/PictureFile.h"
#include "runtime/files/Bytes.h"
#include "sandbox/Accounts.h"
#include "sandbox/WebServer.h"

namespace velora::sandbox {

namespace {

constexpr std::string_view kUploaded = "photo/";

// The two leading bytes are the cheap test; a file that has them must also have a size that can be
// read.
bool isJpeg(const std::string& file) {
  return file.starts_with("\xFF\xD8") && rt::pictureSize(rt::bytesOf(file));
}

}  // namespace

void PhotoStore::offer(WebServer& web) {
  address_ = web.address();
  // The handlers hold `web` by reference, so it must live as long as they can be called.
  const auto onlyHidden = [&web](auto answer) {
    return [&web, answer](const httplib::Request& request, httplib::Response& response) {
      web.isHidden(request) ? answer(request, response) : void(response.status = 404);
    };
  };
  web.server.Get("/GetRoute", onlyHidden([](const httplib::Request& request, httplib::Response& response) {
                   // Sends back the host that the request itself came to, so the upload goes to
                   // the same address.
                   const nlohmann::json route{{"domain", {{"default", "near"}}},
                                              {"near", {{"u", request.get_header_value("Host")}}}};
                   response.set_content("photoRoute(" + route.dump() + ");", "text/plain");
                 }));
  web.server.Post("/cgi-bin/upload/cgi_upload_post",
                  onlyHidden([this](const httplib::Request& request, httplib::Response& response) {
                    nlohmann::json reply;
                    if (!isJpeg(request.body)) {
                      reply["error"] = "只支持JPG图片";
                    } else if (const auto name = keep(request.body)) {
                      reply["url"] = addressOf(*name);
                    } else {
                      reply["error"] = "空间不足";
                    }
                    response.set_content(reply.dump(), "text/plain");
                  }));
  // Unlike the other two pages, this one answers at any address. The pattern admits a single name
  // of word characters, so what newKey() makes must consist of those.
  web.server.Get(
      R"(/(photo/\w+\.jpg))", [this](const httplib::Request& request, httplib::Response& response) {
        const std::string picture = read(request.matches[1]);
        picture.empty() ? void(response.status = 404) : response.set_content(picture, "image/jpeg");
      });
}

std::string PhotoStore::addressOf(const std::string& name) const {
  // "photo/a.jpg" becomes address_ + "/photo/a.jpg", while the shipped "res/photo/friend2_1.jpg"
  // goes below "/mobileRes/".
  return address_ + (name.starts_with(kUploaded) ? "/" : "/mobileRes/") + name;
}

std::optional<std::string> PhotoStore::uploadedTo(const std::string& address) const {
  const std::string before = address_ + "/";
  if (!address.starts_with(before + std::string(kUploaded))) return {};
  const std::string name = address.substr(before.size());
  // The name becomes a path below the folder, so another slash after "photo/" is refused, as in
  // "photo/../a.jpg".
  if (name.find('/', kUploaded.size()) != name.npos || read(name).empty()) return {};
  return name;
}

std::optional<std::string> PhotoStore::keep(const std::string& picture) {
  const std::string name = std::string(kUploaded) + Accounts::newKey() + ".jpg";
  if (folder_.empty()) {
    const std::lock_guard lock(mutex_);
    unkept_[name] = picture;
    return name;
  }
  std::error_code failed;
  std::filesystem::create_directories((folder_ / name).parent_path(), failed);
  // A full disk may show only when the buffer is written out: the flush makes that happen before
  // the stream is tested.
  if (!(std::ofstream(folder_ / name, std::ios::binary) << picture << std::flush)) {
    trace("sandbox: a picture cannot be written to ", folder_.string());
    std::filesystem::remove(folder_ / name, failed);
    return {};
  }
  return name;
}

std::string PhotoStore::read(const std::string& name) const {
  if (folder_.empty()) {
    const std::lock_guard lock(mutex_);
    const auto found = unkept_.find(name);
    return found == unkept_.end() ? "" : found->second;
  }
  std::ostringstream picture;
  // A file that can't be opened adds nothing, so the result is "", which callers take for "no such
  // picture".
  picture << std::ifstream(folder_ / name, std::ios::binary).rdbuf();
  return std::move(picture).str();
}

}  // namespace velora::sandbox
