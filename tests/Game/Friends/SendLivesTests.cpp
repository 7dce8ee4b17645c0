/*
 * Opens the popup for sending or requesting lives and checks which friends it lists, which are
 * picked and which can't be picked. The fixture's Open replaces whatever popup is up, and Shown
 * turns the rows into short texts that the test compares after searching, sending and selecting
 * all. The order of the steps matters, since the life sent midway changes what the later popups
 * show.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Flow/IGameController.h"
#include "Game/Friends/SendLivesPopup.h"
#include "Game/Friends/SocialGraphClient.h"
#include "Game/Inbox/FriendWidgets.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/UI/Controls/ToggleableButton.h"

#include "Engine/UI/Screens/IPopupService.h"

namespace Tarrowby {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class SendLivesTest : public DeviceTest {
protected:
    SendLivesPopup &Open(bool isSend, const std::string &preSelected = {}) {
        Norvex::Services::Popup()->ClearPopups();
        Step(20, frame);
        Norvex::Services::Popup()->DisplayImmediate(
            std::make_shared<SendReceivePopupConfig>(isSend, false, preSelected));
        Step(10, frame);
        return *dynamic_cast<SendLivesPopup *>(Norvex::Services::Popup()->CurrentPopup());
    }
    // Lists the popup's friends: "Ada+" is picked, and "Ada-" can't be picked.
    static Texts Shown(const SendLivesPopup &popup) {
        Texts shown;
        for (SocialFriendSelector *row : popup.GetComponentsInChildren<SocialFriendSelector>()) {
            const bool isPicked = row->GetComponentInChildren<ToggleCheckBox>()->IsToggled();
            // Being barred wins over being picked: a disabled row gets "-" even if its box is
            // toggled.
            shown.push_back(row->OwningPlayer()->DisplayName.substr(0, 3) + (!row->FriendEnabled() ? "-"
                                                                             : isPicked            ? "+"
                                                                                                   : ""));
        }
        return shown;
    }
};

TEST_F(SendLivesTest, FriendsArePickedAndRestAfterALife) {
    // Starts the game twice, since the first start leads into a level.
    PlayOn("phone", 5);
    PlayOn("phone", 5);
    StepUntil(
        [] { return Norvex::ServiceRef<IGameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE); });
    for (const char *id : {"player-003", "player-001", "player-002"}) {
        SocialGraphClient()->AddFriend(id);
        Step(10, frame);
    }
    // The friends were added as 003, 001, 002, yet the list doesn't follow that order.
    SendLivesPopup &popup = Open(true, "player-002");
    EXPECT_THAT(Shown(popup), ElementsAre("Ada", "Bra+", "Cle"));

    auto *search = popup.GetComponentInChildren<TextField>();
    // The spaces and the small letter must not keep Ada from being found.
    search->SetText(" ada ");
    Step(2, frame);
    EXPECT_THAT(Shown(popup), ElementsAre("Ada"));
    search->SetText("nobody");
    Step(2, frame);
    EXPECT_THAT(Shown(popup), IsEmpty());
    // Clearing the search brings back all rows, and the pick of player-002 has outlasted being
    // filtered out.
    search->SetText("");
    Step(2, frame);
    EXPECT_THAT(Shown(popup), ElementsAre("Ada", "Bra+", "Cle"));

    backend.ForgetRequests();
    popup.OnSend();
    // Pressed again with no frame between, when the first press has not been followed up yet.
    popup.OnSend();
    Step(20, frame);
    EXPECT_FALSE(popup.IsOpen());
    EXPECT_FALSE(Norvex::ServiceRef<InboxV3Manager>()->CanSendMessageDataType("send_life_v3", "player-002"));

    SendLivesPopup &again = Open(true, "player-002");
    again.OnSelectAll();
    EXPECT_THAT(Shown(again), ElementsAre("Ada+", "Bra-", "Cle+"));
    again.OnDeselectAll();
    EXPECT_THAT(Shown(again), ElementsAre("Ada", "Bra-", "Cle"));
    // A life just sent doesn't bar this popup: with isSend false, player-002 can be picked again.
    EXPECT_THAT(Shown(Open(false, "player-002")), ElementsAre("Ada", "Bra+", "Cle"));
}

}
}
