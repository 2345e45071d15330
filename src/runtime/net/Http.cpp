/*
 * Runs HTTP requests on one curl multi handle without holding up the frame. send() puts a Transfer
 * into the Loop's list and begins it; curl's callbacks fill its reply while move() runs, and end()
 * queues it once it is over. The game's callbacks are called from poll() only, first for progress,
 * then for replies. When a subscription ends, whether by the game or by poll() before it tells the
 * reply, the transfer leaves the list.
 */
#include "runtime/net/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <list>
#include <stdexcept>

#include "base/Attempt.h"
#include "runtime/net/WebAddress.h"

namespace velora::rt {

namespace {

using End = HttpReply::End;

constexpr std::size_t kLongestHead = 64 << 10;  // bytes of all reply headers together

// Whatever isn't listed counts as cut. That includes curl's errors for transfers that our own
// callbacks broke off, which is why move() lets `refused` go first.
End endOf(CURLcode result) {
  switch (result) {
    case CURLE_UNSUPPORTED_PROTOCOL:
    case CURLE_URL_MALFORMAT:
    case CURLE_TOO_MANY_REDIRECTS:
      return End::BadAddress;
    case CURLE_COULDNT_RESOLVE_PROXY:
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT:
    case CURLE_SSL_CONNECT_ERROR:
    case CURLE_PEER_FAILED_VERIFICATION:
      return End::Unreachable;
    case CURLE_OPERATION_TIMEDOUT:
      return End::TimedOut;
    default:
      return End::Cut;
  }
}

std::string trimmed(std::string_view text) {
  const std::size_t begin = text.find_first_not_of(" \t\r\n");
  if (begin == text.npos) return {};
  // For " \tabc\r\n" begin is 2 and the last character is at 4, so three are kept.
  return std::string(text.substr(begin, text.find_last_not_of(" \t\r\n") - begin + 1));
}

}  // namespace

// One request on its way. What arrives is gathered here by curl's callbacks; the game hears of it in poll().
struct Http::Transfer {
  // Has to stay as long as the handle: curl sends the body from here without a copy.
  HttpRequest request;
  Done done;
  Subscription subscription;
  HttpReply reply;

  CURL* easy = nullptr;  // none when the request ended before it began
  curl_slist* headers = nullptr;
  char error[CURL_ERROR_SIZE] = "";
  std::string at;              // the address that it was led to
  std::optional<End> refused;  // why we broke it off
  std::size_t head = 0;

  std::int64_t moved = 0;  // when the last byte came or went
  curl_off_t bytes = 0;    // that had come and gone by then
  std::size_t told = 0;    // to onProgress
  bool ended = false;

  ~Transfer() {
    // The handle goes before the header list that it points to.
    if (easy) curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }

  static std::size_t onHeader(char* data, std::size_t, std::size_t size, void* user) {
    auto& self = *static_cast<Transfer*>(user);
    const std::string_view line(data, size);
    // The count isn't set back by a redirection, so all replies of a chain share the limit.
    // Returning anything but `size` makes curl break off.
    if ((self.head += size) > kLongestHead) {
      self.refused = End::TooLarge;
      return 0;
    }
    if (line.starts_with("HTTP/")) self.reply.headers.clear();  // a new reply, after a redirection
    const std::size_t colon = line.find(':');
    if (colon == line.npos) return size;
    std::string name = trimmed(line.substr(0, colon));
    // Names are kept in small letters, as servers write them either way. Of several headers with
    // one name the last stays.
    for (char& c : name) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
    self.reply.headers[name] = trimmed(line.substr(colon + 1));
    return size;
  }

  static std::size_t onBody(char* data, std::size_t, std::size_t size, void* user) {
    auto& self = *static_cast<Transfer*>(user);
    // With a limit of 100 and 90 bytes here, a piece of 10 still fits and one of 11 is refused
    // whole. As the body never passes the limit, the difference can't fall below zero.
    if (size > self.request.largest - self.reply.body.size()) {
      self.refused = End::TooLarge;
      return 0;
    }
    self.reply.body.insert(self.reply.body.end(), data, data + size);
    return size;
  }

