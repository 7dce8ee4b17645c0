/*
 * Leads the player through one round of the quiz: choosing a question, answering it, filling the
 * progress bar and showing rewards. Each step changes the model if needed, binds the data for the
 * next view, and then sets an animator trigger on outerController. Clips and buttons call back
 * into the methods here to continue. The steps after an answer share answerData, which
 * BindAnswerData stores and a later Bind clears once the next question can be chosen.
 */
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroMainUIController.h"

#include "Game/LiveEvents/TeaTimeQuiz/VudaveroChoiceUI.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroClueSetUI.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroRewardBars.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroRewardBubbleUI.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroSharedController.h"
#include "Game/Rewards/GenericReward.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

using BoardState = VudaveroTaskQuestModel::BoardStateEnum;
using TierStateData = VudaveroTaskQuestModel::TierStateData;

// Gives null for an index outside bars. The pointer leads into the vector, so it is valid only
// while that vector lives unchanged.
static const TierStateData *BarAt(const std::vector<TierStateData> &bars, int32_t index) {
    return index >= 0 && size_t(index) < bars.size() ? &bars[size_t(index)] : nullptr;
}

// --- The board ---

void VudaveroMainUIController::Bind(VudaveroTaskQuestModel &task, bool showRewardFTUE) {
    model = &task;
    // Animates the last answer only while the next question can be chosen. Otherwise shows it at once, since
    // PlayBoardUpdateAnimations wouldn't start the animation.
    const bool isChoosing = task.CanOptOut();
    // An answer that completed its board is never animated, nor is one when the current board has
    // no progress yet.
    const bool isPlayed = isChoosing && answerData && task.TotalBoardProgress() > 0 && !answerData->boardComplete;
    clueSetUI->Bind(*this, task, isPlayed ? answerData : std::nullopt);
    // The clue set has its own copy by now, so clearing this makes the animation a one-time event.
    // If no question can be chosen yet, the answer is kept for a later Bind.
    if (isChoosing)
        answerData.reset();
    const std::vector<TierStateData> bars = task.GetTierStateData(initialTierIndex);
    // Without a bar at this index, the reward list and the progress bar are left as they were.
    if (const TierStateData *const current = BarAt(bars, initialTierIndex)) {
        tierRewardList->Bind(this, bars, initialTierIndex, task.DayNumber());
        mainProgressBar->Bind(*current);
    }
    mainTitle->Bind(task.BoardIndex());
    if (rewardBubbleUI)
        rewardBubbleUI->Bind(showRewardFTUE);
    RefreshProgressButton();
}

void VudaveroMainUIController::RefreshProgressButton() {
    // The button is blocked while a question awaits its answer. Reads model without a check, so it
    // must be set before this is called.
    if (mainProgressButton)
        mainProgressButton->SetInteractable(model->BoardStateExternal() != BoardState::AnswerQuestion);
}

void VudaveroMainUIController::PlayBoardUpdateAnimations() {
    // Bind must have run before, as it hands the clue set the answer to animate. If it passed
    // none, the call has no visible effect.
    if (model && model->IsActive() && model->BoardStateExternal() == BoardState::ChooseQuestion)
        clueSetUI->PlayProgressAnimation({});
}

void VudaveroMainUIController::OnSecond() const {
    if (!model)
        return;
    mainTitle->UpdateTimer(*model);
    clueSetUI->UpdateMainBoardTimer(*model);
}

// --- A question ---

// Each win allows only one question. Ignores a tap on another question, which is possible while a daily double still
// turns over.
void VudaveroMainUIController::ChooseQuestion(int32_t category, int32_t question) {
    // Tested before CanOptOut so that a late second tap leaves the open question alone and doesn't
    // reach ClosePopup below.
    if (model && model->BoardStateExternal() == BoardState::AnswerQuestion)
        return;
    if (!model || !model->CanOptOut())
        return ClosePopup();
    // The model comes first, because BindChoiceData sets the progress button from the board state.
    model->ChooseQuestion(category, question);
    outerController->BindChoiceData(category, question);
    if (!model->IsDailyDouble(category, question))
        return SetTrigger(SHOW_CLUE);
    outerController->SetSoundState(VudaveroSoundState::DailyDouble);
    // A daily double sets two triggers: either the explanation or the clue here, and
    // SHOW_CLUE_DAILY_DOUBLE_FOUND below in both cases.
    if (model->ShouldShowDailyDoubleFTUE()) {
        VudaveroPopup::TrackSubview("Vudavero_Main_DailyDouble_FTUE");
        SetTrigger(SHOW_DAILY_DOUBLE_FTUE);
    } else {
        SetTrigger(SHOW_CLUE_DAILY_DOUBLE);
    }
    SetTrigger(SHOW_CLUE_DAILY_DOUBLE_FOUND);
}

