#include "Game/Profile/PlayerProfileUIComponent.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Events/FriendEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/User.h"
#include "Game/Profile/Editor/PlayerProfilePopups.h"
#include "Game/Profile/PlayerProfileBuilder.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Teams/IClubsService.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Time.h"

namespace Tarrowby {

using namespace Norvex;
using Self = PlayerProfileUIComponent;

static void ShowStatistic(const Ref<Label> &label, std::string_view textKey, const std::string &value) {
    label->SetText(Format("{0}: {1}", Services::Translation()->Translate(textKey), value));
}

static void ForEachButton(const std::array<Ref<Button>, 2> &buttons, const std::function<void(Button &)> &action) {
    for (const Ref<Button> &button : buttons) {
        if (button)
            action(*button);
    }
}

void Self::Bind() {
    ForEachButton({editButton, editButtonLarge}, [this](Button &button) {
        button.Clicked.Remove(Delegate(this, &Self::OnEditButtonClicked));
        button.Clicked.Add(Delegate(this, &Self::OnEditButtonClicked));
    });
    ShowEditButtons(IAgeGateService::IsGranted(AgePermission::ClubsTeams));
}

void Self::Unbind() {
    displayedClubId.clear();
    Cleanup();
    ForEachButton({editButton, editButtonLarge},
                  [this](Button &button) { button.Clicked.Remove(Delegate(this, &Self::OnEditButtonClicked)); });
}

void Self::Cleanup() {
    handlers.Remove();
    teamLookup.reset();
    iconLoad.reset();
}

void Self::OnCardDisplayed() {
    handlers.Add<PlayerProfileDisplayEdited>(this, &Self::OnPlayerProfileDisplayEdited);
    handlers.Add<FriendsListUpdated>(this, &Self::OnFriendsListUpdated);
    SetupWithLocalPlayer();
    ftueController->ResetFtue();
    ftueController->TryShowFtue();
}

// Both guides share one scrim.
void Self::OnEditButtonClicked() {
    const auto popups = Services::Popup();
    ftueController->ResetFtue();
    // A second tap.
    if (!dynamic_cast<PlayerProfileEditPopupConfig *>(popups->CurrentPopupConfig().get()))
        popups->DisplayImmediate(std::make_shared<PlayerProfileEditPopupConfig>());
}

void Self::ShowEditButtons(bool isShown) const {
    ForEachButton({editButton, editButtonLarge}, [&](Button &button) { button.Host()->SetActive(isShown); });
}

void Self::SetupWithLocalPlayer() { SetupWithPlayer(PlayerProfileBuilder::BuildUpdatedPlayerProfile()); }

void Self::SetupWithPlayer(const PlayerPtr &player) {
    if (!player)
        return;
    const bool isLocal = !player->Id.empty() && player->Id == PlayerProfileUtil::LocalPlayerId();
    ShowEditButtons(isLocal);
    playerName->SetUseEmptyLocalPlayerNameOverride(false);
    if (isLocal) {
        playerIcon->SetupWithLocalPlayer();
        playerName->SetupWithLocalPlayer();
    } else {
        playerIcon->SetupWithPlayer(player);
        playerName->SetupWithPlayer(player);
    }
    SetupTeamInfo(*player, isLocal);
    const DateTime installed = DateTime::FromUnixSeconds(player->InstallDate);
    ShowStatistic(playerStartDate, START_DATE, ToText(installed, "MM/dd/yy"));
    ShowStatistic(playerWinStreak, WIN_STREAK, ToText(player->WinStreak));
    ShowStatistic(playerFriends, NUM_FRIENDS, ToText(player->NumFriends));
    playerFriends->SetEnabled(IAgeGateService::IsGranted(AgePermission::SocialNetworks));
}

// --- The team ---

void Self::SetupTeamInfo(const PlayerProfile &player, bool isLocal) {
    if (player.ClubId.empty()) {
        teamLookup.reset();
        iconLoad.reset();
        displayedClubId.clear();
        playerTeamIcon->SetSprite(defaultTeamIcon.Get());
        playerTeamName->SetText(Services::Translation()->Translate(NO_TEAM));
        return;
    }
    const Teams::TeamInfo own = ServiceRef<User>()->GetComponent<Teams>()->GetTeamInfo();
    const bool isOwnTeam = isLocal || player.ClubId == own.Id();
    if (isOwnTeam && !own.Image().empty() && !own.Name().empty())
        ShowTeam(player.ClubId, own.Name(), own.Image());
    else if (player.ClubId != displayedClubId)
        LookUpTeam(player.ClubId);
    else
        teamLookup.reset();
}

// What is shown stays until the answer.
void Self::LookUpTeam(const std::string &clubId) {
    teamLookup.emplace();
    const auto club = ServiceRef<IClubsService>()->GetClub(clubId);
    club->Finally({&*teamLookup, [this, club] {
                       if (!club->Exception())
                           SetupTeamInfoWithClub(club->Get());
                   }});
}

void Self::SetupTeamInfoWithClub(const Kelvane::ClubsSdk::Club &club) { ShowTeam(club.Id, club.Name, club.Image); }

void Self::ShowTeam(const std::string &clubId, std::string_view name, const std::string &spriteKey) {
    teamLookup.reset();
    displayedClubId = clubId;
    playerTeamName->SetText(name);
    LoadTeamIcon(spriteKey);
}

void Self::LoadTeamIcon(const std::string &spriteKey) {
    iconLoad.emplace();
    if (const auto load = ServiceRef<ISpriteService>()->TryLoadSprite(spriteKey, false))
        load->WithValue({&*iconLoad, [this](const Ref<Sprite> &sprite) { playerTeamIcon->SetSprite(sprite.Get()); }});
}

void Self::Describe(TypeDescription<Self> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::ftueController, &Self::playerIcon, &Self::playerName, &Self::playerTeamIcon,
                &Self::defaultTeamIcon, &Self::playerTeamName, &Self::playerStartDate, &Self::playerWinStreak,
                &Self::playerFriends, &Self::editButton, &Self::editButtonLarge>();
}
DESCRIBED_TYPE(PlayerProfileUIComponent, "Tarrowby.PlayerProfileUIComponent")

}
