/*
 * Runs the recipe board, where ingredients are uncovered one at a time and each is followed by a
 * quiz question with two choices. Loading a recipe fills the ingredient places, ticket numbers and
 * button text. The continue button then starts the reveal, the end of the reveal opens the quiz,
 * and a click on a choice is passed to the popup, which accepts or refuses it. After an accepted
 * answer the board updates the quests and goes on to the solved screen, a warning or the recipe.
 * cachedIngredientIndex ties the picture to its question.
 */
#include "Game/LiveEvents/BakingClass/PastryClassMainBoardControl.h"

#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasViewType.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// Empty for an unknown key.
static WeakReference PictureByKey(const std::string &key) {
    const ServiceRef<ISpriteService> sprites;
    return !key.empty() && sprites->ContainsKey(key) ? sprites->GetSpriteReference(key) : WeakReference();
}

// --- One ingredient ---

void PastryClassIngredient::SetToDefaultSprite() {
    // A picture still loading could otherwise arrive later and cover the default sprite.
    picture.Cancel();
    image->SetSprite(defaultSprite.Get());
    image->SetSharedMaterial(nullptr);
}

void PastryClassIngredient::Set(Sprite *sprite, bool playAnim, const std::string &clip) {
    picture.Cancel();
    image->SetSprite(sprite);
    // The sprite is set in either case. The clip is optional, as is the component that plays it.
    if (playAnim && !clip.empty() && animationComponent)
        animationComponent->Play(clip);
}

void PastryClassIngredient::Load(const std::string &key) {
    if (const WeakReference reference = PictureByKey(key); !reference.IsEmpty())
        picture.Load(image.Get(), reference);
    else
        SetToDefaultSprite();
}

void PastryClassIngredient::Settle() {
    // Tweens are stopped before the scale is reset, or a running one would change it again.
    if (tweener)
        tweener->KillAll();
    GetTransform()->SetLocalScale(Vector3(1, 1, 1));
}

// --- The recipe ---

void PastryClassMainBoardControl::OnCreated() {
    QuestBindableComponent::OnCreated();
    screenHandlers.Add<ScreenOrientationChangeEvent>(this, &PastryClassMainBoardControl::OnScreenRotated);
}

void PastryClassMainBoardControl::Setup(IBaseQuestModel *const &data) {
    QuestBindableComponent::Setup(data);
    subQuest = dynamic_cast<PastryClassRecipeQuestModel *>(data);
    questModel = subQuest ? subQuest->MainQuestAs<PastryClassEventQuestModel>() : nullptr;
    if (!HasGone())
        LoadNextRecipe();
}

void PastryClassMainBoardControl::Bind() {
    // Takes off handlers from an earlier Bind, including those on the choice buttons, so that none
    // is added twice.
    Unbind();
    mainPopup->loadNextEvent.Add(Delegate(this, &PastryClassMainBoardControl::LoadNextRecipe));
    mainPopup->onRevealFinished.Add(Delegate(this, &PastryClassMainBoardControl::OnShowRevealFinished));
    mainPopup->onCorrectHideAnimPlayed.Add(Delegate(this, &PastryClassMainBoardControl::SetTicketAmountText));
    mainPopup->onRewardHide.Add(Delegate(this, &PastryClassMainBoardControl::OnRewardHide));
    // The sides are read here for the handlers and again in ShowQuiz for the texts. The popup must
    // have settled them before Bind and keep them, or a text would sit on the button with the
    // opposite handler.
    choices[size_t(mainPopup->CorrectIndex())].ChoiceButton->Clicked.Add(
        Delegate(this, &PastryClassMainBoardControl::OnCorrectChoiceSelected));
    choices[size_t(mainPopup->WrongIndex())].ChoiceButton->Clicked.Add(
        Delegate(this, &PastryClassMainBoardControl::OnWrongChoiceSelected));
}

void PastryClassMainBoardControl::Unbind() {
    mainPopup->loadNextEvent.Remove(Delegate(this, &PastryClassMainBoardControl::LoadNextRecipe));
    mainPopup->onRevealFinished.Remove(Delegate(this, &PastryClassMainBoardControl::OnShowRevealFinished));
    mainPopup->onCorrectHideAnimPlayed.Remove(Delegate(this, &PastryClassMainBoardControl::SetTicketAmountText));
    mainPopup->onRewardHide.Remove(Delegate(this, &PastryClassMainBoardControl::OnRewardHide));
    // OnInfoClicked adds this one, not Bind. It is removed here too in case the board is unbound
    // while the info is open.
    mainPopup->onInfoContinueClicked.Remove(Delegate(this, &PastryClassMainBoardControl::OnInfoContinue));
    // Both handlers are removed from each button, so this doesn't depend on which side is the
    // right one.
    for (const PastryClassChoice &choice : choices) {
        choice.ChoiceButton->Clicked.Remove(Delegate(this, &PastryClassMainBoardControl::OnCorrectChoiceSelected));
        choice.ChoiceButton->Clicked.Remove(Delegate(this, &PastryClassMainBoardControl::OnWrongChoiceSelected));
    }
}

