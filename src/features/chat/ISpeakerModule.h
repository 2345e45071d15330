#pragma once

// Loudspeakers, by which a player speaks to everybody in the game. This edition has none.

#include "app/InterfaceMgr.h"
#include "features/chat/broadcast.schema.h"

namespace velora {

struct ISpeakerModule {
  virtual ~ISpeakerModule() = default;
  std::uint32_t skinID = 0;
  virtual bool isSpecSpeaker(std::uint32_t /*item*/) const { return false; }
  virtual void onGetOneBroadcast(const chatsvrpkg::CSBroadcast&) {}
  virtual void onGetSendRsp(std::uint32_t /*result*/) {}
  virtual chatsvrpkg::CSBroadcast getOneSpeakerMsg() { return {}; }
  virtual bool hasMessage() const { return false; }
  virtual void sendSpeakerMsg(const std::string& /*text*/, std::uint32_t /*item*/) {}
  virtual void connectToServer() {}
};

inline Slot<ISpeakerModule> g_speaker;

}  // namespace velora
