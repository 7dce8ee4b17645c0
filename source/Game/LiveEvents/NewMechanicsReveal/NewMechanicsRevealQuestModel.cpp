/*
 * Counts won levels, opens the portal when there are enough, and closes it after a loss. Level
 * events drive this: loading notes what is at stake, the pre-win event raises the count, the win
 * event opens the portal, and a loss or quit closes it. The state data holds the count and the
 * portal's flags, while plain members start afresh, so Initialize rebuilds the visible state
 * through RestorePortal. Opening and closing in play go through SetPortalOpen, whose event then
 * restarts the analytics. A routine polls for the end of the event.
 */
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"

#include "Game/Accounts/ICrossPlayManager.h"
#include "Game/EventKit/Components/FeaturePreWarmer.h"
#include "Game/EventKit/EventLookup.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestTracking.h"
#include "Game/LiveEvents/NewMechanicsReveal/OpenPortalBehaviorControllers.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Stats.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;

// Prefers an active event but falls back to an inactive one, so callers that need an active event
// must check IsActive themselves. Null if there is none.
INewMechanicsRevealQuestModel *INewMechanicsRevealQuestModel::Current() {
    auto *active = FindFirstActiveEvent<INewMechanicsRevealQuestModel>();
    return active ? active : FindFirstEvent<INewMechanicsRevealQuestModel>();
}

// True right after a loss that closed the portal: it was open when the level was loaded and isn't
// now.
bool INewMechanicsRevealQuestModel::ShouldSkipTryAgainPopup() {
    const auto *portal = Current();
    return portal && !portal->IsPortalOpen() && portal->PortalWasOpenOnBeginningOfTheLastLevelPlayed();
}

// --- Lifecycle ---

NewMechanicsRevealQuestModel::NewMechanicsRevealQuestModel()
    : newMechanicsAssets(std::make_unique<NewMechanicsAssets>()) {}
// Defined here because destroying newMechanicsAssets needs the complete type, which this file
// includes.
NewMechanicsRevealQuestModel::~NewMechanicsRevealQuestModel() = default;

void NewMechanicsRevealQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                              QuestModelManager &questModelManager) {
    preWarmer = GetComponent<FeaturePreWarmer>();
    behaviors = GetComponent<NewMechanicsRevealOpenPortalBehaviors>();
    tracking = GetComponent<NewMechanicsRevealQuestTracking>();
    // This call makes the definition readable, which InitializeBehavior needs. The behaviour must be known before the
    // pre-warmer loads its assets.
    AbstractQuestModel::Initialize(id, questManager, questModelManager);
    InitializeBehavior();
    BaseStandardizedQuestModel::Initialize(id, questManager, questModelManager);
    lastWinCount = 0;
    PendingProgressPopupAnimation = PendingDisruptedTextDisplay = PendingBadgeClosingAnimation = false;
    progressedThisLevel = isInLevel = portalWasOpenOnBeginningOfTheLastLevelPlayed = false;

    handlers.Add<MatchGame::LevelLoadComplete>(this, &NewMechanicsRevealQuestModel::OnLevelLoad);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &NewMechanicsRevealQuestModel::OnLevelPreWin);
    handlers.Add<MatchGame::LevelPreLoseEvent>(this, &NewMechanicsRevealQuestModel::OnLevelPreLose);
    handlers.Add<MatchGame::LevelWinEvent>(this, &NewMechanicsRevealQuestModel::OnLevelWin);
    handlers.Add<MatchGame::LevelLoseEvent>(this, &NewMechanicsRevealQuestModel::OnLevelLost);
    handlers.Add<MatchGame::LevelQuitEvent>(this, &NewMechanicsRevealQuestModel::OnLevelLost);
    handlers.Add<MapReady>(this, &NewMechanicsRevealQuestModel::OnLevelUnload);

    // Must exist before TryRunStateChecks, which uses it without a null check.
    TerminationChecker = std::make_unique<QuestTerminationControl>(*this);
    // If time ran out while the game was closed, only the number of wins shows whether the portal was open.
    portalWasOpenWhenTheEventWasEnded = CurrentWinCount() >= WinRequireLevels() && !PendingFailToClosePortal();
    TryRunStateChecks();
    RestorePortal();
    // Added after RestorePortal, so that repairing the saved state doesn't count as an opening or
    // closing in play, with its analytics and cake events.
    StateChanged.Add(Delegate(this, &NewMechanicsRevealQuestModel::OnStateChanged));
    PortalStateChanged.Add(Delegate(this, &NewMechanicsRevealQuestModel::OnPortalStateChanged));
}

