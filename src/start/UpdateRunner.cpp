/*
 * Fetches the signed version data, compares it with the running program and lets the player
 * download a package or go on. Control runs from start() to take(), which offers the choices or,
 * with nothing newer, hands over after a pause. download() and install() come back to the same
 * offer, so a failed try can be repeated. download_ holds what belongs to the request under way
 * and is ended before the next one; scope_ holds the pause. handOver() closes the dialog and calls
 * goOn_.
 */
#include "start/UpdateRunner.h"

#include <cmath>
#include <sstream>

#include "app/GDef.h"
#include "app/OrvaneAne.h"
#include "app/Servers.h"
#include "base/Log.h"
#include "core/MobileLoaderManager.h"
#include "core/NativeFileProxy.h"
#include "runtime/net/WebAddress.h"

namespace velora {

namespace {

constexpr std::int64_t kLongestCheck = 10'000;  // ms, also when the answer comes, but slowly

// "12.0.116" gives {12, 0, 116}. A part without leading digits counts as 0, and an empty text
// gives no parts at all.
std::vector<int> numbers(const std::string& version) {
  std::vector<int> parts;
  std::istringstream text(version);
  for (std::string part; std::getline(text, part, '.');) parts.push_back(std::atoi(part.c_str()));
  return parts;
}

/// Two decimals at most.
std::string megabytes(std::uint32_t bytes) {
  std::ostringstream text;
  text << std::round(bytes / 1048576.0 * 100) / 100;
  return text.str() + "MB";
}

/// What the file server announces, when it comes from those who publish the game.
std::optional<VersionData> announced(const rt::HttpReply& reply) {
  const auto data = reply.ok() ? VersionData::read(reply.body) : std::nullopt;
  const std::string& builtIn = Servers::current().updateKey;
  // No data passes through as it is, without a trace. An empty updateKey means that kReleaseKey
  // decides.
  if (!data || data->signedBy(builtIn.empty() ? kReleaseKey : builtIn)) return data;
  trace("the version data is not signed by the publisher");
  return std::nullopt;
}

}  // namespace

Update compareVersions(const std::string& current, const std::string& newest) {
  auto now = numbers(current), then = numbers(newest);
  // The shorter version is filled up with zeros, so "12.0" against "12.0.1" is {12, 0, 0} against
  // {12, 0, 1}. At least one part is kept, or then[0] would not exist for two empty texts.
  const std::size_t parts = std::max({now.size(), then.size(), std::size_t{1}});
  now.resize(parts);
  then.resize(parts);
  if (then[0] > now[0]) return Update::Must;
  return then > now ? Update::Possible : Update::None;
}

void UpdateCheckDialog::outPutLn(const std::string& line) {
  lines_.push_back(line);
  if (lines_.size() > 3) lines_.erase(lines_.begin());
  std::string text;
  for (const std::string& each : lines_) text += each + "\n";
  text_update_output->setText(text);
}

void UpdateRunner::start() {
  dialog_ = make<UpdateCheckDialog>();
  dialog_->btn_doUpdate->setClickHandler([this] { download(); });
  dialog_->btn_skipupdate->setClickHandler([this] { handOver(); });
  dialog_->show();
  dialog_->outPutLn(std::string("当前程序版本号:") + GDef::PROGRAM_VERSION);
  dialog_->outPutLn("开始检查版本");
  const std::string& files = Servers::current().files;
  if (!rt::isProtected(files)) return take(std::nullopt);
  rt::Runtime& game = rt::Runtime::current();
  game.http().send(download_, {.url = files + "versionData.dat", .headers = {{"Cache-Control", "no-cache"}}},
                   [this](const rt::HttpReply& reply) { take(announced(reply)); });
  // The request and this timer share download_. Whichever comes first calls take(), which ends the
  // scope and with it the other, so an answer after ten seconds changes nothing.
  game.timers().after(download_, kLongestCheck, [this] { take(std::nullopt); });
}

void UpdateRunner::take(const std::optional<VersionData>& newest) {
  download_.end();
  if (!newest) {
    dialog_->outPutLn("拿不到新版本信息~");
    return offer(true, false);
  }
  newest_ = *newest;
  dialog_->outPutLn("已获取新版本信息,比较版本号..");
  dialog_->outPutLn("最新版本版本号:" + newest_.newestProgramVersion);
  const Update update = compareVersions(GDef::PROGRAM_VERSION, newest_.newestProgramVersion);
  // Kept for later: after a failed download or an installation, the offer must still hide the skip
  // button when the update is required.
  must_ = update == Update::Must;
  if (update == Update::None) {
    dialog_->outPutLn("没有发现新版本");
    rt::Runtime::current().timers().after(scope_, 3000, [this] { handOver(); });
    return;
  }
  dialog_->outPutLn("新版本大小:" + megabytes(newest_.size) + "是否更新?");
  offer(!must_, true);
}

void UpdateRunner::offer(bool skip, bool update) {
  dialog_->btn_skipupdate->setVisible(skip);
  dialog_->btn_doUpdate->setVisible(update);
  dialog_->btn_skipupdate->setDisabled(false);
  dialog_->btn_doUpdate->setDisabled(false);
}

void UpdateRunner::showProgress(bool shown) {
  dialog_->pic_barbg->setVisible(shown);
  dialog_->bar_downProgress->setVisible(shown);
  dialog_->text_output->setVisible(shown);
}

void UpdateRunner::download() {
  // Drops the failure handler and the progress timer of an earlier try before new ones are added
  // to the same scope.
  download_.end();
  dialog_->btn_skipupdate->setDisabled(true);
  dialog_->btn_doUpdate->setDisabled(true);
  dialog_->bar_downProgress->setValue(0);
  dialog_->text_output->setText("0%");
  showProgress(true);
  const LoaderInfo loading = MobileLoaderManager::downloadFile(
      download_, kPackage, [this] { install(); }, true, newest_.size);
  if (!loading) return;
  MobileLoaderManager::onFailed(download_, kPackage, [this] {
    dialog_->outPutLn("下载失败，请重试");
    showProgress(false);
    offer(!must_, true);
  });
  rt::Runtime::current().timers().every(download_, 500, [this, loading] {
    // A size of zero would be a division by zero. With half of the bytes there, the part is 0.5 *
    // 0.8, shown as 40%.
    if (loading->isLoaded() || newest_.size == 0) return;
    // Writing and checking the package are the rest.
    const double part = std::min(1.0, double(loading->getbytesLoaded()) / newest_.size) * 0.8;
    dialog_->bar_downProgress->setValue(part);
    dialog_->text_output->setText(std::to_string(static_cast<int>(part * 100)) + "%");
  });
}

void UpdateRunner::install() {
  const auto file = NativeFileProxy::instance().path(kPackage);
  const auto package = NativeFileProxy::instance().read(kPackage);
  // The stored file is read back and measured against the signed size and digest before the
  // installer gets its path.
  if (!file || !package || !newest_.fits(*package)) {
    MobileLoaderManager::clearOneCache(kPackage);
    dialog_->outPutLn("下载的文件不完整，请重试");
  } else {
    dialog_->bar_downProgress->setValue(1);
    if (!OrvaneAne::updateApk(*file)) dialog_->outPutLn("无法启动安装程序");
  }
  // Reached after success too: the player may come back from the installer without having
  // installed anything, and can then start it again.
  showProgress(false);
  offer(!must_, true);
  download_.end();
}

void UpdateRunner::handOver() {
  // Ends the three-second pause if it is still running, so that goOn_ is not called a second time.
  // This must run once per start(), as dialog_ is null afterwards.
  scope_.end();
  std::exchange(dialog_, nullptr)->close();
  goOn_();
}

}  // namespace velora
