/*
 * Posts input events and checks the state that each frame makes of them. Posting changes nothing
 * that can be queried until the next Step. An event that would hide an earlier one of the same
 * frame waits for a later frame, so a quick tap or key press is seen with both its beginning and
 * its end. Events behind a waiting one keep their place.
 */
#include "Hostside/StageFixture.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"

using testing::ElementsAre;

namespace {

class InputTest : public StageTest {
protected:
    // Steps one frame and returns its touches.
    std::vector<std::pair<int, TouchPhase>> NextTouches() {
        Step();
        std::vector<std::pair<int, TouchPhase>> phases;
        for (const Touch &touch : Input::Touches())
            phases.emplace_back(touch.fingerId, touch.phase);
        return phases;
    }
};

TEST_F(InputTest, NoTapIsTooFast) {
    for (int tap = 0; tap < 2; ++tap) {
        Input::PostTouch(TouchPhase::Began, {10, 10});
        Input::PostTouch(TouchPhase::Moved, {12, 10});
        Input::PostTouch(TouchPhase::Ended, {15, 10});
    }
    EXPECT_TRUE(Input::Touches().empty());
    for (int tap = 0; tap < 2; ++tap) {
        // Each tap takes two frames. The first stops before the move, at (10, 10); the second
        // joins the move and the end, so its delta is 15 - 10 = 5.
        EXPECT_THAT(NextTouches(), ElementsAre(std::pair(0, TouchPhase::Began)));
        EXPECT_EQ(Input::Touches()[0].position, Vector2(10, 10));
        EXPECT_EQ(Input::PointerPosition(), Vector2(10, 10));
        EXPECT_THAT(NextTouches(), ElementsAre(std::pair(0, TouchPhase::Ended)));
        EXPECT_EQ(Input::Touches()[0].deltaPosition, Vector2(5, 0));
    }
    EXPECT_THAT(NextTouches(), ElementsAre());
}

TEST_F(InputTest, FollowsSeveralFingers) {
    Input::PostTouch(TouchPhase::Began, {10, 10});
    // The last argument is the finger, which is 0 where it is left out.
    Input::PostTouch(TouchPhase::Began, {50, 50}, 1);
    EXPECT_THAT(NextTouches(), ElementsAre(std::pair(0, TouchPhase::Began), std::pair(1, TouchPhase::Began)));
    Input::PostTouch(TouchPhase::Moved, {60, 50}, 1);
    // A finger that is down without an event in this frame is listed as Stationary.
    EXPECT_THAT(NextTouches(), ElementsAre(std::pair(0, TouchPhase::Stationary), std::pair(1, TouchPhase::Moved)));
    Input::PostTouch(TouchPhase::Ended, {10, 10});
    // The release cancels the fingers that are still down, one frame after finger 0 has ended by
    // itself.
    Input::PostRelease();
    EXPECT_THAT(NextTouches(), ElementsAre(std::pair(0, TouchPhase::Ended), std::pair(1, TouchPhase::Stationary)));
    EXPECT_THAT(NextTouches(), ElementsAre(std::pair(1, TouchPhase::Canceled)));
    EXPECT_THAT(NextTouches(), ElementsAre());
}

TEST_F(InputTest, WithoutMultiTouchOnlyTheFirstFingerCounts) {
    Input::SetMultiTouchEnabled(false);
    Input::PostTouch(TouchPhase::Began, {1, 1}, 0);
    Input::PostTouch(TouchPhase::Began, {9, 9}, 1);
    Step();
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::PointerPosition(), Vector2(1, 1));
    Input::PostTouch(TouchPhase::Ended, {1, 1}, 0);
    Input::PostTouch(TouchPhase::Moved, {8, 8}, 1);
    // The first frame ends finger 0, the second is empty: finger 1 doesn't take over, although it
    // is still down.
    Step(2);
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, KeysGoDownAndUpOnce) {
    Input::PostKey(KeyCode::Escape, true);
    // A repeated press isn't a new one, so nothing goes down in the second frame. The release
    // waits for that frame, and the text behind it comes along.
    Input::PostKey(KeyCode::Escape, true);
    Input::PostKey(KeyCode::Escape, false);
    Input::PostText("ä");
    Step();
    EXPECT_TRUE(Input::WentDown(KeyCode(27)) && Input::IsHeld(KeyCode::Escape) && !Input::WentUp(KeyCode::Escape));
    Step();
    EXPECT_TRUE(!Input::AnyWentDown() && !Input::IsHeld(KeyCode::Escape) && Input::WentUp(KeyCode::Escape));
    EXPECT_EQ(Input::TypedText(), "ä");
    Step();
    EXPECT_FALSE(Input::WentUp(KeyCode::Escape));
    EXPECT_EQ(Input::TypedText(), "");
}

TEST_F(InputTest, ControlCountsAsItWasForWhatCameJustBefore) {
    const auto touch = [](TouchPhase phase) { return [phase] { Input::PostTouch(phase, {1, 1}); }; };
    const auto isTouched = [] { return !Input::Touches().empty(); };
    // Each case posts an input and tells whether it has arrived. The touch has to begin before the
    // case that ends it.
    const std::pair<std::function<void()>, std::function<bool()>> cases[] = {
        {[] { Input::PostKey(KeyCode('s'), true); }, [] { return Input::WentDown(KeyCode('s')); }},
        {touch(TouchPhase::Began), isTouched},
        {touch(TouchPhase::Ended), isTouched},
        {[] { Input::PostScroll({0, 1}); }, [] { return Input::ScrollDelta().y == 1; }}};
    const auto expectBefore = [this](const auto &input, bool isHeld) {
        Input::PostKey(KeyCode::LeftControl, isHeld);
        Step();
        input.first();
        // Control changes right after the input, so the input must be seen with Control as it was,
        // and the change only a frame later.
        Input::PostKey(KeyCode::LeftControl, !isHeld);
        Step();
        EXPECT_TRUE(input.second() && Input::IsHeld(KeyCode::LeftControl) == isHeld);
        Step();
        EXPECT_EQ(Input::IsHeld(KeyCode::LeftControl), !isHeld);
    };
    for (const auto &input : cases)
        expectBefore(input, true);
    // The key 's' is left out, as it has been held since the first round and can't go down again.
    for (const auto &input : std::span(cases).subspan(1))
        expectBefore(input, false);
}

TEST_F(InputTest, WhoeverTakesAKeyIsTheLastToSeeIt) {
    Input::PostKey(KeyCode::Escape, true);
    Step();
    EXPECT_TRUE(Input::Take(KeyCode::Escape));
    EXPECT_FALSE(Input::Take(KeyCode::Escape) || Input::WentDown(KeyCode::Escape));
    // Taking a key uses up its press, but not the fact that it is held.
    EXPECT_TRUE(Input::IsHeld(KeyCode::Escape));
}

TEST_F(InputTest, ScreenLeavesOutUnsafeMargins) {
    Screen::SetSize({100, 200});
    Screen::SetUnsafeMargins({0, 10, 0, 30});
    // The height is 200 - 10 - 30 = 160, and the area begins at 10.
    EXPECT_EQ(Screen::SafeArea(), Rect(0, 10, 100, 160));
}

}
