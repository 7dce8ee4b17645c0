/*
 * Tests the parts that divide a panel: a splitter, tabs and an accordion. Each is built from a
 * template next to the objects it controls, moved with the simulated mouse or through its methods,
 * and judged by the width or visibility of those objects.
 */
#include "Engine/UI/Desktop/DesktopFixture.h"
#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Engine/UI/Desktop/Foldouts.h"
#include "Engine/UI/Desktop/Splitter.h"
#include "Hostside/Window/MouseCursor.h"

using namespace Norvex;
using testing::ElementsAre;

namespace {

// The left side starts at its preferred 200, is dragged to 250 and then far past its minimum, and
// must have the same width when the piece is built a second time.
TEST_F(DesktopTest, ASplitterIsRememberedWhereTheUserLeftIt) {
    const auto show = [this]() -> Splitter & {
        return Show<Splitter>(
            R"({"name": "Page", "template": "ui/desktop/layout/Row", "sizeDelta": [600, 200], "items": [
            {"name": "Left", "components": {"LayoutElement": {"minWidth": 100, "preferredWidth": 200, "minHeight": 200}}},
            {"name": "Splitter", "template": "ui/desktop/layout/VerticalSplitter"},
            {"name": "Right", "components": {"LayoutElement": {"flexibleWidth": 1, "minWidth": 50, "minHeight": 200}}}]})");
    };
    Splitter *splitter = &show();
    EXPECT_EQ(Part<RectTransform>("Left").Width(), 200);
    const Vector2 line = splitter->GetTransform()->Position().XY();
    // Hovering is enough to change the cursor; no button is pressed.
    Input::PostPointer(line);
    Step(2);
    EXPECT_EQ(MouseCursor::Shape(), CursorShape::ResizeAcross);
    Drag(line, line + Vector2(50, 0));
    Step();
    EXPECT_EQ(Part<RectTransform>("Left").Width(), 250);
    // Each side keeps its minimum width.
    Drag(line + Vector2(50, 0), line - Vector2(300, 0));
    EXPECT_EQ(Part<RectTransform>("Left").Width(), 100);
    // The first splitter is gone after this, so the pointer to it must not be used again. Without
    // a remembered place the new one would start at 200.
    DestroyImmediate(piece);
    show();
    Step();
    EXPECT_EQ(Part<RectTransform>("Left").Width(), 100);
    // The stored -100 is the final width of 100 less the preferred 200.
    EXPECT_NE(Preferences::Current().GetText("pexlar.ui.v1").find(":-100"), std::string::npos);
}

// The selection follows the tab and not its index, and moving it raises no OnTabSelect.
TEST_F(DesktopTest, TabsShowOneObjectAndKeepItWhenTheyAreSorted) {
    DesktopTabs &tabs = Show<DesktopTabs>(R"({"components": {"RectTransform": {}}, "children": [
        {"name": "Tabs", "template": "ui/desktop/tabs/Tabs", "sizeDelta": [400, 30],
         "tabs": [{"name": "Goals", "content": "A"}, {"name": "Rules", "content": "B"}, {"name": "Pieces", "content": "C"}]},
        {"name": "A"}, {"name": "B"}, {"name": "C"}]})");
    std::vector<int> chosen;
    tabs.OnTabSelect.Add([&](int32_t index) { chosen.push_back(index); });
    Tap(tabs.ButtonOf(1)->GetTransform()->Position().XY());
    EXPECT_THAT(chosen, ElementsAre(1));
    EXPECT_FALSE(IsOn("A"));
    EXPECT_TRUE(IsOn("B"));
    std::vector<DesktopTabs::Tab> sorted = tabs.TabObjects();
    std::ranges::reverse(sorted);
    // After the reversal the order is Pieces, Rules, Goals; the swap puts the selected "Rules"
    // first, so its index falls from 1 to 0.
    std::swap(sorted[0], sorted[1]);
    tabs.SetTabObjects(sorted);
    EXPECT_EQ(tabs.SelectedTabIndex(), 0);
    EXPECT_THAT(chosen, ElementsAre(1));
    // Removes the selected tab. The one that takes its place, "Pieces", is selected and its
    // content shown.
    sorted.erase(sorted.begin());
    tabs.SetTabObjects(sorted);
    EXPECT_EQ(tabs.SelectedTab()->name, "Pieces");
    EXPECT_TRUE(IsOn("C"));
}

// Opening B closes A, which the template had opened. Once several may be open, opening A leaves B
// as it is.
TEST_F(DesktopTest, AnAccordionHasOneOpenPart) {
    Accordion &accordion = Show<Accordion>(R"({"template": "ui/desktop/layout/Accordion", "items": [
        {"name": "A", "template": "ui/desktop/layout/Foldout", "open": true},
        {"name": "B", "template": "ui/desktop/layout/Foldout"}]})");
    accordion.Items()[1]->Handle()->Click();
    EXPECT_FALSE(IsOn("A/Content"));
    EXPECT_TRUE(IsOn("B/Content"));
    accordion.SetOnlyOneOpen(false);
    accordion.Items()[0]->Open();
    EXPECT_TRUE(IsOn("B/Content"));
}

}
