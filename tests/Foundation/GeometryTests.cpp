/*
 * Pins the conventions of the geometry types: angles in degrees, axes, edges of areas, tolerances
 * and rounding. Expected values are mostly simple enough to work out by hand, and the matrix tests
 * also check one operation against another, such as an inverse against its original. Results with
 * rounding errors go through ExpectNear, while EXPECT_EQ uses the equality of the types, which for
 * float vectors allows small differences.
 */
#include "Foundation/Geometry.h"

#include <gtest/gtest.h>

#include <climits>
#include <unordered_set>

// The vector must be three floats without padding, so that arrays of them can be copied as raw
// memory.
static_assert(std::is_trivially_copyable_v<Vector3> && sizeof(Vector3) == 12 && sizeof(Color) == 16);

// Measures the distance between the points, so the tolerance applies to all three coordinates
// together.
static void ExpectNear(const Vector3 &actual, const Vector3 &expected, float tolerance = 1e-4f) {
    EXPECT_LT(Math::Distance(actual, expected), tolerance)
        << actual.x << ", " << actual.y << ", " << actual.z << " instead of " << expected.x << ", " << expected.y
        << ", " << expected.z;
}

TEST(MathHelpers, WrapAndStep) {
    EXPECT_EQ(Math::Repeat(-1, 360), 359);
    // Going 5 along a length of 3 reaches the end and comes 2 back, to 1.
    EXPECT_EQ(Math::PingPong(5, 3), 1);
    // The shorter way leads across 360, so it is +20 and not -340.
    EXPECT_EQ(Math::DeltaAngle(350, 10), 20);
    EXPECT_EQ(Math::DeltaAngle(10, 350), -20);
    EXPECT_EQ(Math::MoveTowards(5, 0, 2), 3);
    EXPECT_EQ(Math::MoveTowards(5, 4, 2), 4);
    // A negative step moves away from the target.
    EXPECT_EQ(Math::MoveTowards(5, 6, -2), 3);
    EXPECT_EQ(Math::MoveTowardsAngle(350, 10, 5), 355);
    // The range is empty, and the answer is 0 instead of a division by zero.
    EXPECT_EQ(Math::InverseLerp(2, 2, 5), 0);
    // The share is limited to 1, so the result stays at the end.
    EXPECT_EQ(Math::Lerp(2, 4, 7), 4);
    EXPECT_TRUE(Math::Approximately(0.1f + 0.2f, 0.3f));
    EXPECT_FALSE(Math::Approximately(0.3f, 0.30001f));
}

TEST(MathHelpers, RoundingGoesToTheEvenNeighbourAndNeverOverflows) {
    struct Case {
        float value;
        int rounded;
    };
    // Halves go to the even neighbour. What an int can't hold gives INT_MIN, even a large positive
    // number or NaN. 2147483520 is the greatest float below 2^31, since floats there are 128
    // apart.
    const Case cases[] = {{0.5f, 0},
                          {1.5f, 2},
                          {2.5f, 2},
                          {-0.5f, 0},
                          {-1.5f, -2},
                          {2.51f, 3},
                          {3e9f, INT_MIN},
                          {-2147483648.0f, INT_MIN},
                          {NAN, INT_MIN},
                          {INFINITY, INT_MIN},
                          {2147483520.0f, 2147483520}};
    for (const Case &each : cases)
        EXPECT_EQ(Math::RoundToInt(each.value), each.rounded) << each.value;
}

TEST(MathHelpers, SmoothDampArrivesWithoutPassing) {
    // The second step is longer than the smoothing time of 0.3, where a plain step could shoot
    // past the target.
    for (const float deltaTime : {0.016f, 0.5f}) {
        float value = 0;
        float velocity = 0;
        for (float time = 0; time < 4; time += deltaTime) {
            // The velocity is changed by each call and must be kept for the next one.
            const float next = Math::SmoothDamp(value, 10, velocity, 0.3f, deltaTime);
            EXPECT_GE(next, value);
            EXPECT_LE(next, 10);
            value = next;
        }
        EXPECT_NEAR(value, 10, 0.01f);
    }
    // Without time passing, neither the value nor the velocity may change, and a velocity worked
    // out by dividing by the time would not be a number.
    float velocity = 0;
    EXPECT_EQ(Math::SmoothDamp(3, 10, velocity, 0.3f, 0), 3);
    EXPECT_EQ(velocity, 0);
}

