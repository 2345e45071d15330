/*
 * Brings a file from the device's dialog to a decoded picture. The dialog hands its choice to
 * open(), which checks the ending and the size before it loads the content. The callback gets a
 * picture that is not null; other ends of open() show a message instead.
 */
#include "features/profile/ImageReader.h"

#include <algorithm>
#include <fstream>

#include "runtime/display/Photograph.h"
#include "shell/GameUtil.h"

namespace velora {

namespace {

constexpr std::uintmax_t kLargest = std::uintmax_t{64} << 20;  // bytes
constexpr int kLongest = 4096;                                 // pixels that are kept, each way

std::string endingOf(const std::filesystem::path& file) {
  std::string ending = file.extension().string();
  // std::tolower is undefined for negative values, which a plain char may hold, hence the unsigned
  // parameter.
  std::ranges::transform(ending, ending.begin(), [](unsigned char c) { return std::tolower(c); });
  return ending;
}

}  // namespace

void ImageReader::read(Scope& scope, std::function<void(const Ref<rt::PictureData>&)> callBack) {
  auto* files = rt::FileDialog::ofDevice();
  const auto chosen = [callBack = std::move(callBack)](const std::filesystem::path& file) {
    open(file, callBack);
  };
  if (!files || !files->choose(scope, {"Images (*.jpg, *.jpeg, *.png)", {"jpg", "jpeg", "png"}}, chosen)) {
    GameUtil::showUIOK("无法打开文件选择框，请先安装zenity。");
  }
}

void ImageReader::open(const std::filesystem::path& file,
                       const std::function<void(const Ref<rt::PictureData>&)>& callBack) {
  const std::string ending = endingOf(file);
  if (ending != ".jpg" && ending != ".jpeg" && ending != ".png") {
    return GameUtil::showUIOK("请选择正确的文件类型");
  }
  // With an error code file_size does not throw; a file that has vanished is reported like a
  // broken one.
  std::error_code unreadable;
  const std::uintmax_t size = std::filesystem::file_size(file, unreadable);
  // Stays null when the size is unknown or above the limit, so that these cases share the message
  // below with a failed decoding.
  Ref<rt::PictureData> picture;
  if (!unreadable && size <= kLargest) {
    rt::Bytes bytes(size);
    std::ifstream(file, std::ios::binary)
        .read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(size));
    picture = rt::Photograph::read(bytes, kLongest);
  }
  picture ? callBack(picture) : GameUtil::showUIOK("无法打开的图片文件，请确认！");
}

}  // namespace velora
