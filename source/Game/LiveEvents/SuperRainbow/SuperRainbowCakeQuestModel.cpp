/*
 * Counts the wins that open the super rainbow's portal and answers what the event may show. Level
 * events drive it: a win can add one, and a loss or a quit can take the count back to zero. Both
 * go through SetCurrentWins, which compares the portal before and after and announces each opening
 * or closing. Further flags remember what the player has seen and whether a level is being played
 * at the portal's risk. The tracking class at the end reads all this for analytics.
 */
#include "Game/LiveEvents/SuperRainbow/SuperRainbowCakeQuestModel.h"

#include "Game/Accounts/ICrossPlayManager.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Stats.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

// --- Lifecycle ---

void SuperRainbowCakeQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                            QuestModelManager &questModelManager) {
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    // The condition is a delegate, so it is worked out anew at each call and follows the portal as
    // it opens and closes.
    remaps.emplace(*this,
                   Delegate<bool()>(this, [this] { return IsPortalOpenForNewLevel() && !PregameFreeCakeOnly(); }));
    // The game was closed during a level, which closes the portal.
    if (PendingPortalClose()) {
        SetCurrentWins(0);
        SetPendingPortalClose(false);
    }
    // The reset above may have raised this flag. Clearing it and catching up previousWins below
    // keeps the badge from animating a close that belongs to an earlier session.
    showPortalClose = false;
    // An event that is already over at this point owes the player no end badge.
    needsToSeeEndBadge = IsTimed() && TimeLeft() > 0;
    previousWins = CurrentWins();
    // Catches an event that ran out while the game was not running.
    TryTrackExpiration();
}

void SuperRainbowCakeQuestModel::Activate() {
    BaseTBQuestModel::Activate();
    // The reset comes before the tracking, so that the first report carries no wins and run 0.
    ResetQuestData();
    TrackActivation();
    if (Tracking())
        Tracking()->ForceTrackProgress(*this);
}

void SuperRainbowCakeQuestModel::ResetQuestData() {
    // Written directly and not through SetCurrentWins, so a reset sends no portal events and
    // starts no new run.
    SetStateData("currentWins", 0);
    previousWins = 0;
    showPortalClose = false;
    needsToSeeEndBadge = IsTimed() && TimeLeft() > 0;
    SetTrackingRunNumber(0);
    SetPendingPortalClose(false);
    SetShowUnlockPopupOnMapEntry(false);
    SetHasSeenPortalOpen(false);
    SetHasSeenBadge(false);
    SetExpirationTracked(false);
}

void SuperRainbowCakeQuestModel::DebugResetQuest() {
    ResetQuestData();
    questManager().ResetQuest(Id());
    ServiceRef<QuestStateController>()->Check();
}

void SuperRainbowCakeQuestModel::AddEventListeners() {
    using Self = SuperRainbowCakeQuestModel;
    BaseTBQuestModel::AddEventListeners();
    questManager().OnQuestStateChanged.Add(Delegate(this, &Self::OnStateChanged));
    handlers.Add<MatchGame::LevelLoadComplete>(this, &Self::OnLevelLoad);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &Self::OnLevelPreWin);
    handlers.Add<MatchGame::LevelLoseEvent>(this, &Self::OnLevelLost);
    // Quitting a level is handled exactly like losing it.
    handlers.Add<MatchGame::LevelQuitEvent>(this, &Self::OnLevelLost);
}
void SuperRainbowCakeQuestModel::RemoveEventListeners() {
    BaseTBQuestModel::RemoveEventListeners();
    questManager().OnQuestStateChanged.Remove(Delegate(this, &SuperRainbowCakeQuestModel::OnStateChanged));
    remaps.reset();
}

// --- Time ---

bool SuperRainbowCakeQuestModel::IsTimed() const {
    // Both the expiration setting and the actual expiry among the variables are needed. If either
    // is missing, the event counts as not timed.
    const Dictionary config = Config();
    const Dictionary variables = DictionaryAt(config, VARS_PATH);
    return config && config.Has("expiration") && variables && variables.Has("expiresAt");
}

