#pragma once

#include "Engine/UI/Desktop/DesktopList.h"
#include "Engine/UI/PieceFixture.h"
#include "Foundation/Preferences.h"

#include <gmock/gmock.h>

namespace Norvex {

// Provides the templates in "ui/desktop", and simulates a mouse and keyboard.
class DesktopTest : public PieceTest {
protected:
    DesktopTest() {
        UseContent("ui/desktop");
        const std::filesystem::path settings = std::filesystem::path(testing::TempDir()) / "desktop-settings";
        std::filesystem::remove_all(settings);
        Preferences::SetCurrentFolder(settings);
    }

    // A point in a row, counted from the top of the view, at this distance from the left.
    static Vector2 RowPoint(const DesktopList &list, float row, float left = 60) {
        const Vector3 corner = static_cast<const RectTransform *>(list.GetTransform())->WorldCorners()[1];
        return {corner.x + left, corner.y - 1 - 24 * (row + 0.5f)};
    }
    void Click(const Vector2 &place, KeyCode held = KeyCode::None) {
        if (held != KeyCode::None)
            Input::PostKey(held, true);
        Tap(place);
        if (held != KeyCode::None)
            Input::PostKey(held, false);
        Step();
    }
    void Press(KeyCode key) {
        Input::PostKey(key, true);
        Input::PostKey(key, false);
        Step(2);
    }
};

}