void PastryClassMainBoardControl::LoadNextRecipe() {
    if (HasGone())
        return mainPopup->Close();
    // A finished recipe or event keeps its last picture on the board.
    if (questModel->State() == QuestModelState::RewardsGranted || subQuest->State() == QuestModelState::RewardsGranted)
        return;
    revealedIngredient->SetToDefaultSprite();
    cachedIngredientIndex = currentIngredientIndex();
    // Has to precede the calls below, which use taskId, ingredients and rewards.
    PopulateQuestData();
    LabelTextUtility::SetKey(recipeText, taskId);
    SetupIngredients(0);
    SetTicketAmountText();
    SetContinueText();
    rewardPanelButton->SetActive(questModel->PastryClassTickets() > 0);
}

void PastryClassMainBoardControl::PopulateQuestData() {
    const Dictionary recipe = subQuest->CurrentTask();
    taskId = Lenient<std::string>(recipe, "id").value_or("");
    finalPastrySpriteID = Lenient<std::string>(recipe, "finalPastrySpriteID").value_or("");
    rewards = DictionaryAt(recipe, "rewards");
    correctAnswerBonus = subQuest->CorrectAnswerBonus();
    const List items = subQuest->Items();
    ingredients = items ? items : List();
}

std::string PastryClassMainBoardControl::PictureOf(int64_t ingredient) const {
    // An index outside the recipe gives an empty key, which Load turns into the default sprite.
    return ingredient >= 0 && size_t(ingredient) < ingredients.Count()
               ? Lenient<std::string>(ingredients[size_t(ingredient)].AsDictionary(), "image").value_or("")
               : "";
}

void PastryClassMainBoardControl::SetupIngredients(int64_t indexOverride) {
    // A positive override sets how many ingredients are shown, and 0 means the quest's own index.
    // With 3, places 0 to 2 get their pictures and the others the default sprite.
    const int64_t shown = indexOverride > 0 ? indexOverride : currentIngredientIndex();
    for (size_t i = 0; i < ingredientList.size(); ++i) {
        PastryClassIngredient &place = *ingredientList[i];
        // Places beyond the recipe's length are hidden.
        place.Host()->SetActive(i < ingredients.Count());
        place.Settle();
        if (int64_t(i) < shown)
            place.Load(PictureOf(int64_t(i)));
        else
            place.SetToDefaultSprite();
    }
}

void PastryClassMainBoardControl::SetTicketAmountText() {
    // The popup's signal can call this directly, so it checks the quests itself.
    if (HasGone())
        return;
    entriesIconText->SetText(ToText(questModel->MilestoneRewardCurrency()));
    // The amount for the recipe and the bonus so far are shown as one number: 10 and 4 give "x14".
    // Without "r1" the text stays as it is.
    if (const Dictionary tickets = DictionaryAt(rewards, "r1"))
        potentialEntriesText->SetText(
            Format("x{0}", Lenient<int32_t>(tickets, "amount").value_or(0) + questModel->CurrentBonusRewardAmount()));
}

void PastryClassMainBoardControl::SetContinueText() {
    // Uses the same condition as OnShowContinueClicked, so the text matches what the button will
    // do.
    LabelTextUtility::SetKey(continueText, subQuest->HasPendingAttempts() ? revealTextKey : playTextKey);
}

// --- An ingredient is uncovered ---

void PastryClassMainBoardControl::OnShowContinueClicked() {
    // With no attempt to spend, the button leads to the next level.
    if (!subQuest || !subQuest->HasPendingAttempts())
        return CloseAndRequestPreLevelPopup();
    mainPopup->ExpectAnswer();
    // Fixed for this reveal and its quiz, so the picture and the question stay together even if
    // the quest's index moves on.
    cachedIngredientIndex = currentIngredientIndex();
    // ShowQuiz may have removed this handler. If it hasn't, the handler mustn't be added twice.
    AddOnce(mainPopup->onRevealFinished, {this, &PastryClassMainBoardControl::OnShowRevealFinished});
    // Clears the picture of the previous reveal, so it isn't seen while the new one loads.
    revealedIngredient->SetToDefaultSprite();
    revealedIngredient->Load(PictureOf(cachedIngredientIndex));
    animator->SetTrigger("show_reveal");
}

