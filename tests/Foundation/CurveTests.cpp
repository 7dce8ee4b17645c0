/*
 * Checks curves and gradients, which give a value for a time by blending between keys. The keys
 * here are written as time, value, slope before and slope after. The tests go from plain curves to
 * steps, times outside the keys, curves with too few keys and changes of the keys, and end with
 * gradients.
 */
#include "Foundation/Curve.h"

#include "Foundation/Errors.h"

#include <gtest/gtest.h>

TEST(Curves, GoThroughTheirKeysWithTheirSlopes) {
    const AnimationCurve ease = AnimationCurve::EaseInOut(0, 0, 2, 4);
    EXPECT_EQ(ease.Evaluate(1), 2);
    // A quarter of the way, the smooth step is 3 * 0.0625 - 2 * 0.015625 = 0.15625, and 4 times
    // that is 0.625.
    EXPECT_EQ(ease.Evaluate(0.5f), 0.625f);
    const AnimationCurve line = AnimationCurve::Linear(1, 10, 3, 20);
    EXPECT_FLOAT_EQ(line.Evaluate(1.5f), 12.5f);
    // The keys are given out of order. The slope before the key at 1 differs from the one after it.
    const AnimationCurve peak({{2, 0, -1, 0}, {0, 0, 0, 1}, {1, 1, 1, -1}});
    // Both slopes of this stretch are 1, the same as its rise, so it is a straight line. The next
    // one falls with -1.
    EXPECT_FLOAT_EQ(peak.Evaluate(0.25f), 0.25f);
    EXPECT_FLOAT_EQ(peak.Evaluate(1.25f), 0.75f);
    EXPECT_EQ(peak.EndTime(), 2);
}

TEST(Curves, InfiniteTangentsHoldUntilTheNextKey) {
    // One infinite slope is enough to make a step, whether it leaves the first key of a stretch or
    // enters the last.
    const AnimationCurve steps({{0, 1, 0, Math::Infinity}, {1, 2, 0, 0}, {2, 3, Math::Infinity, 0}});
    EXPECT_EQ(steps.Evaluate(0.999f), 1);
    EXPECT_EQ(steps.Evaluate(1), 2);
    EXPECT_EQ(steps.Evaluate(1.5f), 2);
    EXPECT_EQ(steps.Evaluate(2), 3);
}

TEST(Curves, GoOnBeyondTheirEndsAsTheyAreTold) {
    struct Case {
        CurveWrap wrap;
        float before;
        float atEnd;
        float after;
    };
    // The line rises by 5 per unit from time 1 to 3. Loop moves 0.5 to 2.5, giving 17.5, and 3.5
    // to 1.5, giving 12.5; PingPong mirrors them to 1.5 and 2.5. At time 3 itself, Loop must still
    // give 20 and not start over at 10.
    for (const Case &each : {Case{CurveWrap::Clamp, 10, 20, 20}, Case{CurveWrap::Loop, 17.5f, 20, 12.5f},
                             Case{CurveWrap::PingPong, 12.5f, 20, 17.5f}}) {
        AnimationCurve curve = AnimationCurve::Linear(1, 10, 3, 20);
        curve.SetPreWrap(each.wrap);
        curve.SetPostWrap(each.wrap);
        EXPECT_FLOAT_EQ(curve.Evaluate(0.5f), each.before);
        EXPECT_FLOAT_EQ(curve.Evaluate(3), each.atEnd);
        EXPECT_FLOAT_EQ(curve.Evaluate(3.5f), each.after);
    }
}

TEST(Curves, DegenerateOnesStillAnswer) {
    EXPECT_TRUE(AnimationCurve().IsEmpty());
    EXPECT_EQ(AnimationCurve().Evaluate(1), 0);
    EXPECT_THROW(AnimationCurve().EndTime(), InvalidOperationError);

    // The keys span no time, so looping has no length to divide by.
    AnimationCurve single({{1, 5}});
    single.SetPostWrap(CurveWrap::Loop);
    EXPECT_EQ(single.Evaluate(3), 5);
    // Two keys at one time make a jump.
    const AnimationCurve jump({{0, 0}, {1, 0}, {1, 7}, {2, 7}});
    EXPECT_EQ(jump.Evaluate(0.999f), 0);
    // At the time of the jump, the later key counts.
    EXPECT_EQ(jump.Evaluate(1), 7);
    EXPECT_EQ(jump.Evaluate(NAN), 0);
}

TEST(Curves, KeysCanBeChanged) {
    AnimationCurve curve = AnimationCurve::EaseInOut(0, 0, 2, 2);
    EXPECT_EQ(curve.AddKey({1, 3}), 1u);
    // A key at a time already taken replaces the old one and keeps the index 1.
    EXPECT_EQ(curve.AddKey({1, 4}), 1u);
    EXPECT_EQ(curve.Keys().size(), 3u);
    for (size_t i = 0; i < 3; i++)
        curve.SmoothTangents(i);
    // The value 4 of the second key proves the replacement. Its neighbours lie at slopes of 4 and
    // -2, and its own slope is their mean, 1.
    EXPECT_EQ(curve.Keys()[0].outTangent, 4);
    EXPECT_EQ(curve.Keys()[1].inTangent, 1);
    EXPECT_EQ(curve.Keys()[2].inTangent, -2);
    curve.RemoveKey(1);
    EXPECT_EQ(curve.Keys().size(), 2u);
    EXPECT_THROW(curve.RemoveKey(2), OutOfRangeError);
}

TEST(Gradients, BlendColourAndAlphaEachByItsOwnKeys) {
    // The keys are out of order. At 0.75 the colour is halfway between its keys, while the alpha
    // has gone three quarters from 1 to 0.
    const Gradient gradient({{1, Color::Blue}, {0.5f, Color::Red}}, {{0, 1}, {1, 0}});
    EXPECT_EQ(gradient.Evaluate(0), Color::Red);
    EXPECT_EQ(gradient.Evaluate(0.75f), Color(0.5f, 0, 0.5f, 0.25f));
    EXPECT_EQ(gradient.Evaluate(2), Color::Blue.WithAlpha(0));
    EXPECT_EQ(Gradient().Evaluate(0.5f), Color::White);
}
