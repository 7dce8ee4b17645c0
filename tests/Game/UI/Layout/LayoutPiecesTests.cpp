#include "Engine/UI/PieceFixture.h"
#include "Foundation/Format.h"
#include "Game/UI/Layout/GroupAdapters.h"
#include "Game/UI/Layout/HeightSharing.h"
#include "Game/UI/Layout/MultiRowLayoutManager.h"
#include "Game/UI/Layout/SafeAreaComponents.h"

namespace Tarrowby {
namespace {

using LayoutPiecesTest = Norvex::PieceTest;

TEST_F(LayoutPiecesTest, TheLowestPanelsGiveWayFirst) {
    Make<ExpandPanelsWithLimits>(
        R"({"components": {"RectTransform": {}, "ExpandPanelsWithLimits": {"rectTransform": ".", "panels": [
        {"rectTransform": "A", "min": 100, "max": 300}, {"rectTransform": "B", "min": 100, "max": 200}, {"rectTransform": "C", "min": 50}]}},
        "children": [{"name": "A", "components": {"Image": {}}}, {"name": "B", "components": {"Image": {}}}, {"name": "C", "components": {"Image": {}}}]})");
    for (const auto &[height, panels] : {std::pair(1000.0f, Vector3(300, 200, 500)),
                                         {500, {300, 150, 50}},
                                         {400, {250, 100, 50}},
                                         {200, {100, 100, 50}}}) {
        piece->GetComponent<RectTransform>()->SetSize({100, height});
        EXPECT_EQ(Vector3(Part<RectTransform>("A").Height(), Part<RectTransform>("B").Height(),
                          Part<RectTransform>("C").Height()),
                  panels)
            << height;
        EXPECT_EQ(Part<RectTransform>("B").AnchoredPosition().y, -panels.x);
    }
}

TEST_F(LayoutPiecesTest, RowsTakeAsManyAsTheirNumberAllows) {
    auto &rows = Make<MultiRowLayoutManager>(
        R"({"components": {"MultiRowLayoutManager": {"rows": ["1", "2", "3"], "defaultRowLimit": 3,
        "rowLimitOverrides": [{"totalObjects": 5, "limitOverride": 2}]}},
        "children": [{"name": "1", "template": "#row"}, {"name": "2", "template": "#row"}, {"name": "3", "template": "#row"}]})",
        R"("#row": {"type": "Template", "object": {"components": {"MultiRowLayoutRow": {"objects": ["a", "b", "c", "d"]}},
        "children": [{"name": "a"}, {"name": "b"}, {"name": "c"}, {"name": "d"}]}})");
    for (const auto &[count, expected] : {std::pair(7, "1abc2abc3a"), {5, "1ab2ab3a"}, {3, "1abc"}, {0, ""}}) {
        rows.Setup(count);
        std::string shown;
        for (const Transform *part : piece->GetComponentsInChildren<Transform>())
            shown += part->Host() == piece.Get() ? "" : part->Name();
        EXPECT_EQ(shown, expected);
        EXPECT_EQ(rows.GetEnabledObject(count), nullptr);
    }
}

TEST_F(LayoutPiecesTest, PinnedRectanglesGrowByTheUnsafeMarginOnce) {
    auto &expander =
        Make<ExpandBySafeArea>(R"({"sizeDelta": [500, 500], "components": {"RectTransform": {}, "ExpandBySafeArea": {
        "fullScreenRectTransform": ".", "expandingRectTransforms": ["Top", null, "Middle"]}},
        "children": [{"name": "Top", "pivot": [0.5, 1], "components": {"Image": {}}}, {"name": "Middle", "components": {"Image": {}}}]})");
    for (const float margin : {80.0f, 40.0f}) {
        Screen::SetUnsafeMargins({10, 10, 10, margin});
        expander.ApplySafeArea();
        EXPECT_EQ(Part<RectTransform>("Top").Size(), Vector2(100, 100 + margin / 2));
        EXPECT_EQ(Part<RectTransform>("Middle").Size(), Vector2(100, 100));
    }
}

TEST_F(LayoutPiecesTest, AGroupIsPaddedToCenterItsEndsAndItsSizeIsPassedOn) {
    Make<CenterLayoutPadding>(R"({"components": {"ContentSizeFitter": {"horizontalFit": "PreferredSize"},
        "PassThroughLayoutGroup": {"layoutGroup": "Row", "paddingLeft": 4}}, "children": [{"name": "View", "components": {"Image": {}}},
        {"name": "Row", "components": {"HorizontalLayoutGroup": {}, "CenterLayoutPadding": {"parent": "View", "layoutGroup": "."}},
        "children": [{"sizeDelta": [75, 9], "components": {"Image": {}}}, {"sizeDelta": [73, 9], "components": {"Image": {}}}]}]})");
    Step(3);
    EXPECT_EQ(Part<LayoutGroup>("Row").Padding(), (LayoutPadding{.left = 12, .right = 14}));
    EXPECT_EQ(piece->GetComponent<RectTransform>()->Width(), 4 + 12 + 75 + 73 + 14);
}

}
}
