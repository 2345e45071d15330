/*
 * Checks the crop frame's arithmetic on a picture of 1200 × 860 that is shown at half size. Each
 * test starts from a centred frame at zoom 1 and then moves or resizes it step by step. What
 * part() returns is compared in the picture's units, of which two make one unit of the stage.
 */
#include "features/profile/CropFrame.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

/// Over a photograph of 600 × 430 that is shown at half its size.
CropFrame frame() {
  CropFrame made;
  made.photo = {100, 25, 600, 430};
  made.photoScale = 0.5;
  made.centre();
  return made;
}
void expectPart(const CropFrame& frame, rt::Rect part) {
  const rt::Rect found = frame.part();
  EXPECT_NEAR(found.x, part.x, 1e-9);
  EXPECT_NEAR(found.y, part.y, 1e-9);
  EXPECT_NEAR(found.width, part.width, 1e-9);
  EXPECT_NEAR(found.height, part.height, 1e-9);
}

TEST(CropFrame, CutsThePartUnderItsWindow) {
  CropFrame crop = frame();
  EXPECT_EQ(crop.bounds(), (rt::Rect{298, 103, 204, 274}));
  expectPart(crop, {450, 210, 300, 440});
  // Both places lie beyond the limits: x stops at 73 and y at 208, so the window touches the left
  // and the lower edge.
  crop.dragTo({-500, 900});
  expectPart(crop, {0, 420, 300, 440});
  crop.dragTo({900, -500});
  expectPart(crop, {900, 0, 300, 440});
}

TEST(CropFrame, IsTakenByItsCornerOrMoved) {
  const CropFrame crop = frame();
  EXPECT_TRUE(crop.hitInCorner({173, 243}));
  EXPECT_FALSE(crop.hitInCorner({171, 250}));
  EXPECT_FALSE(crop.hitInCorner({180, 241}));
  CropFrame small = frame();
  small.photoScale = 0.1;
  small.setZoom(0.2);
  // The frame is 84 × 98 here and its corner starts at 52, 66, so 53, 67 is just inside.
  EXPECT_TRUE(small.hitInCorner({small.width() - 31, small.height() - 31}));
}

TEST(CropFrame, GrowsUpToThePhotosEdgesAndShrinksToItsPixels) {
  CropFrame crop = frame();
  crop.setZoom(9);  // 325 and 325 units are left below and at the right of the window's corner
  expectPart(crop, {450, 210, 650 * 150 / 220.0, 650});
  crop.setZoom(0.1);
  EXPECT_EQ(crop.zoom, 0.5) << "no finer than the picture's own pixels";
  // At zoom 0.5 x stops at 598. That leaves 75 units for the window's width, and 75 / 150 keeps
  // the zoom at 0.5.
  crop.dragTo({700, 25});
  crop.setZoom(9);
  EXPECT_NEAR(crop.part().right(), 1200, 1e-9) << "now the right edge is nearer";

  crop = frame();
  crop.scaleTo({crop.x + 254 - 25, 200});
  EXPECT_NEAR(crop.width(), 254, 1e-9) << "its edge goes with the pointer";
  crop.scaleTo({60, 200});
  EXPECT_NEAR(crop.width(), 254, 1e-9) << "the pointer is not on the photograph any more";

  crop.photoScale = 0.1;
  crop.setZoom(0);
  EXPECT_EQ(crop.zoom, 0.2);
  // Unlike setZoom(), shrink() passes kSmallestZoom and stops at photoScale.
  crop.shrink(0.05);
  EXPECT_NEAR(crop.zoom, 0.15, 1e-9);
  crop.shrink(1);
  EXPECT_EQ(crop.zoom, 0.1);
}

TEST(CropFrame, MovesByKeysToTheEdges) {
  CropFrame crop = frame();
  // More steps than the way needs: x stops at 522, one short of its limit, which puts the part's
  // right side at 1198.
  for (int i = 0; i < 200; ++i) crop.moveBy(2, 0), crop.moveBy(0, 2);
  EXPECT_NEAR(crop.part().right(), 1200 - 2, 2);
  EXPECT_LE(crop.part().right(), 1200);
  EXPECT_LE(crop.part().bottom(), 860);
  for (int i = 0; i < 300; ++i) crop.moveBy(-2, 0), crop.moveBy(0, -2);
  expectPart(crop, {0, 0, 300, 440});
}

}  // namespace
}  // namespace velora
