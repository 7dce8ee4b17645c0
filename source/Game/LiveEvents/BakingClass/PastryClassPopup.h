#pragma once

#include "Game/EventKit/RecurringTasks/BaseRecurringEventPopup.h"
#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/LiveEvents/BakingClass/PastryClassQuestModels.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Utilities/Randomizer.h"

namespace Tarrowby {

using PastryClassPopupConfig = PlainEventPopupConfig<CanvasViewType::PASTRY_CLASS_POPUP>;

// The baking class. Its parts are the board with the recipe (PastryClassMainBoardControl) and the bar of milestones.
// What its screens are, and which follows which, says its animator; clips and buttons tell the popup how far they are.
class PastryClassPopup final : public BaseRecurringEventPopup<PastryClassPopupConfig> {
public:
    PastryClassPopup();

    // For clips and buttons. Each tells the parts.
    void OnTicketsEarned() { onTicketsEarned.Raise(); }
    void OnRevealFinished() { onRevealFinished.Raise(); }
    void OnInfoContinueClicked() { onInfoContinueClicked.Raise(); }
    void OnCorrectHideAnimPlayed() { onCorrectHideAnimPlayed.Raise(); }
    void OnShowInfoEnd() { onShowInfoEnd.Raise(); }
    void OnRewardHide() { onRewardHide.Raise(); }
    void OnChoiceMade() {}

    Signal<PastryClassPopup> onTicketsEarned, onRevealFinished, onInfoContinueClicked, onCorrectHideAnimPlayed,
        onShowInfoEnd, onRewardHide;

    // The buttons of the right and of the wrong answer.
    int32_t CorrectIndex() const { return correctIndex; }
    int32_t WrongIndex() const { return wrongIndex; }
    // Counts the answer. False for a second one to the same question.
    bool OnAnswerSelected(int32_t choiceIndex);
    // The next question is about to be asked.
    void ExpectAnswer();

    // Shows what the recipe has paid, then goes on to the milestones. Without anything to show it closes.
    void ClaimTaskRewards();
    // First to the milestones that nobody has seen yet.
    void FinalClose();
    void CloseAndRequestPreLevelPopup();
    // The next tap that goes on leads to the next level.
    void SetExpireWarningInfoClick();

    static void Describe(TypeDescription<PastryClassPopup> type);

protected:
    bool Setup() override;
    void SetupExtraModule() override;
    void UpdateDefaultState() override { showTriggerHash = SHOW; }
    void UpdateRewardsGrantedState() override { showTriggerHash = SHOW_WAIT; }
    void UpdateInProgressState() override;
    void OnAndroidBackButton() override;
    void OnHideComplete() override;

private:
    PastryClassRecipeQuestModel *PastrySubQuest() const {
        return dynamic_cast<PastryClassRecipeQuestModel *>(SubQuest());
    }
    void GoOnToLevel();

    Ref<PastryClassEventQuestModel> pastryQuestModel;
    Ref<RequestPlayLevelPopupComponent> playLevelComponent;
    Norvex::Randomizer rnd;
    bool randomChoiceValue = false;
    bool choiceHasBeenMade = false;
    bool hasChoice = false;
    int32_t correctIndex = -1;
    int32_t wrongIndex = -1;
};

}