  /// Runs before each request is sent, redirected ones included.
  static int onSending(void* user, char*, char*, int, int) {
    auto& self = *static_cast<Transfer*>(user);
    const char* to = nullptr;
    curl_easy_getinfo(self.easy, CURLINFO_EFFECTIVE_URL, &to);
    // Each step is judged from the address before it, not from the first one.
    if (!to || !mayRedirect(self.at, to)) {
      self.refused = End::BadAddress;
      return CURL_PREREQFUNC_ABORT;
    }
    self.at = to;
    return CURL_PREREQFUNC_OK;
  }
};

struct Http::Loop {
  explicit Loop(const Clock& clock) : clock(clock) {
    // Once for the process, however many loops there are.
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    multi = ready == CURLE_OK ? curl_multi_init() : nullptr;
    if (!multi) throw std::runtime_error("curl doesn't start");
  }
  ~Loop() {
    // curl wants the handles taken out and cleaned up before the multi handle goes.
    for (const auto& transfer : transfers) detach(*transfer);
    transfers.clear();
    curl_multi_cleanup(multi);
  }

  void begin(Transfer& transfer);
  void move();
  void end(Transfer& transfer, End end, std::string error);

  // May come twice for one transfer, from end() and then from drop(); curl accepts that.
  void detach(Transfer& transfer) const {
    if (transfer.easy) curl_multi_remove_handle(multi, transfer.easy);
  }
  /// Breaks off a transfer whose subscription has ended.
  void drop(const Transfer* transfer) {
    const auto found = std::find_if(transfers.begin(), transfers.end(),
                                    [&](const auto& held) { return held.get() == transfer; });
    if (found == transfers.end()) return;
    const auto dropped = std::move(*found);  // what its callbacks own may drop further ones
    transfers.erase(found);
    detach(*dropped);
  }

  const Clock& clock;
  CURLM* multi;
  std::list<std::shared_ptr<Transfer>> transfers;
  // Weak, so that a transfer dropped between its end and the next poll() isn't kept for a reply
  // that nobody wants.
  std::vector<std::weak_ptr<Transfer>> ended;  // in the order of their ends; poll() tells them
};

void Http::Loop::begin(Transfer& transfer) {
  transfer.moved = clock.now();
  const auto address = webAddress(transfer.request.url);
  // Failures in here also go through end(), so the caller hears of them in poll() and not inside
  // send().
  if (!address) return end(transfer, End::BadAddress, "no web address");
  transfer.at = *address;
  CURL* easy = transfer.easy = curl_easy_init();
  if (!easy) return end(transfer, End::Unreachable, "curl gives no handle");

  for (const auto& [name, value] : transfer.request.headers) {
    // curl sends an empty header only when it is written as "Name;". "Name:" would remove the
    // header instead.
    const std::string line = name + (value.empty() ? ";" : ": " + value);
    // A line break would let a value start a header of its own.
    if (line.find_first_of("\r\n") != line.npos)
      return end(transfer, End::BadAddress, "a header with a line break");
    transfer.headers = curl_slist_append(transfer.headers, line.c_str());
  }
  curl_easy_setopt(easy, CURLOPT_URL, address->c_str());
  curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
  // The sixth redirection ends the request as BadAddress.
  curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
  curl_easy_setopt(easy, CURLOPT_PREREQFUNCTION, &Transfer::onSending);
  curl_easy_setopt(easy, CURLOPT_PREREQDATA, &transfer);
  curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &Transfer::onHeader);
  curl_easy_setopt(easy, CURLOPT_HEADERDATA, &transfer);
  curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Transfer::onBody);
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer);
  curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, transfer.error);
  // Lets move() get from a finished handle back to its Transfer.
  curl_easy_setopt(easy, CURLOPT_PRIVATE, &transfer);
  if (isOnThisMachine(*address)) curl_easy_setopt(easy, CURLOPT_NOPROXY, "*");  // no proxy reaches it there
  curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);  // breaking off never waits for a name look-up
  if (const auto& body = transfer.request.body) {
    transfer.headers = curl_slist_append(transfer.headers, "Expect:");  // no asking before a large body
    // When a kept connection breaks, curl sends the request again by itself: a purchase would run twice.
    curl_easy_setopt(easy, CURLOPT_FRESH_CONNECT, 1L);
    curl_easy_setopt(easy, CURLOPT_FORBID_REUSE, 1L);
    curl_easy_setopt(easy, CURLOPT_POST, 1L);
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body->size()));
    // The data of an empty vector may be null, and curl would then try to read the body from
    // elsewhere.
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS,
                     body->empty() ? reinterpret_cast<const std::uint8_t*>("") : body->data());
  }
  // Comes last because appending to an empty list gives it a new head.
  curl_easy_setopt(easy, CURLOPT_HTTPHEADER, transfer.headers);
  curl_multi_add_handle(multi, easy);
}

void Http::Loop::end(Transfer& transfer, End end, std::string error) {
  HttpReply& reply = transfer.reply;
  reply.end = end;
  reply.error = std::move(error);
  // The body of an error status is kept for the game; half a body is not.
  if (end != End::Ok && end != End::Status) reply.body.clear();
  detach(transfer);
  transfer.ended = true;
  for (const auto& held : transfers) {
    if (held.get() == &transfer) ended.push_back(held);
  }
}

