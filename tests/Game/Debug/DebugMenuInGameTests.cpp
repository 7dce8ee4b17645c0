/*
 * Opens the debug menu from its real content and walks depth-first through the pages that its
 * buttons lead to. After each click it steps the game, expects no errors, goes deeper, and then
 * returns with the menu's own back button. The test ends by closing the menu and checking that no
 * form rows are left under it.
 */
#include "Game/Debug/DebugMenuRoot.h"
#include "Game/GameFixture.h"
#include "Game/UI/DebugTools/DebugFormRows.h"

#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {
namespace {

struct DebugMenuInGameTest : GameTest {
    // Visits each page twice, since each visit builds it anew.
    void VisitAllFrom(const std::string &path) {
        // Names are kept rather than buttons, as FindButton has to look each one up on the page
        // that is shown after the way back.
        const std::vector<std::string> buttons = PageButtons();
        for (const std::string &name : buttons)
            for (int visit = 0; visit < 2; ++visit) {
                SCOPED_TRACE(path + "/" + name);
                FindButton(name)->Click();
                Step(2);
                EXPECT_THAT(TakeErrors(), testing::IsEmpty());
                VisitAllFrom(path + "/" + name);
                menu->OnBackClicked();
                Step();
            }
    }
    // The page's own buttons, which stand before the tools.
    std::vector<std::string> PageButtons() const {
        std::vector<std::string> names;
        // Direct children only: a button inside a tool's row is not followed.
        for (const Transform *child : Page().Children())
            if (child->GetComponent<Button>())
                names.push_back(child->Name());
        return names;
    }
    Button *FindButton(std::string_view name) const { return Page().Find(name)->GetComponent<Button>(); }
    const Transform &Page() const { return *menu->ShownPage()->GetTransform(); }

    DebugMenuRoot *menu = nullptr;
};

TEST_F(DebugMenuInGameTest, EveryPageCanBeVisitedTwice) {
    menu = Instantiate(ContentLoader::Current().Load<SceneObject>("debug/Menu"))->GetComponent<DebugMenuRoot>();
    menu->Open();
    Step(2);
    // Without this, a menu with no buttons would pass, since the walk would have nothing to click.
    EXPECT_GT(PageButtons().size(), 3u);
    VisitAllFrom("");
    menu->Close();
    EXPECT_TRUE(menu->GetComponentsInChildren<DebugFormRows>(true).empty());
    Step(30);
}

}
}
