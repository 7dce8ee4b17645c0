/*
 * Checks how rectangles, canvases and layout groups work out sizes and positions. The tests build
 * small trees of objects under the fixture's canvas, change an anchor, a size or a setting, and
 * compare the resulting areas with numbers worked out by hand. Changes to groups and scalers are
 * read after Step has run a frame or after a forced rebuild, whereas changes to a rectangle itself
 * are read back at once. Plain areas have their origin at the lower left, but the tests of groups
 * go through Areas, which measures from the top.
 */
#include "Hostside/Canvas/FlowLayoutGroup.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/CanvasFixture.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Text/Label.h"

using testing::ElementsAre;

using Axis = RectTransform::Axis;

class LayoutTest : public CanvasTest {
protected:
    template <typename T>
    T *AddGroup(const Vector2 &size) {
        return Add<T>({{0, 0}, size});
    }
    // Adds children that want these widths, and a height of 20.
    void AddElements(const LayoutGroup &group, std::initializer_list<float> widths) {
        for (const float width : widths) {
            // The three lengths are the minimum, the preferred and the flexible one. With -1 as
            // the last, a child claims no share of the room left over, and a minimum of 0 lets it
            // shrink as far as needed.
            auto *element = Add<LayoutElement>({0, 0, width, 20}, &group);
            element->SetLength(Axis::Horizontal, {0, width, -1});
            element->SetLength(Axis::Vertical, {0, 20, -1});
        }
    }
    // The areas of the children, from the left and from the top of the group.
    static std::vector<Rect> Areas(const LayoutGroup &group) {
        const Rect outer = AreaOf(&group);
        std::vector<Rect> areas;
        // Hidden children are listed as well, so an index into the result is the index of the
        // child in the group.
        for (const Transform *child : group.GetTransform()->Children()) {
            const Rect area = AreaOf(child);
            // Y grows upwards, so the distance between the two upper edges is the y from the top:
            // a child that ends at 45 in a group that ends at 50 gets 5.
            areas.emplace_back(area.x - outer.x, outer.YMax() - area.YMax(), area.width, area.height);
        }
        return areas;
    }
};

TEST_F(LayoutTest, RectanglesFollowTheirAnchors) {
    // In the second case the anchors and the pivot are the upper right corner. In a parent of 200
    // x 100 the right edge is at 200 - 10 = 190 and the top at 100, so a size of 30 x 40 starts at
    // (160, 60). Where the anchors lie apart, the delta is added to the distance between them: the
    // fourth case is 200 - 20 = 180 wide.
    static const struct {
        Vector2 anchorMin, anchorMax, pivot, position, delta;
        Rect before, after;
    } cases[] = {
        // Two rectangles at corners, one in the middle, one stretched, and one stretched in width alone.
        {{0, 0}, {0, 0}, {0, 0}, {10, 20}, {30, 40}, {10, 20, 30, 40}, {10, 20, 30, 40}},
        {{1, 1}, {1, 1}, {1, 1}, {-10, 0}, {30, 40}, {160, 60, 30, 40}, {360, 260, 30, 40}},
        {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0}, {0, 5}, {20, 20}, {90, 55, 20, 20}, {190, 155, 20, 20}},
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-20, -10}, {10, 5, 180, 90}, {10, 5, 380, 290}},
        {{0, 0.5f}, {0.5f, 0.5f}, {0, 1}, {5, 0}, {0, 30}, {5, 20, 100, 30}, {5, 120, 200, 30}},
    };
    for (const auto &test : cases) {
        const auto *parent = Add<Image>({0, 0, 200, 100});
        const auto *child = Add<Image>({}, parent);
        RectTransform &rect = *RectOf(child);
        rect.SetAnchorMin(test.anchorMin);
        rect.SetAnchorMax(test.anchorMax);
        rect.SetPivot(test.pivot);
        rect.SetAnchoredPosition(test.position);
        rect.SetSizeDelta(test.delta);
        EXPECT_EQ(AreaOf(child), test.before);
        // The parent grows from its lower left corner, which stays at the origin. The child is not
        // touched, so its new area comes from its anchors alone.
        RectOf(parent)->SetSize({400, 300});
        EXPECT_EQ(AreaOf(child), test.after);

        const Vector2 min = rect.OffsetMin();
        const Vector2 max = rect.OffsetMax();
        // The offsets move the lower left and the upper right corner independently, so the width
        // grows by 3 + 1 and the height by 4 + 2, whatever the anchors and the pivot are.
        rect.SetOffsetMin(min - Vector2(3, 4));
        rect.SetOffsetMax(max + Vector2(1, 2));
        EXPECT_EQ(AreaOf(child), Rect(test.after.x - 3, test.after.y - 4, test.after.width + 4, test.after.height + 6));

        // A change of parent keeps the place in the world, although the anchors then refer to
        // another rectangle.
        rect.SetPosition({50, 60});
        rect.SetParent(canvas->GetTransform());
        EXPECT_EQ(rect.Position(), Vector3(50, 60));
    }
}

