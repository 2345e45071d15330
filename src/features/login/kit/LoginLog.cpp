#include "features/login/kit/LoginLog.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <ctime>
#include <tuple>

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
  std::ostringstream line;
  line << '[' << local.tm_year + 1900 << '-' << local.tm_mon + 1 << '-' << local.tm_mday << ' ' << time << ':'
       << date % 1000 << ']' << head_ << text << '\n';
  const int file = open(file_.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
  if (file < 0) return;
  const std::string bytes = line.str();
  if (fchmod(file, 0600) == 0) std::ignore = ::write(file, bytes.data(), bytes.size());  // an older one, too
  close(file);
}

}  // namespace velora::login