TEST(Vectors, FloatsAreEqualWithinAHairAndIntsExactly) {
    EXPECT_EQ(Vector3(1, 2, 3), Vector3(1, 2, 3.000005f));
    EXPECT_NE(Vector3(1, 2, 3), Vector3(1, 2, 3.00002f));
    // In integers, the squared distance between these vectors would wrap around to 0.
    EXPECT_NE(Vector2Int(65536, 0), Vector2Int());
    // Compares x alone, since the tolerant equality of whole vectors would also accept a tiny
    // rest. Vectors this short have no direction and become zero.
    EXPECT_EQ(Vector3(0.9e-5f, 0, 0).Normalized().x, 0);
    EXPECT_EQ(Vector3(2e-5f, 0, 0).Normalized(), Vector3::Right);
}

TEST(Vectors, OperatorsMixKindsThatConvert) {
    const Vector3 position(1, 2, 3);
    // The two-dimensional vector joins in with z = 0.
    EXPECT_EQ(position + Vector2(1, 1), Vector3(2, 3, 3));
    EXPECT_EQ(Vector2(1, 1) - position, Vector3(0, -1, -3));
    EXPECT_EQ(2 * position * Vector3(1, 0, -1) / 4, Vector3(0.5f, 0, -1.5f));
    EXPECT_EQ(Vector2(Vector2Int(3, 5)) * 0.5f, Vector2(1.5f, 2.5f));
    // Division cuts towards zero, so -7 / 2 is -3, whereas FloorToInt below takes -0.5 down to -1.
    EXPECT_EQ(Vector2Int(7, -7) / 2, Vector2Int(3, -3));
    // The way is 5 long, so a step of 2.5 covers half of it.
    EXPECT_EQ(Math::MoveTowards(Vector2(0, 0), Vector2(3, 4), 2.5f), Vector2(1.5f, 2));
    EXPECT_EQ(Math::FloorToInt(Vector2(-0.5f, 1.5f)), Vector2Int(-1, 1));
    EXPECT_FLOAT_EQ(Math::Angle(Vector3::Up, Vector3::Down), 180);
    // Turning counterclockwise is positive.
    EXPECT_FLOAT_EQ(Math::SignedAngle(Vector2::Up, Vector2::Right), -90);
}

TEST(Vectors, CellsOfABoardHashApart) {
    std::unordered_set<size_t> hashes;
    for (int x = -10; x < 10; x++)
        for (int y = -10; y < 10; y++)
            for (int z = 0; z < 3; z++)
                hashes.insert(std::hash<Vector3Int>()({x, y, z}));
    // All 20 * 20 * 3 cells must differ, including those with swapped or negated coordinates.
    EXPECT_EQ(hashes.size(), 1200u);
}

TEST(Rects, LowerEdgesBelongToThemAndUpperOnesDoNot) {
    // Given as corner and size, so it covers x from 1 to 3 and y from 2 to 5. The edges at 4 and 6
    // are already outside, and a neighbour that starts at x = 4 only touches it.
    const RectInt rect(1, 2, 3, 4);
    EXPECT_TRUE(rect.Contains({1, 2}));
    EXPECT_TRUE(rect.Contains({3, 5}));
    EXPECT_FALSE(rect.Contains({4, 5}));
    EXPECT_FALSE(rect.Contains({3, 6}));
    EXPECT_TRUE(rect.Overlaps({3, 5, 9, 9}));
    EXPECT_FALSE(rect.Overlaps({4, 2, 1, 1}));
    EXPECT_EQ(rect.Center(), Vector2(2.5f, 4));

    Rect moved(0, 0, 10, 10);
    // Moving one edge keeps the opposite one in place: the right edge stays at 10, so the width
    // shrinks to 6.
    moved.SetXMin(4);
    moved.SetYMax(5);
    EXPECT_EQ(moved, Rect(4, 0, 6, 5));
}

