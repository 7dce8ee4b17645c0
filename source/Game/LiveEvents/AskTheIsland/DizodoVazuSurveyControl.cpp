/*
 * Runs the survey board: it fills in the question, the two choices and the grid of answers, and
 * handles the player's guess. Setup finds the two quests and loads the first question, and later
 * the popup's signals call back for the next question and for the animation steps. A click goes
 * through Choose, which counts the answer, stores the new bonus and starts the right or wrong
 * animation. CloseSurvey ends the visit with rewards, a warning or the next level. If either quest
 * is missing, these entry points close the popup instead.
 */
#include "Game/LiveEvents/AskTheIsland/DizodoVazuSurveyControl.h"

#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// Builds the key and translates it: the id "pets" and index 2 with the first format below give the
// text of "pets_answer2_correct".
static std::string SurveyText(std::string_view format, const std::string &surveyId, int32_t index) {
    return ServiceRef<ITranslationService>()->Translate(Format(format, surveyId, index));
}
std::string DizodoVazuSurveyControl::GetCorrectAnswer(const std::string &surveyId, int32_t index) {
    return SurveyText("{0}_answer{1}_correct", surveyId, index);
}
std::string DizodoVazuSurveyControl::GetWrongAnswer(const std::string &surveyId, int32_t index) {
    return SurveyText("{0}_answer{1}_wrong", surveyId, index);
}

void DizodoVazuSurveyControl::DizodoVazuAnswer::Play(std::string_view clip) const {
    if (clip.empty())
        Animator->SetDefaultClip(nullptr);
    else
        Animator->Play(clip);
}

void DizodoVazuSurveyControl::Setup(IBaseQuestModel *const &data) {
    QuestBindableComponent::Setup(data);
    // A quest of another type leaves both pointers null, so HasGone() is true and no question is
    // loaded.
    subQuest = dynamic_cast<DizodoVazuSurveyQuestModel *>(data);
    questModel = subQuest ? subQuest->MainQuestAs<DizodoVazuEventQuestModel>() : nullptr;
    if (surveyQuestReward)
        surveyQuestReward->Setup(data);
    // Hidden until ShowRewardBoxText finds that the hint is due.
    giftBubbleAnimation->Host()->SetActive(false);
    if (!HasGone())
        LoadNextSurvey();
}

void DizodoVazuSurveyControl::Bind() {
    // Removing first keeps a repeated Bind from adding a handler twice. The choice buttons get
    // their handlers in SetupChoiceContainer, because these depend on the side of the right
    // answer.
    Unbind();
    dizodoVazuPopup->spinAnswer.Add(Delegate(this, &DizodoVazuSurveyControl::SpinAnswer));
    dizodoVazuPopup->shimmerAnswer.Add(Delegate(this, &DizodoVazuSurveyControl::ShimmerAnswer));
    dizodoVazuPopup->loadNextSurvey.Add(Delegate(this, &DizodoVazuSurveyControl::LoadNextSurvey));
    dizodoVazuPopup->addBonusTickets.Add(Delegate(this, &DizodoVazuSurveyControl::AddBonusTickets));
    dizodoVazuPopup->showRewardBoxText.Add(Delegate(this, &DizodoVazuSurveyControl::ShowRewardBoxText));
}

void DizodoVazuSurveyControl::Unbind() {
    dizodoVazuPopup->spinAnswer.Remove(Delegate(this, &DizodoVazuSurveyControl::SpinAnswer));
    dizodoVazuPopup->shimmerAnswer.Remove(Delegate(this, &DizodoVazuSurveyControl::ShimmerAnswer));
    dizodoVazuPopup->loadNextSurvey.Remove(Delegate(this, &DizodoVazuSurveyControl::LoadNextSurvey));
    dizodoVazuPopup->addBonusTickets.Remove(Delegate(this, &DizodoVazuSurveyControl::AddBonusTickets));
    dizodoVazuPopup->showRewardBoxText.Remove(Delegate(this, &DizodoVazuSurveyControl::ShowRewardBoxText));
}

// --- The survey ---

void DizodoVazuSurveyControl::LoadNextSurvey() {
    if (HasGone())
        return dizodoVazuPopup->Close();
    // Set before the early return below, so the button has the right text even when there is no
    // further question.
    SetContinueText();
    // With the rewards granted there is nothing left to guess, and the board keeps what it shows.
    if (questModel->State() == QuestModelState::RewardsGranted || subQuest->State() == QuestModelState::RewardsGranted)
        return;
    subQuest->SetDidAnswerCorrect(false);
    // Must come before the next two calls, which read taskId, answers and currentQuestionIndex.
    PopulateQuestData();
    SetupChoiceContainer();
    SetupAnswers();
    const std::string question = ServiceRef<ITranslationService>()->Translate(taskId + "_question");
    questionText->SetText(question);
    surveyText->SetText(question);
    giftButton->SetActive(questModel->DizodoVazuTickets() > 0);
    if (surveyQuestReward)
        surveyQuestReward->Bind();
}

