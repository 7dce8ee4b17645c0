/*
 * Opens offscreen windows and checks the size that the screen then reports.
 */
#include "Hostside/StageFixture.h"
#include "Hostside/Window/Screen.h"
#include "Hostside/Window/Window.h"

#include <gtest/gtest.h>

namespace {

using WindowTest = StageTest;

// Without a real screen, the window gets a pretended one of 1024 x 768.
TEST_F(WindowTest, AWindowThatIsTooHighForTheScreenGetsSmallerAndKeepsItsShape) {
    // 960 exceeds 768, so the height becomes 691, nine tenths of the screen, and the width 540 *
    // 691 / 960, about 389; 700 fits.
    const struct {
        Vector2Int wanted;
        bool fitsScreen;
        Vector2Int opened;
    } windows[] = {{{540, 960}, false, {540, 960}}, {{540, 960}, true, {389, 691}}, {{540, 700}, true, {540, 700}}};
    for (const auto &[wanted, fitsScreen, opened] : windows) {
        const Window window({.size = wanted, .fitsScreen = fitsScreen, .isOffscreen = true});
        EXPECT_EQ(Screen::Size(), opened);
    }
}

}
