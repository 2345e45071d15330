/*
 * Serves the game's files over HTTP under /mobileRes/, some made at each request and the rest
 * straight from the application directory. The constructor sets up the pages before the web server
 * starts. From then on publish() changes what the version data and the package pages answer, and
 * the mutex keeps it apart from requests.
 */
#include "sandbox/FileHost.h"

#include "app/GDef.h"
#include "sandbox/Music.h"
#include "shell/LoadingResourcesWindow.h"

namespace velora::sandbox {

namespace {

std::string textOf(const rt::Bytes& bytes) {
  return {bytes.begin(), bytes.end()};
}

}  // namespace

FileHost::FileHost(std::filesystem::path application, const std::function<void(WebServer&)>& more)
    : application_(std::move(application)), version_(GDef::PROGRAM_VERSION) {
  const auto give = [this](const char* path, auto content) {
    web_.server.Get(std::string("/mobileRes/") + path, [content](const httplib::Request& request,
                                                                 httplib::Response& response) {
      const std::string body = content(request);
      // No content means no such file: this is how an empty version and a package not yet
      // published become a 404.
      body.empty() ? void(response.status = 404) : response.set_content(body, "application/octet-stream");
    });
  };
  give("versionData.dat", [this](const httplib::Request&) { return versionData(); });
  give("vantormobile_new.apk", [this](const httplib::Request&) {
    const std::lock_guard lock(mutex_);
    return package_;
  });
  give("fileList", [this](const httplib::Request&) { return fileList(); });
  give("music/defaultmusic.xml", [](const httplib::Request&) { return musicList(); });
  give(R"(music/(\w+)\.mp3)", [](const httplib::Request& request) { return track(request.matches[1]); });
  web_.server.set_mount_point("/mobileRes", application_.string());
  web_.bind();
  if (more) more(web_);
  web_.start();
}

void FileHost::publish(const std::string& version, const std::string& package, bool damaged) {
  // One lock for all three, so that no request describes a new version with the old package.
  const std::lock_guard lock(mutex_);
  version_ = version;
  package_ = package;
  damaged_ = damaged;
}

std::string FileHost::versionData() const {
  const std::lock_guard lock(mutex_);
  if (version_.empty()) return "";
  // A damaged update is described with one byte more than is served, as "abc?" for "abc", so that
  // the two don't match.
  return textOf(VersionData::of(version_, rt::bytesOf(damaged_ ? package_ + "?" : package_), key_).write());
}

std::string FileHost::fileList() const {
  std::vector<ArtFile> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(application_ / "res")) {
    if (!entry.is_regular_file()) continue;
    // Relative to the application directory, so paths start with res/, and with forward slashes on
    // Windows too.
    files.push_back({std::filesystem::relative(entry.path(), application_).generic_string(),
                     static_cast<std::uint32_t>(entry.file_size())});
  }
  return textOf(writeFileList(files));
}

}  // namespace velora::sandbox
