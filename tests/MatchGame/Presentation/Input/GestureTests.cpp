/*
 * Drives the gesture classes with posted touches, pointer moves and keys, and compares what their
 * callbacks write to a shared log. The gestures get the `frames` view and the camera when
 * constructed, so input takes effect only when frames are stepped after posting it. PointOf turns
 * tile positions into screen points, and Take empties the log between the checks.
 */
#include "MatchGame/Presentation/Input/Gestures.h"

#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/UI/Views/View.h"
#include "Hostside/StageFixture.h"
#include "Hostside/Window/Input.h"

namespace MatchGame {

namespace {

// Three tiles in a row, seen from the front, and a view that updates the gestures.
struct GestureTest : StageTest {
    GestureTest() {
        camera->GetTransform()->SetPosition({0, 0, -10});
        // Without perspective, the same distance in the scene is the same distance on the screen,
        // wherever it lies.
        camera->SetOrthographic(true);
        for (int x = 0; x < 3; ++x) {
            TileView *tile = SceneObject::New("Tile")->AddComponent<TileView>();
            tile->GetTransform()->SetPosition({static_cast<float>(x), 0, 0});
            tile->gridKey = {x, 0};
        }
    }

    Vector2 PointOf(float x, float y = 0) { return camera->WorldToScreenPoint({x, y, 0}).XY(); }
    // Plays a whole touch, one frame for each event. The first point is also sent as a move, so a
    // way of one point is a touch that stays in place, and the finger lifts at the last point.
    // `way` must not be empty.
    void Touch(const std::vector<Vector2> &way) {
        Hostside::Input::PostTouch(TouchPhase::Began, way.front());
        Step();
        for (const Vector2 &point : way) {
            Hostside::Input::PostTouch(TouchPhase::Moved, point);
            Step();
        }
        Hostside::Input::PostTouch(TouchPhase::Ended, way.back());
        Step();
    }
    // Leaves the log empty, so each check sees only what came after the one before.
    std::vector<std::string> Take() { return std::exchange(log, {}); }

