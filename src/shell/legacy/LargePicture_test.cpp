/*
 * Shows pictures of three shapes for a small one in three places, and checks that the large one
 * keeps clear of it, stays whole on the stage and is more than 90 wide.
 */
#include "shell/legacy/LargePicture.h"

#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"

namespace velora {
namespace {

TEST(LargePicture, LeavesTheSmallOneAndItsButtonsFree) {
  rt::TestRuntime test;
  rt::Stage& stage = test.runtime.stage();
  const rt::Rect whole{0, 0, stage.stageWidth(), stage.stageHeight()};
  for (const rt::Rect& small : {rt::Rect{60, 90, 100, 142}, {350, 160, 100, 142}, {640, 300, 100, 142}}) {
    for (const rt::Point size : {rt::Point{200, 100}, {640, 960}, {2000, 300}}) {
      LargePicture large;
      large.show(stage, rt::PictureData::create(size.x, size.y), small);
      // show() adds its container last, so the stage's back child is the large picture.
      const rt::Rect place = stage.children().back()->boundsIn(stage);
      EXPECT_TRUE(place.intersect(small).empty()) << small.x << " " << size.x;
      EXPECT_EQ(place.intersect(whole), place);
      EXPECT_GT(place.width, 90);
    }
  }
}

}  // namespace
}  // namespace velora
