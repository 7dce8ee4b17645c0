/*
 * Drives paged screens, carousels, a sliding sheet and a collapsing header by drags, clicks and
 * frames, and compares the positions they come to rest at. Two helpers of the fixture build the
 * larger widgets from JSON, and the sheet and the header are described in their own tests. Drag
 * moves the finger and Step then lets the widget settle, so a position is read after enough frames
 * have gone by. The numbers are in units of the screen or of the widget's own size.
 */
#include "Engine/UI/PieceFixture.h"

#include "Game/UI/Carousel/CarouselPagePips.h"
#include "Game/UI/Pages/PagedNavigationManager.h"
#include "Game/UI/Scrolling/CollapsableHeaderScrollRect.h"
#include "Game/UI/Scrolling/SlideScrollRect.h"

#include "Hostside/Canvas/Toggle.h"

using testing::ElementsAre;

namespace Tarrowby {

namespace {

// Gives the tests two widgets ready for use: pages with tabs, and a carousel whose scrollers,
// containers and items can be chosen. Templates are defined before the widget that names them is
// shown.
class PagingTest : public Norvex::PieceTest {
protected:
    // Shows four pages, each 1080 wide. The second page is open, and has a vertical list.
    TabbedPages &ShowPages() {
        // The width is set before the pages are shown because their positions follow from it: one
        // page is one screen width.
        Screen::SetSize({1080, 1920});
        Define("tab", R"({"components": {"Toggle": {}, "ToggleGroupedNavigatorButton": {"toggle": "."}}})");
        auto &pages =
            Show<TabbedPages>(R"({"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0], "components": {
            "PaginatedNavigationScroller": {"pagesContent": "Row", "pagesViewport": "."},
            "TabbedPages": {"scroller": ".", "pages": "Row", "tabs": "Tabs", "defaultLocation": "B"}}, "children": [
            {"name": "Row", "components": {"RectTransform": {}}, "children": [{"name": "A"},
                {"name": "B", "sizeDelta": [4000, 2000], "components": {"Image": {},
                 "NestedNavigationScroller": {"content": "Items", "horizontal": false}},
                 "children": [{"name": "Items", "sizeDelta": [100, 9000], "components": {"RectTransform": {}}}]},
                {"name": "C"}, {"name": "D"}]},
            {"name": "Tabs", "components": {"TabBar": {}}, "children": [{"name": "1", "template": "tab"},
                {"name": "2", "template": "tab"}, {"name": "3", "template": "tab"}, {"name": "4", "template": "tab"}]}]})");
        // Gives the pages some frames to take their sizes and to move to the default location.
        Step(5);
        return pages;
    }
    static Vector2 PlaceOf(const Component &root, std::string_view path) {
        return RectOf(root.GetTransform()->Find(path))->AnchoredPosition();
    }

    Carousel &ShowCarousel(std::string_view scrollers, int containers, int items) {
        Define("page", R"({"components": {"RectTransform": {}, "CarouselItemContainer": {}}})");
        Define("pip", R"({"components": {"CarouselPagePip": {}}})");
        // The text goes through Format, so doubled braces stand for single ones and {0} takes the
        // scrollers. They must come as members of a JSON object, without enclosing braces.
        auto &carousel = Show<Carousel>(Format(R"({{"sizeDelta": [400, 400], "components": {{"Image": {{}}, {0},
            "Carousel": {{"nodeAttachmentPoint": ".", "itemContainerTemplate": "page"}}}}}})",
                                               scrollers));
        // A scroller on the same object does not drive the carousel by itself here. It is handed
        // over explicitly.
        for (CarouselScrollerBase *scroller : carousel.GetComponents<CarouselScrollerBase>())
            carousel.AddScrollProvider(*scroller);
        // Containers are the objects that get shown, items are merely counted. The two numbers are
        // independent, and one Refresh after both are known assigns items to containers.
        for (int i = 0; i < containers; ++i)
            carousel.AddItem(*carousel.CreateContainer()->Host(), false);
        carousel.SetItemCount(items);
        carousel.Refresh();
        return carousel;
    }
};

}

