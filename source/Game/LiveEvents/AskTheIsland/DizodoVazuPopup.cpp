/*
 * Decides which screen of the survey popup comes next and sends the matching trigger to the
 * animator. Setup draws the side of the right answer, then the Update functions choose the first
 * trigger from the state of the quests. After that, clips and buttons call in: some calls raise a
 * signal that the board handles, others branch on hasChoice, closeSurveyTriggered and the quest
 * states. Both quests can be missing, so most of these branches close the popup or do nothing in
 * that case.
 */
#include "Game/LiveEvents/AskTheIsland/DizodoVazuPopup.h"

#include "Game/Events/MapEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Web/ServerRoot.h"

namespace Tarrowby {

using Norvex::QuestModelState;

DESCRIBED_EVENT_POPUP(DizodoVazuPopupConfig)

DizodoVazuPopup::DizodoVazuPopup() : rnd(Norvex::Randomizer::RandomSeed()) {}

bool DizodoVazuPopup::Setup() {
    // Drawn once per Setup, so the right answer keeps its side from question to question until
    // Setup runs again.
    randomChoiceButton = rnd.CreateBool();
    return RecurringEventPopup::Setup() && Event();
}

void DizodoVazuPopup::RefreshChoice() {
    // A missing quest or one of another type gives null here, which counts as no choice.
    const auto *const survey = dynamic_cast<const RecurringTaskBonusQuestModel *>(SubQuest());
    hasChoice = survey && survey->HasPendingAttempts();
}

void DizodoVazuPopup::UpdateInProgressState() {
    // The first match wins, so a pending answer takes precedence over the expiration warning, and
    // the introduction over both. SetHasChoice can still lead from the introduction to the choice.
    if (SubQuest()->ShouldShowFtue(true))
        showTriggerHash = SHOW_INFO_NEW;
    else if (hasChoice)
        showTriggerHash = "show_answerchoice";
    else if (SubQuest()->ShouldShowExpirationWarning(true))
        showTriggerHash = SHOW_TIME_IS_RUNNING_OUT;
    else
        UpdateDefaultState();
}

void DizodoVazuPopup::LoadNextSurvey() {
    // hasChoice is a snapshot. Without this refresh, SetHasChoice and the back button would go by
    // the previous question.
    RefreshChoice();
    loadNextSurvey.Raise();
}

void DizodoVazuPopup::OnAndroidBackButton() {
    // Back is swallowed only while a choice is pending and the event forbids leaving it.
    if (!hasChoice || !Event() || !Event()->DisableBackOnChoices())
        RecurringEventPopup::OnAndroidBackButton();
}

// --- From screen to screen ---

void DizodoVazuPopup::SetTrigger(std::string_view trigger) { GetComponent<Animator>()->SetTrigger(trigger); }

void DizodoVazuPopup::HideWarning() {
    // CloseSurvey on the board sets the flag before it shows the warning. Leaving the warning then
    // leads to the level instead of back into the survey.
    if (closeSurveyTriggered)
        ClosePopupWithPreLevelPopup();
    else
        SetTrigger("hide_ftue");
}

void DizodoVazuPopup::SetHasChoice() { SetTrigger(hasChoice ? "hide_ftue_choice" : "hide_ftue"); }

void DizodoVazuPopup::ShowReward() {
    if (!Event() || !SubQuest())
        return Close();
    // The event's state is tested before the survey's, since a finished event has its own two
    // screens whatever state the survey is in.
    if (Event()->State() == QuestModelState::RewardsGranted)
        SetTrigger(Event()->HasEventEndRewards() ? "show_rewardearned" : "show_reward_end");
    else
        SetTrigger(SubQuest()->State() == QuestModelState::RewardsGranted ? "show_reward_wait" : "show_reward");
}

void DizodoVazuPopup::HideRewardBundle() {
    if (!Event())
        return Close();
    SetTrigger(Event()->State() == QuestModelState::RewardsGranted ? "show_rewardearned" : "hide_rewardbundle");
}

void DizodoVazuPopup::FinalClose() {
    // The bundle is shown only for an event with end rewards, and not when the player is leaving
    // through the board's button.
    if (closeSurveyTriggered || !Event() || !Event()->HasEventEndRewards())
        Close();
    else
        SetTrigger("show_rewardbundle");
}

void DizodoVazuPopup::ClosePopupWithPreLevelPopup() {
    Norvex::Services::Event()->Dispatch<RequestPreLevelPopup>();
    Close();
}

void DizodoVazuPopup::OnTermsAndConButtonClicked() {
    if (const std::string terms = Event() ? Event()->TermsDisclosureURL() : ""; !terms.empty())
        Device::OpenAddress(ServerRoot::Fill(terms));
}

void DizodoVazuPopup::Describe(TypeDescription<DizodoVazuPopup> type) {
    using Self = DizodoVazuPopup;
    type.Base<BaseRecurringEventPopup<DizodoVazuPopupConfig>>()
        .Methods<&Self::SpinAnswer, &Self::ShimmerAnswer, &Self::LoadNextSurvey, &Self::AddBonusTickets,
                 &Self::OnTicketsEarned, &Self::ShowRewardBoxText, &Self::HideWarning, &Self::SetHasChoice,
                 &Self::ShowReward, &Self::HideRewardBundle, &Self::FinalClose, &Self::ClosePopupWithPreLevelPopup,
                 &Self::OnTermsAndConButtonClicked>();
}
DESCRIBED_TYPE(DizodoVazuPopup, "Tarrowby.DizodoVazuPopup")

}
