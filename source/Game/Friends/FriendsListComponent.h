/*
 * Declares the friends list, its rows and the data behind a row. The list makes one data object
 * for each friend and sorts them by CompareTo; the row then copies what it needs from the object
 * in SetupWithData. Rows are pooled, so whatever a row listens to must be released in
 * ResetOnGettingPooled as well as in CleanupForDestroy.
 */
#pragma once

#include "Game/Profile/PlayerIconComponent.h"
#include "Game/UI/Lists/ListView.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"

namespace Tarrowby {

struct FriendsPanelScrollObjectData final : ScrollObjectData {
    explicit FriendsPanelScrollObjectData(const PlayerProfile &player);
    // Negative if this friend comes before the other.
    int32_t CompareTo(const FriendsPanelScrollObjectData &other) const;

    // May be empty.
    std::string Name;
    // Identifies the friend for the icon, the name and the removal, and goes into the comparison
    // with the name.
    std::string Id;
    int64_t Level;
};

class FriendsPanelPlayerItem final : public ScrollObjectV2 {
public:
    static constexpr std::string_view LEVEL = "level_title_v0";

    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    void CleanupForDestroy() override;

    static void Describe(TypeDescription<FriendsPanelPlayerItem> type);

private:
    // Does nothing, but is registered in Describe and so has to exist.
    void OnButtonClicked() {}
    // Asks for confirmation first.
    void OnRemoveButtonClicked();
    void CleanupListeners() const;

    Ref<PlayerIconComponent> playerIcon;
    Ref<PlayerNameComponent> playerName;
    Ref<Label> nameText;
    Ref<Label> levelText;
    Ref<Button> removeFriendButton;

    // The friend shown at present. Set by SetupWithData and read when the remove button is
    // clicked.
    std::string playerId;
};

// The player's friends, sorted by name. Follows their changes while it is bound.
class FriendsListComponent final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;
    void UpdateFriendsList();

    static void Describe(TypeDescription<FriendsListComponent> type);

protected:
    void OnCreated() override;

private:
    Ref<ListView> friends;
    // Filled in Bind and emptied in Unbind, so the list hears events only in between.
    Norvex::BusHandlers handlers;
};

}
