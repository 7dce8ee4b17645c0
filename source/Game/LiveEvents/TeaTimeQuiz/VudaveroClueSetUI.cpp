/*
 * Draws the quiz board from the model and passes the player's choice of a question back to the
 * main controller. VudaveroClueSetUI binds each category and question, and keeps the last answer
 * so that PlayProgressAnimation can reveal its result later. A tap goes from VudaveroClueUI, after
 * the flip of a daily double, through the clue set to the controller. Bind must therefore come
 * before any tap or animation, and a new Bind replaces the stored answer.
 */
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroClueSetUI.h"

#include "Game/LiveEvents/TeaTimeQuiz/VudaveroMainUIController.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using QuestionState = VudaveroTaskQuestModel::QuestionState;
using QuizState = VudaveroTaskQuestModel::BoardStateEnum;

// For scene objects that a layout may leave out: a null reference is skipped.
static void Switch(const Ref<SceneObject> &object, bool isOn) {
    if (object)
        object->SetActive(isOn);
}

// --- Categories and questions ---

void VudaveroCategoryUI::Bind(std::string_view text, bool completed) const {
    categoryText->SetText(text);
    // The image is hidden by an alpha of 0, not by deactivating it. A completed category gets
    // black at 213/255, about 0.84.
    if (lockedImage)
        lockedImage->SetColor({0, 0, 0, completed ? lockedImageAlpha : 0});
}

void VudaveroClueUI::Bind(VudaveroClueSetUI &clueSet, int32_t clueCategory, int32_t clueQuestion, QuestionState state,
                          int32_t amount, bool isUpdate, IsDailyDouble doubleTest) {
    controller = &clueSet;
    category = clueCategory;
    question = clueQuestion;
    isDailyDouble = std::move(doubleTest);
    // Stops the animation of an earlier result, which may still be playing.
    if (animationController)
        animationController->Reset();
    pointsText->SetText(ToText(amount));
    // Goes by the real state even if isUpdate is set, so the question answered last can't be
    // tapped while it still has its old look.
    button->SetInteractable(state == QuestionState::Unlocked);
    // Relies on the order of QuestionState: AnsweredIncorrectly and the values after it count as
    // answered. A new state must be placed in the enum with this in mind.
    const bool isAnswered = state >= QuestionState::AnsweredIncorrectly;
    Switch(dailyDoubleUI, false);
    // For a question just answered correctly, isUpdate leaves mainClueUI on and answeredCorrectUI
    // off, so the result isn't given away before PlayResultAnimation. The next Bind without
    // isUpdate swaps the two.
    Switch(mainClueUI, isUpdate || !isAnswered);
    Switch(lockedImage, !isUpdate && state == QuestionState::Locked);
    Switch(answeredCorrectUI, !isUpdate && state == QuestionState::AnsweredCorrectly);
    Switch(answeredIncorrectUI, !isUpdate && state == QuestionState::AnsweredIncorrectly);
}

void VudaveroClueUI::Choose() {
    if (!controller)
        return;
    // An empty isDailyDouble means no flip, which is how the final board and a board without a
    // free choice are bound. With a flip, the question opens only when the animation has ended, so
    // the board state may have changed by then.
    if (isDailyDouble && isDailyDouble(category, question))
        animationController->Execute(dailyDoubleFlipCommand.Get(), {this, &VudaveroClueUI::Chosen});
    else
        Chosen();
}
// Needs no check of controller, because Choose has already returned if it is null.
void VudaveroClueUI::Chosen() { controller->ChooseQuestion(category, question); }

void VudaveroClueUI::PlayResultAnimation(bool correct, Action onComplete) const {
    animationController->Execute((correct ? answeredCorrectlyCommand : answeredIncorrectlyCommand).Get(),
                                 std::move(onComplete));
}

void VudaveroInactiveBoardUI::Bind(bool active, Action closeAction) {
    onClose = std::move(closeAction);
    Host()->SetActive(active);
}
void VudaveroInactiveBoardUI::Close() const {
    if (onClose)
        onClose();
}

// --- The board ---

