/*
 * Removes a friend through the popup's button, first while the backend fails and then while it
 * works. Both tries run the same lambda, which shows the popup, presses the button and sees it
 * close. After each one the test compares the events heard with the friends left in the social
 * record.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Events/FriendEvents.h"
#include "Game/Friends/RemoveFriendPopup.h"
#include "Game/Friends/SocialGraphClient.h"

#include "Engine/UI/Screens/IPopupService.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using RemoveFriendTest = DeviceTest;

TEST_F(RemoveFriendTest, AFriendIsGoneOnceTheBackendHasRemovedHim) {
    PlayOn("phone", 7);
    SocialGraphClient()->AddFriend("player-002");
    // The friend reaches the record some frames after AddFriend, and without it there would be
    // nothing to remove.
    StepUntil([] { return !OwnSocialRecord()->Friends.empty(); });
    Norvex::Services::Event()->AddEventHandler<FriendRemovedEvent>(
        [&](FriendRemovedEvent &event) { heard.push_back(event.FriendId + " " + event.FriendName); });
    const auto remove = [&] {
        const auto config = std::make_shared<RemoveFriendPopupConfig>();
        config->playerId = "player-002";
        config->playerName = "Bram";
        Norvex::Services::Popup()->DisplayImmediate(config);
        Step(5, frame);
        auto &popup = dynamic_cast<RemoveFriendPopup &>(*Norvex::Services::Popup()->CurrentPopup());
        EXPECT_THAT(popup.GetComponentsInChildren<Label>(),
                    testing::Contains(testing::Property(&Label::Text, testing::HasSubstr("Bram"))));
        popup.OnRemoveButtonClicked();
        Step(20, frame);
        EXPECT_FALSE(popup.IsOpen());
    };

    heard.clear();
    // The fault stays until ClearFaults. The popup closes even so, but no event comes and the
    // friend stays in the record.
    backend.AddFault("/friend/", StandIns::Fault::Status(500), TestBackend::Always);
    remove();
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_THAT(OwnSocialRecord()->Friends, ElementsAre("player-002"));

    backend.ClearFaults();
    remove();
    EXPECT_THAT(heard, ElementsAre("player-002 Bram"));
    EXPECT_THAT(OwnSocialRecord()->Friends, IsEmpty());
}

}
}
