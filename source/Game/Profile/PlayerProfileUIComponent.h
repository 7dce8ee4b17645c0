#pragma once

#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Profile/PlayerProfileGuides.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"

namespace Kelvane::ClubsSdk {
struct Club;
}

namespace Tarrowby {

// The card of a player: who he is, his team, and how he plays. The player's own card has a button to edit it, and
// follows his changes.
class PlayerProfileUIComponent final : public Norvex::AbstractBindableComponent {
public:
    static constexpr std::string_view NO_TEAM = "pp_NoTeam_v2";
    static constexpr std::string_view START_DATE = "pp_StartDate";
    static constexpr std::string_view WIN_STREAK = "pp_WinStreak";
    static constexpr std::string_view NUM_FRIENDS = "pp_NumFriends";

    void Bind() override;
    void Unbind() override;
    // Called when the card's page comes into view, and when it goes out of view.
    void OnCardDisplayed();
    void OnCardLeft() { ftueController->ResetFtue(); }

    void SetupWithLocalPlayer();
    void SetupWithPlayer(const PlayerPtr &player);
    void OnEditButtonClicked();

    static void Describe(TypeDescription<PlayerProfileUIComponent> type);

private:
    void OnPlayerProfileDisplayEdited() { SetupWithLocalPlayer(); }
    void OnFriendsListUpdated() { SetupWithLocalPlayer(); }
    void Cleanup();

    void ShowEditButtons(bool isShown) const;
    void SetupTeamInfo(const PlayerProfile &player, bool isLocal);
    void LookUpTeam(const std::string &clubId);
    void SetupTeamInfoWithClub(const Kelvane::ClubsSdk::Club &club);
    void ShowTeam(const std::string &clubId, std::string_view name, const std::string &spriteKey);
    void LoadTeamIcon(const std::string &spriteKey);

    Ref<PlayerProfileCardFtueController> ftueController;
    Ref<PlayerIconComponent> playerIcon;
    Ref<PlayerNameComponent> playerName;
    Ref<Image> playerTeamIcon;
    // Shown for a player without a team.
    Ref<Sprite> defaultTeamIcon;
    Ref<Label> playerTeamName;
    Ref<Label> playerStartDate;
    Ref<Label> playerWinStreak;
    Ref<Label> playerFriends;
    Ref<Button> editButton;
    Ref<Button> editButtonLarge;

    std::string displayedClubId;
    // The targets of the look-ups' callbacks. A new look-up replaces its target, so older answers are ignored.
    std::optional<Target> teamLookup;
    std::optional<Target> iconLoad;
    Norvex::BusHandlers handlers;
};

}