// Takes back only the two delegates on the model's own events. The level handlers go in
// OnQuestModelRemoved.
void NewMechanicsRevealQuestModel::RemoveEventListeners() {
    BaseStandardizedQuestModel::RemoveEventListeners();
    StateChanged.Remove(Delegate(this, &NewMechanicsRevealQuestModel::OnStateChanged));
    PortalStateChanged.Remove(Delegate(this, &NewMechanicsRevealQuestModel::OnPortalStateChanged));
}

// Finds the behaviour named by the configuration, then makes its assets and controller. A missing
// component or an invalid key just returns, and HasValidOpenPortalBehavior then keeps the event
// inactive.
void NewMechanicsRevealQuestModel::InitializeBehavior() {
    try {
        if (behaviors)
            behaviors->Initialize();
        if (!HasValidOpenPortalBehavior())
            return;
        const auto *const behavior = &behaviors->GetBehavior(OpenPortalBehaviorKey());
        // The assets of the same behaviour stay loaded.
        if (std::exchange(currentBehavior, behavior) == behavior)
            return;
        newMechanicsAssets = std::make_unique<NewMechanicsAssets>(currentBehavior->OpenPortalAssetReferences());
        const Type &controller = Require(currentBehavior->ControllerType(), "controllerType");
        // The controller gets this model as an argument while Initialize is still running, so it
        // can't rely on the restored portal yet.
        const ServiceObject made = Services::Container().CreateInstance(controller, this);
        if (controller.DerivesFrom(Type::Of<AbstractOpenPortalBehaviorController>()))
            currentBehaviorController = made.As<AbstractOpenPortalBehaviorController>();
    } catch (const std::exception &) {
        CaughtExceptionLogger::Error<NewMechanicsRevealQuestModel>();
        // Nothing clears this flag, so after an exception IsActive stays false for the life of
        // this object.
        hadBehaviorComponentException = true;
    }
}

// Brings the saved flag in line with the number of wins and the event's state, which decide
// whether the portal is open. With 6 of 6 wins in the state PROGRESS but "isPortalOpen" still
// false, the portal opens here, and its opening remains to be shown.
void NewMechanicsRevealQuestModel::RestorePortal() {
    const bool isOpen = HasMetRequirementsToOpenThePortal();
    if (isOpen && !IsPortalOpen()) {
        SetCanAutoPopProgressPopup(true);
        SetPendingOpening(true);
    }
    // True only if the portal is still open, and the player has seen it open.
    isPortalVisuallyOpen = isOpen && !PendingOpening();
    // Written directly and not through SetPortalOpen, so nothing is tracked or raised. This also
    // clears a flag left from an event that has ended meanwhile.
    if (isOpen != IsPortalOpen())
        SetStateData("isPortalOpen", isOpen);
    // The game was closed during a level, which counts as a loss.
    if (isOpen && PendingFailToClosePortal())
        HardClosePortal();
}