// An evergreen event is active in every state but Locked. A timed one must be in progress or ready
// to complete.
bool SuperRainbowCakeQuestModel::CheckIsActive(bool checkWorldType) const {
    if (!FeatureServiceReady() ||
        (checkWorldType && !AllowInSideContent() && levelProgressionManager->IsSideContentActive()))
        return false;
    const QuestModelState state = State();
    if (IsEvergreen())
        return state != QuestModelState::Locked;
    // The time is tested besides the state, since the state may not have changed yet when the time
    // runs out.
    if (state == QuestModelState::Expired || TimeLeft() < 1)
        return CanShowAfterEnding();
    return state == QuestModelState::InProgress || state == QuestModelState::AbleToComplete;
}

bool SuperRainbowCakeQuestModel::IsOnLowTime() const {
    return IsTimed() && ILowTimeProvider::IsOnLowTime(TimeLeft(), EndTime() - StartTime());
}

PlayerFacingStates SuperRainbowCakeQuestModel::CurrentState() const {
    // Tested before IsActive, because an ended event that is no longer active would otherwise be
    // reported as LOCKED.
    if (!HasTimeLeft())
        return PlayerFacingStates::END;
    if (!IsActive())
        return PlayerFacingStates::LOCKED;
    return HasSeenBadge() ? PlayerFacingStates::PROGRESS : PlayerFacingStates::START;
}

void SuperRainbowCakeQuestModel::OnStateChanged(const gs::quest::QuestEventArgs &event) {
    if (event.Id == Id() && State() == QuestModelState::Expired)
        TryTrackExpiration();
}
// Called on start, on state changes and from the views' ticks, so the flag is what limits it to
// one report. ResetQuestData clears the flag for the next run of the event.
void SuperRainbowCakeQuestModel::TryTrackExpiration() {
    if (ExpirationTracked() || (State() != QuestModelState::Expired && TimeLeft() > 0))
        return;
    if (Tracking())
        Tracking()->ForceTrackProgress(*this);
    SetExpirationTracked(true);
}

// --- The portal ---

void SuperRainbowCakeQuestModel::SetCurrentWins(int32_t wins) {
    // If 3 wins open the portal, going from 2 to 3 raises the unlock popup's flag, dispatches the
    // opened event and starts a new run. Going from 3 to 0 does the same for closing. Going from 0
    // to 1 only reports progress.
    const int32_t before = CurrentWins();
    const bool wasOpen = IsPortalOpen();
    SetStateData("currentWins", wins);
    if (wins > before && Tracking())
        Tracking()->Progress(*this);
    const bool isOpen = IsPortalOpen();
    // Both flags describe only the latest change: a call that leaves the portal as it was clears
    // them.
    SetShowUnlockPopupOnMapEntry(isOpen && !wasOpen);
    showPortalClose = wasOpen && !isOpen;
    if (isOpen == wasOpen)
        return;
    if (isOpen) {
        if (const ServiceRef<ICrossPlayManager> platform; platform)
            platform->ActivateSRC();
        Services::Event()->Dispatch<SRCPortalOpenedEvent>();
    } else {
        SetHasSeenPortalOpen(false);
        Services::Event()->Dispatch<SRCPortalClosedEvent>();
    }
    // Each opening and each closing starts a run: 0 is closed, 1 is open, 2 is closed again. The
    // number and the starting rounds must be set before TrackActivation reports the new run.
    SetTrackingRunNumber(TrackingRunNumber() + 1);
    SetRoundsAtStart(stats->TotalRoundsPlayed());
    TrackActivation();
}

void SuperRainbowCakeQuestModel::OnLevelLoad() {
    // The mark stays if the level ends without a win, a loss or a quit. Initialize then finds it
    // and closes the portal.
    if (IsPortalActive())
        AtStake::Put(*this, "pendingPortalClose", true);
}
void SuperRainbowCakeQuestModel::OnLevelPreWin() {
    // The level has ended properly, so the mark goes even if this win doesn't count.
    SetPendingPortalClose(false);
    if (CanMakeProgressOnLevelWin())
        SetCurrentWins(CurrentWins() + 1);
}
void SuperRainbowCakeQuestModel::OnLevelLost() {
    SetPendingPortalClose(false);
    if (WillLoseProgressOnLoss())
        SetCurrentWins(0);
}

