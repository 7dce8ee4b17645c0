/*
 * Runs one popup in two modes, giving lives to friends or asking them for some, where the mode
 * picks the texts and the message type. Showing it builds a panel for each visible friend who fits
 * the search. The panels and the select buttons work on one set of chosen ids, which survives a
 * rebuilding of the panels. Sending takes two steps: OnSend checks the connection, and OnPinged
 * sends the messages and closes the popup. A flag links the two steps, and closing clears it,
 * which cancels a send that still waits for the check.
 */
#include "Game/Friends/SendLivesPopup.h"

#include "Game/Accounts/CrossPlayManager.h"
#include "Game/Accounts/ISocialHelper.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/FriendEvents.h"
#include "Game/Inbox/FriendWidgets.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/UI/Controls/ScreenOverlays.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

// The popup's texts, as translation keys, and the type of the messages that it sends.
struct LivesRequest {
    std::string_view title, body, cooldown, messageType;
};
constexpr LivesRequest sendLives{"sendlives_title", "sendlives_body", "sendlives_cooldown", "send_life_v3"};
constexpr LivesRequest askForLives{"askforlives_title", "askforlives_body", "askforlives_cooldown", "request_life_v3"};

const LivesRequest &RequestOf(const SendReceivePopupConfig &config) { return config.IsSend ? sendLives : askForLives; }

// Whether the connection is being checked before a request is sent. Shared by all popups of this kind.
struct ConnectionCheck {
    bool isUnderWay = false;
};
constinit ProcessWide<ConnectionCheck> checkingConnection;

// The configured value is in milliseconds: 14400000 gives 14400 seconds, or four hours. Without a
// configuration the wait is a day.
int32_t SecondsBetweenMessages() {
    const auto *config = Services::Config()->Get<SmallFeatureConfig>();
    return config && config->cooldownConstants ? int32_t(config->cooldownConstants->sendMessages / 1000)
                                               : int32_t(TimeFormat::DayInSeconds);
}

}

SendReceivePopupConfig::SendReceivePopupConfig(bool isSend, bool, std::string preSelectedFriendId)
    : IsSend(isSend), PreSelectedFriendId(std::move(preSelectedFriendId)) {
    type = CanvasViewType::SEND_RECEIVE_LIVES;
}

// Fills cooldownText with the body text, which has the waiting time worked in. The text under the
// cooldown key is kept for ShowCooldownMessage.
bool SendLivesPopup::Setup() {
    const auto texts = Services::Translation();
    const LivesRequest &request = RequestOf(Config());
    titleText_portrait->SetText(texts->Translate(request.title));
    cooldownText->SetText(
        texts->Translate(request.body, TimeFormat::SecondsToHoursAndMinutesHumanReadable(SecondsBetweenMessages())));
    return true;
}

void SendLivesPopup::Display() {
    BasePopup::Display();
    // Subscribes before building the list, so that friends who are still loading appear once they
    // have come.
    handlers.Add<FriendsListUpdated>(this, &SendLivesPopup::OnFriendsLoaded);
    CreateFriendPanels();
}

void SendLivesPopup::Close() {
    // OnPinged takes a cleared flag as a sign to do nothing, so an answer that comes after closing
    // sends no messages. It also frees the next popup to send.
    checkingConnection.Get().isUnderWay = false;
    BasePopup::Close();
}

void SendLivesPopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    // Ends the subscription made in Display. The choice is dropped as well, so the next showing
    // starts without it.
    handlers.Remove();
    selectedPlayerIds.clear();
}

// --- The list ---

void SendLivesPopup::OnFriendsLoaded() {
    // Leaves a list that is already on screen alone, so an update doesn't rebuild the panels while
    // the player is choosing.
    if (friendPanels.empty())
        CreateFriendPanels();
}

void SendLivesPopup::ShowWhyNone(bool hasFriends) {
    using enum ISocialHelper::NoFriends;
    const ServiceRef<ISocialHelper> social;
    // Without a helper there is nothing to wait for, so the player is treated as one who has no
    // friends.
    const ISocialHelper::NoFriends reason = social ? social->WhyNone() : HasNone;
    noFriendsText->SetText(Services::Translation()->Translate(reason == Loading  ? "list_loading"
                                                              : reason == Failed ? "list_failed"
                                                                                 : "friends_tab_none"));
    noFriendsText->Host()->SetActive(!hasFriends);
    for (const Ref<SceneObject> &part : partsForFriends)
        part->SetActive(hasFriends);
    // Stays hidden while friends are loading or after a failure, when the message alone is shown:
    // it isn't known then that the player has none.
    for (const Ref<SceneObject> &part : partsWithoutFriends)
        part->SetActive(!hasFriends && reason == HasNone);
}