TEST_F(PagingTest, ASwipeTurnsThePageAndASlowDragDoesNot) {
    TabbedPages &pages = ShowPages();
    // The row is placed by its middle, which lies between B and C. B in view thus means 540, C
    // means -540, and D means -1620.
    EXPECT_NEAR(PlaceOf(pages, "Row").x, 540, 0.01);
    // This drag covers the same 150 as the later swipe but takes 24 steps instead of 12. It is too
    // slow to turn the page and too short to pass its middle, so the row goes back.
    Drag({600, 900}, {450, 900}, 24);
    Step(30);
    EXPECT_NEAR(PlaceOf(pages, "Row").x, 540, 0.01);
    // A vertical drag at the same place goes to the list inside the page. The sideways swipe after
    // it starts over that list too, and still has to reach the row.
    Drag({600, 900}, {600, 1200}, 12);
    EXPECT_GT(PlaceOf(pages, "Row/B/Items").y, 250);
    Drag({600, 900}, {450, 900}, 12);
    Step(30);
    EXPECT_NEAR(PlaceOf(pages, "Row").x, -540, 0.01);
    EXPECT_TRUE(pages.IsCurrentLocation("C"));
    EXPECT_TRUE(pages.GetComponentsInChildren<Toggle>()[2]->IsOn());
}

TEST_F(PagingTest, ATabGoesToItsPageUnlessThatIsRefused) {
    TabbedPages &pages = ShowPages();
    const std::vector<Toggle *> tabs = pages.GetComponentsInChildren<Toggle>();
    // The callback returns false for the first page, which refuses it. The tab that was just
    // switched on must then go off again and the tab of the open page come back on.
    pages.SetOnScrollToPageCustomControlProcess([](int index) { return index != 0; });
    tabs[0]->SetOn(true);
    EXPECT_TRUE(pages.IsCurrentLocation("B") && tabs[1]->IsOn() && !tabs[0]->IsOn());
    tabs[3]->SetOn(true);
    Step(40);
    // The last page stays in view when the width changes, so its place is worked out anew: one and
    // a half new widths to the left.
    Screen::SetSize({1920, 1080});
    Step(5);
    EXPECT_NEAR(PlaceOf(pages, "Row").x, -1.5 * 1920, 0.01);
}

TEST_F(PagingTest, ACarouselUsesFewContainersForManyItems) {
    Carousel &carousel =
        ShowCarousel(R"("CarouselPagePipScroller": {"pipAttachmentPoint": ".", "pipTemplate": "pip"})", 3, 10);
    // Lists the items in the order of the containers. Containers that are switched off are left
    // out, as they show nothing.
    const auto shown = [&] {
        std::vector<int> items;
        for (const Ref<CarouselItemContainer> &container : carousel.ItemContainers())
            if (container->Host()->IsActiveSelf())
                items.push_back(container->DataIndex());
        return items;
    };
    EXPECT_THAT(shown(), ElementsAre(2, 1, 0));
    // A reference, not a copy: the same variable is read again after the number of items has
    // changed, and then has to show two dots.
    const auto &pips = carousel.GetComponent<CarouselPagePipScroller>()->Pips();
    PointerEvent click;
    pips[9]->OnPointerClick(click);
    Step(120);
    EXPECT_EQ(carousel.FocusedItemIndex(), 9);
    EXPECT_TRUE(pips[9]->IsActive() && !pips[0]->IsActive());
    // The neighbours of the last item are 8 and, going round, 0. Three containers are enough for
    // that.
    EXPECT_THAT(shown(), testing::UnorderedElementsAre(8, 9, 0));

    // With fewer items than containers, the one left over is switched off instead of repeating an
    // item.
    carousel.SetItemCount(2);
    carousel.Refresh();
    EXPECT_EQ(shown().size(), 2);
    EXPECT_EQ(pips.size(), 2);
}

TEST_F(PagingTest, ADotGoesOnFromWhereASwipeHasLed) {
    Carousel &carousel = ShowCarousel(R"("CarouselSwipeScroller": {},
        "CarouselPagePipScroller": {"pipAttachmentPoint": ".", "pipTemplate": "pip"})",
                                      4, 4);
    Drag({600, 500}, {400, 500});
    Step(120);
    const float swiped = carousel.ScrollValue();
    // Makes sure that the swipe has moved the carousel at all. Without this, the comparison below
    // would hold even for a dot that starts from 0.
    ASSERT_GT(swiped, 0.3f);
    PointerEvent click;
    carousel.GetComponent<CarouselPagePipScroller>()->Pips()[3]->OnPointerClick(click);
    // One frame is enough: a dot that started from its own old value would at once put the scroll
    // value below where the swipe left it.
    Step();
    EXPECT_GE(carousel.ScrollValue(), swiped);
}

