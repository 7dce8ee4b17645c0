/*
 * Runs the flow of the popup: the screen it opens with, the counting of an answer, and where the
 * closing steps lead. Setup draws which button holds the right answer, and UpdateInProgressState
 * turns the state of the recipe into a trigger for the animator. The flag hasChoice links these
 * steps: ExpectAnswer sets it if an attempt is pending, it selects the question's screen and can
 * block the back button, and a counted answer clears it.
 */
#include "Game/LiveEvents/BakingClass/PastryClassPopup.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;

DESCRIBED_EVENT_POPUP(PastryClassPopupConfig)

PastryClassPopup::PastryClassPopup() : rnd(Randomizer::RandomSeed()) {}

bool PastryClassPopup::Setup() {
    // For true the right answer is on button 1 and the wrong one on button 0, for false the other
    // way round.
    randomChoiceValue = rnd.CreateBool();
    correctIndex = randomChoiceValue ? 1 : 0;
    wrongIndex = 1 - correctIndex;
    return RecurringEventPopup::Setup();
}

void PastryClassPopup::SetupExtraModule() {
    ExpectAnswer();
    pastryQuestModel = dynamic_cast<PastryClassEventQuestModel *>(MainQuest());
}

void PastryClassPopup::UpdateInProgressState() {
    // The first case that applies wins. A pending question goes before the warning about the time,
    // which isn't even asked for then.
    if (SubQuest()->ShouldShowFtue(true)) {
        showTriggerHash = SHOW_FTUE;
    } else if (hasChoice) {
        showTriggerHash = "show_postlevel";
    } else if (SubQuest()->ShouldShowExpirationWarning(true)) {
        showTriggerHash = "show_timelow";
        SetExpireWarningInfoClick();
    } else {
        showTriggerHash = SHOW;
    }
}

// --- Answers ---

void PastryClassPopup::ExpectAnswer() {
    choiceHasBeenMade = false;
    const PastryClassRecipeQuestModel *const recipe = PastrySubQuest();
    hasChoice = recipe && recipe->HasPendingAttempts();
}

bool PastryClassPopup::OnAnswerSelected(int32_t choiceIndex) {
    // The exchange marks the question as answered before anything is counted, so a second tap
    // finds true and stops here until ExpectAnswer clears the flag.
    if (std::exchange(choiceHasBeenMade, true) || !PastrySubQuest())
        return false;
    PastrySubQuest()->CountAnswer(choiceIndex == correctIndex);
    hasChoice = false;
    return true;
}

void PastryClassPopup::OnAndroidBackButton() {
    // The button is ignored only while a question is open and the event forbids leaving it.
    if (!hasChoice || !pastryQuestModel || !pastryQuestModel->DisableBackOnChoices())
        RecurringEventPopup::OnAndroidBackButton();
}

// --- Closing ---

void PastryClassPopup::ClaimTaskRewards() {
    const ServiceRef<IRewardFlowManager> rewards;
    if (!SubQuest() || !rewards->HasRewards({SubQuest()}))
        return Close();
    RewardShowOptions options;
    options.onComplete = {this, [this] { GetComponent<Animator>()->SetTrigger("show_rewardbundle_solved"); }};
    rewards->ShowPopup({SubQuest()}, std::move(options));
}

void PastryClassPopup::FinalClose() {
    if (pastryQuestModel && pastryQuestModel->HasEventEndRewards())
        GetComponent<Animator>()->SetTrigger("show_rewardbundle");
    else
        Close();
}

void PastryClassPopup::CloseAndRequestPreLevelPopup() {
    Close();
    playLevelComponent->RequestPlayLevelPopup();
}

void PastryClassPopup::SetExpireWarningInfoClick() {
    AddOnce(onInfoContinueClicked, {this, &PastryClassPopup::GoOnToLevel});
}

void PastryClassPopup::GoOnToLevel() {
    // The tap uses up the handler. If it stayed, later taps on the info screen would lead to the
    // level too.
    onInfoContinueClicked.Remove(Delegate(this, &PastryClassPopup::GoOnToLevel));
    CloseAndRequestPreLevelPopup();
}

void PastryClassPopup::OnHideComplete() {
    // If the popup is hidden without that tap, the handler is still attached, and must not act on
    // an info screen opened later.
    onInfoContinueClicked.Remove(Delegate(this, &PastryClassPopup::GoOnToLevel));
    RecurringEventPopup::OnHideComplete();
}

void PastryClassPopup::Describe(TypeDescription<PastryClassPopup> type) {
    using Self = PastryClassPopup;
    type.Base<BaseRecurringEventPopup<PastryClassPopupConfig>>()
        .Fields<&Self::playLevelComponent>()
        .Methods<&Self::OnTicketsEarned, &Self::OnRevealFinished, &Self::OnInfoContinueClicked,
                 &Self::OnCorrectHideAnimPlayed, &Self::OnShowInfoEnd, &Self::OnRewardHide, &Self::OnChoiceMade,
                 &Self::ClaimTaskRewards, &Self::FinalClose, &Self::CloseAndRequestPreLevelPopup>();
}
DESCRIBED_TYPE(PastryClassPopup, "Tarrowby.PastryClassPopup")

}
