#pragma once

// Wraps the packages of the game server.
//
//   cspkg::CSPkg package = ...;
//   if (auto* bytes = JVTUtil::instance().encode(&package)) send(*bytes);
//   if (auto reply = JVTUtil::instance().decode(&body)) ...

#include "wire/FrameWrapper.h"
#include "wire/game.schema.h"

namespace velora {

struct GameWire {
  using Frame = cspkg::TWebPkg;
  using Package = cspkg::CSPkg;
  static Package& body(Frame& frame) { return frame.Body; }
  static cspkg::WebUserInfo& user(Frame& frame) { return frame.Head.Base.User; }
  static void stampHead(Frame& frame);
};

class JVTUtil : public FrameWrapper<GameWire> {
 public:
  static JVTUtil& instance();

  /// Also writes the platform into the package's head.
  wire::ByteBuffer* encode(cspkg::CSPkg* package);

  /// The edition of the game: "phone", or the site whose page holds it.
  void setPlatform(const std::string& word) { platform_ = word; }
  /// Its number, CS_ENV_.
  std::uint32_t getPlatform() const;

  // What a page around the game would tell. Here there is none.
  std::uint32_t getScrKey() const { return 0; }
  bool hasToolbarGift() const { return false; }

 private:
  std::string platform_ = "phone";
};

}  // namespace velora
