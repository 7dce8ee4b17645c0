/*
 * Fills a two-answer question with its texts and points, judges the tapped answer, and shows the
 * tickets earned. Bind has to run first: it places the right answer and works out the points for
 * both outcomes, which SubmitAnswer, the button IDs and the daily double display read later.
 * SubmitAnswer then hands the outcome to the controller, which decides what is shown next.
 */
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroChoiceUI.h"

#include "Game/LiveEvents/TeaTimeQuiz/VudaveroMainUIController.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

void VudaveroChoiceUI::Bind(VudaveroMainUIController &newController, VudaveroTaskQuestModel &model, int32_t newCategory,
                            int32_t newQuestion) {
    controller = &newController;
    category = newCategory;
    question = newQuestion;
    // Lets the new question take an answer, since SubmitAnswer ignores taps once this is true.
    hasAnswered = false;
    categoryText->SetText(model.CategoryText(category));
    questionAmountText->SetText(ToText(model.GetQuestionPoints(question)));
    std::string prefix;
    clueText->SetText(model.ClueText(category, question, prefix));
    prefixText->SetText(prefix);

    // Created by the first Bind and then kept, so later questions continue the same random
    // sequence.
    if (!random)
        random.emplace(Randomizer::RandomSeed());
    correctIndex = random->CreateInt(0, 2);
    const std::string right = model.CorrectAnswerText(category, question),
                      wrong = model.WrongAnswerText(category, question);
    // Each place other than correctIndex gets the wrong answer. With correctIndex 1,
    // answerTexts[0] shows wrong and answerTexts[1] shows right.
    for (size_t i = 0; i < answerTexts.size(); ++i)
        answerTexts[i]->SetText(int32_t(i) == correctIndex ? right : wrong);
    answerCorrectResultText->SetText(right);
    answerIncorrectResultText->SetText(right);

    // Both outcomes take the daily double into account from the start, while questionAmountText
    // keeps the plain points until UpdatePointValueToDailyDouble is called.
    const bool isDouble = model.IsDailyDouble(category, question);
    pointsEarnedCorrect = model.GetEarnedPoints(question, true, isDouble);
    pointsEarnedIncorrect = model.GetEarnedPoints(question, false, isDouble);
}

void VudaveroChoiceUI::UpdatePointValueToDailyDouble() const {
    questionAmountText->SetText(ToText(pointsEarnedCorrect));
}

void VudaveroChoiceUI::SubmitAnswer(int32_t index) {
    // Without a controller, the tap returns before hasAnswered is touched. Otherwise the exchange
    // lets the first tap through and stops later ones until the next Bind.
    if (!controller || std::exchange(hasAnswered, true))
        return;
    const bool isRight = index == correctIndex;
    pointsEarnedText->SetText(Format("+{0}", isRight ? pointsEarnedCorrect : pointsEarnedIncorrect));
    controller->AnswerQuestion(category, question, isRight);
}

std::optional<std::string> VudaveroChoiceButtonIDOverrider::IdOverride() const {
    // With correctIndex 1, the button with buttonIndex 1 gives Vudavero_Main_Clue_CorrectResponse,
    // and the one with buttonIndex 0 gives Vudavero_Main_Clue_IncorrectResponse.
    return Format("Vudavero_Main_Clue_{0}Response", buttonIndex == choiceUI->CorrectIndex() ? correct : incorrect);
}

void VudaveroTicketsEarnedUI::Bind(int32_t ticketsEarned, Action continueAction, Action termsAction) {
    entriesText->SetText(Services::Translation()->TranslatePlural(entriesTextKey, ticketsEarned, ticketsEarned));
    // Either action may be empty, and its button then does nothing. VudaveroMainUIController
    // passes an empty termsAction when it has no model.
    onContinue = std::move(continueAction);
    onTermsAndConditions = std::move(termsAction);
}
void VudaveroTicketsEarnedUI::Continue() const {
    if (onContinue)
        onContinue();
}
void VudaveroTicketsEarnedUI::GoToTermsAndConditions() const {
    if (onTermsAndConditions)
        onTermsAndConditions();
}

void VudaveroChoiceUI::Describe(TypeDescription<VudaveroChoiceUI> type) {
    using Self = VudaveroChoiceUI;
    type.Base<Component>()
        .Fields<&Self::categoryText, &Self::questionAmountText, &Self::prefixText, &Self::clueText, &Self::answerTexts,
                &Self::pointsEarnedText, &Self::answerIncorrectResultText, &Self::answerCorrectResultText>()
        .Methods<&Self::SubmitAnswer>();
}
void VudaveroChoiceButtonIDOverrider::Describe(TypeDescription<VudaveroChoiceButtonIDOverrider> type) {
    using Self = VudaveroChoiceButtonIDOverrider;
    type.Base<Component>().Fields<&Self::choiceUI, &Self::buttonIndex>();
}
void VudaveroTicketsEarnedUI::Describe(TypeDescription<VudaveroTicketsEarnedUI> type) {
    type.Base<Component>()
        .Fields<&VudaveroTicketsEarnedUI::entriesText>()
        .Methods<&VudaveroTicketsEarnedUI::Continue, &VudaveroTicketsEarnedUI::GoToTermsAndConditions>();
}
DESCRIBED_TYPE(VudaveroChoiceUI, "Tarrowby.VudaveroChoiceUI")
DESCRIBED_TYPE(VudaveroChoiceButtonIDOverrider, "Tarrowby.VudaveroChoiceButtonIDOverrider")
DESCRIBED_TYPE(VudaveroTicketsEarnedUI, "Tarrowby.VudaveroTicketsEarnedUI")

}
