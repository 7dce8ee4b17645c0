/*
 * Checks that the camera is fitted so that given bounds fill the part of the screen left free by
 * padding and unsafe margins. Each kind of camera is built from a small template, shown upright
 * and then on its side, and judged by where two corners of the bounds land in pixels.
 */
#include "Game/Levels/CameraToBoundsFitter.h"

#include "Hostside/ContentFixture.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

using CameraFitTest = ContentTest;

TEST_F(CameraFitTest, WhatIsPlayedFillsTheFreePartOfTheScreen) {
    const struct {
        // Pieces of the template's text. The fitter's piece ends in a comma because more fields
        // follow it.
        const char *camera;
        const char *fitter;
    } kinds[] = {
        {R"("Camera": {})", ""},
        {R"("Camera": {"orthographic": false, "fieldOfView": 30})", ""},
        {R"("Camera": {"orthographic": false, "fieldOfView": 30})", R"("fitPerspectiveWithFov": false, )"},
    };
    Screen::SetUnsafeMargins({0, 0, 0, 100});
    int number = 0;
    for (const auto &[camera, fitter] : kinds) {
        SCOPED_TRACE(std::string(camera) + fitter);
        const std::string file = "View" + std::to_string(++number);
        const auto *view = Load<Template>(file, std::string(R"({"type": "Template", "object": {"children": [
            {"name": "Camera", "components": {)") + camera +
                                                    R"(}},
            {"name": "Hud", "components": {
                "Canvas": {"mode": "Camera", "camera": "Camera"},
                "CanvasScaler": {"referenceResolution": [1080, 1080], "matchMode": "Expand"},
                "CameraToBoundsFitter": {)" + fitter +
                                                    R"(
                    "canvas": ".", "canvasScaler": ".", "ltPadding": {"Top": 320, "Bottom": 300},
                    "geqPadding": {"Left": 600}}}}]}})");
        Screen::SetSize({1080, 1920});
        const SceneObject &shown = *Instantiate(view->Root());
        const Camera &eye = *shown.GetComponentInChildren<Camera>();
        CameraToBoundsFitter &fit = *shown.GetComponentInChildren<CameraToBoundsFitter>();
        const auto expectOnScreen = [&](const Vector2 &lower, const Vector2 &upper) {
            for (const auto &[corner, place] : {std::pair(Vector3(2, 3, 0), lower), {Vector3(10, 11, 0), upper}}) {
                EXPECT_NEAR(eye.WorldToScreenPoint(corner).x, place.x, 0.5f);
                EXPECT_NEAR(eye.WorldToScreenPoint(corner).y, place.y, 0.5f);
            }
        };
        // The second vector is half the size, so the bounds run from (2, 3) to (10, 11).
        fit.SetBounds({{6, 7, 0}, {4, 4, 0}});
        // Free height is 1920 less 320, 300 and the margin of 100, so 1200, from 300 to 1500. The
        // width of 1080 is the tighter limit, and a square of that side around 900 runs from 360
        // to 1440.
        expectOnScreen({0, 360}, {1080, 1440});
        Screen::SetSize({1920, 1080});
        Step();
        // Now the left padding of 600 leaves 1320 in width and the margin leaves 980 in height.
        // The square of 980 sits around x = 1260, from 770 to 1750.
        expectOnScreen({770, 0}, {1750, 980});

        // Bounds without height can't be fitted. They are reported, and the last good view stays.
        fit.SetBounds({{6, 7, 0}, {4, 0, 0}});
        EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Zero bound size")));
        expectOnScreen({770, 0}, {1750, 980});
        // Each round makes its own camera, so this one is switched off before the next.
        shown.GetTransform()->Host()->SetActive(false);
    }
}

}