// Clears what an earlier run left in the state data, so that the wins begin at 0 and the start
// popup is due again.
void NewMechanicsRevealQuestModel::Activate() {
    BaseStandardizedQuestModel::Activate();
    isPortalVisuallyOpen = false;
    portalWasOpenWhenTheEventWasEnded = false;
    SetStateData("currentWinCount", 0);
    SetStateData("isPortalOpen", false);
    SetStateData("pendingAutoPopupOnStart", true);
    SetCanAutoPopProgressPopup(false);
    SetPendingFailToClosePortal(false);
    SetDisplayedBadgeOnStartStateOnce(false);
    SetStateData("trackingRunNumber", 0);
    if (GetStateData<int64_t>("eventEndsSoonTooltipShown", 0) != 0)
        SetStateData("eventEndsSoonTooltipShown", 0);
    ResetStandardizedState();
    // Needs a new termination control, since one that has terminated an event no longer counts levels.
    TerminationChecker = std::make_unique<QuestTerminationControl>(*this);
    TryRunStateChecks();
}

void NewMechanicsRevealQuestModel::OnQuestModelRemoved(QuestModelRemoved &event) {
    // The notice can concern any model, so only this one's removal ends the event. The level
    // handlers go first, so that no level can change a model that is being terminated.
    if (event.QuestModel == this) {
        handlers.Remove();
        TerminateEvent();
    }
    BaseStandardizedQuestModel::OnQuestModelRemoved(event);
}

// --- State and time ---

void NewMechanicsRevealQuestModel::TryRunStateChecks() {
    if (IsTerminated())
        return;
    TerminationChecker->CheckTermination();
    // Initialize and Activate both come here. Stopping the old routine first leaves one
    // EndTimeChecker running, not two.
    StopAllRoutines();
    StartRoutine(EndTimeChecker());
}

// Waits for the end of the event and then closes the portal. It looks once a second, so it can
// notice the end up to about a second late.
Routine NewMechanicsRevealQuestModel::EndTimeChecker() {
    // An event that had already ended keeps the value of portalWasOpenWhenTheEventWasEnded that
    // Initialize worked out from the wins.
    if (CurrentState() == END)
        co_return;
    while (TimeLeft() > 0)
        co_await WaitForSeconds(1);
    // Must be read before HardClosePortal below, which would make it false.
    portalWasOpenWhenTheEventWasEnded = IsPortalOpen();
    while (CurrentState() != END)
        co_await NextFrame();
    // During a level the portal stays open until its end.
    if (!isInLevel)
        HardClosePortal();
    RaiseStateChanged();
}

// Worked out afresh on each call. END comes first, so an event that was started still reports END
// once less than 1 is left of its time.
PlayerFacingStates NewMechanicsRevealQuestModel::CurrentState() const {
    if (State() == QuestModelState::Expired || IsTerminated() || TimeLeft() < 1)
        return END;
    return EventWasStarted() ? PROGRESS : START;
}

// An evergreen event has a time left that never shrinks, so time alone doesn't bring it to END
// while that setting holds.
int64_t NewMechanicsRevealQuestModel::TimeLeft() const {
    return IsEvergreen() ? std::numeric_limits<int32_t>::max() : BaseStandardizedQuestModel::TimeLeft();
}

// An end in the evergreen settings overrides the usual one, and "endAt" is preferred to
// "expiresAt" if both are there.
int64_t NewMechanicsRevealQuestModel::EndTime() const {
    const Dictionary evergreen = TryGetEvergreenData();
    for (const std::string_view key : {"endAt", "expiresAt"})
        if (const auto end = Lenient<int64_t>(evergreen, key))
            return *end;
    return BaseStandardizedQuestModel::EndTime();
}

void NewMechanicsRevealQuestModel::StartEvent() {
    SetEventWasStarted(true);
    RaiseStateChanged();
}

// Closes the portal before the event is marked as terminated. A second call stops the routines and
// does nothing else.
void NewMechanicsRevealQuestModel::TerminateEvent() {
    StopAllRoutines();
    if (IsTerminated())
        return;
    TryClosePortal();
    SetIsTerminated(true);
    RaiseTerminated();
}

