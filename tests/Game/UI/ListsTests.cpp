/*
 * Scrolls and edits long lists and checks which items have live views, where these stand and how
 * long the content claims to be. ShowList builds a scroll view around one controller and one list
 * container and stores the content, on which the helpers depend; ShowV2 also stores the container
 * and its row template. Items carry running numbers, so a test can tell which data a view shows
 * after indices have shifted. The lists in a layout group replace rows out of sight by padding, so
 * Paddings shows whether the length is kept.
 */
#include "Engine/UI/PieceFixture.h"

#include "Game/Events/ListEvents.h"
#include "Game/UI/Lists/ScrollViewController.h"
#include "Game/UI/Lists/ScrollViewControllerV2.h"
#include "Game/UI/Lists/SingleAxisScrollController.h"
#include "Game/UI/Scrolling/RowEdges.h"
#include "Game/UI/Scrolling/ScrollRectUtil.h"

#include "Engine/UI/Lists/DynamicScrollController.h"
#include "Foundation/Describe.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace Tarrowby {

namespace {

constexpr ScrollObjectTypeEnum friendRow = ScrollObjectTypeEnum::ProfileFriend;

struct CountedItem : ScrollObjectData {
    // The number stays with the item when edits change its index. Shown casts to this type without
    // a check, so the lists it reads may hold only such items.
    explicit CountedItem(int number, ScrollObjectTypeEnum type = friendRow) : ScrollObjectData(type), number(number) {}
    int number;
};

struct CountedView : Norvex::AbstractSingleAxisScrollObject {
    static void Describe(TypeDescription<CountedView> type) { type.Base<AbstractSingleAxisScrollObject>(); }
};
DESCRIBED_TYPE(CountedView, "Tests.CountedView")

struct CheapRow : ScrollObjectV2 {
    // Rows have to allow dummies for the test of fast scrolling to get any.
    bool AllowDummying() const override { return true; }
    static void Describe(TypeDescription<CheapRow> type) { type.Base<ScrollObjectV2>(); }
};
DESCRIBED_TYPE(CheapRow, "Tests.CheapRow")

class ListsTest : public Norvex::PieceTest {
protected:
    ListsTest() {
        // The template carries both view components, so it serves the controllers of either kind.
        Define("item", R"({"sizeDelta": [100, 100], "components": {"CountedView": {}, "ScrollObject": {}}})");
    }

    template <typename Item = ListItem>
    static std::vector<Item> Items(int count) {
        std::vector<Item> items;
        for (int i = 0; i < count; ++i)
            items.push_back(std::make_shared<CountedItem>(i));
        return items;
    }
    // Shows a scroll view of this size, with a controller, and with the list as its content.
    template <typename Controller>
    Controller &ShowList(Vector2 size, std::string_view controller, std::string_view list) {
        // Doubled braces are literal ones for Format. The list spans the width and hangs from the
        // top, so a positive y scrolls down. Unrestricted movement lets the tests scroll past the
        // end. A controller entry is required, since a comma precedes it.
        Controller &shown = Show<Controller>(Format(R"({{"sizeDelta": [{0}, {1}], "components": {{
            "ScrollView": {{"content": "List", "horizontal": false, "movement": "Unrestricted"}}, {2}}},
            "children": [{{"name": "List", "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0, 1],
                          "sizeDelta": [0, 0], "components": {{{3}}}}}]}})",
                                                    size.x, size.y, controller, list));
        content = shown.template GetComponent<ScrollView>()->Content();
        return shown;
    }
    ScrollViewControllerV2 &ShowV2(std::string_view settings, std::string_view size) {
        templates[friendRow] =
            Define("row", Format(R"({{"components": {{"CheapRow": {{"preferredSize": {0}}}}}}})", size))
                ->GetComponent<ScrollObjectV2>();
        auto &controller =
            ShowList<ScrollViewControllerV2>({1000, 800}, R"("ScrollViewControllerV2": {"containers": ["List"]})",
                                             Format(R"("PooledSingleAxisLayoutContainerV2": {0})", settings));
        list = content->GetComponent<PooledSingleAxisLayoutContainerV2>();
        return controller;
    }
    void ScrollTo(float distance) {
        content->SetAnchoredPosition({content->AnchoredPosition().x, distance});
        Step(2);
    }
    std::pair<int, int> LiveRange() const {
        // The first and last view are the ends of the range only as long as the container returns
        // its views in index order.
        std::vector<ScrollObjectV2 *> views;
        list->GetAllActiveScrollObjectOfType(views);
        return views.empty() ? std::pair(-1, -1) : std::pair(views.front()->Index(), views.back()->Index());
    }
    // The numbers of the items that a layout group shows, in its order.
    std::vector<int> Shown() const {
        std::vector<int> numbers;
        for (const CountedView *view : content->GetComponentsInChildren<CountedView>()) {
            // One kind of container hands its item to CountedView and the other to ScrollObject,
            // so whichever has data is read.
            const Norvex::ScrollItem item =
                view->CachedData() ? view->CachedData() : view->GetComponent<ScrollObject>()->Data();
            numbers.push_back(static_cast<const CountedItem &>(*item).number);
        }
        return numbers;
    }
    std::pair<int, int> Paddings() const {
        const LayoutPadding &padding = content->GetComponent<LayoutGroup>()->Padding();
        return {padding.top, padding.bottom};
    }

    RectTransform *content = nullptr;
    PooledSingleAxisLayoutContainerV2 *list = nullptr;
    PooledSingleAxisLayoutContainerV2::TemplateMapping templates;
};

}

