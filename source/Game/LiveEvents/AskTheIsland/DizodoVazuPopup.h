#pragma once

#include "Game/EventKit/RecurringTasks/BaseRecurringEventPopup.h"
#include "Game/LiveEvents/AskTheIsland/DizodoVazuQuestModels.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Utilities/Randomizer.h"

namespace Tarrowby {

using DizodoVazuPopupConfig = PlainEventPopupConfig<CanvasViewType::PROMO_DIZODO_VAZU_POPUP>;

// The survey. Its parts are the board with the answers (DizodoVazuSurveyControl), two panels and the bar of milestones.
// What its screens are, and which follows which, says its animator; clips and buttons tell the popup how far they are.
class DizodoVazuPopup final : public BaseRecurringEventPopup<DizodoVazuPopupConfig> {
public:
    DizodoVazuPopup();

    // For clips and buttons. Each tells the parts.
    void SpinAnswer() { spinAnswer.Raise(); }
    void ShimmerAnswer(int32_t index) { shimmerAnswer.Raise(index); }
    void LoadNextSurvey();
    void AddBonusTickets() { addBonusTickets.Raise(); }
    void OnTicketsEarned() { onTicketsEarned.Raise(); }
    void ShowRewardBoxText() { showRewardBoxText.Raise(); }

    Signal<DizodoVazuPopup> spinAnswer, loadNextSurvey, addBonusTickets, onTicketsEarned, showRewardBoxText;
    Signal<DizodoVazuPopup, int32_t> shimmerAnswer;

    // These lead on from a screen, each to the one that the survey's state asks for.
    void HideWarning();
    void SetHasChoice();
    void ShowReward();
    void HideRewardBundle();
    void FinalClose();
    void ClosePopupWithPreLevelPopup();
    void OnTermsAndConButtonClicked();

    static constexpr std::string_view ShowTimeIsRunningOutHash() { return SHOW_TIME_IS_RUNNING_OUT; }
    // The right answer is on the second button.
    bool RandomChoiceButton() const { return randomChoiceButton; }
    // The player is done with the survey for now.
    void TriggerCloseSurvey() { closeSurveyTriggered = true; }

    static void Describe(TypeDescription<DizodoVazuPopup> type);

protected:
    bool Setup() override;
    void SetupExtraModule() override { RefreshChoice(); }
    void UpdateDefaultState() override { showTriggerHash = SHOW_TRIGGER; }
    void UpdateLockedState() override { UpdateDefaultState(); }
    void UpdateRewardsGrantedState() override { showTriggerHash = SHOW_WAIT; }
    void UpdateInProgressState() override;
    void OnAndroidBackButton() override;

private:
    DizodoVazuEventQuestModel *Event() const { return dynamic_cast<DizodoVazuEventQuestModel *>(MainQuest()); }
    // An attempt waits to be played.
    void RefreshChoice();
    void SetTrigger(std::string_view trigger);

    Norvex::Randomizer rnd;
    bool hasChoice = false;
    bool randomChoiceButton = false;
};

}