TEST_F(LayoutTest, ChildrenFollowARectangleThatReplacesATransform) {
    SceneObject *parent = SceneObject::New("Parent");
    const Transform *child = SceneObject::New("Child", parent->GetTransform())->GetTransform();
    // Reading the matrix before the swap matters: if it is remembered, the child has to forget it
    // when its parent gets another kind of transform.
    EXPECT_EQ(child->LocalToWorld().Position(), Vector3());
    parent->AddComponent<RectTransform>()->SetLocalPosition({1, 2, 0});
    EXPECT_EQ(child->LocalToWorld().Position(), Vector3(1, 2, 0));
}

TEST_F(LayoutTest, WhoeverHearsOfANewSizeMayAddSiblings) {
    struct Filler : RectComponent {
        // Runs while the row is telling its children of the new size, so the list of children
        // grows during that walk. The filler counts as a child itself: at a width of 2000 the loop
        // ends with 20 children, since 20 * 100 is no longer less than 2000.
        void OnRectSizeChanged() override {
            const float width = GetRectTransform()->Width();
            while (GetTransform()->Parent()->ChildCount() * 100 < width)
                SceneObject::New<RectTransform>("Sibling", GetTransform()->Parent());
        }
    };
    RectTransform &row = *RectOf(Add<Image>({0, 0, 100, 100}));
    RectOf(Add<Filler>({0, 0, 0, 0}, &row))->Stretch();
    row.SetSize({2000, 100});
    EXPECT_EQ(row.ChildCount(), 20);
}

TEST_F(LayoutTest, WhatWasHiddenMeanwhileHearsOfANewSizeOnce) {
    struct Listener : RectComponent {
        void OnRectSizeChanged() override { heard.push_back(GetRectTransform()->Width()); }
        std::vector<float> heard;
    };
    RectTransform &screen = *RectOf(Add<Image>({0, 0, 100, 100}));
    auto *listener = Add<Listener>({0, 0, 0, 0}, &screen);
    RectOf(listener)->Stretch();
    // Drops what was heard while the listener was being set up, so that the list holds just the
    // changes below.
    listener->heard.clear();
    // The two sizes set while the screen is hidden must lead to a single call with the last one,
    // 300, and not before the screen is shown again.
    screen.Host()->SetActive(false);
    screen.SetSize({200, 100});
    screen.SetSize({300, 100});
    EXPECT_THAT(listener->heard, testing::IsEmpty());
    // The first round shows the screen after its size has changed. The second hides and shows it
    // with no change in between, and must add nothing to the list.
    for (int time = 0; time < 2; ++time) {
        screen.Host()->SetActive(false);
        screen.Host()->SetActive(true);
    }
    EXPECT_THAT(listener->heard, testing::ElementsAre(300));
}