void VudaveroClueSetUI::Bind(VudaveroMainUIController &newController, VudaveroTaskQuestModel &model,
                             LastAnswer answer) {
    controller = &newController;
    lastAnswerData = std::move(answer);
    // Must be stored, like lastAnswerData, before BindCategories, which finds the last answered
    // clue by means of both.
    lastNumQuestionsPerCategory = model.NumQuestionsPerCategory();
    // A negative board index turns into a huge size_t, so it fails the test just like one that is
    // too large. The lights then keep their colors.
    if (const auto board = size_t(model.BoardIndex()); board < lightColors.size())
        for (const Ref<Image> &light : boardLights)
            light->SetColor(lightColors[board]);

    // While the board waits for a win, exactly one of the two inactive boards is shown, chosen by
    // isFinal. At other times both are hidden.
    const bool isFinal = model.IsFinalVudavero(), waits = model.BoardStateExternal() == QuizState::WaitForWin;
    const Action close(controller.Get(), &VudaveroMainUIController::ClosePopup);
    inactiveBoardUI->Bind(waits && !isFinal, close);
    finalInactiveBoardUI->Bind(waits && isFinal, close);
    Switch(categoriesContainer, !isFinal);
    Switch(finalVudaveroContainer, isFinal);
    if (isFinal)
        BindFinal(model);
    else
        BindCategories(model);
    // Clears what an earlier PlayProgressAnimation has lit, since nothing else here turns a
    // highlight off.
    for (const Ref<SceneObject> &highlight : columnHighlights)
        highlight->SetActive(false);

    // The two texts exclude each other: ftueText shows until the guide is complete,
    // newBoardsInText only afterwards and not on the final day.
    const bool isGuideComplete = model.IsMainFTUEComplete();
    if (newBoardsInText)
        newBoardsInText->Host()->SetActive(isGuideComplete && !model.IsFinalDay());
    if (!ftueText)
        return;
    ftueText->Host()->SetActive(!isGuideComplete);
    if (!isGuideComplete)
        ftueText->SetText(Norvex::Services::Translation()->Translate(FTUE_BOARD_KEY, model.GetQuestionPoints(0)));
}

void VudaveroClueSetUI::BindFinal(const VudaveroTaskQuestModel &model) {
    finalVudaveroCategoryUI->Bind(model.CategoryText(0), false);
    // The final board has just category 0 and question 0. It is bound with isUpdate false and no
    // daily double test, so it shows its real state at once and never flips.
    finalVudaveroClueUI->Bind(*this, 0, 0, model.GetQuestionState(0, 0), model.GetQuestionPoints(0), false, {});
}

void VudaveroClueSetUI::BindCategories(VudaveroTaskQuestModel &model) {
    const VudaveroClueUI *const last = LastAnsweredClue();
    // A tapped question turns over as a daily double only while the player can choose a question. At other times, a tap
    // must not reveal the daily doubles.
    VudaveroClueUI::IsDailyDouble isDouble;
    if (model.CanOptOut())
        isDouble = {&model, &VudaveroTaskQuestModel::IsDailyDouble};
    for (int32_t category = 0; category < model.NumCategories(); ++category) {
        bool isComplete = true;
        for (int32_t question = 0; question < lastNumQuestionsPerCategory; ++question) {
            // clueUI is laid out category by category. With 5 questions per category, question 2
            // of category 1 is at 1 * 5 + 2 = 7. If the layout has too few entries, the rest of
            // the category is skipped, but its title is still bound.
            const auto index = size_t(category * lastNumQuestionsPerCategory + question);
            if (index >= clueUI.size())
                break;
            const QuestionState state = model.GetQuestionState(category, question);
            clueUI[index]->Bind(*this, category, question, state, model.GetQuestionPoints(question),
                                clueUI[index] == last, isDouble);
            // Uses the real state, so a category is darkened as soon as its last open question is
            // answered, even while that question keeps its old look.
            isComplete = isComplete && state >= QuestionState::AnsweredIncorrectly;
        }
        if (size_t(category) < categoryUI.size())
            categoryUI[size_t(category)]->Bind(model.CategoryText(category), isComplete);
    }
}

