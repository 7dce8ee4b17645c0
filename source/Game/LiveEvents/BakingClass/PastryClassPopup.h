#pragma once

#include "Game/EventKit/RecurringTasks/BaseRecurringEventPopup.h"
#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/LiveEvents/BakingClass/PastryClassQuestModels.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Utilities/Randomizer.h"

namespace Tarrowby {

using PastryClassPopupConfig = PlainEventPopupConfig<CanvasViewType::PASTRY_CLASS_POPUP>;

// The popup of the baking class. Its parts are the board with the recipe (PastryClassMainBoardControl) and the bar of
// milestones. The animator defines the screens and their order; clips and buttons call the popup to go on.
class PastryClassPopup final : public BaseRecurringEventPopup<PastryClassPopupConfig> {
public:
    PastryClassPopup();

    // Called by clips and buttons. Each function raises a signal for the popup's parts.
    void OnTicketsEarned() { onTicketsEarned.Raise(); }
    void OnRevealFinished() { onRevealFinished.Raise(); }
    void OnInfoContinueClicked() { onInfoContinueClicked.Raise(); }
    void OnCorrectHideAnimPlayed() { onCorrectHideAnimPlayed.Raise(); }
    void OnShowInfoEnd() { onShowInfoEnd.Raise(); }
    void OnRewardHide() { onRewardHide.Raise(); }
    void OnChoiceMade() {}

    Signal<PastryClassPopup> onTicketsEarned, onRevealFinished, onInfoContinueClicked, onCorrectHideAnimPlayed,
        onShowInfoEnd, onRewardHide;

    // The indices of the buttons with the right and the wrong answer.
    int32_t CorrectIndex() const { return correctIndex; }
    int32_t WrongIndex() const { return wrongIndex; }
    // Counts the answer. Returns false for a second answer to the same question, which doesn't count.
    bool OnAnswerSelected(int32_t choiceIndex);
    // Prepares for a new question, so that OnAnswerSelected counts the next answer.
    void ExpectAnswer();

    // Shows the recipe's rewards, then the milestones. Without rewards it closes the popup.
    void ClaimTaskRewards();
    // Shows the milestones if any haven't been seen yet, otherwise closes the popup.
    void FinalClose();
    void CloseAndRequestPreLevelPopup();
    // Makes the next tap on the info screen's button lead to the next level.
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