TEST_F(ListsTest, WrapsItemsIntoRowsAndKeepsViewsForThoseInSight) {
    ScrollViewControllerV2 &controller =
        ShowV2(R"({"padding": {"left": 20, "right": 20, "top": 10, "bottom": 30}, "spacing": [20, 10]})", "[300, 200]");
    bool seesLast = false;
    Norvex::Services::Event()->AddEventHandler<LastScrollObjectStatusEvent>(
        [&](LastScrollObjectStatusEvent &event) { seesLast = event.IsVisible; });
    list->SetData(templates, Items(50));
    list->AddData(Items(50));
    // Three items of 300 with gaps of 20 fit into the 960 between the side paddings. That makes 34
    // rows for 100 items: 10 + 34 * 200 + 33 * 10 + 30 = 7170.
    EXPECT_EQ(content->Height(), 7170);

    ScrollTo(1000);
    // Row r begins at 10 + 210 * r. The view from 1000 to 1800 touches row 4, which ends at 1050,
    // through row 8, which begins at 1690, hence items 12 to 26. Item 14 is the third in row 4, at
    // x = 20 + 2 * 320.
    EXPECT_EQ(LiveRange(), std::pair(12, 26));
    EXPECT_EQ(list->GetActiveScrollObject(14)->GetTransform()->LocalPosition(), Vector3(660, -850));
    EXPECT_FALSE(seesLast);

    controller.SnapToIndex(*list, 99, true, true);
    Step(2);
    // Centring the last row would need 7040 - 400 = 6640, so the position is held at the end of
    // the content.
    EXPECT_NEAR(content->AnchoredPosition().y, 7170 - 800, 0.01);
    EXPECT_TRUE(seesLast);
    bool hasArrived = false;
    controller.StartRoutine(controller.ScrollToIndex(list, 30, true, true, 0.2f, [&] { hasArrived = true; }));
    Step(20);
    EXPECT_TRUE(hasArrived);
    // Item 30 is in row 10, which begins at 2110. Adding half a row and taking off half the view
    // centres it.
    EXPECT_NEAR(content->AnchoredPosition().y, 2110 + 100 - 400, 0.01);
    // Five rows of three are in sight here, so views have to be reused rather than added on the
    // way.
    EXPECT_LE(content->ChildCount(), 15);

    ScrollTo(8000);
    EXPECT_EQ(LiveRange(), std::pair(-1, -1));
}