void VudaveroClueSetUI::ChooseQuestion(int32_t category, int32_t question) {
    if (controller)
        controller->ChooseQuestion(category, question);
}

VudaveroClueUI *VudaveroClueSetUI::LastAnsweredClue() const {
    if (!lastAnswerData)
        return nullptr;
    // Must match the index in BindCategories. The sign is tested before the cast to size_t.
    const int32_t index = lastAnswerData->category * lastNumQuestionsPerCategory + lastAnswerData->question;
    return index >= 0 && size_t(index) < clueUI.size() ? clueUI[size_t(index)].Get() : nullptr;
}

void VudaveroClueSetUI::PlayProgressAnimation(Action callback) {
    const VudaveroClueUI *const clue = LastAnsweredClue();
    // With nothing to animate, the callback still runs, at once, so a caller can rely on it to go
    // on.
    if (!clue) {
        if (callback)
            callback();
        return;
    }
    const auto column = size_t(lastAnswerData->category);
    // Questions count from 0, so with 5 per category question 4 ends the column: 4 + 1 == 5. A
    // column without a highlight object counts as not ending.
    const bool endsColumn =
        lastAnswerData->question + 1 == lastNumQuestionsPerCategory && column < columnHighlights.size();
    // The lambda runs after this method has returned, so it captures column, endsColumn and
    // callback by value. The highlight comes on before the callback.
    clue->PlayResultAnimation(lastAnswerData->correct, {this, [this, column, endsColumn, callback] {
                                                            if (endsColumn)
                                                                columnHighlights[column]->SetActive(true);
                                                            if (callback)
                                                                callback();
                                                        }});
}

void VudaveroClueSetUI::UpdateMainBoardTimer(const VudaveroTaskQuestModel &model) const {
    if (newBoardsInText)
        newBoardsInText->SetText(model.MainBoardText());
}

// --- Descriptions ---

void VudaveroCategoryUI::Describe(TypeDescription<VudaveroCategoryUI> type) {
    type.Base<Component>().Fields<&VudaveroCategoryUI::categoryText, &VudaveroCategoryUI::lockedImage>();
}
void VudaveroClueUI::Describe(TypeDescription<VudaveroClueUI> type) {
    using Self = VudaveroClueUI;
    type.Base<Component>()
        .Fields<&Self::pointsText, &Self::lockedImage, &Self::button, &Self::answeredCorrectUI,
                &Self::answeredIncorrectUI, &Self::mainClueUI, &Self::dailyDoubleUI, &Self::animationController,
                &Self::answeredCorrectlyCommand, &Self::answeredIncorrectlyCommand, &Self::dailyDoubleFlipCommand>()
        .Methods<&Self::Choose>();
}
void VudaveroInactiveBoardUI::Describe(TypeDescription<VudaveroInactiveBoardUI> type) {
    type.Base<Component>().Methods<&VudaveroInactiveBoardUI::Close>();
}
void VudaveroClueSetUI::Describe(TypeDescription<VudaveroClueSetUI> type) {
    using Self = VudaveroClueSetUI;
    // Only what the layout supplies is listed. The controller, the last answer and the number of
    // questions are set by Bind.
    type.Base<Component>()
        .Fields<&Self::categoryUI, &Self::clueUI, &Self::columnHighlights, &Self::inactiveBoardUI,
                &Self::categoriesContainer, &Self::finalVudaveroContainer, &Self::finalVudaveroCategoryUI,
                &Self::finalVudaveroClueUI, &Self::finalInactiveBoardUI, &Self::boardLights, &Self::lightColors,
                &Self::newBoardsInText, &Self::ftueText>();
}
DESCRIBED_TYPE(VudaveroCategoryUI, "Tarrowby.VudaveroCategoryUI")
DESCRIBED_TYPE(VudaveroClueUI, "Tarrowby.VudaveroClueUI")
DESCRIBED_TYPE(VudaveroInactiveBoardUI, "Tarrowby.VudaveroInactiveBoardUI")
DESCRIBED_TYPE(VudaveroClueSetUI, "Tarrowby.VudaveroClueSetUI")

}