// Whether the start popup is still to be shown. Won levels don't change that until they open the portal.
bool NewMechanicsRevealQuestModel::MustPopOnActivate() const {
    return IsActive() && CurrentState() != END && !IsPortalOpen() && AutoPopupOnActivate() &&
           GetStateData<bool>("pendingAutoPopupOnStart", true);
}
bool NewMechanicsRevealQuestModel::MustPopOnDeactivate() const {
    return IsActive() && CurrentState() == END && AutoPopupOnDeactivate() && PendingAutoPopOnEndState();
}

bool NewMechanicsRevealQuestModel::ShouldShowEventEndsSoonTooltip() const {
    // A missing setting gives -1, which turns the tooltip off. With 0 there is no pause between
    // two showings. If it was never shown, the time since 0 is so long that an ordinary cooldown
    // has passed.
    const auto cooldown = ConfigData<int32_t>("eventEndsSoonTooltipCooldownSeconds", -1);
    return TimeLeft() >= 1 && TryGetEvergreenData() && !IsEvergreen() && cooldown >= 0 &&
           TimeSince(GetStateData<int64_t>("eventEndsSoonTooltipShown", 0), TimeFormat::NowCached()) >= cooldown;
}
void NewMechanicsRevealQuestModel::MarkEventEndsSoonTooltipShown() {
    SetStateData("eventEndsSoonTooltipShown", TimeFormat::NowCached());
}

// --- What the portal leads to ---

bool NewMechanicsRevealQuestModel::HasValidOpenPortalBehavior() const {
    const std::string key = OpenPortalBehaviorKey();
    return !key.empty() && behaviors && behaviors->HasValidBehavior(key);
}

void NewMechanicsRevealQuestModel::LoadAssets(const Action &loaded) { newMechanicsAssets->Load(loaded); }

const NewMechanicsLocalizationKeys *NewMechanicsRevealQuestModel::Localization() const {
    return currentBehavior ? &currentBehavior->Localization() : nullptr;
}
const NewMechanicsPalettes &NewMechanicsRevealQuestModel::ColorPalettes() const {
    // Static, because the method returns a reference that must outlive the call.
    static const NewMechanicsPalettes white;
    return currentBehavior ? currentBehavior->ColorPalettes() : white;
}

bool NewMechanicsRevealQuestModel::LeadsToCake() const {
    return OpenPortalBehaviorKey() == SuperRainbowCakeHelper::PORTAL_KEY;
}
bool NewMechanicsRevealQuestModel::FreeSuperRainbowCakeEnabled() const {
    return ConfigData<bool>("freeSuperRainbowCakeEnabled", false) && LeadsToCake();
}

bool NewMechanicsRevealQuestModel::IsPreWarmed() const { return preWarmer && preWarmer->IsPreWarmed(); }
// The event counts as inactive until its assets are pre-warmed, so levels won before that don't
// add to the wins.
bool NewMechanicsRevealQuestModel::IsActive() const {
    return BaseStandardizedQuestModel::IsActive() && !hadBehaviorComponentException && IsPreWarmed() &&
           HasValidOpenPortalBehavior();
}

// --- Levels ---

bool NewMechanicsRevealQuestModel::AllowedInCurrentWorld() const {
    return !levelProgressionManager->IsSideContentActive() || AllowInSideContent();
}

void NewMechanicsRevealQuestModel::OnLevelLoad() {
    // Noted now because a loss closes the portal before the try-again popup and analytics ask
    // about it.
    portalWasOpenOnBeginningOfTheLastLevelPlayed = IsPortalOpen();
    SetCanAutoPopProgressPopup(true);
    PendingProgressPopupAnimation = PendingBadgeClosingAnimation = PendingDisruptedTextDisplay = false;
    progressedThisLevel = false;
    isInLevel = true;
    // Stays set if the game is closed in the middle of the level. RestorePortal then finds it at
    // the next start and treats the level as lost.
    AtStake::Put(*this, "pendingWinToKeepPortalOpen", IsActive() && AllowedInCurrentWorld() && IsPortalOpen());
}

