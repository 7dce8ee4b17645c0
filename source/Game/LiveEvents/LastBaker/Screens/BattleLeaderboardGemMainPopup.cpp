/*
 * Drives the event's main popup from opening to closing. Setup starts listening to the
 * orchestrator's timer; OnShowComplete and each timer update then call RefreshPresentationView,
 * which initializes the title bar, the presentation and the panel, works out a state and a reward
 * record from the model, and plays the presentation while input is blocked. OnHideComplete cleans
 * up these parts and stops listening. The button handlers switch the ranking's page, open another
 * popup or close this one.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemMainPopup.h"

#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemLeaderboardPanel.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPresentationOrchestrator.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemRainbowScrollController.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemTitleBar.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using MainPopup = BattleLeaderboardGemMainPopup;

// --- Lifecycle ---

bool MainPopup::Setup() {
    if (!BasePopup::Setup() || !Battle())
        return false;
    // Removes the handler that an earlier Setup may have left, so that one timer update doesn't
    // refresh the popup twice.
    Unfollow();
    if (auto *orchestrator = Battle()->GetComponent<IBattleLeaderboardGemOrchestrator>())
        orchestrator->RefreshTimerUpdated.Add(Delegate(this, &MainPopup::RefreshPresentationView));
    // Both groups of buttons start hidden and stay so until one of the toggles is called with
    // true.
    ToggleTopAndBottomPageButtons(false);
    ToggleInfoXPlayButtons(false);
    return true;
}

void MainPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    RefreshPresentationView();
}

void MainPopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    titleBar->Cleanup();
    presentationOrchestrator->Cleanup();
    leaderboardPanel->Cleanup();
    // Otherwise a later timer update would initialize the parts that were just cleaned up.
    Unfollow();
}

void MainPopup::Unfollow() {
    auto *orchestrator = Battle() ? Battle()->GetComponent<IBattleLeaderboardGemOrchestrator>() : nullptr;
    if (orchestrator)
        orchestrator->RefreshTimerUpdated.Remove(Delegate(this, &MainPopup::RefreshPresentationView));
}

// --- The state to present ---

void MainPopup::RefreshPresentationView() {
    IBattleLeaderboardGemModel *model = Battle();
    if (!model)
        return;
    titleBar->Initialize(*model);
    presentationOrchestrator->Initialize(*model);
    // The panel subscribes to page updates here, so this has to come before the presentation, or
    // the panel would miss pages that are shown during it.
    leaderboardPanel->Initialize(*model);
    inputBlocker->SetActive(true);
    presentationOrchestrator->PlayPresentation({model, CalculatePresentationState(), CalculateCustomRewardRecord()})
        ->Finally([blocker = inputBlocker] {
            // The callback holds the blocker rather than the popup, because the presentation may
            // end when the popup's objects are already gone.
            if (blocker)
                blocker->SetActive(false);
        });
}

// Needs a battle model. The checks run from the strongest condition to the weakest, and the first
// match wins, so their order matters: an eliminated player, for example, never reaches the final
// or survival states.
BattleLeaderboardGemPresentationState MainPopup::CalculatePresentationState() const {
    using enum BattleLeaderboardGemPresentationState;
    const IBattleLeaderboardGemModel &model = *Battle();
    const PlayerFacingStates facing = model.CachedPlayerFacingState();
    const bool isClaimable = model.HasUnclaimedRewardsNow();
    if (facing == PlayerFacingStates::LOCKED || facing == PlayerFacingStates::START)
        return Locked;
    // An unclaimed reward comes before the acknowledgement, so a player who has already seen his
    // elimination still gets EliminatedClaimable while a reward is waiting.
    if (model.Eliminated())
        return isClaimable ? EliminatedClaimable : model.EliminatedAcknowledged() ? Locked : EliminatedNoClaimable;
    // The final begins after the last step, not with it: if LastStep is 5, step 5 still counts as
    // running and step 6 as final.
    if (model.CurrentStep() > model.LastStep()) {
        if (!isClaimable)
            return FinalNoClaimable;
        // Ranks count from 0, so 0 is first place and 3 gives FinalClaimable. A negative rank
        // picks no final state and goes on to the survival checks below.
        if (model.LastObservedRank() >= 0)
            return model.LastObservedRank() == 0 ? FinalFirstPlaceReward : FinalClaimable;
    }
    if (model.SurvivalAcknowledged())
        return Normal;
    return isClaimable ? SurvivedClaimable : SurvivedNoClaimable;
}

std::optional<BattleLeaderboardGemCustomRewardRecord> MainPopup::CalculateCustomRewardRecord() const {
    using Record = BattleLeaderboardGemCustomRewardRecord;
    const auto *rewards = Battle()->GetComponent<IBattleLeaderboardGemRewards>();
    std::vector<Record> records = rewards ? rewards->GetAllClaimableRewardRecords() : std::vector<Record>();
    // With the newest first, find returns the latest record of a type, and the type order in the
    // loop outweighs the time. An Elimination record earned at 300 and Final ones at 200 and 100
    // give the Final one from 200. Records with equal times keep the model's order.
    std::ranges::stable_sort(records, std::greater(), &Record::EarnedUtcMs);
    for (const Record::StepTypes type : {Record::StepTypes::Final, Record::StepTypes::Elimination})
        if (const auto found = std::ranges::find(records, type, &Record::StepType); found != records.end())
            return *found;
    return std::nullopt;
}

// --- Buttons ---

void MainPopup::ToggleTopAndBottomPageButtons(bool isOn) const {
    topButtonObj->SetActive(isOn);
    bottomButtonObj->SetActive(isOn);
}
void MainPopup::ToggleInfoXPlayButtons(bool isOn) const {
    infoButtonObj->SetActive(isOn);
    xButtonObj->SetActive(isOn);
    playButtonObj->SetActive(isOn);
}

void MainPopup::OnTopButtonClicked() const { rainbowScrollController->ShowTopPage(); }
void MainPopup::OnBottomButtonClicked() const { rainbowScrollController->ShowCurrentBottomPage(); }
void MainPopup::OnSkipToCurrentPlayerIconComponentClicked() const { rainbowScrollController->ShowCurrentPage(); }

void MainPopup::OnInfoButtonClicked() const {
    const auto config = std::make_shared<BattleLeaderboardGemInfoPopupConfig>();
    // Ties the new popup to the same event as this one.
    config->ID = EventId();
    Services::Popup()->DisplayImmediate(config);
}
void MainPopup::OnStepMarkerButtonClicked() const {
    const auto config = std::make_shared<BattleLeaderboardGemStartPopupConfig>();
    config->ID = EventId();
    Services::Popup()->DisplayImmediate(config);
}

void MainPopup::OnPlayButtonClicked() {
    Close();
    Services::Event()->Dispatch<RequestPreLevelPopup>();
}

// The button handlers are private and nothing in the class calls them, so they can be reached from
// outside just because they are registered here.
void MainPopup::Describe(TypeDescription<MainPopup> type) {
    using Self = MainPopup;
    type.Base<BasePopup>()
        .Fields<&Self::titleBar, &Self::presentationOrchestrator, &Self::rainbowScrollController,
                &Self::leaderboardPanel, &Self::topButtonObj, &Self::bottomButtonObj, &Self::infoButtonObj,
                &Self::xButtonObj, &Self::playButtonObj, &Self::inputBlocker>()
        .Method<&Self::OnTopButtonClicked>("OnTopButtonClicked")
        .Method<&Self::OnBottomButtonClicked>("OnBottomButtonClicked")
        .Method<&Self::OnSkipToCurrentPlayerIconComponentClicked>("OnSkipToCurrentPlayerIconComponentClicked")
        .Method<&Self::OnInfoButtonClicked>("OnInfoButtonClicked")
        .Method<&Self::OnStepMarkerButtonClicked>("OnStepMarkerButtonClicked")
        .Method<&Self::OnCloseButtonClicked>("OnCloseButtonClicked")
        .Method<&Self::OnPlayButtonClicked>("OnPlayButtonClicked");
}
DESCRIBED_TYPE(BattleLeaderboardGemMainPopup, "Tarrowby.BattleLeaderboardGemMainPopup")

}
