/*
 * Fills a player's card from a profile: the name and picture widgets, the team and three
 * statistics. Once bound, it refills itself from the local player's profile whenever the profile
 * is edited or the friends list changes. The team takes a longer way: it comes from the local
 * player's own team record where that is enough, and otherwise from an asynchronous look-up,
 * followed by a load of the icon. Unbinding drops the handlers and the targets of both callbacks,
 * so late answers don't touch the card.
 */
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
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Time.h"

namespace Tarrowby {

using namespace Norvex;
using ProfileComponent = PlayerProfileUIComponent;

// Joins the translated title and the value: a title translated as "Friends" and the value 12 give
// "Friends: 12".
static void ShowStatistic(const Ref<Label> &label, std::string_view textKey, const std::string &value) {
    label->SetText(Format("{0}: {1}", Services::Translation()->Translate(textKey), value));
}

// A card may have only one of the two buttons, or neither, so null entries are skipped here and
// the callers need no checks.
static void ForEachButton(const std::array<Ref<Button>, 2> &buttons, const std::function<void(Button &)> &action) {
    for (const Ref<Button> &button : buttons) {
        if (button)
            action(*button);
    }
}

void ProfileComponent::Bind() {
    handlers.Add<PlayerProfileDisplayEdited>(this, &ProfileComponent::OnPlayerProfileDisplayEdited);
    handlers.Add<FriendsListUpdated>(this, &ProfileComponent::OnFriendsListUpdated);
    ForEachButton({editButton, editButtonLarge},
                  [this](Button &button) { AddOnce(button.Clicked, {this, &ProfileComponent::OnEditButtonClicked}); });
    // This is only the state before a player is set. SetupWithPlayer sets the buttons again, by
    // whether the player shown is the local one.
    ShowEditButtons(IAgeGateService::IsGranted(AgePermission::ClubsTeams));
}

void ProfileComponent::Unbind() {
    // Without this, a card that is bound again for the same club would skip the look-up in
    // SetupTeamInfo and keep the team it drew last.
    displayedClubId.clear();
    Cleanup();
    ForEachButton({editButton, editButtonLarge}, [this](Button &button) {
        button.Clicked.Remove(Delegate(this, &ProfileComponent::OnEditButtonClicked));
    });
}

void ProfileComponent::Cleanup() {
    handlers.Remove();
    teamLookup.reset();
    iconLoad.reset();
}

void ProfileComponent::OnCardDisplayed() {
    SetupWithLocalPlayer();
    // Resetting takes the guide back to NONE, so each display of the card starts it from the
    // beginning.
    ftueController->ResetFtue();
    ftueController->TryShowFtue();
}

// Ends the card's guide first, since the editor's guide uses the same scrim.
void ProfileComponent::OnEditButtonClicked() {
    const auto popups = Services::Popup();
    ftueController->ResetFtue();
    // At a second tap the popup is already open.
    if (!dynamic_cast<PlayerProfileEditPopupConfig *>(popups->CurrentPopupConfig().get()))
        popups->DisplayImmediate(std::make_shared<PlayerProfileEditPopupConfig>());
}

void ProfileComponent::ShowEditButtons(bool isShown) const {
    ForEachButton({editButton, editButtonLarge}, [&](Button &button) { button.Host()->SetActive(isShown); });
}

void ProfileComponent::SetupWithLocalPlayer() { SetupWithPlayer(PlayerProfileBuilder::BuildUpdatedPlayerProfile()); }

// A null profile leaves the card as it was.
void ProfileComponent::SetupWithPlayer(const PlayerPtr &player) {
    if (!player)
        return;
    // Before the first login the local id is empty. Without the check for an empty id, a player
    // who has none would then count as the local one and get the edit buttons.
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
    // The date is stored as seconds since 1970. For example, 1700049600 is noon UTC on 15 November
    // 2023 and appears as 11/15/23.
    const DateTime installed = DateTime::FromUnixSeconds(player->InstallDate);
    ShowStatistic(playerStartDate, START_DATE, ToText(installed, "MM/dd/yy"));
    ShowStatistic(playerWinStreak, WIN_STREAK, ToText(player->WinStreak));
    ShowStatistic(playerFriends, NUM_FRIENDS, ToText(player->NumFriends));
    // The text is set either way and the permission decides only whether the label is enabled, so
    // the first setup after a grant shows the right number.
    playerFriends->SetEnabled(IAgeGateService::IsGranted(AgePermission::SocialNetworks));
}

// --- The team ---

void ProfileComponent::SetupTeamInfo(const PlayerProfile &player, bool isLocal) {
    // Both targets must go too. Otherwise a club or an icon still on its way for the previous
    // player would be drawn over the default team.
    if (player.ClubId.empty()) {
        teamLookup.reset();
        iconLoad.reset();
        displayedClubId.clear();
        playerTeamIcon->SetSprite(defaultTeamIcon.Get());
        playerTeamName->SetText(Services::Translation()->Translate(NO_TEAM));
        return;
    }
    const Teams::TeamInfo own = ServiceRef<User>()->GetComponent<Teams>()->GetTeamInfo();
    // Someone else in the local player's club counts as well, since the local record already holds
    // that club's name and picture and no request is needed.
    const bool isOwnTeam = isLocal || player.ClubId == own.Id();
    // An own record without a name or a picture isn't enough to draw, so such a club goes on to
    // the look-up. The last branch is for a club that is already shown. If A is shown, B is being
    // looked up and A is set up again, dropping the look-up keeps B's answer from replacing A.
    if (isOwnTeam && !own.Image().empty() && !own.Name().empty())
        ShowTeam(player.ClubId, own.Name(), own.Image());
    else if (player.ClubId != displayedClubId)
        LookUpTeam(player.ClubId);
    else
        teamLookup.reset();
}

// The old team stays until the answer comes.
void ProfileComponent::LookUpTeam(const std::string &clubId) {
    teamLookup.emplace();
    const auto club = ServiceRef<IClubsService>()->GetClub(clubId);
    // A failed look-up changes neither the team nor displayedClubId, so the next setup for this
    // club asks again.
    club->Finally({&*teamLookup, [this, answer = club.get()] {
                       if (!answer->Exception())
                           SetupTeamInfoWithClub(answer->Get());
                   }});
}

void ProfileComponent::SetupTeamInfoWithClub(const Kelvane::ClubsSdk::Club &club) {
    ShowTeam(club.Id, club.Name, club.Image);
}

// Both the own record and the look-up end here. The id is noted before the icon has loaded, so
// displayedClubId tells whose name is shown, not whether the icon has arrived.
void ProfileComponent::ShowTeam(const std::string &clubId, std::string_view name, const std::string &spriteKey) {
    teamLookup.reset();
    displayedClubId = clubId;
    playerTeamName->SetText(name);
    LoadTeamIcon(spriteKey);
}

void ProfileComponent::LoadTeamIcon(const std::string &spriteKey) {
    // The new target stops a slower, earlier load from drawing over this one. The old icon stays
    // until the new one has come, and also if no load can be started.
    iconLoad.emplace();
    if (const auto load = ServiceRef<ISpriteService>()->TryLoadSprite(spriteKey, false))
        load->WithValue({&*iconLoad, [this](const Ref<Sprite> &sprite) { playerTeamIcon->SetSprite(sprite.Get()); }});
}

// The club's id, the two targets and the handlers are left out: they are working state that Bind
// and the setups build up.
void ProfileComponent::Describe(TypeDescription<ProfileComponent> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&ProfileComponent::ftueController, &ProfileComponent::playerIcon, &ProfileComponent::playerName,
                &ProfileComponent::playerTeamIcon, &ProfileComponent::defaultTeamIcon,
                &ProfileComponent::playerTeamName, &ProfileComponent::playerStartDate,
                &ProfileComponent::playerWinStreak, &ProfileComponent::playerFriends, &ProfileComponent::editButton,
                &ProfileComponent::editButtonLarge>();
}
DESCRIBED_TYPE(PlayerProfileUIComponent, "Tarrowby.PlayerProfileUIComponent")

}