void VudaveroMainUIController::BindChoiceData(int32_t category, int32_t question) {
    if (!model)
        return;
    RefreshProgressButton();
    choiceUI->Bind(*this, *model, category, question);
}

void VudaveroMainUIController::UpdateChoicePointToDailyDouble() { choiceUI->UpdatePointValueToDailyDouble(); }

// Ignores the answer if the board has ended with its day while the player was thinking.
void VudaveroMainUIController::AnswerQuestion(int32_t category, int32_t question, bool correct) {
    if (!model || model->BoardStateExternal() != BoardState::AnswerQuestion)
        return ClosePopup();
    // The result must be bound before the trigger below, since the clips it starts lead to methods
    // that read answerData.
    outerController->BindAnswerData(model->AnswerQuestion(category, question, correct));
    // The first answer ends the guide, whether it is right or wrong.
    if (!model->IsMainFTUEComplete())
        model->MarkMainFTUEComplete();
    SetTrigger(correct ? SHOW_RESULTS_CORRECT : SHOW_RESULTS_INCORRECT);
}

void VudaveroMainUIController::BindAnswerData(const VudaveroTaskQuestModel::AnswerResultData &data) {
    // Kept as a copy, because the animations that read it run long after this call.
    answerData = data;
    if (const TierStateData *const bar = BarAt(data.newTierStateData, initialTierIndex))
        tierRewardList->UpdateCurrentRewardBar(*bar);
    rewardsEarnedDisplay->Bind(data.rewardsEarned);
    // With a model, the continue button goes on to the end of the sequence. Without one it can
    // only close the popup, and the terms button does nothing.
    if (model)
        ticketsEarnedUI->Bind(data.ticketsEarned, {this, &VudaveroMainUIController::GoToEndOfRewardSequence},
                              {model.Get(), &VudaveroTaskQuestModel::GoToTermsAndConditions});
    else
        ticketsEarnedUI->Bind(data.ticketsEarned, {this, &VudaveroMainUIController::ClosePopup}, {});
}

// --- Progress and rewards ---

Routine VudaveroMainUIController::AnimateMainProgressBar() {
    if (!answerData)
        co_return;
    // The copy lives as long as the routine. A Bind during one of the waits may reset answerData,
    // and bar points into this copy.
    const VudaveroTaskQuestModel::AnswerResultData data = *answerData;
    if (const TierStateData *const bar = BarAt(data.newTierStateData, initialTierIndex)) {
        SetTrigger(data.correct ? "tween_cakes_correct" : "tween_cakes_incorrect");
        const Routine fill = mainProgressBar->AnimateProgress(*bar, Action());
        co_await fill;
        // In these two cases the popup stays open after the fill, so the button is updated to the
        // new board state.
        if (data.rewardBarCompleted || data.boardComplete)
            RefreshProgressButton();
        co_await WaitForSeconds(autoOpenProgressBoxDelay);
        // A filled bar takes precedence over a completed board. If both happen,
        // PostTierRewardAnimation shows the cleared board after the rewards of the bar.
        if (data.rewardBarCompleted) {
            SetTrigger(SHOW_REWARD_BAR_FILLED);
            co_return;
        }
        if (data.boardComplete) {
            ShowBoardClear();
            co_return;
        }
    } else {
        // Without a bar there is nothing to fill, so the popup just closes after the delay.
        co_await WaitForSeconds(autoOpenProgressBoxDelay);
    }
    ClosePopup();
}