// Raises the count before the win event, whose handler compares it with the goal. With a goal of 6
// and 5 wins, lastWinCount becomes 5 and the count 6, and OnLevelWin can open the portal. Further
// wins leave the count at 6.
void NewMechanicsRevealQuestModel::OnLevelPreWin() {
    // Time ran out during the level. EndTimeChecker left the portal open for it, so it is closed
    // here, and the win isn't counted.
    if (CurrentState() == END)
        return TryClosePortal();
    SetPendingFailToClosePortal(false);
    const int32_t wins = CurrentWinCount();
    if (!IsActive() || !AllowedInCurrentWorld() || wins >= WinRequireLevels())
        return;
    RefreshLastProgress();
    lastWinCount = wins;
    SetStateData("currentWinCount", wins + 1);
    progressedThisLevel = PendingProgressPopupAnimation = true;
}

void NewMechanicsRevealQuestModel::OnLevelPreLose() {
    if (CurrentState() == END)
        TryClosePortal();
}

// Handles a quit like a loss. Wins short of the goal are kept: at 3 of 6 with a closed portal,
// TryClosePortal does nothing and the count stays 3.
void NewMechanicsRevealQuestModel::OnLevelLost() {
    SetPendingFailToClosePortal(false);
    if (!IsActive() || !AllowedInCurrentWorld())
        return;
    const bool wasOpen = IsPortalOpen();
    TryClosePortal();
    // Animates only if this loss closed the portal, not if it was closed before.
    PendingProgressPopupAnimation = wasOpen && !IsPortalOpen();
}

// Doesn't ask whether the portal is open, since WillLoseProgressOnLoss uses it too, and an open
// portal is what a loss takes away. If side content is allowed, only the highest unlocked level
// qualifies.
bool NewMechanicsRevealQuestModel::CanMakeProgress() const {
    if (CurrentState() != PROGRESS)
        return false;
    return AllowInSideContent() ? IsActive() && levelDataPayload->CurrentLevel() == levelDataPayload->UnlockedLevel()
                                : BaseStandardizedQuestModel::CanMakeProgressOnLevelWin();
}

bool NewMechanicsRevealQuestModel::CanMakeProgressOnLevelWin() const {
    // Having seen the badge on the map stands in for starting the event by hand. Without the
    // start, CanMakeProgress would return false.
    if (CurrentState() == START && DisplayedBadgeOnStartStateOnce())
        const_cast<NewMechanicsRevealQuestModel *>(this)->StartEvent();
    return CanMakeProgress() && !IsPortalOpen();
}

// --- The portal ---

bool NewMechanicsRevealQuestModel::HasMetRequirementsToOpenThePortal() const {
    // Enough wins aren't sufficient: in the state START the portal stays closed, and after the end
    // it can't open again.
    return CurrentWinCount() >= WinRequireLevels() && CurrentState() == PROGRESS;
}
bool NewMechanicsRevealQuestModel::CanAutoPopProgressPopup() const {
    return GetStateData<bool>("canAutoPopProgressPopup", false) && CurrentState() == PROGRESS;
}

void NewMechanicsRevealQuestModel::TryOpenPortalVisually() {
    if (isPortalVisuallyOpen || !IsPortalOpen())
        return;
    isPortalVisuallyOpen = true;
    // With this cleared, RestorePortal draws the portal open at the next start instead of leaving
    // the opening to be shown again.
    SetPendingOpening(false);
    RaisePortalVisualStateChanged();
}

void NewMechanicsRevealQuestModel::TryOpenPortal() {
    if (HasMetRequirementsToOpenThePortal() && !IsPortalOpen())
        SetPortalOpen(true);
}

void NewMechanicsRevealQuestModel::TryClosePortal() {
    if (IsPortalOpen())
        ClosePortal();
}

