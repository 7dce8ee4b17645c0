/*
 * Asks whether to remove the friend named in the popup's configuration, and on consent sends the
 * request to the social graph client. FriendRemovedEvent goes out only after the request succeeds.
 */
#include "Game/Friends/RemoveFriendPopup.h"

#include "Game/Events/FriendEvents.h"
#include "Game/Friends/SocialGraphClient.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

bool RemoveFriendPopup::Setup() {
    mainText->SetText(Services::Translation()->Translate(REMOVE_FRIEND, Config().playerName));
    return true;
}

void RemoveFriendPopup::OnRemoveButtonClicked() {
    // Filled before the request, and copied into the lambda, because the popup closes without
    // waiting and its configuration can't be relied on by then.
    FriendRemovedEvent removed;
    removed.FriendId = Config().playerId;
    removed.FriendName = Config().playerName;
    // Without a client or an id nothing is requested and no event follows, but the popup still
    // closes.
    if (const SocialGraphClient client; client && !removed.FriendId.empty())
        client->RemoveFriend(removed.FriendId)->Then([removed] {
            Services::Event()->Dispatch(FriendRemovedEvent(removed));
        });
    Close();
}

void RemoveFriendPopupConfig::Describe(TypeDescription<RemoveFriendPopupConfig> type) {
    type.Base<PopupConfig>().Fields<&RemoveFriendPopupConfig::playerId, &RemoveFriendPopupConfig::playerName>();
}
void RemoveFriendPopup::Describe(TypeDescription<RemoveFriendPopup> type) {
    using Self = RemoveFriendPopup;
    type.Base<BasePopup>().Fields<&Self::mainText>().Methods<&Self::OnRemoveButtonClicked>();
}
DESCRIBED_TYPE(RemoveFriendPopupConfig, "Tarrowby.RemoveFriendPopupConfig")
DESCRIBED_TYPE(RemoveFriendPopup, "Tarrowby.RemoveFriendPopup")

}
