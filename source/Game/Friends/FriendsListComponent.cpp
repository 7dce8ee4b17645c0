/*
 * Shows the visible friends as sorted rows, or a loading or failure state when there are none.
 * Binding subscribes to FriendsListUpdated and fills the list at once; each later event builds all
 * rows anew from ISocialHelper. A row takes its contents from its data object, and its remove
 * button opens the confirmation popup, which does the removing.
 */
#include "Game/Friends/FriendsListComponent.h"

#include "Game/Accounts/ISocialHelper.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/FriendEvents.h"
#include "Game/Friends/RemoveFriendPopup.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- A row ---

FriendsPanelScrollObjectData::FriendsPanelScrollObjectData(const PlayerProfile &player)
    : ScrollObjectData(ScrollObjectTypeEnum::ProfileFriend), Name(player.DisplayName), Id(player.Id),
      Level(player.Level) {}

// The ids are passed along with the names so that friends with equal or empty names can still be
// told apart.
int32_t FriendsPanelScrollObjectData::CompareTo(const FriendsPanelScrollObjectData &other) const {
    return PlayerProfileUtil::CompareFriendNames(Name, other.Name, Id, other.Id);
}

void FriendsPanelPlayerItem::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
    // Set before the data is looked at, so the button follows the setting even when the item is of
    // another type.
    removeFriendButton->Host()->SetActive(Services::Config()->Get<WendalSmallFeatureConfig>()->removeFriendsEnabled);
    // Gives null for an item of another type; the row's id, texts and icon are then left alone.
    const auto *data = dynamic_cast<const FriendsPanelScrollObjectData *>(item.get());
    if (!data)
        return;
    playerId = data->Id;
    levelText->SetText(Services::Translation()->Translate(LEVEL, data->Level));
    playerIcon->SetupWithPlayerId(playerId);
    playerName->SetupWithPlayerId(playerId);
}

// Shared by pooling and destruction, since a row can leave the screen either way.
void FriendsPanelPlayerItem::CleanupListeners() const {
    playerIcon->CleanupListeners();
    playerName->CleanupListeners();
}

void FriendsPanelPlayerItem::ResetOnGettingPooled() {
    ScrollObjectV2::ResetOnGettingPooled();
    // A pooled row will be set up again for another friend, so its icon and name must stop
    // listening for the former one.
    CleanupListeners();
}

void FriendsPanelPlayerItem::CleanupForDestroy() {
    // The row lets go of its own listeners before the base class cleans up.
    CleanupListeners();
    ScrollObjectV2::CleanupForDestroy();
}

void FriendsPanelPlayerItem::OnRemoveButtonClicked() {
    AppItemClickedEvent clicked;
    clicked.itemID = "Unfriend";
    Services::Event()->Dispatch(clicked);
    const auto question = std::make_shared<RemoveFriendPopupConfig>();
    question->playerId = playerId;
    // The name comes from the label as the player sees it, because the row keeps only the id from
    // its data.
    question->playerName = nameText->Text();
    Services::Popup()->SetNextPopup(question);
}

// --- The list ---

void FriendsListComponent::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Looks for a connection. Once there is one, the social record is read, which fills the list.
    friends->RetryClicked.Add({this, [] { ServiceRef<IConnectionService>()->Ping(); }});
}

void FriendsListComponent::Bind() {
    // Subscribes first and then fills the list, since changes made while the list was unbound have
    // sent it no event.
    handlers.Add<FriendsListUpdated>(this, &FriendsListComponent::UpdateFriendsList);
    UpdateFriendsList();
}

void FriendsListComponent::Unbind() {
    // The handlers go first, so that no update can refill the list once it has been cleaned.
    handlers.Remove();
    friends->Container().Cleanup(false, true);
}

void FriendsListComponent::UpdateFriendsList() {
    std::vector<std::shared_ptr<FriendsPanelScrollObjectData>> rows;
    for (const PlayerPtr &player : ServiceRef<ISocialHelper>()->GetVisibleFriends())
        rows.push_back(std::make_shared<FriendsPanelScrollObjectData>(*player));
    // Compares the rows themselves, not their pointers. Equal rows must give false, as the sort
    // requires, hence "< 0" and not "<= 0".
    std::ranges::sort(rows, [](const auto &a, const auto &b) { return a->CompareTo(*b) < 0; });
    using enum ISocialHelper::NoFriends;
    // The reason is asked for only when there are no rows. With three friends it is HasNone
    // whatever the helper would say, and Show gets three rows; with no friends and Loading, the
    // loading state appears; with no friends and HasNone, Show gets an empty list.
    const ISocialHelper::NoFriends reason = rows.empty() ? ServiceRef<ISocialHelper>()->WhyNone() : HasNone;
    if (reason == Loading)
        friends->ShowLoading();
    else if (reason == Failed)
        friends->ShowFailed();
    else
        friends->Show({rows.begin(), rows.end()});
}

void FriendsPanelPlayerItem::Describe(TypeDescription<FriendsPanelPlayerItem> type) {
    using Self = FriendsPanelPlayerItem;
    // The two click handlers are registered under text names, so renaming a method here does not
    // change the name it is known by.
    type.Base<ScrollObjectV2>()
        .Fields<&Self::playerIcon, &Self::playerName, &Self::nameText, &Self::levelText, &Self::removeFriendButton>()
        .Method<&Self::OnButtonClicked>("OnButtonClicked")
        .Method<&Self::OnRemoveButtonClicked>("OnRemoveButtonClicked");
}
void FriendsListComponent::Describe(TypeDescription<FriendsListComponent> type) {
    type.Base<AbstractBindableComponent>().Fields<&FriendsListComponent::friends>();
}
DESCRIBED_TYPE(FriendsPanelPlayerItem, "Tarrowby.FriendsPanelPlayerItem")
DESCRIBED_TYPE(FriendsListComponent, "Tarrowby.FriendsListComponent")

}
