#pragma once

// What people in a room do for each other: drinks, dances, praise, roses. What all see of it: bubbles,
// effects and a line in the talk; and what it brings the player, which falls at their feet.
//
// The server pays everybody out and says what is left. Charm and credit count when they are picked up.

#include <map>

#include "actors/GeneralEffect.h"
#include "base/Ref.h"
#include "base/Scope.h"
#include "features/party/RoseRules.h"
#include "features/party/actions.schema.h"
#include "features/party/events.schema.h"
#include "features/party/roses.schema.h"
#include "shell/Obstacle.h"

namespace velora {

class Actor;

class PartyTreats {
 public:
  static constexpr int DRINK_TIMER = 10'000, kRoseTime = 60'000, FULLSCREEN_DELAY = 20'000;  // ms

  PartyTreats();

  /// The kinds of drinks begin here; the last two are for members.
  static constexpr int kFirstDrink = 2;

  /// What the player gets of a drink, paid or drunk.
  static void onDrinkActive(const rtppkg::CSPlayerDrinkActiveRsp& paid);
  static void onDrinkPassive(const rtppkg::CSPlayerDrinkPassiveRsp& treat);

  /// Credit that falls at the player's feet, thrown from somewhere on the stage, and credit that counts at
  /// once.
  static void dropCredit(std::int64_t credit, std::optional<rt::Point> from = {});
  static void addCredit(std::int64_t credit);

  static void sendWineInvite(std::uint32_t uin, int type);
  static void sendWineInviteAll(int type);
  void sendDanceInvite(std::uint32_t uin);
  static Obstacle mayGive(const RoseRules& bunch);
  static void sendRose(std::uint32_t uin, const RoseRules& bunch);
  /// Praises the party.
  static void sendGreat();

 private:
  static void onFullBar(const rtppkg::CSEventHotDegreeIsFullRsp& full);
  void onBoardDrink(const rtppkg::CSPlayerDrinkEvent& treat);
  void onBoardDance(const rtppkg::CSPlayerDanceEvent& dance);
  void onDanceInvite(std::uint32_t from);
  void setGreat(const rtppkg::CSPlayerPraiseEvent& praise);
  void onCharmActorChange(const rtppkg::CSEventCharmChangedRsp& most);
  void onFlowers(const rtppkg::CSPlayerFlowerBrocastRsp& roses);
  static void onFlowersSent(const rtppkg::CSPlayerFlowerResultRsp& result);
  static void onFlowersGot(const rtppkg::CSPlayerFlowerGetRsp& roses);

  /// For some milliseconds, after some others.
  std::shared_ptr<GeneralEffect> playOver(Ref<rt::Container> layer, const std::string& effect,
                                          int milliseconds, int delay = 0);
  /// Around somebody, if they are there.
  void play(const std::string& effect, const Ref<Actor>& who, int milliseconds);
  void playOverAll(const std::string& effect);
  void clear();

  struct Marker {
    Ref<Actor> who;
    std::shared_ptr<GeneralEffect> effect;
  };
  void mark(Marker& marker, std::uint32_t uin);
  /// Takes the lights of a dance off somebody.
  void darken(std::uint32_t dancer);

  GeneralEffectMgr effects_;
  std::int64_t fullUntil_ = 0;  // ms, while something covers the whole stage
  Marker charmMostMale_, charmMostFemale_;
  std::map<std::uint32_t, std::shared_ptr<GeneralEffect>> lights_;  // of those who dance
  std::map<std::uint32_t, Scope> asked_;  // whose answer to an invitation the player waits for
  std::map<std::uint32_t, Scope> asks_;   // who waits for the player's
  Scope scope_;
};

}  // namespace velora