void PastryClassMainBoardControl::OnShowRevealFinished() {
    animator->SetTrigger("show_quiz");
    ShowQuiz();
}

void PastryClassMainBoardControl::ShowQuiz() {
    const ServiceRef<ITranslationService> texts;
    // Text keys count from 1. For taskId "pie" and cached index 2, the keys are
    // "pie_question_quiz_3", "pie_answer3_correct" and "pie_answer3_wrong".
    const int64_t number = cachedIngredientIndex + 1;
    quizPicture.Load(ingredientImage.Get(), PictureByKey(PictureOf(cachedIngredientIndex)));
    mainQuestionText->SetText(texts->Translate(Format("{0}_question_quiz_{1}", taskId, number)));
    // Kept because ShowCorrectAnswer needs it after a wrong choice and again when the screen
    // rotates.
    correctAnswerText = texts->Translate(Format("{0}_answer{1}_correct", taskId, number));
    choices[size_t(mainPopup->CorrectIndex())].ChoiceText->SetText(correctAnswerText);
    choices[size_t(mainPopup->WrongIndex())].ChoiceText->SetText(
        texts->Translate(Format("{0}_answer{1}_wrong", taskId, number)));
    // The handler serves one reveal, so the same signal can't open the quiz again until
    // OnShowContinueClicked adds it back.
    mainPopup->onRevealFinished.Remove(Delegate(this, &PastryClassMainBoardControl::OnShowRevealFinished));
    bonusTicketAmntText->SetText(Format("+{0}", correctAnswerBonus));
    // The previous answer hid one of them.
    for (const PastryClassChoice &choice : choices)
        choice.ChoiceButton->Host()->SetActive(true);
}

void PastryClassMainBoardControl::OnChoiceSelected(int32_t index) {
    if (HasGone())
        return mainPopup->Close();
    // The popup decides whether the answer is taken. If it isn't, the board stays unchanged and
    // nothing is tracked.
    if (!mainPopup->OnAnswerSelected(index))
        return;
    const bool isRight = index == mainPopup->CorrectIndex();
    animator->SetTrigger(isRight ? "correct" : "wrong");
    // Draws by the number of attempts rather than by the quest's current index.
    SetupIngredients(subQuest->totalAttempts());
    // Comes before CheckForRewardFlow, whose question about rewards should see the state after
    // this answer.
    ServiceRef<QuestStateController>()->Check();
    ServiceRef<IEventTrackingController>()->TrackProgress();
    if (const Ref<ClipPlayer> &animation = choices[size_t(index)].animation)
        animation->Play(isRight ? "PastryClass_Ani_CorrectScaleUp" : "PastryClass_Ani_WrongScaleUp");
    // There are two choices, so 1 - index is the one not picked: 0 hides 1, and 1 hides 0.
    choices[size_t(1 - index)].ChoiceButton->Host()->SetActive(false);
    if (!isRight)
        ShowCorrectAnswer();
    CheckForRewardFlow();
}

void PastryClassMainBoardControl::ShowCorrectAnswer() {
    wrongAnswerInfoText->SetText(
        ServiceRef<ITranslationService>()->Translate("pastry_class_quiz_wrong_final", correctAnswerText));
}

void PastryClassMainBoardControl::CheckForRewardFlow() {
    // The solved screen is skipped while a reward popup is already on the stack. The board then
    // continues as it does without rewards.
    if (ServiceRef<IRewardFlowManager>()->HasRewards({subQuest.Get()}) &&
        !Services::Popup()->HasPopupConfigTypeOnStack(UI::CanvasViewType::UNIFIED_REWARD)) {
        // Both the solved screen and the info have an image of the finished pastry, so it is
        // loaded into each.
        finishedPicture.Load(finishedPastrySprite.Get(), PictureByKey(finalPastrySpriteID));
        finishedPictureInInfo.Load(infoPopupFinishedPastrySprite.Get(), PictureByKey(finalPastrySpriteID));
        return animator->SetTrigger("show_solved");
    }
    // The answer may have used the last attempt, which changes what the continue button does.
    SetContinueText();
    if (!subQuest->ShouldShowExpirationWarning(true))
        return animator->SetTrigger("hide_reveal");
    // The popup is told of the warning before the warning appears, so it is prepared for the click
    // that ends it.
    mainPopup->SetExpireWarningInfoClick();
    animator->SetTrigger("show_timelow_quiz");
}

