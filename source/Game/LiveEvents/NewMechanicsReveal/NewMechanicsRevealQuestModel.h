#pragma once

#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/IPortalInfoProvider.h"
#include "Game/LiveEvents/NewMechanicsReveal/OpenPortalBehaviors.h"
#include "Game/Player/AtStake.h"

#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

class AbstractOpenPortalBehaviorController;
class FeaturePreWarmer;
class NewMechanicsRevealQuestTracking;

// The magic bowl. After enough wins, its portal opens and changes the levels. The next loss closes it, and wins are
// counted from 0 again.
//
// The configuration's "openPortalBehaviorKey" says how the levels change: it names a behaviour in the component
// NewMechanicsRevealOpenPortalBehaviors. The event also needs the components FeaturePreWarmer and
// NewMechanicsRevealQuestTracking.
//
// The levels change at once, but the portal is drawn open only after the player has seen the opening animation.
class NewMechanicsRevealQuestModel final : public BaseStandardizedQuestModel,
                                           public INewMechanicsRevealQuestModel,
                                           public IPortalInfoProvider,
                                           private RoutineOwner {
public:
    NewMechanicsRevealQuestModel();
    ~NewMechanicsRevealQuestModel() override;
    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;

    // --- The portal ---

    bool IsPortalOpen() const override { return GetStateData<bool>("isPortalOpen", false); }
    bool IsPortalVisuallyOpen() const override { return isPortalVisuallyOpen; }
    // Makes an open portal look open, too. Called when the player is shown how it opens.
    void TryOpenPortalVisually() override;
    int32_t CurrentWinCount() const override { return GetStateData<int32_t>("currentWinCount", 0); }
    int32_t WinRequireLevels() const override { return std::max(1, ConfigData<int32_t>("winRequireLevels", 6)); }
    bool HasMetRequirementsToOpenThePortal() const;
    // The number of wins from which the progress bar begins.
    int32_t LastWinCount() const { return lastWinCount; }
    bool AllowInSideContent() const override { return ConfigData<bool>("allowInSideContent", false); }
    bool AllowedInCurrentWorld() const;
    // The number of the current run in analytics. A new run begins whenever the portal closes.
    int32_t TrackingRunNumber() const { return GetStateData<int32_t>("trackingRunNumber", 0); }

    // --- What the portal leads to ---

    std::string OpenPortalBehaviorKey() const override { return ConfigData<std::string>("openPortalBehaviorKey", ""); }
    bool HasValidOpenPortalBehavior() const;
    bool FreeSuperRainbowCakeEnabled() const override;
    // The assets, texts and colours for what the portal leads to. If OpenPortalBehaviorKey names no valid behaviour,
    // they are empty, null or white.
    const NewMechanicsAssets &Assets() const override { return *newMechanicsAssets; }
    void LoadAssets(const Action &loaded);
    const NewMechanicsLocalizationKeys *Localization() const override;
    const NewMechanicsPalettes &ColorPalettes() const;

    // --- What the player is still to see ---

    void StartPopupWasDisplayed() { SetStateData("pendingAutoPopupOnStart", false); }
    void EndPopupWasDisplayed() { SetPendingAutoPopOnEndState(false); }
    // Whether the progress popup opens on the next return to the map.
    bool CanAutoPopProgressPopup() const override;
    void SetCanAutoPopProgressPopup(bool value) { SetStateData("canAutoPopProgressPopup", value); }
    // Whether the next progress popup animates its progress bar, starting from LastWinCount.
    bool PendingProgressPopupAnimation = false;
    // The next progress popup says that the portal has just closed.
    bool PendingDisruptedTextDisplay = false;
    // Whether the badge has yet to show how the portal closes.
    bool PendingBadgeClosingAnimation = false;
    bool PortalWasOpenWhenTheEventWasEnded() const { return portalWasOpenWhenTheEventWasEnded; }
    bool PortalWasOpenOnBeginningOfTheLastLevelPlayed() const override {
        return portalWasOpenOnBeginningOfTheLastLevelPlayed;
    }
    // Whether the badge was on the map before the event was started.
    bool DisplayedBadgeOnStartStateOnce() const { return GetStateData<bool>("displayedBadgeOnStartStateOnce", false); }
    void SetDisplayedBadgeOnStartStateOnce(bool value) { SetStateData("displayedBadgeOnStartStateOnce", value); }
    // Whether to tell the player that the event, which had no end at first, now has one.
    bool ShouldShowEventEndsSoonTooltip() const;
    void MarkEventEndsSoonTooltipShown();

    // --- The event ---

    bool IsActive() const override;
    bool IsPreWarmed() const override;
    float Progress() const override { return float(CurrentWinCount()) / float(WinRequireLevels()); }
    // Whether the last level has raised the number of wins.
    bool HasProgressed() const override { return progressedThisLevel; }
    // Whether a win would add to the number of wins. Although const, this also starts the event if it is in the state
    // START and its badge has been on the map.
    bool CanMakeProgressOnLevelWin() const override;
    bool WillLoseProgressOnLoss() const override { return CanMakeProgress(); }

    // The settings of an event without an end; null for any other.
    Dictionary TryGetEvergreenData() const { return DictionaryAt(ConfigTree(), "evergreenEventData"); }
    template <typename T>
    T GetEvergreenData(std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return Lenient<T>(TryGetEvergreenData(), key).value_or(defaultValue);
    }
    bool IsEvergreen() const override { return GetEvergreenData<bool>("isEvergreen", false); }
    int64_t TimeLeft() const override;
    int64_t EndTime() const override;

    Norvex::PlayerFacingStates CurrentState() const override;
    bool EventComplete() const override { return CurrentState() == Norvex::PlayerFacingStates::END; }
    void StartEvent() override;
    void TerminateEvent() override;
    bool HasTerminationBlockers() const override { return State() < Norvex::QuestModelState::InProgress; }
    bool MustPopOnActivate() const override;
    bool MustPopOnDeactivate() const override;

    // --- For testers ---

    void DebugForceOpenPortal() override { HardOpenPortal(); }
    void DebugClosePortal() { ClosePortal(); }
    Dictionary DebugStateData() const { return DictionaryAt(StateObject(), DATA_PATH); }
    Dictionary DebugConfigData() const { return ConfigTree(); }
    TerminationControl *DebugTerminationControl() const { return TerminationChecker.get(); }
    bool DebugIsFeaturedPreWarmed() const { return IsPreWarmed(); }

    static void Describe(TypeDescription<NewMechanicsRevealQuestModel> type);

protected:
    void RemoveEventListeners() override;
    void OnQuestModelRemoved(Norvex::QuestModelRemoved &event) override;

private:
    void InitializeBehavior();
    void RestorePortal();
    bool LeadsToCake() const;
    void TryRunStateChecks();
    Routine EndTimeChecker();
    bool CanMakeProgress() const;

    // Whether a level was begun with the portal open, and hasn't ended.
    bool PendingFailToClosePortal() const { return AtStake::Get<bool>(*this, "pendingWinToKeepPortalOpen", false); }
    void SetPendingFailToClosePortal(bool value) { AtStake::Settle(*this, "pendingWinToKeepPortalOpen", value); }

    // Whether the portal has opened, but the player hasn't seen it yet.
    bool PendingOpening() const { return GetStateData<bool>("pendingOpening", false); }
    void SetPendingOpening(bool value) { SetStateData("pendingOpening", value); }

    void OnLevelLoad();
    void OnLevelPreWin();
    void OnLevelWin() { TryOpenPortal(); }
    void OnLevelPreLose();
    void OnLevelLost();
    void OnLevelUnload() { isInLevel = false; }

    void TryOpenPortal();
    void TryClosePortal();
    void ClosePortal();
    // Open and close the portal at once, without an animation.
    void HardOpenPortal();
    void HardClosePortal();
    void SetPortalOpen(bool isOpen);
    void BeginTrackingRun() { SetStateData("trackingRunNumber", TrackingRunNumber() + 1); }
    void OnPortalStateChanged();
    void OnStateChanged();

    // The event's components.
    FeaturePreWarmer *preWarmer = nullptr;
    NewMechanicsRevealOpenPortalBehaviors *behaviors = nullptr;
    NewMechanicsRevealQuestTracking *tracking = nullptr;

    const NewMechanicsRevealOpenPortalBehavior *currentBehavior = nullptr;
    std::unique_ptr<NewMechanicsAssets> newMechanicsAssets;
    std::shared_ptr<AbstractOpenPortalBehaviorController> currentBehaviorController;
    bool hadBehaviorComponentException = false;

    int32_t lastWinCount = 0;
    bool progressedThisLevel = false;
    bool isInLevel = false;
    bool isPortalVisuallyOpen = false;
    bool portalWasOpenWhenTheEventWasEnded = false;
    bool portalWasOpenOnBeginningOfTheLastLevelPlayed = false;
};

}