TEST_F(PagingTest, ACarouselIsThrownAndGoesRoundByItself) {
    Carousel &carousel =
        ShowCarousel(R"("CarouselSwipeScroller": {}, "CarouselTimedScroller": {"secondsBetweenScroll": 3})", 3, 3);
    Drag({600, 500}, {400, 500});
    Step(120);
    // The finger covers 200 of the carousel's 400, yet the carousel comes to rest two items on, so
    // the throw carries it further.
    EXPECT_EQ(carousel.FocusedItemIndex(), 2);
    Step(300);
    // The timer moves on by one item, and from the last of three that leads to the first.
    EXPECT_EQ(carousel.FocusedItemIndex(), 0);
}

TEST_F(PagingTest, ACarouselOfOneItemStaysWhereItIs) {
    Carousel &carousel = ShowCarousel(R"("CarouselScrollBarHandle": {}, "CarouselSwipeScroller": {})", 1, 1);
    Drag({600, 500}, {400, 500});
    Step(120);
    // One item leaves no way to go. An exact 0 is asked for, so neither a remainder of the drag
    // nor a value that is not a number would pass.
    EXPECT_EQ(carousel.ScrollValue(), 0);
    EXPECT_EQ(carousel.FocusedItemIndex(), 0);
}

TEST_F(PagingTest, ASheetFollowsTheFingerAndThenScrolls) {
    Screen::SetUnsafeMargins({0, 50, 0, 0});
    auto &list =
        Show<SlideScrollRect>(R"({"anchorMin": [0, 0], "anchorMax": [1, 0], "pivot": [0.5, 0], "sizeDelta": [0, 200],
        "components": {"Image": {}, "SlideScrollRect": {"content": "Items", "horizontal": false, "inertia": false,
        "sliderTransform": ".", "slideMethod": "distance", "collapsedOffset": 200, "expandedOffset": 600,
        "compensateForSafeArea": true, "referenceResolution": [1000, 1000]}}, "children": [{"name": "Items",
        "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "sizeDelta": [0, 3000], "components": {"RectTransform": {}}}]})");
    const RectTransform &sheet = *list.GetRectTransform();
    // The margin of 50 is added to both ends of the way: collapsed is 200 + 50 = 250 and expanded
    // is 600 + 50 = 650. Setting the expanded offset while collapsed must not move the sheet.
    list.CollapseInstant();
    list.SetExpandedOffset(600);
    EXPECT_EQ(sheet.Height(), 250);
    Drag({500, 100}, {500, 300});
    EXPECT_EQ(sheet.Height(), 450);
    EXPECT_EQ(PlaceOf(list, "Items").y, 0);
    // Of these 400, the sheet takes the 200 that it lacks to 650. The other 200 scroll the list,
    // which stood still while the sheet could grow. Inertia is off, so the amounts stay exact.
    Drag({500, 100}, {500, 500});
    EXPECT_EQ(sheet.Height(), 650);
    EXPECT_NEAR(PlaceOf(list, "Items").y, 200, 0.01);

    // Without sliding by hand, collapsing goes down to 0 instead of 250. After 16 frames the sheet
    // is about halfway, at 650 / 2 = 325.
    list.EnableManualSlide(false);
    list.Collapse();
    Step(16);
    EXPECT_NEAR(sheet.Height(), 325, 1);
    Step(20);
    EXPECT_EQ(sheet.Height(), 0);
}

TEST_F(PagingTest, AHeaderThatIsLetGoHalfwayGoesOn) {
    Define("band",
           R"({"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "components": {"CanvasGroup": {}}})");
    auto &list = Show<CollapsableHeaderScrollRect>(R"({"sizeDelta": [1000, 1000], "components": {"Image": {},
        "CollapsableHeaderScrollRect": {"content": "Items", "horizontal": false, "header": "Tall",
        "headerCollapsed": "Low", "headerCollapsedCg": "Low"}}, "children": [
        {"name": "Items", "template": "band", "sizeDelta": [0, 3000]}, {"name": "Tall", "template": "band", "sizeDelta": [0, 400]},
        {"name": "Low", "template": "band", "sizeDelta": [0, 100]}]})");
    // The tall header has 400 - 100 = 300 to go until the low one remains. The finger moves it by
    // 100, and after the release it covers the rest by itself.
    Drag({500, 100}, {500, 200});
    Step(90);
    EXPECT_NEAR(PlaceOf(list, "Tall").y, 300, 0.1);
    EXPECT_NEAR(PlaceOf(list, "Low").y, 0, 0.1);
    // The same 100 downwards leads all the way back, not just to a place in between.
    Drag({500, 200}, {500, 100});
    Step(90);
    EXPECT_NEAR(PlaceOf(list, "Items").y, 0, 0.1);
}

}