TEST_F(ListsTest, CentresRowsOnceAndDropsItemsWithoutATemplate) {
    ScrollViewControllerV2 &controller =
        ShowV2(R"({"centerExpandVerticallyElements": true, "spacing": [20, 0]})", "[300, 200]");
    list->SetData(templates, Items(3));
    // The item without a template is reported and takes up no index, so the one after it gets
    // index 3.
    list->AddData({std::make_shared<CountedItem>(3, ScrollObjectTypeEnum::KenoCard), Items(1)[0]});
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("scroll object type is KenoCard")));
    controller.RefreshItemContainers(true);
    EXPECT_EQ(LiveRange(), std::pair(0, 3));
    // Each row is centred by itself, with a gap counted after each item. Three items take 960 of
    // 1000 and begin at 20; the single one in the second row takes 320 and begins at 340. The
    // refresh must not add this shift a second time.
    EXPECT_EQ(list->GetActiveScrollObject(0)->GetTransform()->LocalPosition(), Vector3(20, 0));
    EXPECT_EQ(list->GetActiveScrollObject(3)->GetTransform()->LocalPosition(), Vector3(340, -200));
}

TEST_F(ListsTest, CompletesDummiesWhenItSlowsDownAndSurvivesAQuietCut) {
    ShowV2(R"({"dummyScrollObjectVelocityThreshold": 100, "reorderHierarchyByIndex": true})", "[0, 100]");
    list->SetData(templates, Items(50));
    list->OnContainerScrolled({0, 0}, {1000, 250}, {}, false);
    // Moving from 0-250 to 150-350 drops row 0 and brings in row 3. At a speed of 101 the new row
    // is only a dummy, and the slower call at 100.9 completes it although the window has not
    // moved.
    list->OnContainerScrolled({0, 150}, {1000, 350}, {0, 101}, false);
    const ScrollObjectV2 &newest = *list->GetActiveScrollObject(3);
    EXPECT_TRUE(newest.SetupAsDummy());
    // Rows 1, 2 and 3 are live, so ordering by index puts row 3 at place 2.
    EXPECT_EQ(newest.GetTransform()->SiblingIndex(), 2);
    EXPECT_EQ(newest.GetRectTransform()->Width(), 1000);
    list->OnContainerScrolled({0, 150}, {1000, 350}, {0, 100.9f}, false);
    EXPECT_FALSE(newest.SetupAsDummy());

    // The list shrinks to two items while rows 1 to 3 are live. No templates are passed, yet rows
    // appear again, so the earlier mapping stays in use.
    list->SetData({}, Items(2), false, true);
    list->OnContainerScrolled({0, 0}, {1000, 350}, {}, false);
    EXPECT_EQ(LiveRange(), std::pair(0, 1));
}

TEST_F(ListsTest, AStaticListHasAllViewsAndShrinksThoseAwayFromTheMiddle) {
    ScrollViewControllerV2 &controller =
        ShowV2(R"({"staticLoadContents": true, "enableCarouselEffect": true})", "[1000, 160]");
    list->SetData(templates, Items(20));
    controller.RefreshItemContainers(false);
    // Even a static list gets its views only from the refresh that is passed true.
    EXPECT_EQ(LiveRange(), std::pair(-1, -1));
    controller.RefreshItemContainers(true);
    EXPECT_EQ(LiveRange(), std::pair(0, 19));
    // The centre of item 2 is at 2 * 160 + 80 = 400, the middle of the view, so it keeps its full
    // size.
    EXPECT_EQ(list->GetActiveScrollObject(2)->GetTransform()->LocalScale(), Vector3::One);
    const Transform &far = *list->GetActiveScrollObject(5)->GetTransform();
    // Item 5 would begin at y = -800. Shrunk to 0.85 about its centre, it moves in by 1000 * 0.15
    // / 2 = 75 and down by 160 * 0.15 / 2 = 12.
    EXPECT_NEAR((far.LocalPosition() - Vector3(75, -812, -200)).Magnitude(), 0, 0.01);
}

TEST_F(ListsTest, ContentIsMovedInTheNextFrameUnlessItHasGone) {
    const ScrollView &view = ShowList<ScrollView>({1000, 800}, R"("Image": {})", R"("VerticalLayoutGroup": {})");
    int calls = 0;
    const auto move = [&] {
        ScrollRectUtil::SetScrollHeightOffset(250, view.Viewport(), content->GetComponent<LayoutGroup>(),
                                              [&] { ++calls; });
    };
    move();
    EXPECT_EQ(calls, 0);
    Step(2);
    EXPECT_NEAR(content->AnchoredPosition().y, 250, 0.01);
    move();
    // The view goes away while a move is still pending; the move must be dropped along with its
    // callback, so the count stays at 1.
    DestroyImmediate(view.Host());
    Step(2);
    EXPECT_EQ(calls, 1);
}