void NewMechanicsRevealQuestModel::ClosePortal() {
    RefreshLastProgress();
    // Must be read before the count is reset. After 6 wins, the progress popup can then animate
    // its bar from 6 down to 0.
    lastWinCount = CurrentWinCount();
    SetStateData("currentWinCount", 0);
    BeginTrackingRun();
    // Set before SetPortalOpen, so that its listeners already find both the real and the visible
    // portal closed.
    isPortalVisuallyOpen = false;
    PendingDisruptedTextDisplay = true;
    PendingBadgeClosingAnimation = !levelProgressionManager->IsSideContentActive();
    SetPortalOpen(false);
    RaisePortalVisualStateChanged();
}

void NewMechanicsRevealQuestModel::HardOpenPortal() {
    // At the next start of the game, RestorePortal would close the portal of an event that wasn't started.
    SetEventWasStarted(true);
    lastWinCount = WinRequireLevels();
    SetStateData("currentWinCount", lastWinCount);
    RefreshLastProgress();
    BeginTrackingRun();
    // Must come before SetPortalOpen, which would otherwise mark the opening as still to be shown.
    isPortalVisuallyOpen = true;
    SetPortalOpen(true);
    RaisePortalVisualStateChanged();
    RaiseStateChanged();
}

// Unlike TryClosePortal, it also runs if the portal is already closed, and still begins a new run
// and raises both events. It sets lastWinCount to 0, so the bar has nothing to animate.
void NewMechanicsRevealQuestModel::HardClosePortal() {
    SetPendingFailToClosePortal(false);
    lastWinCount = 0;
    SetStateData("currentWinCount", 0);
    RefreshLastProgress();
    BeginTrackingRun();
    isPortalVisuallyOpen = false;
    SetPortalOpen(false);
    RaisePortalVisualStateChanged();
}

// Opens or closes the portal. Reports the event's progress to analytics before the change.
void NewMechanicsRevealQuestModel::SetPortalOpen(bool isOpen) {
    if (tracking)
        tracking->ForceTrackProgress(*this);
    SetStateData("isPortalOpen", isOpen);
    // After an ordinary win the portal isn't visibly open yet, so this becomes true. Closing makes
    // it false.
    SetPendingOpening(isOpen && !isPortalVisuallyOpen);
    RaisePortalStateChanged();
}

void NewMechanicsRevealQuestModel::OnPortalStateChanged() {
    // The new run counts its rounds from here, so this is set before the start is tracked.
    SetRoundsAtStart(stats->TotalRoundsPlayed());
    if (tracking)
        tracking->ForceTrackStart(*this);
    if (!LeadsToCake())
        return;
    if (!IsPortalOpen())
        return Services::Event()->Dispatch<SRCPortalClosedEvent>();
    // The service may be missing. If it is there, it is activated before the listeners hear of the
    // opening.
    if (const ServiceRef<ICrossPlayManager> platform; platform)
        platform->ActivateSRC();
    Services::Event()->Dispatch<SRCPortalOpenedEvent>();
}

void NewMechanicsRevealQuestModel::OnStateChanged() {
    if (tracking)
        tracking->Progress(*this);
}

void NewMechanicsRevealQuestModel::Describe(TypeDescription<NewMechanicsRevealQuestModel> type) {
    // These keys and types must match those that the methods read by name, so renaming a setting
    // means changing both places.
    type.Base<BaseStandardizedQuestModel>().Interface<IPortalInfoProvider>().Mark(
        EventSettings()
            .Has<int32_t>("eventEndsSoonTooltipCooldownSeconds", "winRequireLevels")
            .Has<bool>("freeSuperRainbowCakeEnabled", "allowInSideContent")
            .Has<std::string>("openPortalBehaviorKey")
            .Has<Dictionary>("evergreenEventData",
                             EventSettings().Has<bool>("isEvergreen").Has<int64_t>("endAt", "expiresAt")));
}
DESCRIBED_TYPE(NewMechanicsRevealQuestModel, "Tarrowby.NewMechanicsRevealQuestModel")

}
