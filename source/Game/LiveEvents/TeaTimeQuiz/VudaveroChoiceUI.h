#pragma once

#include "Game/LiveEvents/TeaTimeQuiz/VudaveroQuestModels.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Utilities/Randomizer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class VudaveroMainUIController;

// A question with two answers, the right one at a random place.
class VudaveroChoiceUI final : public Component {
public:
    void Bind(VudaveroMainUIController &newController, VudaveroTaskQuestModel &model, int32_t newCategory,
              int32_t newQuestion);
    void UpdatePointValueToDailyDouble() const;
    // Called by the buttons of the answers.
    void SubmitAnswer(int32_t index);

    int32_t CorrectIndex() const { return correctIndex; }

    static void Describe(TypeDescription<VudaveroChoiceUI> type);

private:
    Ref<Label> categoryText;
    Ref<Label> questionAmountText;
    Ref<Label> prefixText;
    Ref<Label> clueText;
    std::vector<Ref<Label>> answerTexts;
    Ref<Label> pointsEarnedText;
    Ref<Label> answerIncorrectResultText;
    Ref<Label> answerCorrectResultText;

    int32_t correctIndex = 0;
    std::optional<Norvex::Randomizer> random;
    Ref<VudaveroMainUIController> controller;
    int32_t category = 0;
    int32_t question = 0;
    int32_t pointsEarnedCorrect = 0;
    int32_t pointsEarnedIncorrect = 0;
    bool hasAnswered = false;
};

// Belongs on the same object as the button of an answer. Makes the analytics of the button's clicks tell whether the
// answer was right.
class VudaveroChoiceButtonIDOverrider final : public Component, public Norvex::IButtonIdOverrider {
public:
    static constexpr std::string_view correct = "Correct";
    static constexpr std::string_view incorrect = "Incorrect";

    std::optional<std::string> IdOverride() const override;

    static void Describe(TypeDescription<VudaveroChoiceButtonIDOverrider> type);

private:
    Ref<VudaveroChoiceUI> choiceUI;
    int32_t buttonIndex = 0;
};

// Shows the tickets that an answer has brought, while there is a sweepstake.
class VudaveroTicketsEarnedUI final : public Component {
public:
    static constexpr std::string_view entriesTextKey = "vudavero_sweeps1";

    void Bind(int32_t ticketsEarned, Action continueAction, Action termsAction);
    void Continue() const;
    void GoToTermsAndConditions() const;

    static void Describe(TypeDescription<VudaveroTicketsEarnedUI> type);

private:
    Ref<Label> entriesText;
    Action onContinue;
    Action onTermsAndConditions;
};

}
