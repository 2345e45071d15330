/*
 * Gives each test a runtime with a UIManager at the bottom of its stage and one skin to begin
 * with. Skins come in by two ways: addSkins() puts them straight into the shared symbols, while
 * writePack() only leaves a file that still has to be loaded. The other helpers act on the stage
 * or measure in its coordinates.
 */
#pragma once

// For tests: a running game with the layer of the older screens, and skins to show on it.

#include <gtest/gtest.h>

#include <fstream>

#include "app/EventDef.h"
#include "app/InterfaceMgr.h"
#include "runtime/TestRuntime.h"
#include "shell/legacy/UIManager.h"
#include "ui/trelis/App.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/zk/TestPack.h"

namespace velora {

class LegacyTest : public testing::Test, protected rt::TestRuntime {
 protected:
  LegacyTest() {
    trelis::App::init();
    layer = make<UIManager>();
    InterfaceMgr::g_ui = layer.get();
    runtime.stage().addAt(layer, 0);
    addSkins(zk::areaClip("black_50", 40, 40));
  }
  // g_ui is a plain pointer and owns nothing. It is cleared here, while the member layer still
  // exists, so that it doesn't outlast the layer.
  ~LegacyTest() override { InterfaceMgr::g_ui = nullptr; }

  static void addSkins(const std::string& entries) { rt::Symbols::shared().add(zk::packOf(entries)); }
  /// Puts a pack where the game looks for it.
  void writePack(const std::string& path, const std::string& entries) {
    const auto file = folder.path() / "application" / (path + ".pack");
    std::filesystem::create_directories(file.parent_path());
    const auto bytes = zk::packFile(entries);
    std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  }
  /// A child for zk::areaClip().
  static std::string child(const std::string& name, int x, int y, int width, int height, bool text = false) {
    // The text begins with a comma, so that several children can be joined with + and follow one
    // another in a list.
    return R"(,{"name":")" + name + R"(","x":)" + std::to_string(x) + R"(,"y":)" + std::to_string(y) +
           R"(,"width":)" + std::to_string(width) + R"(,"height":)" + std::to_string(height) +
           (text ? R"(,"text":true})" : R"(,"area":true})");
  }

  // Press and release fall on the same point, and one frame passes before the test looks at the
  // result.
  void tap(rt::Point at) {
    runtime.input().press(at);
    runtime.input().release(at);
    frames(1);
  }
  static rt::Rect onStage(const rt::DisplayObject& object) {
    return object.boundsIn(rt::Runtime::current().stage());
  }
  static std::size_t notices() { return trelis::App::dialog().shown().size(); }

  Ref<UIManager> layer;
  Scope scope;
};

// Compares in stage coordinates and allows 0.01 for the rounding of scaled positions.
inline void expectAt(const rt::DisplayObject& object, rt::Rect place) {
  const rt::Rect at = object.boundsIn(rt::Runtime::current().stage());
  EXPECT_NEAR(at.x, place.x, 0.01);
  EXPECT_NEAR(at.y, place.y, 0.01);
  EXPECT_NEAR(at.width, place.width, 0.01);
  EXPECT_NEAR(at.height, place.height, 0.01);
}

}  // namespace velora