// --- Screens ---

bool SuperRainbowCakeQuestModel::HasSeenFtue() const { return user->GetComponent<Tutorials>()->HasCompleted(FTUE); }

bool SuperRainbowCakeQuestModel::CanShowFtueOnPreLevelPopup() {
    const ServiceRef<ITutorialManager> tutorials;
    // The manager must exist and be enabled, or the badge would stay "new" with no tutorial to
    // finish it.
    return IsActive() && HasTimeLeft() && !HasSeenFtue() && tutorials && tutorials->Enabled();
}

// Catching up previousWins also keeps the badge from showing the same close again, because its
// check needs the previous wins to reach the requirement.
void SuperRainbowCakeQuestModel::OnPortalClosePopupShown() {
    showPortalClose = false;
    previousWins = CurrentWins();
}
void SuperRainbowCakeQuestModel::OnBadgeShown() {
    // Only the first showing is tracked. Later refreshes of the badge end here.
    if (HasSeenBadge())
        return;
    SetHasSeenBadge(true);
    if (Tracking())
        Tracking()->ForceTrackProgress(*this);
}

void SuperRainbowCakeQuestModel::Describe(TypeDescription<SuperRainbowCakeQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(
        EventSettings()
            .Has<int32_t>("requiredWins", "freeSuperRainbowCakeCount")
            .Has<bool>("allowInSideContent", "freeSuperRainbowCakeEnabled", "pregameFreeSuperRainbowCakeOnly"));
}
DESCRIBED_TYPE(SuperRainbowCakeQuestModel, "Tarrowby.SuperRainbowCakeQuestModel")

// --- Analytics ---

static const SuperRainbowCakeQuestModel *CakeOf(const IEventModel &model) {
    return dynamic_cast<const SuperRainbowCakeQuestModel *>(&model);
}

void SuperRainbowCakeQuestTracking::TrackProgress(IEventModel &model) {
    const auto *cake = CakeOf(model);
    // With an active portal every call is reported. Otherwise a report needs a completion rate
    // that differs from the last one tracked.
    if (cake && (cake->IsPortalActive() || GetCompletionRate(model) != cake->LastCompletionTracked()))
        ForceTrackProgress(model);
}
// Gives "closed_run0" before the first opening and "open_run1" after it, so that each run can be
// told apart.
std::string SuperRainbowCakeQuestTracking::GetSubEventId(IEventModel &model) const {
    const auto *cake = CakeOf(model);
    return cake ? Format("{0}_run{1}", cake->IsPortalOpen() ? "open" : "closed", cake->TrackingRunNumber()) : "";
}
int32_t SuperRainbowCakeQuestTracking::GetRequiredQuantity(IEventModel &model) const {
    const auto *cake = CakeOf(model);
    return cake ? cake->RequiredWins() : -1;
}
// Holds a value in either case, which GetCompletionRate relies on when it dereferences the result.
std::optional<int32_t> SuperRainbowCakeQuestTracking::GetCurrentQuantity(IEventModel &model) const {
    const auto *cake = CakeOf(model);
    return cake ? cake->CurrentWins() : -1;
}
// Returns a whole percentage from 0 to 100: 1 win of 3 gives 33, 2 give 67, and 5 are clamped to
// 100. A half goes to the even number, so 1 of 8 gives 12. A model of another type has a
// requirement of -1 and gives 0.
int32_t SuperRainbowCakeQuestTracking::GetCompletionRate(IEventModel &model) const {
    const int32_t required = GetRequiredQuantity(model);
    return required <= 0
               ? 0
               : int32_t(RoundHalfEven(100.0 * std::clamp(*GetCurrentQuantity(model), 0, required) / required));
}
void SuperRainbowCakeQuestTracking::Describe(TypeDescription<SuperRainbowCakeQuestTracking> type) {
    type.Base<BaseQuestTracking>();
}
DESCRIBED_TYPE(SuperRainbowCakeQuestTracking, "Tarrowby.SuperRainbowCakeQuestTracking")

}
