#pragma once

#include "Game/EventKit/Popups/QuestPopupParts.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskMilestoneControl.h"
#include "Game/LiveEvents/BakingClass/PastryClassPopup.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

// The slot for one ingredient of the recipe.
class PastryClassIngredient final : public Component {
public:
    void SetToDefaultSprite();
    // Shows the sprite. With playAnim it also plays the clip, unless the clip's name is empty.
    void Set(Sprite *sprite, bool playAnim, const std::string &clip);
    // Shows the game's picture with this key, or the default one for an unknown key.
    void Load(const std::string &key);
    // Ends all tweens, and restores the size.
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

    // Called by the popup's button: uncovers the next ingredient, or leads to the next level.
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
    // True once the event has left the calendar.
    bool HasGone() const { return !questModel || !subQuest; }
    void LoadNextRecipe();
    void PopulateQuestData();
    // Shows the first indexOverride ingredients, or for 0 as many as the player has.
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
    // The recipe's name, whose text key is the recipe's id.
    Ref<Label> recipeText;
    // The text of the continue button: revealTextKey if an ingredient waits, otherwise playTextKey.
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