TEST_F(LayoutTest, ACanvasIsTheOutermostOnceTheOneAboveHasGone) {
    auto *outer = Add<Canvas>({0, 0, 100, 100}), *inner = Add<Canvas>({0, 0, 100, 100}, outer);
    // What is destroyed here is the component and not its object, so the canvases further down
    // live on.
    DestroyImmediate(canvas);
    // A disabled canvas still counts as the root of those below it. Just its removal makes the
    // inner one a root.
    outer->SetEnabled(false);
    EXPECT_EQ(inner->Root(), outer);
    DestroyImmediate(outer);
    EXPECT_TRUE(inner->IsRoot());
}

TEST_F(LayoutTest, CanvasesScaleWithTheScreen) {
    auto *scaler = canvas->AddComponent<CanvasScaler>();
    scaler->SetReferenceResolution({1000, 500});
    // The scale for the width is 2000 / 1000 = 2 and the one for the height 500 / 500 = 1. A match
    // of 0 takes the first, a match of 1 the second, Expand the smaller and Shrink the larger. The
    // canvas is the screen divided by the scale, so Expand gives 2000 x 500 and Shrink 1000 x 250.
    static const struct {
        Vector2Int screen;
        ScreenMatchMode mode;
        float match;
        Vector2 size;
    } cases[] = {
        {{2000, 500}, ScreenMatchMode::MatchWidthOrHeight, 0, {1000, 250}},
        {{2000, 500}, ScreenMatchMode::MatchWidthOrHeight, 1, {2000, 500}},
        // Half way between the scales 2 and 1, on a logarithmic scale.
        {{2000, 500}, ScreenMatchMode::MatchWidthOrHeight, 0.5f, {1414.2136f, 353.5534f}},
        {{2000, 500}, ScreenMatchMode::Expand, 0, {2000, 500}},
        // ExpandTurned swaps the design's width and height unless the screen is upright: 1000 x 500 becomes 500 x 1000.
        {{2000, 2000}, ScreenMatchMode::Expand, 0, {1000, 1000}},
        {{2000, 2000}, ScreenMatchMode::ExpandTurned, 0, {1000, 1000}},
        {{2000, 500}, ScreenMatchMode::ExpandTurned, 0, {4000, 1000}},
        {{500, 2000}, ScreenMatchMode::ExpandTurned, 0, {1000, 4000}},
        {{2000, 500}, ScreenMatchMode::Shrink, 0, {1000, 250}},
    };
    const auto *corner = Add<Image>({0, 0, 10, 10});
    for (const auto &test : cases) {
        Screen::SetSize(test.screen);
        scaler->SetMatchMode(test.mode);
        scaler->SetMatch(test.match);
        // The canvas is measured after a whole frame, when the new screen size and the new
        // settings have both taken effect.
        Step();
        EXPECT_NEAR(RectOf(canvas)->Width(), test.size.x, 0.01f);
        EXPECT_NEAR(RectOf(canvas)->Height(), test.size.y, 0.01f);
        // The canvas units become pixels of the screen.
        EXPECT_NEAR(AreaOf(corner).width, 10 * float(test.screen.x) / test.size.x, 0.001f);
        EXPECT_EQ(AreaOf(corner).Position(), Vector2(0, 0));
    }
}