void SendLivesPopup::CreateFriendPanels() {
    // Empties the map before the old panels are destroyed, so that it never refers to a panel on
    // its way out.
    for (const auto &[id, panel] : std::exchange(friendPanels, {})) {
        if (!panel)
            continue;
        panel->CleanupForDestroy();
        panel->Host()->SetActive(false);
        Destroy(panel->Host());
    }
    const ServiceRef<ISocialHelper> social;
    std::vector<PlayerPtr> friends = social ? social->GetVisibleFriends() : std::vector<PlayerPtr>();
    ShowWhyNone(!friends.empty());
    // A negative comparison means that the first name goes first. Friends whose names compare
    // equal keep the order in which the helper gave them.
    std::ranges::stable_sort(friends, [](const PlayerPtr &a, const PlayerPtr &b) {
        return PlayerProfileUtil::CompareFriendNames(*a, *b) < 0;
    });
    // Both sides are lowered and the search text is trimmed, so " Ann " finds "Joanna".
    const std::string wanted = ToLower(Trim(searchBarText_portrait->Text()));
    for (const PlayerPtr &player : friends) {
        const std::string name =
            player->DisplayName.empty() ? PlayerProfileUtil::GetFallbackUIDisplayName(player->Id) : player->DisplayName;
        if (Contains(ToLower(name), wanted))
            AddFriendPanel(player);
    }
}

// Puts one friend into the list. The panel gets this popup along with the player, which lets it
// report picks through ISendLivesPopup.
void SendLivesPopup::AddFriendPanel(const PlayerPtr &player) {
    SocialFriendSelector *panel = Instantiate(panelPrefabReference, scrollContainer.Get());
    friendPanels[player->Id] = panel;
    panel->SetPlayerData(player, this);
    // Friends to whom the inbox would not send this type of message now are disabled, and neither
    // the preselection below nor OnSelectAll picks them.
    panel->SetFriendEnabled(
        ServiceRef<InboxV3Manager>()->CanSendMessageDataType(RequestOf(Config()).messageType, player->Id));
    if (panel->FriendEnabled() && player->Id == Config().PreSelectedFriendId)
        selectedPlayerIds.insert(player->Id);
    // Takes the mark from the set, since the panel is new and the friend may have been picked on
    // an earlier one.
    panel->SetSelected(selectedPlayerIds.contains(player->Id));
}

// Goes through the existing panels, so friends whom the search has filtered out are not added.
void SendLivesPopup::OnSelectAll() {
    for (const auto &[id, panel] : friendPanels) {
        if (!panel->FriendEnabled())
            continue;
        selectedPlayerIds.insert(id);
        panel->SetSelected(true);
    }
}

void SendLivesPopup::OnDeselectAll() {
    // Clears the whole set, including friends picked earlier whom the present search hides.
    selectedPlayerIds.clear();
    for (const auto &[id, panel] : friendPanels)
        panel->SetSelected(false);
}

void SendLivesPopup::ShowCooldownMessage() {
    overlayMessage->ShowMessage(Services::Translation()->Translate(RequestOf(Config()).cooldown));
}

// --- Sending ---

void SendLivesPopup::OnSend() {
    // Sets the flag and reads its old value in one step. A second press during the check ends
    // here, so the messages aren't sent twice.
    if (std::exchange(checkingConnection.Get().isUnderWay, true))
        return;
    ServiceRef<IConnectionService>()->Ping(Delegate(this, &SendLivesPopup::OnPinged));
}

void SendLivesPopup::OnPinged(bool isConnected) {
    // The flag is already cleared if the popup was closed during the check. Otherwise it is
    // cleared here, before the result is looked at, so that the button works again after a failed
    // check.
    if (!std::exchange(checkingConnection.Get().isUnderWay, false))
        return;
    // Leaves the popup open with its choice intact, so that the player can try again.
    if (!isConnected) {
        const auto message = BasicMessagePopupConfig::Trouble("clubs_check_connection");
        message->hasCloseButton = true;
        Services::Popup()->DisplayImmediate(message);
        return;
    }
    const ServiceRef<InboxV3Manager> inbox;
    // Takes the ids from the set and not from the panels, so friends count even if the search
    // hides them now.
    const std::vector<std::string> recipients(selectedPlayerIds.begin(), selectedPlayerIds.end());
    if (!Config().IsSend) {
        inbox->SendMessages(RequestLifeMessageContent(), recipients);
    } else if (!recipients.empty()) {
        // Called once for the whole sending, however many friends receive a life.
        ServiceRef<CrossPlayManager>()->SendLife();
        inbox->SendMessages(SendLifeMessageContent(), recipients);
    }
    Close();
}

void SendReceivePopupConfig::Describe(TypeDescription<SendReceivePopupConfig> type) {
    type.Base<PopupConfig>().Fields<&SendReceivePopupConfig::IsSend, &SendReceivePopupConfig::PreSelectedFriendId>();
}
void SendLivesPopup::Describe(TypeDescription<SendLivesPopup> type) {
    type.Base<BasePopup>()
        .Fields<&SendLivesPopup::panelPrefabReference, &SendLivesPopup::scrollContainer,
                &SendLivesPopup::titleText_portrait, &SendLivesPopup::cooldownText,
                &SendLivesPopup::searchBarText_portrait, &SendLivesPopup::overlayMessage,
                &SendLivesPopup::noFriendsText, &SendLivesPopup::partsForFriends,
                &SendLivesPopup::partsWithoutFriends>()
        .Methods<&SendLivesPopup::CreateFriendPanels, &SendLivesPopup::OnSelectAll, &SendLivesPopup::OnDeselectAll,
                 &SendLivesPopup::OnSend>();
}
DESCRIBED_TYPE(SendReceivePopupConfig, "Tarrowby.SendReceivePopupConfig")
DESCRIBED_TYPE(SendLivesPopup, "Tarrowby.SendLivesPopup")

}
