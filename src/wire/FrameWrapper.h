#pragma once

// Packages in and out of the web frame of their server. The four wrappers
// (JVTUtil, TcpJVTUtil, ChatJVTUtil, RmSrvTcpJVTUtil) say what their frame
// looks like; this is what they share.
//
// A wrapper has one frame for both directions and one buffer for all it
// encodes: send the buffer before the next encode. A frame that arrives with an
// account number and a session key sets those of later requests, until
// setUserInfo sets them again. One whose key has no room in a request is
// refused: nothing could be sent with it any more.

#include <memory>
#include <string>

#include "base/Log.h"
#include "wire/ErrorMap.h"
#include "wire/Record.h"

namespace velora {

/// `Wire` names the protocol's Frame and Package, and finds the frame's
/// package, its sender and its head.
template <class Wire>
class FrameWrapper {
 public:
  using Protocol = Wire;
  using Package = typename Wire::Package;

  FrameWrapper() { Wire::user(frame_).KXUserSimple.emplace(); }
  FrameWrapper(const FrameWrapper&) = delete;
  FrameWrapper& operator=(const FrameWrapper&) = delete;

  /// The account number and session key that every later frame carries.
  void setUserInfo(std::uint32_t uin, const std::string& skey) {
    auto& user = *Wire::user(frame_).KXUserSimple;
    user.Uin = uin;
    user.SKey = skey;
  }

  /// One whole frame around the package, or null with a line in the trace.
  wire::ByteBuffer* encode(Package* package) {
    if (!package) return failed("JVT encode msg == null");
    Wire::stampHead(frame_);
    buffer_.clear();
    std::swap(Wire::body(frame_), *package);
    const int result = frame_.encode(buffer_);
    std::swap(Wire::body(frame_), *package);
    return result ? failed("JVT encode error == ", wire::ErrorMap::getErrorString(result)) : &buffer_;
  }

  /// The package of the frame that begins at the buffer's position, which is
  /// left right behind it. Null with a line in the trace when there is none.
  std::unique_ptr<Package> decode(wire::ByteBuffer* buffer) {
    if (!buffer) return failed("JVT decode buf == null");
    const auto sender = Wire::user(frame_);
    Wire::body(frame_) = {};
    int result = frame_.decode(*buffer);
    if (!result) {
      wire::ByteBuffer request;
      result = Wire::user(frame_).KXUserSimple->encode(request);
    }
    if (result) {
      Wire::user(frame_) = sender;  // a bad frame must not change who the player is
      return failed("JVT decode error == ", wire::ErrorMap::getErrorString(result));
    }
    return std::make_unique<Package>(std::exchange(Wire::body(frame_), {}));
  }

 private:
  template <class... Parts>
  static std::nullptr_t failed(const Parts&... parts) {
    trace(parts...);
    return nullptr;
  }

  typename Wire::Frame frame_;
  wire::ByteBuffer buffer_;
};

}  // namespace velora
