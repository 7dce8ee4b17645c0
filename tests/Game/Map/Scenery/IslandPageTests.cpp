/*
 * Checks the map pages that are shipped, not made-up data: that a page's buttons and dots lie on
 * its route in the order of play, and that its scenery is alive. Each test runs once per page in
 * the list at the end, and loads layout, route and overlay by the page's name. A page that is
 * added or changed has to be kept in step with that list.
 */
#include "Game/Map/Routes/MapLayoutData.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/StageFixture.h"

#include <algorithm>

namespace Tarrowby {
namespace {

using namespace Pallisk::EditorTools;

// Runs for each page of the map that is shipped with the game. The parameter is its name and its number of levels.
class IslandPageTest : public StageTest, public testing::WithParamInterface<std::pair<std::string, size_t>> {
protected:
    // Places are stored as fractions of the map's size; 0.5 on a map 1000 wide is pixel 500.
    Vector2 PixelOf(const MapPlaceholder &place) const {
        return {place.x * layout->mapWidth, place.y * layout->mapHeight};
    }

    const Ref<MapLayoutDefinition> layout =
        ContentLoader::Current().Load<MapLayoutDefinition>("map/islands/" + GetParam().first + "/layout");
};

// Fails if a route was changed without running tools/make-islands.
TEST_P(IslandPageTest, ButtonsAndDotsLieOnTheRoute) {
    const auto route = ContentLoader::Current().Load<MapLayoutSplineData>("map/routes/" + GetParam().first);
    SplinePath2D path;
    // The size comes from the last entry, so the points must be stored with the highest index at
    // the end.
    path.points.resize(route->SplinePoints.back().Index + 1);
    for (const auto &point : route->SplinePoints)
        path.points[point.Index] = point.Position;
    // The controls around each anchor are computed from the anchors, which must all be in place
    // before this loop.
    for (const auto &anchor : route->SplineAnchorsDatas)
        path.AutoSetAnchorControlPoints(anchor.Index);
    const std::vector<Vector2> road = path.GetEquidistancePoints(2, 0.02f);

    ASSERT_EQ(layout->levelButtons.size(), GetParam().second);
    auto reached = road.begin();
    const auto goOnTo = [&](const MapPlaceholder &place) {
        // The search goes on from the last match and doesn't turn back. A stop that lies on the
        // road but before its predecessor is therefore not found, and the test fails.
        reached = std::find_if(reached, road.end(),
                               [&](const Vector2 &at) { return Math::Distance(at, PixelOf(place)) < 4; });
        return reached != road.end();
    };
    for (size_t i = 0; i < layout->levelButtons.size(); ++i) {
        // The tens of a dot's id name the button that it leads up to: dots 20 to 29 are passed
        // after button 1 and before button 2.
        for (const MapPlaceholder &dot : layout->levelDots)
            ASSERT_TRUE(size_t(dot.id / 10) != i || goOnTo(dot)) << "dot " << dot.id;
        ASSERT_TRUE(goOnTo(layout->levelButtons[i])) << "button " << i;
        // Compares with earlier buttons alone, which covers each pair once.
        for (size_t other = 0; other < i; ++other)
            EXPECT_GT(Math::Distance(PixelOf(layout->levelButtons[i]), PixelOf(layout->levelButtons[other])), 200) << i;
    }
}

TEST_P(IslandPageTest, AtLeastThreeThingsMove) {
    const SceneObject *overlay = Instantiate(layout->mapOverlayTemplate);
    Step();
    std::vector<std::pair<Transform *, Vector3>> before;
    // A corner is followed instead of the origin, because a thing that turns or grows around its
    // own origin would seem to stand still.
    const Vector3 corner{1, 1};
    for (Renderer *renderer : overlay->GetComponentsInChildren<Renderer>())
        before.emplace_back(renderer->GetTransform(), renderer->GetTransform()->TransformPoint(corner));
    Step(30);
    const auto hasMoved = [&](const auto &thing) {
        const ParticleSystem *particles = thing.first->template GetComponent<ParticleSystem>();
        // A particle system may stay in place while its particles fly, so it counts as moving when
        // it has any alive.
        return particles ? particles->ParticleCount() > 0 : thing.first->TransformPoint(corner) != thing.second;
    };
    EXPECT_GE(std::ranges::count_if(before, hasMoved), 3);
}

// The last argument names each run by the page's name up to the first hyphen, as "bakery" for
// "bakery-hill"; a name without one is used whole. These first words must differ, since GoogleTest
// wants unique names.
INSTANTIATE_TEST_SUITE_P(, IslandPageTest,
                         testing::ValuesIn(std::vector<IslandPageTest::ParamType>{{"spare", 15},
                                                                                  {"bakery-hill", 5},
                                                                                  {"windmill-meadow", 10},
                                                                                  {"strawberry-terraces", 15},
                                                                                  {"lemon-lighthouse", 15},
                                                                                  {"pistachio-woods", 15},
                                                                                  {"apricot-harbour", 15},
                                                                                  {"blueberry-falls", 15},
                                                                                  {"plum-observatory", 15}}),
                         [](const auto &page) { return page.param.first.substr(0, page.param.first.find('-')); });

}
}
