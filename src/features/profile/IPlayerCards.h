#pragma once

// Opens players' cards, for whatever shows names and heads:
//
//   g_playerCards->showCard(message.uin);

#include "app/InterfaceMgr.h"

namespace velora {

struct IPlayerCards {
  enum Page { PROFILE, PHOTOS };
  virtual ~IPlayerCards() = default;
  /// The card of any account, to look at. It comes once the server has told what stands on it.
  virtual void showCard(std::uint32_t /*uin*/) {}
  /// The player's own one, to write on.
  virtual void showOwnCard(Page = PROFILE) {}
  /// Lets the player choose a photograph for the own album. False when that is full, which is said.
  virtual bool addPhoto() { return false; }
};

inline Slot<IPlayerCards> g_playerCards;

}  // namespace velora
