/*
 * Checks the spline that the map's routes are drawn with and what is built on it: lookup by
 * distance, followers that travel along it, the timeline that plays them, and the road mesh. The
 * route tests write their layout as JSON, instantiate it and step time; at speed 1 a follower
 * covers one unit a second, or 60 frames. Path and mesh are checked directly, without a scene.
 */
#include "Game/Map/Routes/EasyRoad.h"
#include "Game/Map/Routes/TimeLineController.h"
#include "Hostside/ContentFixture.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

namespace Pallisk::EditorTools {
namespace {

using enum SplinePath2D::AnchorStatus;
using enum SplinePath2D::AnchorType;
using testing::ElementsAre;

// Looks at x and y alone, so it takes two- and three-dimensional points alike.
MATCHER_P2(IsAbout, x, y, "") { return std::abs(arg.x - x) < 0.02f && std::abs(arg.y - y) < 0.02f; }

TEST(SplinePathTest, ControlsFollowTheStatusOfTheirAnchor) {
    SplinePath2D path({}, CORNER, LandingPad);
    path.AddSegment({1, 4}, AUTO, Dot);
    // Segments count from 0, and a new path already has one, which ends at (1, 0). The CORNER
    // start keeps its control point on the anchor, while the AUTO end puts its own halfway back,
    // at (1, 2).
    EXPECT_THAT(*path.GetPointsInSegment(1), ElementsAre(IsAbout(1, 0), IsAbout(1, 0), IsAbout(1, 2), IsAbout(1, 4)));
    EXPECT_FALSE(path.GetPointsInSegment(2));

    // The anchor where the new segment begins is AUTO, so the route bends smoothly there.
    path.AddSegment({5, 4}, FREE, Button);
    // Point 6 is the anchor (1, 4), and 5 and 7 are its controls. Both neighbours are 4 away, so
    // each control lies 2 out along the diagonal between the two directions, which is 1.414 on
    // each axis.
    EXPECT_THAT(path[5], IsAbout(1 - 1.414f, 4 - 1.414f));
    EXPECT_THAT(path[7], IsAbout(1 + 1.414f, 4 + 1.414f));
    // With true as the last argument the controls stay where they are; with false they fall onto
    // the anchor.
    path.SetAnchorStatus(6, CORNER, true);
    EXPECT_NE(path[5], path[6]);
    path.SetAnchorStatus(6, CORNER, false);
    EXPECT_THAT((std::array{path[5], path[7]}), testing::Each(IsAbout(1, 4)));

    // The new anchor takes index 6 and its controls go halfway to the neighbours: from y = 1 down
    // to 0.5 towards (1, 0), and up to 2.5 towards (1, 4).
    path.SplitSegment({1, 1}, 1, LOCK, InvisibleDot);
    EXPECT_THAT((std::array{path[5], path[6], path[7]}),
                ElementsAre(IsAbout(1, 0.5f), IsAbout(1, 1), IsAbout(1, 2.5f)));
    EXPECT_THAT(path.anchorTypes, ElementsAre(LandingPad, LandingPad, InvisibleDot, Dot, Button));
    // Five anchors make four segments, 0 to 3, so 4 is the first index out of range.
    EXPECT_THROW(path.SplitSegment({}, 4, AUTO, Dot), OutOfRangeError);
}

// A straight route of four segments, from (10, 5) to (18, 5) in the world.
class RouteTest : public ContentTest {
protected:
    // The text is placed inside the braces of the ship's components, so it must be a list of JSON
    // members; an empty one gives a bare ship. The control points coincide with their anchors,
    // which keeps the route straight.
    SceneObject &Make(const std::string &components) {
        Write("Flight", R"({"type": "MapLayoutAirshipData", "Speed": 1, "Offset": [0, 1]})");
        return *Instantiate(
            Load<Template>("Route",
                           R"({"type": "Template", "object": {"children": [{"name": "Way", "position": [10, 5, 0],
            "components": {"EasySplinePath2D": {"spacing": 0.01, "path": {"anchorTypes": ["LandingPad", "Dot"],
                "points": [[0,0], [0,0], [2,0], [2,0], [2,0], [4,0], [4,0], [4,0], [6,0], [6,0], [6,0], [8,0], [8,0]]}}}},
            {"name": "Ship", "components": {)" +
                               components + "}}]}}")
                ->Root());
    }
    // The text in others follows the closing brace of the follower, so it has to begin with a
    // comma. The one step lets the follower take its place on the route.
    template <typename T>
    T &MakeFollower(const std::string &name, const std::string &others = "") {
        SceneObject &made = Make('"' + name + R"(": {"Spline2D": "Way", "AirshipMovementData": "Flight",
            "m_defaultAirshipSceneObject": ".", "UseDefaultAirshipSceneObject": true})" +
                                 others);
        Step();
        return *made.GetComponentInChildren<T>();
    }
};

TEST_F(RouteTest, PlacesLieAtTheirDistance) {
    EasySplinePath2D &route = *Make("").GetComponentInChildren<EasySplinePath2D>();
    EXPECT_NEAR(route.GetLenght(), 8, 0.02);
    EXPECT_THAT(route.GetPointByDistance(3, false, Space::World), IsAbout(13, 5));
    // An open route stops at its end, so 20 gives the point at 8. With true the distance wraps:
    // two and a half laps end at half the route, at 4. A percentage wraps even with false: 1.25
    // becomes 0.25, at 2.
    EXPECT_THAT(route.GetPointByDistance(20, false, Space::Local), IsAbout(8, 0));
    EXPECT_THAT(route.GetPointByDistance(2.5f * route.GetLenght(), true, Space::Local), IsAbout(4, 0));
    EXPECT_THAT(route.GetPointByPercent(1.25f, false, Space::Local), IsAbout(2, 0));

    // Without autoUpdate the samples stay as they were and the length remains 8. The flag makes
    // the next lookup sample again; the new anchor, given in world coordinates, is then found at
    // 20 - 10 = 10 locally.
    route.autoUpdate = false;
    route.AddSegment({20, 5}, CORNER, Dot);
    EXPECT_NEAR(route.GetLenght(), 8, 0.02);
    route.shouldSetUp = true;
    EXPECT_THAT(route.GetPointByPercent(1, false, Space::Local), IsAbout(10, 0));

    // A spacing of 0 can't yield samples at a distance, and lookups then answer with the start of
    // the route.
    route.spacing = 0;
    route.SetUp();
    EXPECT_THAT(route.GetPointByDistance(1, true, Space::World), IsAbout(10, 5));
}

TEST_F(RouteTest, AFollowerStepsAndBeginsTheNextLap) {
    FollowPath &follower = MakeFollower<FollowPath>("FollowPath");
    EXPECT_THAT(follower.GetTransform()->Position(), IsAbout(10, 6));
    EXPECT_THAT(follower.ButtonsPositions().at(0), IsAbout(14, 5));

    follower.MoveOneStepForward();
    // One step is a quarter of the route, 2 units or 120 frames; the other ten are slack. The step
    // back takes effect at once, without a frame.
    Step(130);
    EXPECT_EQ(follower.CurrentPoint, 1);
    EXPECT_FLOAT_EQ(follower.Progress, 0.25f);
    follower.MoveOneStepBackward();
    EXPECT_THAT(follower.GetTransform()->Position(), IsAbout(10, 6));

    follower.StartMovement();
    // Three steps of two seconds cover 6 units and reach point 3. Two more pass the end at 8, and
    // the new lap begins at the start itself: the surplus isn't carried over to (12, 6).
    Step(3, TimeSpan::FromSeconds(2));
    EXPECT_EQ(follower.CurrentPoint, 3);
    Step(2, TimeSpan::FromSeconds(2));
    EXPECT_THAT(follower.GetTransform()->Position(), IsAbout(10, 6));
}

TEST_F(RouteTest, ADynamicPathGrowsAheadOfItsFollower) {
    DynamicPath &follower = MakeFollower<DynamicPath>("DynamicPath");
    // The template has four segments; two have been added ahead before any movement, and two more
    // come during eight seconds of travel.
    EXPECT_EQ(follower.Spline2D->path.SegmentCount(), 6);
    follower.StartMovement();
    Step(8, TimeSpan::FromSeconds(1));
    EXPECT_EQ(follower.Spline2D->path.SegmentCount(), 8);
}

TEST_F(RouteTest, TheTimeLinePlaysAndPauses) {
    auto &ship = MakeFollower<AirshipMovementController>("AirshipMovementController", R"(, "Label": {}, "Slider": {},
        "TimeLineController": {"AirshipMovementController": ".", "m_timeLineSlider": ".", "m_playButtonText": "."})");
    TimeLineController &timeLine = *ship.GetComponent<TimeLineController>();
    timeLine.OnPlayButtonClick();
    EXPECT_EQ(ship.GetComponent<Label>()->Text(), "PAUSE");
    Step(120);
    timeLine.OnPlayButtonClick();
    // These 60 frames pass while paused. The slider must still show the first 120: 2 of 8 units,
    // or 0.25.
    Step(60);
    EXPECT_EQ(ship.GetComponent<Label>()->Text(), "PLAY");
    EXPECT_NEAR(ship.GetComponent<Slider>()->Value(), 0.25, 0.01);
    EXPECT_THAT(ship.GetTransform()->Position(), IsAbout(12, 6));
    TakeErrors(); // There are no fonts in this folder.
}

TEST_F(RouteTest, TheRoadIsAStripAlongTheSamples) {
    const std::array<Vector2, 3> samples{{{0, 0}, {1, 0}, {1, 1}}};
    const Owned<Mesh> open = EasyRoad::CreateMesh(samples, false, 2), closed = EasyRoad::CreateMesh(samples, true, 2);
    // Each sample gives a left and a right vertex, 1 away from it. At the bend the two directions
    // are averaged, so the left one is (1 - 0.71, 0.71). Two pieces of two triangles make 12
    // indices; closing the strip adds 6 that join vertices 4 and 5 to 0 and 1.
    EXPECT_THAT(open->Vertices(), ElementsAre(IsAbout(0, 1), IsAbout(0, -1), IsAbout(0.29f, 0.71f),
                                              IsAbout(1.71f, -0.71f), IsAbout(0, 1), IsAbout(2, 1)));
    EXPECT_THAT(open->UVs()[3], IsAbout(1, 1));
    EXPECT_EQ(open->Triangles().size(), 12u);
    EXPECT_THAT(std::span(closed->Triangles()).subspan(12), ElementsAre(4, 0, 5, 5, 0, 1));
}

}
}
