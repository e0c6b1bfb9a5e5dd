/*
 * Paints the scene once in one go and once tile by tile through a shifted view, then counts the
 * pixels that differ.
 */
#include "Scene.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

// Set QUELLFORM_PICTURES to a folder to look at the picture.
TEST(Scene, LooksTheSameInPartsAndThroughViews) {
    Scene scene;
    YBitmap whole(Scene::kWidth, Scene::kHeight, YBitmap::Kind::System);
    YDrawerToYBitmap drawer(whole);
    scene.Paint(drawer);
    if (const char* folder = std::getenv("QUELLFORM_PICTURES")) {
        std::filesystem::create_directories(folder);
        whole.SavePNGFile(YString(folder) + u"/scene.png");
    }

    // A window repaints piece by piece; no seams may show.
    YBitmap pieces(Scene::kWidth + 7, Scene::kHeight + 3, YBitmap::Kind::System);
    YDrawerToYBitmap piecesDrawer(pieces);
    YDrawer view(piecesDrawer, {7, 3});
    constexpr int kPiece = 90;
    // The tiles fit exactly, 10 across and 8 down, so the scene is painted 80 times. The clip is
    // given in the coordinates of the view, and the comparison adds its shift of 7 and 3 again.
    for (int y = 0; y < Scene::kHeight; y += kPiece)
        for (int x = 0; x < Scene::kWidth; x += kPiece) {
            view.SetClipRect(YRect::At({x, y}, kPiece, kPiece));
            scene.Paint(view);
        }
    int different = 0;
    for (int y = 0; y < Scene::kHeight; y++)
        for (int x = 0; x < Scene::kWidth; x++)
            different += whole.GetRow(y)[x] != pieces.GetRow(y + 3)[x + 7];
    EXPECT_EQ(different, 0);
}
