#pragma once

#include "Game/LiveEvents/AskTheIsland/DizodoVazuPopup.h"

#include "Game/EventKit/Popups/QuestPopupParts.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

// The board on which the player guesses people's answers to a survey, from the last answer to the first.
//
// A survey's texts are found by its id: "ID_question", "ID_answer1_correct", "ID_answer1_wrong" and so on.
class DizodoVazuSurveyControl final : public QuestBindableComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    // Called by the board's button: shows the survey's rewards, or leads to the next level.
    void CloseSurvey();

    static std::string GetCorrectAnswer(const std::string &surveyId, int32_t index);
    static std::string GetWrongAnswer(const std::string &surveyId, int32_t index);

    static void Describe(TypeDescription<DizodoVazuSurveyControl> type);

private:
    struct DizodoVazuChoice {
        Ref<Label> ChoiceText;
        Ref<Button> ChoiceButton;

        static void Describe(TypeDescription<DizodoVazuChoice> type);
    };
    struct DizodoVazuAnswer {
        Ref<Label> AnswerText;
        Ref<Label> AnswerCountText;
        Ref<ClipPlayer> Animator;

        // Plays the clip. An empty name plays nothing, but removes the default clip.
        void Play(std::string_view clip) const;
        static void Describe(TypeDescription<DizodoVazuAnswer> type);
    };

    // True once the event has left the calendar.
    bool HasGone() const { return !questModel || !subQuest; }
    void LoadNextSurvey();
    void PopulateQuestData();
    void SetupChoiceContainer();
    void SetupAnswers();
    void SetContinueText();

    void CorrectChoice() { Choose(true); }
    void WrongChoice() { Choose(false); }
    void Choose(bool isRight);

    void SpinAnswer();
    void ShimmerAnswer(int32_t index);
    void AddBonusTickets();
    void ShowRewardBoxText();

    Ref<DizodoVazuPopup> dizodoVazuPopup;
    Ref<Label> surveyText;
    Ref<Label> questionText;
    Ref<Label> questionNumberText;
    Ref<Label> bonusTicketNumberText;
    Ref<Label> ticketTotalNumberText;
    std::vector<DizodoVazuChoice> choices;
    std::vector<DizodoVazuAnswer> answerGrid;
    Ref<Animator> animator;
    Ref<SceneObject> giftButton;
    Ref<ClipPlayer> giftBubbleAnimation;
    Ref<QuestReward> surveyQuestReward;
    // The text of the board's button: claimTextKey if the survey has rewards to show, otherwise playTextKey.
    Ref<Label> continueText;
    std::string claimTextKey;
    std::string playTextKey;

    Ref<DizodoVazuEventQuestModel> questModel;
    Ref<DizodoVazuSurveyQuestModel> subQuest;
    int32_t correctIndex = -1;
    int32_t wrongIndex = -1;
    std::string taskId;
    int32_t correctAnswerBonus = 0;
    int32_t cachedBonusRewardAmount = 0;
    List answers;
    Dictionary rewards = nullptr;
    // The number of the answer that the player has to guess now. Begins with the last one, and counts down to 1.
    int32_t currentQuestionIndex = 0;
    int32_t baseTicketCount = 0;
    bool hasAnswered = false;
};

}