void DizodoVazuSurveyControl::PopulateQuestData() {
    const Dictionary survey = subQuest->CurrentTask();
    // Without a current task, the values of the previous one stay.
    if (!survey)
        return;
    taskId = Lenient<std::string>(survey, "id").value_or("");
    correctAnswerBonus = subQuest->CorrectAnswerBonus();
    const List items = subQuest->Items();
    answers = items ? items : List();
    // Counts down as the survey advances: with 5 answers, progress 0 gives answer 5 and progress 4
    // gives answer 1. Once progress reaches 5 the result is 0, which is no answer's number.
    currentQuestionIndex = int32_t(answers.Count()) - int32_t(subQuest->TaskProgress());
    rewards = DictionaryAt(survey, "rewards");
    if (const Dictionary tickets = DictionaryAt(rewards, "r1"))
        baseTicketCount = Lenient<int32_t>(tickets, "amount").value_or(0);
}

void DizodoVazuSurveyControl::SetupChoiceContainer() {
    for (const DizodoVazuChoice &choice : choices) {
        // This runs for each question and the sides can change, so both handlers come off both
        // buttons. A handler left over would count a click twice or as the opposite answer.
        choice.ChoiceButton->Clicked.Remove(Delegate(this, &DizodoVazuSurveyControl::CorrectChoice));
        choice.ChoiceButton->Clicked.Remove(Delegate(this, &DizodoVazuSurveyControl::WrongChoice));
    }
    // Choose hid the button that the player didn't pick.
    for (const DizodoVazuChoice &choice : choices)
        choice.ChoiceButton->Host()->SetActive(true);
    // Lets Choose accept a click again.
    hasAnswered = false;
    bonusTicketNumberText->SetText(Format("+{0}", correctAnswerBonus));
    // The total includes the bonus so far: 10 tickets for the survey and a bonus of 4 show "x14".
    ticketTotalNumberText->SetText(Format("x{0}", baseTicketCount + questModel->CurrentBonusRewardAmount()));
    questionNumberText->SetText(ToText(currentQuestionIndex));

    // The two indices are 0 and 1 in either order, so choices needs at least two entries.
    correctIndex = dizodoVazuPopup->RandomChoiceButton() ? 1 : 0;
    wrongIndex = 1 - correctIndex;
    const DizodoVazuChoice &correct = choices[size_t(correctIndex)], &wrong = choices[size_t(wrongIndex)];
    correct.ChoiceText->SetText(GetCorrectAnswer(taskId, currentQuestionIndex));
    correct.ChoiceButton->Clicked.Add(Delegate(this, &DizodoVazuSurveyControl::CorrectChoice));
    wrong.ChoiceText->SetText(GetWrongAnswer(taskId, currentQuestionIndex));
    wrong.ChoiceButton->Clicked.Add(Delegate(this, &DizodoVazuSurveyControl::WrongChoice));
}

void DizodoVazuSurveyControl::SetupAnswers() {
    for (auto i = int32_t(answerGrid.size()) - 1; i >= 0; --i) {
        const DizodoVazuAnswer &place = answerGrid[size_t(i)];
        const int32_t number = i + 1;
        // The grid can have more places than the survey has answers. The places left over are
        // blanked.
        if (size_t(i) >= answers.Count()) {
            place.AnswerText->SetText("");
            place.AnswerCountText->SetText("");
            place.Play("DizodoVazu_Ani_Answer_Unavailable");
            continue;
        }
        place.AnswerText->SetText(GetCorrectAnswer(taskId, number));
        place.AnswerCountText->SetText(
            ToText(Lenient<int32_t>(answers[size_t(i)].AsDictionary(), "count").value_or(0)));
        // Answers after the current one have been guessed already. With 5 answers and
        // currentQuestionIndex 3, numbers 4 and 5 are open, while 1 to 3, including the one to
        // guess, are closed.
        place.Play(number > currentQuestionIndex ? "DizodoVazu_Ani_Answer_Opened" : "DizodoVazu_Ani_Answer_Closed");
    }
}

void DizodoVazuSurveyControl::SetContinueText() {
    const bool hasPaid = ServiceRef<IRewardFlowManager>()->HasRewards({subQuest.Get()});
    LabelTextUtility::SetKey(continueText, hasPaid ? claimTextKey : playTextKey);
}

// --- An answer ---

