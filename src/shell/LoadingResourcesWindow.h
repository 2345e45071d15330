#pragma once

// Fetches all of the game's art at once, so that nothing has to be waited for later.
//
// The file server's list names every file with its size. What is in the cache already is left out; the rest
// comes five at a time. A file counts as done only at its right size; one that cannot be had is passed over
// and offered again.

#include <string>
#include <vector>

#include "runtime/files/Bytes.h"
#include "shell/LoadingResourcesWindowUI.h"

namespace velora {

struct ArtFile {
  std::string path;
  std::uint32_t size = 0;
  bool operator==(const ArtFile&) const = default;
};
/// None for what is no list. An empty file is an empty list.
std::optional<std::vector<ArtFile>> readFileList(const rt::Bytes& file);
rt::Bytes writeFileList(const std::vector<ArtFile>& files);

/// "1000B", "1.5KB", "3MB".
std::string sizeText(std::uint64_t bytes);

class LoadingResourcesWindow : public LoadingResourcesWindowUI {
 public:
  static constexpr const char* kList = "fileList";
  static constexpr int ROUNT = 5;  // downloads at a time

  void show();
  void close();

 private:
  void onCompCreated() override;
  void fetchList();
  void showState();
  void startLoad();
  void fetch(std::size_t index);
  void ended(std::size_t index, bool whole);
  void cancle();

  std::vector<ArtFile> files_;
  enum class State : std::uint8_t { Waiting, Loading, Done, Failed };
  std::vector<State> states_;
  std::uint64_t total_ = 0, loaded_ = 0;
  bool listed_ = false, started_ = false;
  Scope list_, downloads_;
};

}  // namespace velora
