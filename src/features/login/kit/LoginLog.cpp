#include "features/login/kit/LoginLog.h"

#include <ctime>
#include <fstream>

namespace velora::login {

namespace fs = std::filesystem;

LoginLog::LoginLog(const rt::Files& files, const rt::Clock& clock, std::string head)
    : clock_(clock),
      head_(std::move(head)),
      file_(files.path(rt::Place::Storage, "log/ZrLoginSDK.log")),
      old_(files.path(rt::Place::Storage, "log/ZrLoginSDK.old.log")) {}

void LoginLog::write(const std::string& text) const {
  const std::int64_t date = clock_.date();
  const std::time_t seconds = date / 1000;
  std::tm local{};
  localtime_r(&seconds, &local);
  char time[16];
  std::strftime(time, sizeof time, "%H:%M:%S", &local);

  std::error_code ignored;
  fs::create_directories(file_.parent_path(), ignored);
  if (const auto size = fs::file_size(file_, ignored); !ignored && size >= kLargest)
    fs::rename(file_, old_, ignored);
  std::ofstream(file_, std::ios::app)
      << '[' << local.tm_year + 1900 << '-' << local.tm_mon + 1 << '-' << local.tm_mday << ' ' << time << ':'
      << date % 1000 << ']' << head_ << text << '\n';
}

}  // namespace velora::login