    Camera *camera = SceneObject::New("Camera")->AddComponent<Camera>();
    Norvex::View *frames = SceneObject::New("Frames")->AddComponent<Norvex::View>();
    std::vector<std::string> log;
};

TEST_F(GestureTest, DragsSwapAndTapsTap) {
    SwapBlocks::Options options;
    options.reqMagnitude = 20;
    options.handleTapInput = true;
    // The third tile is refused, both as the start of a gesture and as the target of a swap.
    options.predicate = [](TileView &tile) { return tile.gridKey.x != 2; };
    options.onTapDetected = [this](const DualVector2 &cells, int32_t count) {
        log.push_back("tap " + InputText(cells.vector0) + " " + std::to_string(count));
    };
    SwapBlocks gesture(
        camera, frames,
        [this](const DualVector2 &cells) { log.push_back(InputText(cells.vector0) + InputText(cells.vector1)); },
        options);
    const Vector2 first = PointOf(0), second = PointOf(1);
    const std::string right = InputText(Vector2Int(0, 0)) + InputText(Vector2Int(1, 0));
    const std::string left = InputText(Vector2Int(1, 0)) + InputText(Vector2Int(0, 0));
    const std::string tap = "tap " + InputText(Vector2Int(0, 0)) + " 1";
    const std::string pair = "tap " + InputText(Vector2Int(0, 0)) + " 2";
    const std::string letGo = "tap " + InputText(Vector2Int(0, 0)) + " 0";
    // The cases run in order on one gesture, so a selection can carry over from one to the next. A
    // drag of 20 reaches reqMagnitude and swaps; one of 19 stays a tap. A move towards no tile, or
    // towards the refused one, leaves the touch open for a later move that does swap, and a swap
    // is told once per touch.
    const struct {
        std::vector<Vector2> way;
        std::vector<std::string> told;
    } cases[] = {
        {{first, first + Vector2(20, 0)}, {right}},
        {{first, first + Vector2(20, 20)}, {right}},
        {{first, first + Vector2(19, 0)}, {tap}},
        {{first, first + Vector2(0, 40), first + Vector2(40, 0), second}, {right}},
        {{second, second + Vector2(30, 0), second - Vector2(30, 0)}, {left}},
        {{PointOf(2), second}, {}},
        // Taps come in twos: the first one selects a tile, and the next one ends the selection, or makes a pair with a
        // neighbour.
        {{first}, {tap}},
        {{first}, {letGo}},
        {{first}, {tap}},
        {{second}, {pair}},
        {{first}, {tap}},
        {{first, PointOf(0, 3)}, {letGo}},
    };
    for (const auto &[way, told] : cases) {
        Touch(way);
        EXPECT_EQ(Take(), told);
    }
    // The same drag from the first tile to the second would swap if the gesture were enabled.
    gesture.SetEnabled(false);
    Touch({first, second});
    EXPECT_EQ(Take(), std::vector<std::string>());
}

TEST_F(GestureTest, TapsAndKeys) {
    const TileTap tile(
        0, camera, frames, [this](const Vector2Int &cell) { log.push_back("tile " + InputText(cell)); },
        [this] { log.push_back("beside"); });
    const Keyboard key(KeyCode::Space, frames, [this](bool isDown) { log.push_back(isDown ? "down" : "up"); });
    Touch({PointOf(1)});
    Touch({PointOf(1, 3)});
    // The key is held for two frames but reported once, and likewise its release.
    Hostside::Input::PostKey(KeyCode::Space, true);
    Step(2);
    Hostside::Input::PostKey(KeyCode::Space, false);
    Step(2);
    EXPECT_EQ(Take(), (std::vector<std::string>{"tile " + InputText(Vector2Int(1, 0)), "beside", "down", "up"}));
}

// A TileTap for button 1 ignores the touch on the first tile. The mouse button over the third tile
// is reported though its release is never posted.
TEST_F(GestureTest, AnotherButtonIsNoFinger) {
    const TileTap tile(1, camera, frames, [this](const Vector2Int &cell) { log.push_back(InputText(cell)); });
    Touch({PointOf(0)});
    Hostside::Input::PostPointer(PointOf(2));
    Hostside::Input::PostKey(KeyCode::Mouse1, true);
    Step(2);
    EXPECT_EQ(Take(), std::vector{InputText(Vector2Int(2, 0))});
}

TEST_F(GestureTest, DoubleTapsAndHovering) {
    const auto writes = [this](std::string what) {
        // The inner lambda copies `what`, since it is called long after this call has returned and
        // its parameter is gone.
        return [this, what](const Vector2Int &cell) { log.push_back(what + InputText(cell)); };
    };
    const DoubleTileTap twice(0, 300, camera, frames, writes("twice "));
    // The clock advances between press and release, so `milliseconds` is the time from the
    // previous release to this one.
    const auto tapAfter = [&](float x, int64_t milliseconds) {
        Hostside::Input::PostTouch(TouchPhase::Began, PointOf(x));
        FrameLoop::Current().Step(TimeSpan::FromMilliseconds(1));
        clock.Advance(TimeSpan::FromMilliseconds(milliseconds));
        Hostside::Input::PostTouch(TouchPhase::Ended, PointOf(x));
        FrameLoop::Current().Step(TimeSpan::FromMilliseconds(1));
    };
    const struct {
        float x;
        int64_t after;
        // A gap of 300 still makes a double tap and 301 does not. A completed pair is used up, so
        // the third tap starts anew, and a quick tap on another tile only begins a pair there.
        bool isDouble;
    } taps[] = {{0, 0, false}, {0, 300, true}, {0, 10, false}, {0, 301, false}, {1, 10, false}, {1, 10, true}};
    for (const auto &[x, after, isDouble] : taps) {
        tapAfter(x, after);
        EXPECT_EQ(Take().size(), isDouble ? 1u : 0u) << x << " after " << after;
    }

    const TileHover hover(camera, frames, writes("over "));
    // Moving within a tile tells nothing new. Leaving to 9, where there is no tile, and coming
    // back to the first one tells nothing either, so only the third tile adds a second entry.
    for (const float x : {0.0f, 0.1f, 9.0f, 0.0f, 2.0f}) {
        Hostside::Input::PostPointer(PointOf(x));
        Step();
    }
    EXPECT_EQ(Take(),
              (std::vector<std::string>{"over " + InputText(Vector2Int(0, 0)), "over " + InputText(Vector2Int(2, 0))}));
}

}

}