TEST_F(LayoutTest, RowsShareTheirRoom) {
    auto *row = AddGroup<HorizontalLayoutGroup>({300, 50});
    // The padding is given as left, right, top and bottom. The first child starts at 10 and the
    // second at 10 + 50 + 10 = 70.
    row->SetPadding({10, 20, 5, 5});
    row->SetSpacing(10);
    // The row sets the widths of its children but not their heights, which stay at the 20 that
    // AddElements gave them.
    row->SetControlsChildren(true, false);
    AddElements(*row, {50, 100});
    Step();
    EXPECT_THAT(Areas(*row), ElementsAre(Rect(10, 5, 50, 20), Rect(70, 5, 100, 20)));

    row->SetChildAlignment(Alignment::LowerRight);
    Step();
    // Now the children are packed against the right padding: the second ends at 300 - 20 = 280 and
    // starts at 180, and the first ends one gap before that. The y is 50 - 5 - 20 = 25.
    EXPECT_THAT(Areas(*row), ElementsAre(Rect(120, 25, 50, 20), Rect(180, 25, 100, 20)));

    // One child takes all the room that is left.
    row->GetTransform()->Child(0)->GetComponent<LayoutElement>()->SetLength(Axis::Horizontal, {0, 50, 1});
    Step();
    // Padding and gap leave 300 - 30 - 10 = 260. The second child keeps its 100, and the first
    // gets the other 160.
    EXPECT_THAT(Areas(*row), ElementsAre(Rect(10, 25, 160, 20), Rect(180, 25, 100, 20)));

    // With too little room, all children shrink towards their minimum, which is 0 here.
    RectOf(row)->SetSize(Axis::Horizontal, 115);
    Step();
    // Here 115 - 30 - 10 = 75 is left for a preferred 150, so both children get half of what they
    // want.
    EXPECT_THAT(Areas(*row), ElementsAre(Rect(10, 25, 25, 20), Rect(45, 25, 50, 20)));

    // Children that don't take part leave no gap.
    row->GetTransform()->Child(0)->Host()->SetActive(false);
    Step();
    // The hidden child is still the first entry of Areas, so the visible one is at index 1. It
    // moves up to the left padding.
    EXPECT_EQ(Areas(*row)[1].x, 10);
    row->GetTransform()->Child(1)->GetComponent<LayoutElement>()->SetIgnoresLayout(true);
    Step();
    // With no child taking part, the padding of 10 + 20 remains, without any gap.
    EXPECT_EQ(row->Length(Axis::Horizontal).preferred, 30);
}

TEST_F(LayoutTest, GridsFillTheirLines) {
    auto *grid = AddGroup<GridLayoutGroup>({250, 100});
    grid->SetCellSize({100, 30});
    grid->SetSpacing({20, 10});
    // The widths of 1 are there to be overruled by the size of the cells.
    AddElements(*grid, {1, 1, 1});
    Step();
    // Two cells and a gap need 220 of the 250 units. A third would need 340, so it starts the next
    // line at 30 + 10 = 40.
    EXPECT_THAT(Areas(*grid), ElementsAre(Rect(0, 0, 100, 30), Rect(120, 0, 100, 30), Rect(0, 40, 100, 30)));

    grid->SetStartCorner(GridCorner::LowerRight);
    grid->SetStartAxis(Axis::Vertical);
    grid->SetConstraint(GridConstraint::FixedRowCount, 2);
    Step();
    // Filling upwards from the lower right, the first two children make up the right column and
    // the third starts the left one. The block of cells itself stays at the upper left of the
    // group, which is why the right column is at 120 and not at 150.
    EXPECT_THAT(Areas(*grid), ElementsAre(Rect(120, 40, 100, 30), Rect(120, 0, 100, 30), Rect(0, 40, 100, 30)));
}

TEST_F(LayoutTest, FlowingLinesWrap) {
    auto *flow = AddGroup<FlowLayoutGroup>({200, 200});
    flow->SpacingX = 10;
    flow->SpacingY = 5;
    AddElements(*flow, {100, 80, 300, 50});
    // The first two children need 100 + 10 + 80 = 190 of the 200 units and share a line. Each
    // further line starts 20 + 5 = 25 lower, so three lines are 3 * 20 + 2 * 5 = 70 high.
    Step();
    // A child that is wider than the group gets a line of its own, and fills it.
    EXPECT_THAT(Areas(*flow),
                ElementsAre(Rect(0, 0, 100, 20), Rect(110, 0, 80, 20), Rect(0, 25, 200, 20), Rect(0, 50, 50, 20)));
    EXPECT_EQ(flow->Length(Axis::Vertical).preferred, 70);

    // The first line is now at the bottom. The last child ends one gap before the right edge.
    flow->SetChildAlignment(Alignment::LowerRight);
    Step();
    EXPECT_EQ(Areas(*flow)[3], Rect(140, 130, 50, 20));

    flow->SetChildAlignment(Alignment::UpperLeft);
    flow->useMaxColumn = true;
    flow->maxColumn = 1;
    flow->ChildForceExpandWidth = true;
    // The three settings before this are plain fields, and writing them tells the group nothing.
    // This call does.
    flow->OnFieldsChanged();
    Step();
    EXPECT_EQ(Areas(*flow)[1], Rect(0, 25, 200, 20));
}

