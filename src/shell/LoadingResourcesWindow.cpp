/*
 * Downloads the art that the cache lacks, by a list that the server gives. show() fetches this
 * list once, and from then on files_ and states_ run in parallel, one state for each file. The
 * load button sets started_ and calls startLoad, which gives free places to fetch; each result
 * goes to ended, which records it and calls startLoad again until nothing is left to begin.
 * showState draws the window from these fields alone, so it has to follow their changes.
 */
#include "shell/LoadingResourcesWindow.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <sstream>

#include "core/MobileLoaderManager.h"
#include "runtime/files/Value.h"
#include "runtime/files/Zlib.h"
#include "shell/GameScreen.h"

namespace velora {

namespace {
const GameScreen loading("LoadingResources", GameScreen::window<LoadingResourcesWindow>());
}

std::optional<std::vector<ArtFile>> readFileList(const rt::Bytes& file) {
  std::vector<ArtFile> files;
  if (file.empty()) return files;
  const auto plain = rt::inflated(file);
  const auto value = plain ? rt::decode(*plain) : std::nullopt;
  if (!value) return std::nullopt;
  for (const rt::Value& entry : value->list()) {
    const std::string text = entry.text();
    // Split at the last bar, since a path may hold bars itself: "res/b|c.png|12" gives
    // "res/b|c.png" and 12.
    const std::size_t bar = text.rfind('|');
    ArtFile each{text.substr(0, bar), 0};
    if (bar == std::string::npos || each.path.empty()) continue;
    if (each.path.find("://") != std::string::npos) continue;  // art comes from the game's own host only
    // Text that is no number or doesn't fit leaves the size at 0.
    std::from_chars(text.data() + bar + 1, text.data() + text.size(), each.size);
    files.push_back(each);
  }
  return files;
}

rt::Bytes writeFileList(const std::vector<ArtFile>& files) {
  rt::List entries;
  for (const ArtFile& file : files) entries.emplace_back(file.path + "|" + std::to_string(file.size));
  return rt::deflated(rt::encode(entries));
}

std::string sizeText(std::uint64_t bytes) {
  if (bytes < 1024) return std::to_string(bytes) + "B";
  const bool mega = bytes >= 1 << 20;
  std::ostringstream text;
  // The default of six digits would turn 12345.67 into 12345.7.
  text.precision(12);
  // Rounds to two decimals at most: 1536 / 1024 * 100 = 150, which gives "1.5KB". The unit is
  // chosen before rounding, so 1048575 bytes read "1024KB".
  text << std::round(double(bytes) / (mega ? 1 << 20 : 1024) * 100) / 100 << (mega ? "MB" : "KB");
  return text.str();
}

void LoadingResourcesWindow::onCompCreated() {
  button_close->setClickHandler([this] { close(); });
  button_cancle->setClickHandler([this] { cancle(); });
  button_load->setClickHandler([this] {
    // Has to come first, as startLoad returns at once without it.
    started_ = true;
    showState();
    startLoad();
  });
}

void LoadingResourcesWindow::show() {
  LoadingResourcesWindowUI::show();
  listed_ ? showState() : fetchList();
}

void LoadingResourcesWindow::close() {
  started_ = false;
  // Ends the wait for the list but not downloads_, so files on their way still come in and are
  // counted.
  list_.end();
  LoadingResourcesWindowUI::close();
}

void LoadingResourcesWindow::fetchList() {
  group_load->setVisible(false);
  group_tishi->setVisible(true);
  label_tips->setText("检查中.........");
  const auto failed = [this] { label_tips->setText("检测失败，请重新检测..."); };
  // Running out of time only changes the text. The request lives on, and a list that comes late is
  // still taken.
  rt::Runtime::current().timers().after(list_, 10'000, failed);
  MobileLoaderManager::clearOneCache(kList);
  MobileLoaderManager::getBinaryLoader(list_, kList, [this, failed](const rt::Bytes& file) {
    const auto files = readFileList(file);
    if (!files) return failed();
    std::copy_if(files->begin(), files->end(), std::back_inserter(files_),
                 [](const ArtFile& each) { return !MobileLoaderManager::fileCheck(each.path); });
    states_.assign(files_.size(), State::Waiting);
    for (const ArtFile& each : files_) total_ += each.size;
    // An empty file leaves this false, so the next show() asks the server again.
    listed_ = !file.empty();
    list_.end();
    showState();
    // Without files showState finds everything done and says so, which would be misleading here.
    // The load button stays disabled.
    if (!listed_) label_progress->setText("下载详情");
  });
  MobileLoaderManager::onFailed(list_, kList, failed);
}

void LoadingResourcesWindow::showState() {
  group_load->setVisible(true);
  group_tishi->setVisible(false);
  // True for no files at all, too.
  const bool done = std::all_of(states_.begin(), states_.end(), [](State s) { return s == State::Done; });
  // The sizes may add up to 0 while files are still to come, hence the check before dividing.
  progressbar_loading->setValue(done ? 1 : total_ ? double(loaded_) / double(total_) : 0);
  label_progress->setText(done                  ? "下载详情：已完成"
                          : started_ || loaded_ ? "下载详情：" + sizeText(loaded_) + "/" + sizeText(total_)
                                                : "总共大小：" + sizeText(total_));
  button_cancle->setVisible(started_ && !done);
  button_load->setVisible(!started_ || done);
  button_load->setDisabled(done);
}

void LoadingResourcesWindow::startLoad() {
  if (!started_) return;
  // Counted from the states, so that downloads which outlive a cancel keep their places: with five
  // still on their way, pressing load again begins a sixth only when one of them ends.
  int loading = static_cast<int>(std::count(states_.begin(), states_.end(), State::Loading));
  for (std::size_t i = 0; i < files_.size() && loading < ROUNT; ++i) {
    if (states_[i] != State::Waiting) continue;
    ++loading;
    fetch(i);
  }
  // At zero no file is waiting or loading, so the round is over. Failed ones were not tried again
  // within it, or a file that keeps failing would keep it going forever.
  if (loading > 0) return;
  started_ = false;  // what failed waits for the next press
  std::replace(states_.begin(), states_.end(), State::Failed, State::Waiting);
  showState();
}

void LoadingResourcesWindow::fetch(std::size_t index) {
  // Set before the request, so that the result overwrites it and not the other way round.
  states_[index] = State::Loading;
  const std::string& path = files_[index].path;
  // The cache keeps whole files only; the size is the list's.
  MobileLoaderManager::getBinaryLoader(downloads_, path, [this, index](const rt::Bytes& file) {
    const bool whole = file.size() == files_[index].size;
    // Left in the cache, a file of the wrong length could answer the next attempt as well.
    if (!whole) MobileLoaderManager::clearOneCache(files_[index].path);
    ended(index, whole);
  });
  MobileLoaderManager::onFailed(downloads_, path, [this, index] { ended(index, false); });
}

void LoadingResourcesWindow::ended(std::size_t index, bool whole) {
  states_[index] = whole ? State::Done : State::Failed;
  if (whole) loaded_ += files_[index].size;
  showState();
  startLoad();
}

void LoadingResourcesWindow::cancle() {
  // Stops new downloads only. Up to five that are under way still reach ended, so loaded_ can grow
  // after this.
  started_ = false;
  showState();
}

}  // namespace velora
