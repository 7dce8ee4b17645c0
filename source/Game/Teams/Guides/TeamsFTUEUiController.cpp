/*
 * Runs the guide to the teams screen as a chain of steps, of which at most one is shown. Two
 * numbers in Teams carry the progress: the edition of the guide seen last, and the stage reached
 * within the current one. Events of ClubsBindable lead to TryShowFTUE, which checks both numbers
 * before it shows a step; taps on the overlay then lead through Continue to Finish. Meanwhile a
 * control process on the page navigation may hold the player on the teams page. It is removed once
 * the guide is over or, if joining isn't forced, when the player leaves.
 */
#include "Game/Teams/Guides/TeamsFTUEUiController.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Map/IslandCanvasLayoutConfig.h"
#include "Game/Player/User.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static void LetTheFlowGoOn() {
    StateMachineTrigger event;
    event.Trigger = "Affirmative";
    Services::Event()->Dispatch(event);
}

// Marks this edition of the guide as seen.
static void FinishTeamsGuide(const Teams &teams, const ClubsConfig &config) {
    // Storing the configured number makes IsOver true. The stage goes back to the start, so that a
    // later edition with a higher number begins from the popup.
    teams.SetFTUERequestTrackNumber(config.ftueRequestTrackNumber);
    teams.SetFTUEProcessTrackNumber(TeamsFTUEUiController::PROCESS_POPUP);
}

bool TeamsFTUEUiController::TrySkipFTUE(const Teams &teamsState, const ClubsConfig &clubConfig) {
    // An empty id and the literal "clubId" both count as being in no team. With seen edition 1,
    // configured edition 2, stage 1 and a real team, the guide is marked as seen; at stage 2 it
    // isn't skipped, because its second half is meant for team members.
    const std::string club = teamsState.ClubId().value_or("");
    if (club.empty() || club == "clubId" || teamsState.FTUERequestTrackNumber() >= clubConfig.ftueRequestTrackNumber ||
        teamsState.FTUEProcessTrackNumber() >= PROCESS_IN_TEAM)
        return false;
    FinishTeamsGuide(teamsState, clubConfig);
    return true;
}

bool TeamsFTUEUiController::IsFTUERequestValid(const Teams &teamsState, const ClubsConfig &clubConfig,
                                               int32_t process) {
    // All conditions must hold. The stage only moves forward: with stage 2 stored, a request for
    // PROCESS_JOIN (1) fails and one for PROCESS_IN_TEAM (2) passes.
    return !clubConfig.comingSoon && clubConfig.FtueEnable() &&
           ServiceRef<User>()->UnlockedLevel() >= clubConfig.minLevel &&
           teamsState.FTUERequestTrackNumber() < clubConfig.ftueRequestTrackNumber &&
           process >= teamsState.FTUEProcessTrackNumber();
}

void TeamsFTUEUiController::OnCreated() {
    if (!clubsBindable)
        clubsBindable = GetComponent<ClubsBindable>();
    if (!pageNavigationManager)
        pageNavigationManager = GetComponentInParent<AbstractPagedNavigationManager>(true);
    // Filled before the handlers are added, because showing and hiding a step look up its object
    // here with at(), which throws for an unknown key. NONE has no entry.
    sceneObjectAccessor = {{JOIN, joinFTUEObject},
                           {TEAM, teamFTUEObject},
                           {INFO, infoFTUEObject},
                           {LIVES, livesFTUEObject},
                           {FRIENDS, friendsFTUEObject}};
    clubsBindable->OnShowJoin.Add(Delegate(this, &TeamsFTUEUiController::OnShowJoin));
    clubsBindable->OnShowChatComplete.Add(Delegate(this, &TeamsFTUEUiController::OnShowChatComplete));
    EventService &events = *Services::Event();
    events.AddEventHandler<TeamsFTUEPopupCloseEvent>(this, &TeamsFTUEUiController::OnTeamsFTUEPopupCloseEvent);
    events.AddEventHandler<ConnectionChanged>(this, &TeamsFTUEUiController::OnConnectionChanged);
    events.AddEventHandler<TeamsFTUEForceCompleteEvent>(this, &TeamsFTUEUiController::OnTeamsFTUEForceCompleteEvent);
}

// --- Steps ---

// Without a connection there are no teams to choose from, so the guide waits for the next visit.
void TeamsFTUEUiController::OnShowJoin() {
    const ServiceRef<IConnectionService> connection;
    // If there is no connection service, the step is shown as if there were a connection.
    if (!connection || connection->Connected())
        TryShowFTUE(JOIN);
}
void TeamsFTUEUiController::OnConnectionChanged(ConnectionChanged &event) {
    // Only the join step depends on the connection. Hiding it stores no progress, so it can be
    // shown again.
    if (!event.connected && currentStep == JOIN)
        HideCurrentFTUE();
}

void TeamsFTUEUiController::TryShowFTUE(TeamsFTUEType type) {
    const Teams *teams = clubsBindable->TeamsState();
    const ClubsConfig &config = ClubsBindable::Config();
    if (!teams || type == NONE || !sceneObjectAccessor.contains(type))
        return;
    // Skipping is tried only at the join step. It stores the edition as seen, so the check below
    // has to come after it.
    const bool isSkipped = type == JOIN && TrySkipFTUE(*teams, config);
    if (!isSkipped && IsFTUERequestValid(*teams, config, type == JOIN ? PROCESS_JOIN : PROCESS_IN_TEAM))
        ShowFTUE(type);
    // Runs even if no step was shown, since the guide may have just been skipped or have ended
    // earlier.
    UnlockIfOver();
}