TEST_F(LayoutTest, FittersFollowTheirContent) {
    auto *column = AddGroup<VerticalLayoutGroup>({300, 10});
    column->SetControlsChildren(true, true);
    column->AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    auto *label = Add<Label>({0, 0, 10, 10}, column);
    label->SetText("One line");
    Step();
    // The height of a column with a single line of text is the measure for the longer text below.
    // That works because the column adds neither padding nor spacing.
    const float line = RectOf(column)->Height();
    EXPECT_GT(line, label->FontSize());

    label->SetText("Several words that do not fit into a single line");
    // Rebuilds without a frame. The number of lines depends on the width, so the width of the
    // label has to be settled before the height of the column can be.
    Layout::RebuildImmediately(RectOf(column));
    EXPECT_EQ(RectOf(column)->Height(), line * float(label->LaidOut().Lines().size()));
    EXPECT_GE(label->LaidOut().Lines().size(), 3u);

    auto *picture = Add<AspectRatioFitter>({0, 0, 10, 10}, column);
    // Without this the picture would count as content of the column, whose height it is meant to
    // follow.
    picture->AddComponent<LayoutElement>()->SetIgnoresLayout(true);
    picture->SetAspectRatio(2);
    picture->SetMode(AspectMode::EnvelopeParent);
    // To cover the column at a ratio of 2, the picture takes its full width of 300, and the height
    // follows as 300 / 2 = 150.
    EXPECT_EQ(AreaOf(picture).Size(), Vector2(300, 150));
    // The size fits the aspect ratio, whatever is lost in rounding.
    for (int i = 0; i < 100; ++i) {
        picture->SetAspectRatio(1 + float(i) / 700);
        EXPECT_FLOAT_EQ(AreaOf(picture).width, AreaOf(picture).height * picture->AspectRatio());
    }
}

TEST_F(LayoutTest, WhatIsTooHighForItsRoomScrolls) {
    const auto scroll = ContentLoader::Current().Load<Template>("ui/kit/layout/Scroll");
    SceneObject *column = SceneObject::New("Column", canvas->GetTransform());
    column->AddComponent<VerticalLayoutGroup>()->SetControlsChildren(true, true);
    RequireRect(*column).SetSize({600, 500});
    const SceneObject *view = Instantiate(scroll->Root(), column->GetTransform());
    Transform *page = view->GetTransform()->Find("Page");
    LayoutElement *item = SceneObject::New("Item", page)->AddComponent<LayoutElement>();

    // The heights go up and down again, so that scrolling has to be switched on and then off for
    // the same view.
    for (const float height : {200.0f, 900.0f, 300.0f}) {
        item->SetLength(RectTransform::Axis::Vertical, {height, height, -1});
        Step(2);
        const Rect seen = AreaOf(view->GetTransform());
        EXPECT_GT(AreaOf(page).height, height);
        // The view is as high as its page until it reaches the 500 units of the column. Beyond
        // that the page sticks out at the bottom, since the upper edges stay together.
        EXPECT_EQ(seen.height, std::min(AreaOf(page).height, 500.0f));
        EXPECT_EQ(AreaOf(page).YMax(), seen.YMax());
        EXPECT_EQ(view->GetComponent<ScrollView>()->IsEnabled(), height > 500);
        EXPECT_EQ(view->GetComponent<RectMask>()->IsEnabled(), height > 500);
    }

    // A copy of a live object stands where the original stands.
    const SceneObject *copy = Instantiate(column, canvas->GetTransform(), true);
    EXPECT_EQ(AreaOf(copy->GetTransform()), AreaOf(column->GetTransform()));
}
