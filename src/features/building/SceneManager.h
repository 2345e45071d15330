#pragma once

// Where the club stands: one of the scenes of the table, which it passes through in their order.

#include "shell/Act.h"

namespace cspkg {
struct CSResScene;
}  // namespace cspkg

namespace velora {

class SceneManager {
 public:
  /// None behind the last one.
  static const cspkg::CSResScene* getSceneInfo();
  static const cspkg::CSResScene* getNextSceneInfo();
  /// The largest room that the scene allows.
  int getExpandSize() const;

  /// To the next one.
  static Obstacle mayMove();
  void sendChangeScene();
  bool isMoving() const { return bool(moving_); }
  void onOwned(std::uint32_t scene);

 private:
  void move(std::uint32_t scene);

  Busy moving_;
  Scope scope_;
};

}  // namespace velora