void TeamsFTUEUiController::ShowFTUE(TeamsFTUEType type) {
    // Also removes the click handler, so that one tap never calls Continue twice when a step
    // follows another.
    HideCurrentFTUE();
    currentStep = type;
    continueOverlayButton->Host()->SetActive(true);
    continueOverlayButton->Clicked.Add(Delegate(this, &TeamsFTUEUiController::OnClickContinue));
    sceneObjectAccessor.at(type)->SetActive(true);
}

// Can be called with no step showing; the overlay is then just switched off again.
void TeamsFTUEUiController::HideCurrentFTUE() {
    continueOverlayButton->Host()->SetActive(false);
    continueOverlayButton->Clicked.Remove(Delegate(this, &TeamsFTUEUiController::OnClickContinue));
    if (currentStep != NONE)
        sceneObjectAccessor.at(currentStep)->SetActive(false);
    currentStep = NONE;
}

void TeamsFTUEUiController::Continue() {
    // Remembered first, because HideCurrentFTUE resets currentStep to NONE. The steps run TEAM,
    // LIVES, INFO, FRIENDS, which isn't the order of the enum.
    const TeamsFTUEType ended = currentStep;
    HideCurrentFTUE();
    switch (ended) {
    case JOIN:
        // If joining isn't forced, the join step is now done and the guide goes on once the player
        // is in a team. If it is forced, the stage stays, and the join step can come back on the
        // next visit.
        if (!ClubsBindable::Config().ftueForceJoinEnable)
            clubsBindable->TeamsState()->SetFTUEProcessTrackNumber(PROCESS_IN_TEAM);
        break;
    case TEAM:
        return ShowFTUE(LIVES);
    case LIVES:
        return ShowFTUE(INFO);
    case INFO:
        return ShowFTUE(FRIENDS);
    case FRIENDS:
        return Finish();
    case NONE:
        break;
    }
}

void TeamsFTUEUiController::Finish() {
    // Must come before UnlockIfOver, which checks the number stored here.
    FinishTeamsGuide(*clubsBindable->TeamsState(), ClubsBindable::Config());
    UnlockIfOver();
}

void TeamsFTUEUiController::OnTeamsFTUEForceCompleteEvent() {
    HideCurrentFTUE();
    Finish();
}

// --- Access to other pages ---

void TeamsFTUEUiController::OnTeamsFTUEPopupCloseEvent(TeamsFTUEPopupCloseEvent &event) {
    const bool isForced = ClubsBindable::Config().ftueForceJoinEnable;
    // A forced join holds the player on the page until the guide is over; otherwise the filter
    // only waits for the player to leave.
    if (event.ShouldScrollToTeams && pageNavigationManager)
        pageNavigationManager->SetOnScrollToPageCustomControlProcess(
            isForced ? Delegate(this, &TeamsFTUEUiController::OnClickTabLock)
                     : Delegate(this, &TeamsFTUEUiController::OnClickTabFilter));
    // From here on the popup's stage 0 is behind the stored stage, so IsFTUERequestValid turns it
    // down. With a forced join it stays valid.
    if (!isForced)
        clubsBindable->TeamsState()->SetFTUEProcessTrackNumber(PROCESS_JOIN);
}

bool TeamsFTUEUiController::IsOver() const {
    return clubsBindable->TeamsState()->FTUERequestTrackNumber() >= ClubsBindable::Config().ftueRequestTrackNumber;
}

// Unlocks the other pages if the guide is over, whether it was finished or skipped.
void TeamsFTUEUiController::UnlockIfOver() {
    const Delegate<bool(int)> lock(this, &TeamsFTUEUiController::OnClickTabLock);
    // Acts only if the installed control process is this object's lock. The filter and processes
    // set by others stay in place, and as the lock is removed below, repeated calls don't dispatch
    // the trigger again.
    if (!IsOver() || !pageNavigationManager || pageNavigationManager->OnScrollToPageCustomControlProcess() != lock)
        return;
    pageNavigationManager->SetOnScrollToPageCustomControlProcess({});
    LetTheFlowGoOn();
}

bool TeamsFTUEUiController::OnClickTabLock(int) {
    if (!clubsBindable)
        return true;
    // Covers a guide that ended without UnlockIfOver being called: the tap itself removes the lock
    // and goes through.
    if (IsOver()) {
        UnlockIfOver();
        return true;
    }
    clubsBindable->ShowMessage(Services::Translation()->Translate("teams_ftue_join"), 1, false);
    return false;
}

bool TeamsFTUEUiController::OnClickTabFilter(int locIndex) {
    // Choosing the teams page itself keeps the filter. The first other page removes it, so the
    // trigger is dispatched once.
    if (locIndex == pageNavigationManager->GetPageIndex(IslandCanvasLayoutConfig::HudLayoutPages::TEAMS))
        return false;
    pageNavigationManager->SetOnScrollToPageCustomControlProcess({});
    LetTheFlowGoOn();
    return true;
}

// The map of steps and currentStep aren't described; OnCreated builds the map from the five object
// fields.
void TeamsFTUEUiController::Describe(TypeDescription<TeamsFTUEUiController> type) {
    using Self = TeamsFTUEUiController;
    type.Base<Component>()
        .Fields<&Self::pageNavigationManager, &Self::clubsBindable, &Self::continueOverlayButton, &Self::joinFTUEObject,
                &Self::teamFTUEObject, &Self::infoFTUEObject, &Self::livesFTUEObject, &Self::friendsFTUEObject>();
}
DESCRIBED_TYPE(TeamsFTUEUiController, "Tarrowby.TeamsFTUEUiController")

}