// --- Other buttons ---

void PastryClassMainBoardControl::OnRewardContinueClicked() {
    if (HasGone())
        return mainPopup->Close();
    // A recipe that is waiting or complete has its own way out of the reward screen.
    animator->SetTrigger(subQuest->IsWaitingOrComplete() ? "hide_reward_wait" : "hide_reward");
}

void PastryClassMainBoardControl::OnInfoClicked() {
    // Info can be clicked again before continue is, and the handler must still run just once.
    AddOnce(mainPopup->onInfoContinueClicked, {this, &PastryClassMainBoardControl::OnInfoContinue});
    animator->SetTrigger("show_info");
}
void PastryClassMainBoardControl::OnInfoContinue() {
    // The handler removes itself, so a later continue signal doesn't send "hide_info" when the
    // info isn't open.
    mainPopup->onInfoContinueClicked.Remove(Delegate(this, &PastryClassMainBoardControl::OnInfoContinue));
    animator->SetTrigger("hide_info");
}

void PastryClassMainBoardControl::OnRewardHide() {
    if (HasGone())
        return;
    // The task is read again before drawing, so the places match the quest's current recipe.
    PopulateQuestData();
    SetupIngredients(0);
    for (const Ref<PastryClassIngredient> &place : ingredientList)
        place->Settle();
}

void PastryClassMainBoardControl::OnScreenRotated() {
    if (HasGone())
        return;
    // Uses the text from the last ShowQuiz, which is empty if no quiz has been opened yet.
    ShowCorrectAnswer();
    SetupIngredients(0);
}

// --- Milestones ---

void PastryClassMilestoneRewardPanelControl::Bind() {
    RecurringTaskMilestoneControl::Bind();
    // This Unbind removes only the panel's own handler, so calling it after the base's Bind leaves
    // the base's bindings in place.
    Unbind();
    popup->onTicketsEarned.Add(Delegate(this, &PastryClassMilestoneRewardPanelControl::OnTicketsEarned));
}
void PastryClassMilestoneRewardPanelControl::Unbind() {
    popup->onTicketsEarned.Remove(Delegate(this, &PastryClassMilestoneRewardPanelControl::OnTicketsEarned));
}

void PastryClassIngredient::Describe(TypeDescription<PastryClassIngredient> type) {
    using Self = PastryClassIngredient;
    type.Base<Component>().Fields<&Self::image, &Self::defaultSprite, &Self::animationComponent, &Self::tweener>();
}
void PastryClassMainBoardControl::PastryClassChoice::Describe(TypeDescription<PastryClassChoice> type) {
    type.Fields<&PastryClassChoice::ChoiceText, &PastryClassChoice::ChoiceButton, &PastryClassChoice::animation>();
}
void PastryClassMainBoardControl::Describe(TypeDescription<PastryClassMainBoardControl> type) {
    using Self = PastryClassMainBoardControl;
    // Pictures being loaded, quests and texts of the current recipe aren't listed, since the board
    // fills them itself. The methods are the ones that can be called through the description, such
    // as by buttons.
    type.Base<QuestBindableComponent>()
        .Fields<&Self::mainPopup, &Self::ingredientList, &Self::animator, &Self::rewardPanelButton,
                &Self::revealedIngredient, &Self::entriesIconText, &Self::potentialEntriesText,
                &Self::finishedPastrySprite, &Self::infoPopupFinishedPastrySprite, &Self::ingredientImage,
                &Self::mainQuestionText, &Self::bonusTicketAmntText, &Self::wrongAnswerInfoText, &Self::choices,
                &Self::recipeText, &Self::continueText, &Self::revealTextKey, &Self::playTextKey>()
        .Methods<&Self::OnShowContinueClicked, &Self::ShowRewardBundle, &Self::OnRewardContinueClicked,
                 &Self::OnInfoClicked, &Self::CloseAndRequestPreLevelPopup>();
}
void PastryClassMilestoneRewardPanelControl::Describe(TypeDescription<PastryClassMilestoneRewardPanelControl> type) {
    type.Base<RecurringTaskMilestoneControl>().Fields<&PastryClassMilestoneRewardPanelControl::popup>();
}
DESCRIBED_TYPE(PastryClassIngredient, "Tarrowby.PastryClassIngredient")
DESCRIBED_TYPE(PastryClassMainBoardControl, "Tarrowby.PastryClassMainBoardControl")
DESCRIBED_TYPE(PastryClassMilestoneRewardPanelControl, "Tarrowby.PastryClassMilestoneRewardPanelControl")

}
