#pragma once

#include "Game/EventKit/Popups/QuestPopupParts.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskMilestoneControl.h"
#include "Game/LiveEvents/BakingClass/PastryClassPopup.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

// A place for one ingredient of the recipe.
class PastryClassIngredient final : public Component {
public:
    void SetToDefaultSprite();
    // With a clip of its player, where there is one of that name.
    void Set(Sprite *sprite, bool playAnim, const std::string &clip);
    // By its key among the game's pictures. An unknown one leaves the default.
    void Load(const std::string &key);
    // It stands still, at its own size.
    void Settle();

    static void Describe(TypeDescription<PastryClassIngredient> type);

private:
    Ref<Image> image;
    Ref<Sprite> defaultSprite;
    Ref<ClipPlayer> animationComponent;
    Ref<Norvex::Tweener> tweener;
    LatestSprite picture;
};

// The recipe with its ingredients. Each attempt uncovers the next one, and asks a question about it.
//
// A recipe's texts are found by its id: "ID", "ID_question_quiz_1", "ID_answer1_correct", "ID_answer1_wrong" and so on.
class PastryClassMainBoardControl final : public QuestBindableComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    // For buttons of the popup. The first one uncovers the next ingredient, or else leads to the next level.
    void OnShowContinueClicked();
    void ShowRewardBundle() { animator->SetTrigger("show_rewardbundle"); }
    void OnRewardContinueClicked();
    void OnInfoClicked();
    void CloseAndRequestPreLevelPopup() { mainPopup->CloseAndRequestPreLevelPopup(); }

    static void Describe(TypeDescription<PastryClassMainBoardControl> type);

protected:
    void OnCreated() override;

private:
    struct PastryClassChoice {
        Ref<Label> ChoiceText;
        Ref<Button> ChoiceButton;
        Ref<ClipPlayer> animation;

        static void Describe(TypeDescription<PastryClassChoice> type);
    };

    int64_t currentIngredientIndex() const { return subQuest ? subQuest->TaskProgress() : 0; }
    // The event has left the calendar.
    bool HasGone() const { return !questModel || !subQuest; }
    void LoadNextRecipe();
    void PopulateQuestData();
    // Shows so many of them, or as many as the player has.
    void SetupIngredients(int64_t indexOverride);
    void SetTicketAmountText();
    void SetContinueText();
    std::string PictureOf(int64_t ingredient) const;

    void OnShowRevealFinished();
    void ShowQuiz();
    void OnCorrectChoiceSelected() { OnChoiceSelected(mainPopup->CorrectIndex()); }
    void OnWrongChoiceSelected() { OnChoiceSelected(mainPopup->WrongIndex()); }
    void OnChoiceSelected(int32_t index);
    void ShowCorrectAnswer();
    void CheckForRewardFlow();
    void OnInfoContinue();
    void OnRewardHide();
    void OnScreenRotated();

    Ref<PastryClassPopup> mainPopup;
    std::vector<Ref<PastryClassIngredient>> ingredientList;
    Ref<Animator> animator;
    Ref<SceneObject> rewardPanelButton;
    Ref<PastryClassIngredient> revealedIngredient;
    Ref<Label> entriesIconText;
    Ref<Label> potentialEntriesText;
    Ref<Image> finishedPastrySprite;
    Ref<Image> infoPopupFinishedPastrySprite;
    Ref<Image> ingredientImage;
    Ref<Label> mainQuestionText;
    Ref<Label> bonusTicketAmntText;
    Ref<Label> wrongAnswerInfoText;
    std::vector<PastryClassChoice> choices;
    // The recipe's name, whose key is its id.
    Ref<Label> recipeText;
    // On the button that goes on: what it does when an ingredient waits, and otherwise.
    Ref<Label> continueText;
    std::string revealTextKey;
    std::string playTextKey;

    Ref<PastryClassEventQuestModel> questModel;
    Ref<PastryClassRecipeQuestModel> subQuest;
    List ingredients;
    Dictionary rewards = nullptr;
    std::string taskId;
    std::string correctAnswerText;
    std::string finalPastrySpriteID;
    int64_t cachedIngredientIndex = 0;
    int32_t correctAnswerBonus = 0;
    LatestSprite quizPicture, finishedPicture, finishedPictureInInfo;
    Norvex::BusHandlers screenHandlers;
};

class PastryClassMilestoneRewardPanelControl final : public RecurringTaskMilestoneControl {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<PastryClassMilestoneRewardPanelControl> type);

private:
    Ref<PastryClassPopup> popup;
};

}
