#pragma once

#include "Game/LiveEvents/TeaTimeQuiz/VudaveroQuestModels.h"

#include "Engine/UI/Motion/ClipCommands.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class Button;
}

namespace Tarrowby {

class VudaveroClueSetUI;
class VudaveroMainUIController;

class VudaveroCategoryUI final : public Component {
public:
    static constexpr float lockedImageAlpha = 213.f / 255;

    void Bind(std::string_view text, bool completed) const;

    static void Describe(TypeDescription<VudaveroCategoryUI> type);

private:
    Ref<Label> categoryText;
    Ref<Image> lockedImage;
};

class VudaveroClueUI final : public Component {
public:
    using IsDailyDouble = Delegate<bool(int32_t category, int32_t question)>;

    // isUpdate marks the question that was answered last. It keeps its old look until its result is animated.
    void Bind(VudaveroClueSetUI &clueSet, int32_t clueCategory, int32_t clueQuestion,
              VudaveroTaskQuestModel::QuestionState state, int32_t amount, bool isUpdate, IsDailyDouble doubleTest);
    // Called by the question's button: opens the question. The button of a daily double turns over first.
    void Choose();
    void PlayResultAnimation(bool correct, Action onComplete) const;

    static void Describe(TypeDescription<VudaveroClueUI> type);

private:
    void Chosen();

    Ref<Label> pointsText;
    Ref<SceneObject> lockedImage;
    Ref<Button> button;
    Ref<SceneObject> answeredCorrectUI;
    Ref<SceneObject> answeredIncorrectUI;
    Ref<SceneObject> mainClueUI;
    Ref<SceneObject> dailyDoubleUI;
    Ref<Norvex::Commands::AnimationController> animationController;
    Ref<Object> answeredCorrectlyCommand;
    Ref<Object> answeredIncorrectlyCommand;
    Ref<Object> dailyDoubleFlipCommand;

    Ref<VudaveroClueSetUI> controller;
    int32_t category = 0;
    int32_t question = 0;
    IsDailyDouble isDailyDouble;
};

// Asks the player to win a level before the next question.
class VudaveroInactiveBoardUI final : public Component {
public:
    void Bind(bool active, Action closeAction);
    void Close() const;

    static void Describe(TypeDescription<VudaveroInactiveBoardUI> type);

private:
    Action onClose;
};

// The board: its categories with their questions, or the single question of the day's last board.
class VudaveroClueSetUI final : public Component {
public:
    using LastAnswer = std::optional<VudaveroTaskQuestModel::AnswerResultData>;

    static constexpr std::string_view FTUE_BOARD_KEY = "vudavero_FTUEBoard";

    void Bind(VudaveroMainUIController &newController, VudaveroTaskQuestModel &model, LastAnswer answer);
    void ChooseQuestion(int32_t category, int32_t question);
    // Shows on the board how the last question was answered.
    void PlayProgressAnimation(Action callback);
    void UpdateMainBoardTimer(const VudaveroTaskQuestModel &model) const;

    static void Describe(TypeDescription<VudaveroClueSetUI> type);

private:
    void BindFinal(const VudaveroTaskQuestModel &model);
    void BindCategories(VudaveroTaskQuestModel &model);
    // Null if there is no last answer, or if it isn't on this board.
    VudaveroClueUI *LastAnsweredClue() const;

    std::vector<Ref<VudaveroCategoryUI>> categoryUI;
    std::vector<Ref<VudaveroClueUI>> clueUI;
    std::vector<Ref<SceneObject>> columnHighlights;
    Ref<VudaveroInactiveBoardUI> inactiveBoardUI;
    // The first is shown only on a board with categories, the second only on the day's last board.
    Ref<SceneObject> categoriesContainer;
    Ref<SceneObject> finalVudaveroContainer;
    Ref<VudaveroCategoryUI> finalVudaveroCategoryUI;
    Ref<VudaveroClueUI> finalVudaveroClueUI;
    Ref<VudaveroInactiveBoardUI> finalInactiveBoardUI;
    std::vector<Ref<Image>> boardLights;
    // One for each board of the day.
    std::vector<Color> lightColors;
    Ref<Label> newBoardsInText;
    Ref<Label> ftueText;

    Ref<VudaveroMainUIController> controller;
    LastAnswer lastAnswerData;
    int32_t lastNumQuestionsPerCategory = 0;
};

}
