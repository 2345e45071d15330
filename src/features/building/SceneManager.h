#pragma once

// Where the club stands: one of the scenes of the table, which it passes through in their order.

#include "app/GameServer.h"

namespace cspkg {
struct CSChangeScenePkg;
struct CSResScene;
}  // namespace cspkg

namespace velora {

class SceneManager {
 public:
  /// None behind the last one.
  static const cspkg::CSResScene* getSceneInfo();
  static const cspkg::CSResScene* getNextSceneInfo();
  /// Parts of a whole as a number: of 250 hundredths, with two digits behind the point, "2.5".
  static std::string decimal(std::uint32_t parts, int digits);
  /// The largest room that the scene allows.
  int getExpandSize() const;

  /// Moves on to the next one. One move at a time.
  void sendChangeScene();
  bool isMoving() const { return moving_; }

 private:
  void onChangeScene(const cspkg::CSChangeScenePkg* answer, ServerReply::End end);
  void askAnew();
  void move();

  bool moving_ = false;
  Scope scope_;
};

}  // namespace velora