void Http::Loop::move() {
  int left = 0;
  curl_multi_perform(multi, &left);
  while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    const CURLcode result = message->data.result;  // the message is gone once its transfer is detached
    Transfer* transfer = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    long status = 0;
    curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
    transfer->reply.status = static_cast<int>(status);
    if (result == CURLE_OK) {
      // 200 to 299 is good. Everything else that was answered completely is Status, with its body.
      const bool good = status >= 200 && status < 300;
      end(*transfer, good ? End::Ok : End::Status, good ? "" : "status " + std::to_string(status));
    } else {
      // The address itself has been checked: without a status, the server spoke something else than HTTP.
      const End reason = result == CURLE_UNSUPPORTED_PROTOCOL && status == 0 ? End::Cut : endOf(result);
      end(*transfer, transfer->refused.value_or(reason),
          *transfer->error ? transfer->error : curl_easy_strerror(result));
    }
  }
  // The timeout measures standstill, not the whole duration: with 1000, a download that brings
  // something every 900 goes on. Transfers that have ended are skipped, as they may have no
  // handle.
  for (const auto& transfer : transfers) {
    if (transfer->ended) continue;
    curl_off_t received = 0, sent = 0;
    curl_easy_getinfo(transfer->easy, CURLINFO_SIZE_DOWNLOAD_T, &received);
    curl_easy_getinfo(transfer->easy, CURLINFO_SIZE_UPLOAD_T, &sent);
    // Unequal rather than greater, since curl counts afresh after a redirection.
    if (received + sent != transfer->bytes) {
      transfer->bytes = received + sent;
      transfer->moved = clock.now();
    } else if (clock.now() - transfer->moved >= transfer->request.timeout) {
      end(*transfer, End::TimedOut, "no answer in time");
    }
  }
}

Http::Http(const Clock& clock) : loop_(std::make_shared<Loop>(clock)) {}

Http::~Http() = default;

Subscription Http::send(Scope& scope, HttpRequest request, Done done) {
  auto transfer = std::make_shared<Transfer>();
  transfer->request = std::move(request);
  transfer->done = std::move(done);
  // The loop is held weakly, so a subscription that outlives Http does nothing. The bare transfer
  // pointer is only compared in drop(), never followed.
  transfer->subscription =
      scope.hold(Subscription::open([loop = std::weak_ptr<Loop>(loop_), transfer = transfer.get()] {
        if (const auto running = loop.lock()) running->drop(transfer);
      }));
  // Must be in the list before begin(), which may end it at once: end() queues only what it finds
  // there.
  loop_->transfers.push_back(transfer);
  loop_->begin(*transfer);
  return transfer->subscription;
}

void Http::poll() {
  loop_->move();
  // Taken out first: a callback may send a request that fails at once, and that one waits for the
  // next poll().
  const auto ended = std::exchange(loop_->ended, {});
  // A copy, because a callback may end subscriptions and so change the list during the loop.
  const std::vector<std::shared_ptr<Transfer>> transfers(loop_->transfers.begin(), loop_->transfers.end());
  for (const auto& transfer : transfers) {
    // A request without a handle has no body either, so it is passed over before curl is asked
    // about it.
    const std::size_t received = transfer->reply.body.size();
    if (received <= transfer->told || !transfer->request.onProgress || !transfer->subscription.active())
      continue;
    transfer->told = received;
    curl_off_t expected = 0;
    curl_easy_getinfo(transfer->easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &expected);
    // curl gives -1 for an unknown length; the game gets 0.
    attempt("the progress of a request", transfer->request.onProgress, static_cast<std::int64_t>(received),
            std::max<curl_off_t>(expected, 0));
  }
  for (const auto& held : ended) {
    const auto transfer = held.lock();
    // The copies above may still hold a dropped transfer, so the subscription decides whether its
    // reply is told.
    if (!transfer || !transfer->subscription.active()) continue;
    // Takes the transfer off the list before the callback runs; `transfer` keeps it alive until
    // then.
    transfer->subscription.end();
    if (transfer->done) attempt("a reply", transfer->done, std::move(transfer->reply));
  }
}

void Http::wait(int milliseconds) {
  // Returns early when something arrives. Zero or less doesn't wait at all.
  if (milliseconds > 0) curl_multi_poll(loop_->multi, nullptr, 0, milliseconds, nullptr);
  loop_->move();
}

std::size_t Http::underWay() const {
  // Counts also those that have ended but haven't been told yet.
  return loop_->transfers.size();
}

}  // namespace velora::rt