TEST_F(ListsTest, ADynamicGridCentresItsFocusAndKeepsItsLength) {
    auto &controller = ShowList<Norvex::DynamicScrollController>(
        {500, 400}, R"("DynamicScrollController": {"dynamicContainers": ["List"]})",
        R"("GridLayoutGroup": {"spacing": [20, 20]}, "DynamicScrollContainer": {"templateReference": "item"})");
    controller.Initialize();
    controller.SetData(0, Items<Norvex::ScrollItem>(100));
    controller.BuildContainers(0, 41);
    // The grid has four items in each row, so item 41 is in the row with index 10.
    EXPECT_EQ(content->Height(), 25 * 120 - 20);
    // Row 10 spans 1200 to 1300, so its centre at 1250 goes to the middle of a view of 400. The
    // window from 1050 to 1450 then touches rows 8 to 12, which hold items 32 to 51.
    EXPECT_EQ(content->AnchoredPosition().y, 1250 - 200);
    EXPECT_EQ(Shown().front(), 32);
    EXPECT_EQ(Shown().back(), 51);

    controller.ResetView();
    EXPECT_EQ(Shown().size(), 16);
    // Views reused from further down have to be put back into the order of their items.
    EXPECT_TRUE(std::ranges::is_sorted(Shown()));
    ScrollTo(9000);
    EXPECT_TRUE(Shown().empty());
    // With no row in sight, the top padding alone stands for the whole length, so the content does
    // not collapse.
    EXPECT_EQ(Paddings(), std::pair(25 * 120 - 20, 0));

    controller.SetData(0, {});
    controller.BuildContainers(0, 0);
    EXPECT_EQ(Paddings(), std::pair(0, 0));
}

TEST_F(ListsTest, EditsShiftTheWindowAndKeepTheLength) {
    auto &controller = ShowList<SingleAxisScrollController>(
        {100, 250}, R"("SingleAxisScrollController": {"scrollContainers": ["List"]})",
        R"("VerticalLayoutGroup": {"spacing": 10}, "PooledObjectsSingleAxisScrollContainer":
           {"templateReference": "item", "supportDynamicSizingAlongScrollAxis": true})");
    auto &container = *content->GetComponent<PooledObjectsSingleAxisScrollContainer>();
    controller.Initialize();
    controller.SetData(0, Items<Norvex::ScrollItem>(10));
    controller.BuildContainers(0, 4);
    // Here item 4 goes to the top of the view, not to its middle: 4 * 110 = 440.
    EXPECT_NEAR(content->AnchoredPosition().y, 440, 0.01);
    container.OnContainerScrolled({0, 450}, {100, 700});
    EXPECT_THAT(Shown(), ElementsAre(4, 5, 6));

    controller.AddContainerDataAt(0, 0, std::make_shared<CountedItem>(-1));
    // An item inserted before the window moves its indices up by one, while the same items stay in
    // sight. Five rows above give a padding of 550, and three of the eleven below give 330.
    EXPECT_EQ(container.ActiveObjects().front()->SelfDataIndex(), 5);
    EXPECT_EQ(Paddings(), std::pair(550, 330));
    // Index 6 now holds the item numbered 5. The live range is filled up from below with 7.
    controller.DeleteContainerDataAt(0, 6);
    EXPECT_THAT(Shown(), ElementsAre(4, 6, 7));
    controller.AddContainerDataAt(0, 10, std::make_shared<CountedItem>(10));
    EXPECT_EQ(container.GetContainerSize(), 11 * 110 - 10);
    container.ActiveObjects().front()->GetRectTransform()->SetSizeDelta({100, 120});
    // The row grows from 100 to 120, and the container counts the real size of the live view, so
    // the total rises by 20.
    EXPECT_EQ(container.GetContainerSize(), 11 * 110 + 10);

    controller.ClearContainerData(0);
    Step();
    // Adding has to work from an empty list too, where there is no live view to start from.
    controller.AddContainerDataAt(0, 0, std::make_shared<CountedItem>(20));
    controller.AddContainerDataAt(0, 1, std::make_shared<CountedItem>(21));
    EXPECT_THAT(Shown(), ElementsAre(20, 21));
}

