/*
 * Leads the inbox panel on the map's profile page through one whole visit: empty, filled with
 * twenty hearts from friends, ticked, and accepted as far as the player has room. The counter on
 * the page and the mark for "all" are checked after each change.
 */
#include "Game/GameFixture.h"
#include "Game/ShownParts.h"

#include "Game/Inbox/InboxPanelComponent.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/Map/Screen/IslandCanvasPaging.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Player/Inventory.h"

namespace Tarrowby {
namespace {

TEST_F(GameTest, TheInboxPanelAcceptsWhatIsTickedAndKeepsWhatCannotBeTaken) {
    InboxV3Manager &inbox = *Norvex::ServiceRef<InboxV3Manager>();
    ICurrency &hearts = *Player().GetComponent<IInventory>()->GetCurrency("Hearts");
    const IslandPagination &screen = *IslandPagination::Find();
    // Only the profile page is laid out and opened, and the panel is a part of it. The argument
    // true includes inactive objects in the search.
    screen.GetComponentInChildren<IslandCanvasViewV2PageScrollerManager>(true)->SetupLayout({"profile"}, "profile");
    Step(3);
    const auto panel = screen.GetComponentInChildren<InboxPanelComponent>();
    ASSERT_TRUE(panel);
    EXPECT_TRUE(IsShown(*panel, "Empty"));
    EXPECT_FALSE(IsShown(screen, "Inbox count"));

    // With 3 hearts there is room for two more, which decides how many of the twenty messages can
    // be accepted below.
    hearts.SetQuantity(3);
    inbox.DebugAddFakeMessages(20);
    inbox.GetRemoteMessages();
    Step(5);
    // The rows are gathered anew on each call, because accepting messages changes them.
    const auto rows = [&] { return panel->GetComponentsInChildren<SocialPanelMessageBox>(); };
    ASSERT_EQ(rows().size(), 20u);
    EXPECT_EQ(TextAt(screen, "Inbox count/Number"), "20");
    EXPECT_EQ(TextAt(*rows()[0], "Text"), "A friend has sent you a heart!");

    panel->SelectAllMessages();
    EXPECT_TRUE(IsShown(*panel, "All/Mark"));
    // The mark for "all" follows the single rows: one unticked row takes it away, and ticking that
    // row again brings it back.
    rows()[0]->DisableCheckMark();
    EXPECT_FALSE(IsShown(*panel, "All/Mark"));
    rows()[0]->EnableCheckMark();
    EXPECT_TRUE(IsShown(*panel, "All/Mark"));

    panel->AcceptSelectedMessageBoxes();
    // The hearts go from 3 to 5 and are then full, so two messages are used up and 18 of the 20
    // stay.
    EXPECT_EQ(hearts.Quantity(), 5);
    Step(3);
    EXPECT_EQ(rows().size(), 18u);
    EXPECT_EQ(TextAt(screen, "Inbox count/Number"), "18");
    EXPECT_FALSE(IsShown(*panel, "All/Mark"));
    // First the received rewards are shown, then a message that explains why the other messages stay.
    Answer(CanvasViewType::Id(Norvex::UI::CanvasViewType::UNIFIED_REWARD));
    Await(CanvasViewType::BASIC_MESSAGE);
}

}
}