TEST(BoundsTest, GrowToHoldWhatTheyAreGiven) {
    // Starts as a single point of no size. Unlike a rectangle, bounds include their upper edges.
    Bounds bounds{{1, 1, 1}, {}};
    bounds.Encapsulate({3, 0, 1});
    EXPECT_EQ(bounds, Bounds::MinMax({1, 0, 1}, {3, 1, 1}));
    EXPECT_TRUE(bounds.Contains({3, 1, 1}));
    EXPECT_FALSE(bounds.Contains({3, 1, 1.1f}));
    EXPECT_FALSE(bounds.Intersects({{5, 0, 1}, {1, 1, 1}}));
}

TEST(Colors, Texts) {
    struct Case {
        const char *text;
        Color32 color;
        const char *written;
    };
    // Short forms double each digit, so F80 means FF8800. The alpha is written only when the
    // colour isn't opaque.
    const Case cases[] = {
        {"#F80", {255, 136, 0}, "#FF8800"},        {"#f808", {255, 136, 0, 136}, "#FF880088"},
        {"#12ab34", {18, 171, 52}, "#12AB34"},     {"#12AB3400", {18, 171, 52, 0}, "#12AB3400"},
        {"lightblue", {173, 216, 230}, "#ADD8E6"},
    };
    for (const Case &each : cases) {
        const std::optional<Color> color = Color::TryParse(each.text);
        ASSERT_TRUE(color) << each.text;
        EXPECT_EQ(Color32(*color), each.color) << each.text;
        EXPECT_EQ(ToText(*color), each.written);
    }
    // Lengths other than 3, 4, 6 and 8 digits fail. A sign must be refused too, though common
    // number parsers would take "-12345".
    for (const char *malformed :
         {"", "#", "#12", "#12345", "#1234567", "#123456789", "#12345g", "#-12345", "123456", "Red"})
        EXPECT_FALSE(Color::TryParse(malformed)) << malformed;
    // Channels are limited to 0 and 1 first; 0.5 is 127.5 of 255 and rounds up to 80 in
    // hexadecimal.
    EXPECT_EQ(Color(2, 0.5f, -1).RgbDigits(), "FF8000");
}

TEST(Rotations, TurnTheWayTheAxesSay) {
    ExpectNear(Quaternion::Euler(0, 90, 0) * Vector3::Forward, Vector3::Right);
    ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::Forward, Vector3::Down);
    ExpectNear(Quaternion::Euler(0, 0, 90) * Vector3::Right, Vector3::Up);
    // Euler turns about z first, then about x, then about y.
    ExpectNear(Quaternion::Euler(90, 90, 90) * Vector3::Right, Vector3::Right);
    // The turn about z brings right to up, and the one about x then brings up to forward.
    ExpectNear(Quaternion::Euler(90, 0, 90) * Vector3::Right, Vector3::Forward);
    ExpectNear(Quaternion::LookRotation(Vector3::Left) * Vector3::Forward, Vector3::Left);
    ExpectNear(Quaternion::LookRotation({0, 1, 0.5f}) * Vector3::Right, Vector3::Right);
    // Straight down is parallel to the usual up direction, so the two don't determine the sideways
    // axis. Likewise, opposite vectors leave the axis between them open, and a zero direction
    // gives no turn at all.
    ExpectNear(Quaternion::LookRotation(Vector3::Down) * Vector3::Forward, Vector3::Down);
    ExpectNear(Quaternion::FromToRotation(Vector3::Up, Vector3::Down) * Vector3::Up, Vector3::Down);
    EXPECT_EQ(Quaternion::LookRotation(Vector3::Zero), Quaternion::Identity);
}

TEST(Rotations, EulerAnglesComeBack) {
    // At 90 and 270 about x, the turns about y and z share one axis, so only their combination can
    // be recovered. These cases have z = 0 and come back unchanged.
    for (const Vector3 &angles : {Vector3(0, 0, 0), Vector3(0, 0, 30), Vector3(0, 0, 270), Vector3(30, 200, 350),
                                  Vector3(300, 10, 100), Vector3(90, 40, 0), Vector3(270, 40, 0)})
        ExpectNear(Quaternion::Euler(angles).EulerAngles(), angles, 1e-3f);
    // EulerAngles may return another set of angles for the same rotation.
    const Quaternion overhead = Quaternion::Euler(120, 20, 30);
    // Compares rotations instead of angles: (120, 20, 30) is the same turn as (60, 200, 210).
    EXPECT_EQ(Quaternion::Euler(overhead.EulerAngles()), overhead);
    const Quaternion straightDown = Quaternion::Euler(90, 50, 20);
    // Looking straight down, (90, 50, 20) is the same turn as (90, 30, 0).
    EXPECT_EQ(Quaternion::Euler(straightDown.EulerAngles()), straightDown);
}