void DizodoVazuSurveyControl::Choose(bool isRight) {
    // Only the first click counts. Later ones, on either button, are ignored until
    // SetupChoiceContainer resets the flag.
    if (std::exchange(hasAnswered, true))
        return;
    if (HasGone())
        return dizodoVazuPopup->Close();
    // The answer is counted before the bonus is read, so that the bonus includes it. The amount is
    // cached because AddBonusTickets shows it later, when the animation calls for it, and the
    // state check below comes in between.
    subQuest->CountAnswer(isRight);
    cachedBonusRewardAmount = questModel->CurrentBonusRewardAmount();
    ServiceRef<QuestStateController>()->Check();
    ServiceRef<IEventTrackingController>()->TrackProgress();
    // Hides the button that wasn't picked.
    choices[size_t(isRight ? wrongIndex : correctIndex)].ChoiceButton->Host()->SetActive(false);
    animator->SetTrigger(isRight ? "show_correct" : "show_wrong");
}

void DizodoVazuSurveyControl::SpinAnswer() {
    // The question's number starts at 1 and the grid at 0, so answer 3 spins place 2. Number 0
    // spins nothing.
    if (const int32_t i = currentQuestionIndex - 1; i >= 0 && size_t(i) < answerGrid.size())
        answerGrid[size_t(i)].Play("DizodoVazu_Ani_Answer_Spin");
}

void DizodoVazuSurveyControl::ShimmerAnswer(int32_t index) {
    // The index comes from a clip and can exceed the survey: with 3 answers on 5 places, only 0 to
    // 2 shimmer.
    if (index >= 0 && size_t(index) < std::min(answers.Count(), answerGrid.size()))
        answerGrid[size_t(index)].Play("DizodoVazu_Ani_Answer_New");
}

void DizodoVazuSurveyControl::AddBonusTickets() {
    ticketTotalNumberText->SetText(Format("x{0}", baseTicketCount + cachedBonusRewardAmount));
}

void DizodoVazuSurveyControl::ShowRewardBoxText() {
    // Asking with true counts a showing, so the question is asked only at the moment when the
    // bubble would appear.
    if (questModel && questModel->ShouldShowBubbleFtue(true))
        giftBubbleAnimation->Host()->SetActive(true);
}

// --- Closing ---

void DizodoVazuSurveyControl::CloseSurvey() {
    if (HasGone())
        return dizodoVazuPopup->Close();
    // Set before the branches, since HideWarning and FinalClose read it to end the popup rather
    // than return to the survey.
    dizodoVazuPopup->TriggerCloseSurvey();
    giftBubbleAnimation->Host()->SetActive(false);
    const ServiceRef<IRewardFlowManager> flow;
    // Rewards go first, and the expiration warning is only asked about when there are none. With
    // neither, the popup gives way to the next level at once.
    if (flow->HasRewards({subQuest.Get()})) {
        RewardShowOptions options;
        // Runs when the reward flow is done, and lets this popup's animator go on from there.
        options.onComplete = {this, [this] { animator->SetTrigger("show_rewardbundle_solved"); }};
        flow->ShowPopup({subQuest.Get()}, std::move(options));
    } else if (subQuest->ShouldShowExpirationWarning(true)) {
        animator->SetTrigger(DizodoVazuPopup::ShowTimeIsRunningOutHash());
    } else {
        dizodoVazuPopup->ClosePopupWithPreLevelPopup();
    }
}

void DizodoVazuSurveyControl::DizodoVazuChoice::Describe(TypeDescription<DizodoVazuChoice> type) {
    type.Fields<&DizodoVazuChoice::ChoiceText, &DizodoVazuChoice::ChoiceButton>();
}
void DizodoVazuSurveyControl::DizodoVazuAnswer::Describe(TypeDescription<DizodoVazuAnswer> type) {
    type.Fields<&DizodoVazuAnswer::AnswerText, &DizodoVazuAnswer::AnswerCountText, &DizodoVazuAnswer::Animator>();
}
void DizodoVazuSurveyControl::Describe(TypeDescription<DizodoVazuSurveyControl> type) {
    using Self = DizodoVazuSurveyControl;
    // The fields listed are those that this class reads but doesn't assign. The quests and the
    // state of the question are left out, because Setup and the loading of a question fill them.
    type.Base<QuestBindableComponent>()
        .Fields<&Self::dizodoVazuPopup, &Self::surveyText, &Self::questionText, &Self::questionNumberText,
                &Self::bonusTicketNumberText, &Self::ticketTotalNumberText, &Self::choices, &Self::answerGrid,
                &Self::animator, &Self::giftButton, &Self::giftBubbleAnimation, &Self::surveyQuestReward,
                &Self::continueText, &Self::claimTextKey, &Self::playTextKey>()
        .Methods<&Self::CloseSurvey>();
}
DESCRIBED_TYPE(DizodoVazuSurveyControl, "Tarrowby.DizodoVazuSurveyControl")

}
