/*
 * Posts packages to the game server and tells callers how their requests ended. request() queues,
 * next() takes from the queue while a sender is free, post() sends, and end() frees the sender,
 * tells the caller and calls next() again. Changes are numbered as they go out, so that end() can
 * tell whether an answer has crossed one. A change of network makes onAction() offer the last
 * request, which comes back through sendAgain().
 */
#include "core/NetClient.h"

#include <algorithm>

#include "base/Attempt.h"
#include "base/Log.h"
#include "runtime/Runtime.h"

namespace velora {

NetClient::NetClient() {
  EventCenter::instance().addActionListener(this, NetEventDef::NET_WIFI_CLOSE);
}

NetClient& NetClient::instance() {
  return rt::the<NetClient>();
}

NetEventDef::Code NetClient::sendMsg(Scope& scope, rt::Bytes buf, OnRecv onRecv, std::string descpt) {
  if (buf.empty()) {
    trace("sendMsg msg == null :: desc = ", descpt);
    return NetEventDef::NET_EVENT_DATA;
  }
  if (busy_ + static_cast<int>(waiting_.size()) >= CACHE_NUM) {  // a free sender is for those that wait
    trace("当前没有可用的发送数据线程 :: desc = ", descpt);
    return NetEventDef::NET_EVENT_THREAD;
  }
  request(
      scope, std::move(buf),
      [onRecv = std::move(onRecv)](const Answer& answer) {
        if (answer.outcome == Outcome::Reply && !answer.body.empty() && onRecv) onRecv(answer.body);
      },
      std::move(descpt));
  return NetEventDef::NET_EVENT_OK;
}

void NetClient::request(Scope& scope, rt::Bytes buf, Done done, std::string descpt, bool changes) {
  last_ = std::make_shared<Request>(
      Request{std::move(buf), std::move(descpt), scope.guard(std::move(done)), changes});
  waiting_.push_back(last_);
  next();
}

void NetClient::next() {
  while (busy_ < CACHE_NUM && !waiting_.empty()) {
    // A copy of the pointer, as pop_front() destroys the one in the queue.
    const LastRequest request = waiting_.front();
    waiting_.pop_front();
    post(request);
  }
}

void NetClient::post(const LastRequest& request) {
  ++busy_;
  waits_ = true;
  // Read before the request is counted itself, or each change would seem to cross another.
  request->wasChanging = changing_ > 0;
  if (request->changes) ++changing_, ++changes_;
  request->number = changes_;
  request->state = Request::State::Sent;
  // The client's own scope: with the caller's, a closed screen would keep end() from running and
  // busy_ from going down.
  rt::Runtime::current().http().send(
      scope_,
      {.url = address_,
       .headers = {{"Content-Type", "application/octet-stream"}, {"XConnection", "Close"}},
       .body = request->buf},
      [this, request](rt::HttpReply reply) { end(request, std::move(reply)); });
}

void NetClient::end(const LastRequest& request, rt::HttpReply reply) {
  using End = rt::HttpReply::End;
  --busy_;  // first, so that what follows can send itself
  if (request->changes) --changing_;
  if (reply.ok()) ++heard_, waits_ = false;
  const bool arrived = reply.end != End::Unreachable && reply.end != End::BadAddress;
  if (!arrived && request->again) {
    // One wish gives one more try. It goes ahead of the queue, and the caller hears nothing of the
    // first.
    request->again = false;
    waiting_.push_front(request);
    return next();
  }
  request->state = arrived ? Request::State::Ended : Request::State::NeverArrived;
  if (!reply.ok()) trace("http proxy onIOError :: desc = ", request->descpt, ": ", reply.error);
  const Outcome outcome = reply.ok()                 ? Outcome::Reply
                          : reply.end == End::Status ? Outcome::Refused
                          : !arrived                 ? Outcome::NotSent
                                                     : Outcome::Lost;
  // Say this request has number 3 and changes_ is 4 by now: something happened meanwhile. If
  // number 4 is answered already, this answer is overtaken too.
  crossing_ = {.happened = request->wasChanging || changes_ != request->number,
               .overtaken = answered_ > request->number};
  if (request->changes && reply.ok()) answered_ = std::max(answered_, request->number);
  // A handler that throws is stopped here, so that crossing_ is still reset and the queue goes on.
  attempt("an answer", request->done, Answer{outcome, std::move(reply.body)});
  crossing_.reset();
  if (reply.status == 401 || reply.status == 403) signedOut.send();
  next();
}

void NetClient::onAction(const IEvent& event) {
  const bool* wifi = event.context(NetEventDef::NET_WIFI_CLOSE);
  if (!wifi || *wifi) return;
  if (last_ && last_->state != Request::State::Ended) fire(SEND_AGAIN, last_);
}

void NetClient::sendAgain(const LastRequest& last) {
  if (last->state == Request::State::NeverArrived) {
    // Set before queueing, so that a second call finds it waiting and doesn't queue it twice.
    last->state = Request::State::Waiting;
    waiting_.push_back(last);
    next();
  } else if (last->state == Request::State::Sent) {
    last->again = true;  // what becomes of it is not known yet
  }
}

}  // namespace velora