TEST(Rotations, InterpolateTheShorterWay) {
    const Quaternion from = Quaternion::Euler(0, 0, 350);
    const Quaternion to = Quaternion::Euler(0, 0, 90);
    // The way leads across 360 and is 100 long, so a quarter of it ends at 350 + 25 = 375, which
    // is 15.
    EXPECT_NEAR(Math::Angle(from, to), 100, 1e-3f);
    EXPECT_NEAR(Math::Slerp(from, to, 0.25f).EulerAngles().z, 15, 1e-3f);
    EXPECT_NEAR(Math::Lerp(from, to, 0.5f).EulerAngles().z, 40, 1e-3f);
    EXPECT_NEAR(Math::RotateTowards(from, to, 30).EulerAngles().z, 20, 1e-3f);
    // The step is longer than the way and must stop at the target.
    EXPECT_EQ(Math::RotateTowards(from, to, 200), to);
    EXPECT_EQ(from * from.Inverse(), Quaternion::Identity);
}

TEST(Matrices, ComposeInvertAndComeApart) {
    const Quaternion rotation = Quaternion::Euler(20, 130, 250);
    const Matrix4x4 parent = Matrix4x4::TRS({1, 2, 3}, rotation, {2, 3, 0.5f});
    const Matrix4x4 child = Matrix4x4::TRS({-4, 0, 1}, Quaternion::Euler(0, 0, 45), Vector3::One);
    const Vector3 point(5, -6, 7);

    // Scaling comes first, then turning, then moving. The uneven scale would reveal another order.
    ExpectNear(parent.MultiplyPoint(point), rotation * (point * Vector3(2, 3, 0.5f)) + Vector3(1, 2, 3));
    // The right factor is applied first.
    ExpectNear((parent * child).MultiplyPoint(point), parent.MultiplyPoint(child.MultiplyPoint(point)));
    ExpectNear(parent.Inverse().MultiplyPoint(parent.MultiplyPoint(point)), point);
    ExpectNear(parent.Position(), {1, 2, 3});
    ExpectNear(parent.Scale(), {2, 3, 0.5f});
    EXPECT_EQ(parent.Rotation(), rotation);

    const Matrix4x4 mirrored = Matrix4x4::TRS({}, rotation, {-2, 1, 1});
    // A matrix alone doesn't tell which axis was mirrored, since another axis with another
    // rotation gives the same one. Here the sign must go to x for the rotation to match.
    ExpectNear(mirrored.Scale(), {-2, 1, 1});
    EXPECT_EQ(mirrored.Rotation(), rotation);
    const Matrix4x4 flat = Matrix4x4::TRS({}, rotation, {1, 1, 0});
    // The z axis is squashed to nothing, so its direction must come from the other two.
    EXPECT_EQ(flat.Rotation(), rotation);
    // A flat matrix has no inverse; the result sends the point to zero instead of giving
    // infinities.
    ExpectNear(flat.Inverse().MultiplyPoint(point), Vector3::Zero);
}

TEST(Matrices, ProjectionsFillTheClipSpace) {
    const Matrix4x4 ortho = Matrix4x4::Ortho(-2, 6, 0, 4, 1, 11);
    // The near corner of the box goes to -1 on each axis and the far one to 1, with z growing
    // forwards.
    ExpectNear(ortho.MultiplyPoint({-2, 0, 1}), {-1, -1, -1});
    ExpectNear(ortho.MultiplyPoint({6, 4, 11}), {1, 1, 1});

    const Matrix4x4 perspective = Matrix4x4::Perspective(90, 2, 1, 100);
    // With 90 degrees of height, the view at distance 1 reaches 1 up and, at twice the width, 2
    // sideways. At distance 100 both are 100 times larger, which is why a perspective needs the
    // division by w.
    ExpectNear(perspective.ProjectPoint({2, 1, 1}), {1, 1, -1});
    ExpectNear(perspective.ProjectPoint({-200, -100, 100}), {-1, -1, 1});
    ExpectNear(perspective.Inverse().ProjectPoint({1, 1, -1}), {2, 1, 1});
}