void VudaveroMainUIController::ShowBoardClear() {
    SetTrigger(answerData && answerData->PerfectComplete() ? SHOW_BOARD_CLEAR_PERFECT : SHOW_BOARD_CLEAR);
}

void VudaveroMainUIController::AnimateTierProgress() {
    if (answerData)
        tierRewardList->AnimateTierListProgress(answerData->newTierStateData, answerData->newTierIndex);
}

void VudaveroMainUIController::PostTierRewardAnimation() {
    // Lets only the first call through, as a clip may call this again. The flag is kept in
    // outerController, so it also holds for another layout that uses the same one.
    if (std::exchange(outerController->FinishedPostRewardTierAnim, true))
        return;
    if (answerData && answerData->boardComplete)
        ShowBoardClear();
    else
        SetTrigger(SHOW_REWARDS_EARNED);
}

void VudaveroMainUIController::PrizesShown() {
    if (model)
        model->PrizesShown();
}

void VudaveroMainUIController::PostRewardEarnedAnimation() {
    // The same one-time guard as in PostTierRewardAnimation, with a flag of its own.
    if (std::exchange(outerController->FinishedPostRewardEarnedAnim, true))
        return;
    // The ticket view is a detour: its continue button, bound in BindAnswerData, calls
    // GoToEndOfRewardSequence too, so both ways meet there.
    if (model && model->SweepstakesActive() && answerData && answerData->ticketsEarned > 0)
        SetTrigger(SHOW_SWEEPSTAKES_TICKETS_EARNED);
    else
        GoToEndOfRewardSequence();
}

void VudaveroMainUIController::GoToEndOfRewardSequence() {
    if (!model)
        return ClosePopup();
    // The first match wins: the end of the event, then the wait for new boards, then the end of
    // the guide. If none applies, the popup closes.
    if (model->ShouldShowEventEndScreen()) {
        outerController->BindEndScreen();
        SetTrigger(SHOW_END_SCREEN);
    } else if (model->IsWaitingOrComplete()) {
        VudaveroPopup::TrackSubview("Vudavero_Main_DailyLimit");
        SetTrigger(VudaveroPopup::SHOW_WAITING_FOR_NEW_BOARDS);
    } else if (model->ShouldShowEndFTUE()) {
        SetTrigger(SHOW_FTUE_END);
    } else {
        ClosePopup();
    }
}

// --- Reward bars ---

void VudaveroMainUIController::GoToRewardBarScreen() {
    using enum VudaveroPopup::XButtonFunction;
    // A missing model counts as an unfinished guide.
    const bool isGuideComplete = model && model->IsMainFTUEComplete();
    outerController->SetCurrentXButtonFunction(isGuideComplete ? HideRewardBarView
                                                               : HideRewardBarViewAndDisableXButton);
    // During the guide, the X button has to be turned on here so that the player can leave the
    // reward bars.
    if (!isGuideComplete)
        outerController->SetTitleXButtonActive(true);
    SetTrigger(SHOW_REWARD_BARS);
}

void VudaveroMainUIController::Describe(TypeDescription<VudaveroMainUIController> type) {
    using Self = VudaveroMainUIController;
    // The methods listed are the ones that clips and buttons call, including those defined in the
    // header. Renaming one here also affects the clips or buttons that refer to it.
    type.Base<Component>()
        .Fields<&Self::clueSetUI, &Self::choiceUI, &Self::outerController, &Self::tierRewardList,
                &Self::mainProgressBar, &Self::mainProgressButton, &Self::rewardsEarnedDisplay, &Self::ticketsEarnedUI,
                &Self::mainTitle, &Self::autoOpenProgressBoxDelay, &Self::rewardBubbleUI>()
        .Methods<&Self::UpdateChoicePointToDailyDouble, &Self::PostResultsAnimation, &Self::AnimateTierProgress,
                 &Self::PostTierRewardAnimation, &Self::PrizesShown, &Self::PostRewardEarnedAnimation,
                 &Self::GoToRewardBarScreen, &Self::CloseRewardBarScreen, &Self::GoToEndOfRewardSequence,
                 &Self::ClosePopup, &Self::OnTitleXButton>();
}
DESCRIBED_TYPE(VudaveroMainUIController, "Tarrowby.VudaveroMainUIController")

}