TEST_F(ListsTest, AnEditedGridStillBeginsWithAWholeRow) {
    auto &controller = ShowList<SingleAxisScrollController>(
        {700, 100}, R"("SingleAxisScrollController": {"scrollContainers": ["List"]})",
        R"("GridLayoutGroup": {"spacing": [10, 10], "constraintCount": 4},
           "PooledObjectsSingleAxisScrollContainer": {"templateReference": "item"})");
    controller.Initialize();
    controller.SetData(0, Items<Norvex::ScrollItem>(20));
    controller.BuildContainers(1);
    ScrollTo(225);
    // With four cells to a row, row 2 spans 220 to 320 and is the only one in the view from 225 to
    // 325.
    EXPECT_THAT(Shown(), ElementsAre(8, 9, 10, 11));
    controller.DeleteContainerDataAt(0, 0);
    // The window keeps indices 8 to 11, a whole row, and the items in it move up by one.
    EXPECT_THAT(Shown(), ElementsAre(9, 10, 11, 12));
}

TEST_F(ListsTest, ALineOfItemsFollowsEditsAnywhere) {
    auto &controller = ShowList<ScrollViewController>(
        {100, 250}, R"("ScrollViewController": {"scrollRect": ".", "containers": ["List"]})",
        R"("VerticalLayoutGroup": {"spacing": 10, "padding": {"top": 5, "bottom": 7}},
           "PooledSingleAxisLayoutContainer": {"hidePaddingWhenEmpty": true})");
    std::vector<ListItem> items = Items(8);
    items.push_back(std::make_shared<CountedItem>(8, ScrollObjectTypeEnum::KenoCard));
    controller.SetupContainerAt(0, {{friendRow, ContentLoader::Current().Load<Template>("item")->Root()}}, items);
    EXPECT_THAT(TakeErrors(), ElementsAre("Template not set for KenoCard in the templateDictionary passed in"));
    // Before the first scroll no row is live, and the top padding holds everything: 5 + 8 * 100 +
    // 7 * 10 = 875. The ninth item had no template and does not count.
    EXPECT_EQ(Paddings(), std::pair(875, 7));

    ScrollTo(340);
    controller.OnScroll();
    EXPECT_THAT(Shown(), ElementsAre(3, 4, 5));
    controller.DeleteContainerDataAt(0, 0);
    // After the first deletion index 3 holds the item numbered 4, which is in sight, so 6 moves in
    // at the end.
    controller.DeleteContainerDataAt(0, 3);
    EXPECT_THAT(Shown(), ElementsAre(3, 5, 6));
    controller.AddContainerDataAt(0, 3, std::make_shared<CountedItem>(40));
    EXPECT_THAT(Shown(), ElementsAre(3, 40, 5, 6));
    // Two rows precede the window, 5 + 2 * 110 = 225, and one follows it, 110 + 7 = 117.
    EXPECT_EQ(Paddings(), std::pair(225, 117));

    controller.DeleteEntireContainerDataAt(0);
    // Because hidePaddingWhenEmpty is set, the configured 5 and 7 vanish as well.
    EXPECT_EQ(Paddings(), std::pair(0, 0));
}

// In a view of 300 the list of 460 needs to scroll no further than 160, where row 2 begins, so row
// 4 ends there too. A view of 250 would need 210, which is inside a row, so the next edge at 260
// is taken. A view of 900 holds everything and begins at 0.
TEST_F(ListsTest, AListBeginsAtTheEdgeOfARow) {
    struct Case {
        size_t row;
        float view, begins;
    };
    // The list scrolls no further than to the first row from which all remaining rows fit into the view.
    for (const Case &c : {Case{1, 300, 100}, Case{2, 300, 160}, Case{4, 300, 160}, Case{4, 250, 260}, Case{3, 900, 0}})
        EXPECT_EQ(ScrollToRow(c.row, {0, 100, 160, 260, 360}, 460, c.view), c.begins) << c.row << " in " << c.view;
}

}
