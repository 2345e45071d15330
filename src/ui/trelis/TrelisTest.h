/*
 * Gives each test a new fixture whose constructor fits the stage to 800 × 480, starts the App and
 * caches one picture as a skin. Taps and drags go into the runtime's input and are followed by
 * frames, in which components lay themselves out and answer. Cell holds a block so that there is
 * something in it to touch.
 */
#pragma once

// For tests: the component framework on a stage, with a skin and a finger.

#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"
#include "runtime/display/Shape.h"
#include "ui/trelis/App.h"
#include "ui/trelis/AssetManager.h"
#include "ui/trelis/Component.h"

namespace velora::trelis {

inline Ref<rt::Shape> block(double width, double height) {
  auto shape = make<rt::Shape>();
  shape->rect({0, 0, width, height}, {});
  return shape;
}

struct Cell : Box {
  void createChildren() override { add(block(100, 100)); }
};

class TrelisTest : public testing::Test, protected rt::TestRuntime {
 protected:
  TrelisTest() {
    runtime.stage().fit(800, 480);
    App::init();
    skin("skin", 40, 40);  // two frames of 40 × 20
  }
  static void skin(const std::string& name, int width, int height) {
    App::asset().cacheBitmapData(name, rt::PictureData::create(width, height, 0xFF336699, 1));
  }
  void click(rt::Point at) {
    runtime.input().press(at);
    runtime.input().release(at);
    frames(1);
  }
  void click(const rt::DisplayObject& object) { click(object.toStage(object.localBounds().centre())); }
  // Stops halfway with a frame after each step, so a move is seen before the release.
  void drag(rt::Point from, rt::Point to) {
    runtime.input().press(from);
    frames(1);
    runtime.input().move({(from.x + to.x) / 2, (from.y + to.y) / 2});
    frames(1);
    runtime.input().move(to);
    frames(1);
    runtime.input().release(to);
    frames(1);
  }
  Scope scope;
};

}  // namespace velora::trelis
