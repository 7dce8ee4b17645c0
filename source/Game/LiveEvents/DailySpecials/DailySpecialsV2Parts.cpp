/*
 * Shows the tasks of the second version of the daily specials and lets the player choose a reward
 * for a finished one. The quest panel passes the main quest to one element per task, and follows
 * the clock to switch to the expired state when time runs out. An element picks a state, a button
 * and a clip for its task. Its claim button sets a trigger on the popup, and the claim panel then
 * offers the current task's choices. A selection is stored in the paying quest, paid out through
 * the reward popup, and finished by further triggers on the same popup.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2Parts.h"

#include "Game/Events/MapEvents.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2Popup.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2QuestModels.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

using namespace Norvex;

static std::string Translated(std::string_view key) { return Services::Translation()->Translate(key); }

// --- One task ---

void DailySpecialsV2QuestElement::DSChefHatPanel::SetSeasonActive(bool isActive) const {
    // Either part may be absent from a panel, and is then skipped.
    for (const Ref<SceneObject> &part : {HatSceneObject, BlueBackground})
        if (part)
            part->SetActive(isActive);
}
int32_t DailySpecialsV2QuestElement::HatsOf(const Dictionary &task) {
    // A task without a reward, or a reward without a readable amount, counts as 0 hats.
    const auto reward = Lenient<Dictionary>(task, "reward");
    return reward ? Lenient<int32_t>(*reward, "amount").value_or(0) : 0;
}

void DailySpecialsV2QuestElement::OnCreated() {
    mainPopupQuestPanel = GetComponentInParent<DailySpecialsV2MainPopup>(true);
}

// Shows the task with the given index. It may be called again at any time, as when the event
// expires, so it first undoes what the last call attached to the button. Without a main quest the
// element stays as it was.
void DailySpecialsV2QuestElement::SetupUI(int32_t index, DailySpecialsV2MainQuestModel *mainQuestModel) {
    if (!mainQuestModel)
        return;
    DailySpecialsV2MainQuestModel &specials = *mainQuestModel;
    // Otherwise a handler from an earlier setup would stay on the button, and a tap could both
    // claim and play.
    RemoveButtonTappedListeners(*greenButton);
    // Null while the season isn't visible. The hat texts then stay untouched and the hat parts are
    // hidden.
    const SeasonalRewardsMainQuestModel *const season =
        specials.SeasonVisible() ? specials.SeasonalQuestModel() : nullptr;
    for (const DSChefHatPanel &panel : {lockedPanel, unlockedPanel}) {
        if (season && panel.HatText)
            panel.HatText->SetText(Format(DSChefHatPanel::HAT_TEXT_TEMPLATE, HatsOf(specials.GetTaskData(index))));
        // The comparison relies on the order of QuestModelState: the hats disappear as soon as the
        // season is completed or in a later state.
        panel.SetSeasonActive(season && season->State() < QuestModelState::Completed);
    }
    // A current task whose quest can't be found goes to SetupOther(), which shows it as locked.
    if (index == specials.CurrentTaskIndex() && specials.GetTaskQuestByNumber(index))
        SetupCurrent(index, specials);
    else
        SetupOther(index, specials);
    // Must come last, since the clip depends on the uiState chosen above.
    SetAnimation();
}

// Chooses between claim, expired and play, in this order. The milestone is checked before the
// time, so a finished task can still be claimed after the time has run out.
void DailySpecialsV2QuestElement::SetupCurrent(int32_t index, DailySpecialsV2MainQuestModel &specials) {
    const int32_t required = specials.GetWinsRequired(index);
    // Progress() is a fraction, so the wins have to be worked back from it. With 2 of 3 levels
    // won, 0.6667 * 3 is close to 2 but may fall just below it, and plain truncation would then
    // show 1.
    const int32_t wins = int32_t(RoundHalfEven(specials.GetTaskQuestByNumber(index)->Progress() * float(required)));
    uiState = UIState::Unlocked;
    if (specials.MilestoneReached()) {
        SetPlayButton(GREEN_BUTTON_CLAIM, CLAIM_KEY, &DailySpecialsV2QuestElement::ClaimButtonTapped);
    } else if (specials.TimeLeft() < 1) {
        // The button gets no handler here, so after the removal in SetupUI() a tap on it neither
        // claims nor plays.
        uiState = UIState::Locked;
    } else {
        // The unlocking is shown only for a task without wins that isn't yet the remembered one.
        // Once its index is remembered, later setups show it as plainly unlocked.
        if (wins == 0 && specials.CurrentTaskIndex() != specials.LastTaskIndex()) {
            uiState = UIState::Unlock;
            RememberTask(specials);
        }
        SetPlayButton(LevelStateManager::IsInLevel() ? "continue" : GREEN_BUTTON_PLAY, PLAY_KEY,
                      &DailySpecialsV2QuestElement::PlayButtonTapped);
    }
    ShowProgress(wins, required);
}

// Shows a task that isn't the current one. A task without a quest counts as locked.
void DailySpecialsV2QuestElement::SetupOther(int32_t index, DailySpecialsV2MainQuestModel &specials) {
    const WinLevelsQuestModel *const task = specials.GetTaskQuestByNumber(index);
    const int32_t required = specials.GetWinsRequired(index);
    if (!task || task->State() == QuestModelState::Locked) {
        uiState = UIState::Locked;
    } else if (task->State() == QuestModelState::RewardsGranted) {
        // True only for the task the player saw last, once another has become current. With a
        // remembered index of 0 and a current index of 1, task 0 plays its claim clip; when 1 is
        // remembered, task 0 is simply claimed.
        const bool isNew = specials.CurrentTaskIndex() != specials.LastTaskIndex() && specials.LastTaskIndex() == index;
        uiState = isNew ? UIState::Claim : UIState::Claimed;
        if (isNew)
            RememberTask(specials);
    }
    // Locked and claimed tasks show no progress.
    ShowProgress(0, required);
}

void DailySpecialsV2QuestElement::ShowProgress(int32_t wins, int32_t required) const {
    // Guards against dividing by 0: a task that requires nothing shows an empty bar. With 2 of 5
    // wins the bar is filled to 0.4.
    progressBar->SetFillAmount(required > 0 ? float(wins) / float(required) : 0);
    mainText->SetText(Services::Translation()->TranslatePlural("daily_specials_v2_goal_full", required, required));
    progressText->SetText(Format(progressTemplate, wins, required));
}

// Stores the current index as the last one seen. The elements share the flag on the popup, and the
// exchange sets it while reading it, so later calls change nothing as long as the flag stays set.
// Outside a popup nothing is remembered.
void DailySpecialsV2QuestElement::RememberTask(DailySpecialsV2MainQuestModel &specials) const {
    if (!mainPopupQuestPanel || std::exchange(mainPopupQuestPanel->CurrentTaskIndexSet, true))
        return;
    specials.SetLastTaskIndex(specials.CurrentTaskIndex());
}

void DailySpecialsV2QuestElement::SetAnimation() const {
    // Indexed by the value of uiState, so the clips must stay in the order of UIState, and a new
    // state needs a clip at its own position.
    static constexpr std::string_view clips[] = {"SeasonalQuest_Ani_Quest_Locked", "SeasonalQuest_Ani_Quest_Unlock",
                                                 "SeasonalQuest_Ani_Quest_Unlocked", "SeasonalQuest_Ani_Quest_Claim",
                                                 "SeasonalQuest_Ani_Quest_Claimed"};
    animationComponent->Play(clips[size_t(uiState)]);
}

// Gives the green button its caption, object name and handler together. The callback must be one
// that RemoveButtonTappedListeners() removes, or it would pile up with each setup.
void DailySpecialsV2QuestElement::SetPlayButton(std::string_view textKey, std::string_view name, Tapped callback) {
    greenButtonText->SetText(Translated(textKey));
    SetPlayButtonSceneObjectName(name);
    greenButton->Clicked.Add({this, callback});
}
void DailySpecialsV2QuestElement::SetPlayButtonSceneObjectName(std::string_view name) const {
    greenButton->Host()->SetName(std::string(name));
}
// Removes both handlers, because the state that chose the attached one may have changed since.
void DailySpecialsV2QuestElement::RemoveButtonTappedListeners(Button &button) {
    button.Clicked.Remove({this, &DailySpecialsV2QuestElement::ClaimButtonTapped});
    button.Clicked.Remove({this, &DailySpecialsV2QuestElement::PlayButtonTapped});
}

void DailySpecialsV2QuestElement::ClaimButtonTapped() {
    // Changes only the stored state. No clip is played here, since SetAnimation() runs only at the
    // end of SetupUI().
    uiState = UIState::Claim;
    mainPopupQuestPanel->SetTrigger(DailySpecialsV2MainPopup::CHOOSE_TREAT);
}
void DailySpecialsV2QuestElement::PlayButtonTapped() {
    Services::Event()->Dispatch<RequestPreLevelPopup>();
    mainPopupQuestPanel->Close();
}
void DailySpecialsV2QuestElement::PreviewRewardButtonTapped() { mainPopupQuestPanel->SetTrigger("show_rewardinfo"); }

// --- All tasks ---

void DailySpecialsV2QuestPanel::Setup(IBaseQuestModel *const &data) {
    QuestComponent::Setup(data);
    // Null if the data is another kind of quest. The ticking below checks for this and then does
    // nothing.
    questModel = dynamic_cast<DailySpecialsV2MainQuestModel *>(data);
    if (!questModel)
        return;
    ShowHeader();
    ShowTime();
    for (size_t index = 0; index < rewardElements.size(); ++index) {
        // Each element has its own try block, so a task that can't be shown is logged and the
        // remaining ones are still set up.
        try {
            rewardElements[index]->SetupUI(int32_t(index), questModel.Get());
        } catch (const std::exception &) {
            CaughtExceptionLogger::Error<DailySpecialsV2QuestPanel>();
        }
    }
}
void DailySpecialsV2QuestPanel::EnterTab(DailySpecialsV2MainQuestModel *mainQuestModel) { Setup(mainQuestModel); }

void DailySpecialsV2QuestPanel::ShowHeader() const {
    using enum DailySpecialsV2MainQuestModel::SeasonalQuestsState;
    const auto state = questModel->PlayerFacingState();
    // Set before the early return, so it is right in every state. In the FTUE state the two texts
    // below keep their visibility and their content.
    claimAvailable->SetActive(state == Unclaimed);
    if (state == FTUE)
        return;
    // At most one of the two texts is visible: the timer text for ComeBack and CompleteAll, the
    // description for Unclaimed, and neither once expired.
    timerText->Host()->SetActive(state == ComeBack || state == CompleteAll);
    descriptionText->Host()->SetActive(state == Unclaimed);
    if (state == Unclaimed)
        descriptionText->SetText(Translated(tsUnclaimedId));
    else if (state != Expired)
        timerText->SetText(Translated(state == ComeBack ? tsComeBackId : tsCompleteAllId));
}

void DailySpecialsV2QuestPanel::ShowTime() {
    // A reached milestone can be claimed regardless of the time, so its countdown is hidden.
    timerRoot->SetActive(!questModel->MilestoneReached());
    UpdateTextUi();
}
std::string DailySpecialsV2QuestPanel::TextUiString() const {
    return TimeFormat::MillisecondsToHumanReadable(questModel->TimeLeft(), TimePrecision::Days);
}
void DailySpecialsV2QuestPanel::UpdateTextUi() {
    // The text is optional. After expiry it keeps its last content instead of counting on.
    if (questModel && textUi &&
        questModel->PlayerFacingState() != DailySpecialsV2MainQuestModel::SeasonalQuestsState::Expired)
        textUi->SetText(TextUiString());
}
// Runs each second while the panel is bound. It refreshes the countdown, and switches to the
// expired state once the time is up, unless a reward is still waiting to be claimed.
void DailySpecialsV2QuestPanel::OnSecond() {
    using enum DailySpecialsV2MainQuestModel::SeasonalQuestsState;
    if (!questModel || questModel->PlayerFacingState() == Expired)
        return;
    UpdateTextUi();
    if (questModel->TimeLeft() > 0 || questModel->MilestoneReached())
        return;
    // The state must be set before Setup(), whose header reads it. It also makes the next tick
    // return early, so the switch happens once.
    questModel->SetPlayerFacingState(Expired);
    Setup(questModel.Get());
}

// Unbind() has to pass the same object and method, as that pair identifies the follower.
void DailySpecialsV2QuestPanel::Bind() { SecondTicker::Follow({this, &DailySpecialsV2QuestPanel::OnSecond}); }
void DailySpecialsV2QuestPanel::Unbind() { SecondTicker::Leave({this, &DailySpecialsV2QuestPanel::OnSecond}); }

// --- The choice of a reward ---

void DailySpecialsV2RewardClaimPanel::OnCreated() {
    mainPopupQuestPanel = GetComponentInParent<DailySpecialsV2MainPopup>(true);
    // The handlers are added once, here, and not in Setup(), which may run repeatedly. The index
    // is captured by value and becomes the choice passed to MakeSelection().
    for (size_t index = 0; index < rewardContainers.size(); ++index)
        if (const Ref<Button> &button = rewardContainers[index].Button)
            button->Clicked.Add({this, [this, index] { MakeSelection(int32_t(index)); }});
}

void DailySpecialsV2RewardClaimPanel::Setup(IBaseQuestModel *const &data) {
    QuestComponent::Setup(data);
    questModel = dynamic_cast<DailySpecialsV2MainQuestModel *>(data);
    // The choices belong to the current task. Without a readable list the containers keep what
    // they showed before.
    const auto choices =
        questModel ? Lenient<List>(questModel->GetTaskData(questModel->CurrentTaskIndex()), "choices") : std::nullopt;
    if (!choices)
        return;
    for (size_t index = 0; index < rewardContainers.size(); ++index) {
        const RewardContainer &container = rewardContainers[index];
        // MakeSelection() disables the buttons, so they have to be enabled again for the next
        // task.
        if (container.Button)
            container.Button->SetInteractable(true);
        // With more containers than choices, the surplus ones get an empty value, and both of
        // their reward views are hidden.
        const Value choice = index < choices->Count() ? (*choices)[index] : Value();
        // The first view shows "r1" and the second "r2", so each container needs two views. A
        // reward that is missing, or whose amount is 0, hides its view.
        for (const auto &[view, key] : {std::pair(0u, "r1"), {1u, "r2"}}) {
            const auto reward = choice.IsDictionary() ? Lenient<Dictionary>(choice.AsDictionary(), key) : std::nullopt;
            const bool isThere = reward && Lenient<int32_t>(*reward, "amount").value_or(0) > 0;
            const RewardView &shown = container.RewardViews.at(view);
            shown.Root->SetActive(isThere);
            if (isThere)
                SetRewardView(*reward, shown.Image.Get(), shown.Text.Get());
        }
    }
}

void DailySpecialsV2RewardClaimPanel::SetRewardView(const Dictionary &info, Image *image, Label *text) {
    const std::string type = Lenient<std::string>(info, "type").value_or("");
    // Without a type or a strategy for it, the image and the text are left unchanged.
    IRewardStrategy *const strategy = type.empty() ? nullptr : FindRewardStrategy(type);
    if (!strategy)
        return;
    // rewardModel is a member reused for every view, so all three values are overwritten,
    // including the data, which becomes null if the reward has none.
    rewardModel.Key = type;
    rewardModel.Quantity = Lenient<int32_t>(info, "amount").value_or(0);
    rewardModel.Data = Lenient<Dictionary>(info, "data").value_or(nullptr);
    // Each image has its own entry in icons, so loading one reward's icon doesn't affect
    // another's.
    icons[image].Load(image, strategy->GetAssetFromModel(&rewardModel, RewardAssetKeys::ICON));
    if (const auto granted = text ? strategy->Generate(rewardModel.Quantity, true) : nullptr)
        text->SetText(RewardFormatter::GetRewardAmount(*granted, true, false));
}

// Grants the chosen reward and then finishes, either when the reward popup completes or directly
// if there is nothing to show. An exception is logged and also leads to finishing, so the player
// isn't left with disabled buttons.
void DailySpecialsV2RewardClaimPanel::MakeSelection(int32_t choice) {
    const auto finish = [this] { FinishSelection(); };
    try {
        // Done before anything is granted, so that a second tap can't make another selection.
        for (const RewardContainer &container : rewardContainers)
            container.Button->SetInteractable(false);
        SelectTaskReward(choice);
        const ServiceRef<IRewardFlowManager> rewards;
        const IRewardFlowManager::Sources sources{questModel ? questModel->RewardChoiceQuestModel() : nullptr};
        // The source may be null, so it is checked before the manager is asked about it.
        if (sources[0] && rewards->HasRewards(sources))
            return rewards->ShowPopup(sources, {.onComplete = {this, finish}});
    } catch (const std::exception &) {
        CaughtExceptionLogger::Error<DailySpecialsV2RewardClaimPanel>();
    }
    finish();
}

void DailySpecialsV2RewardClaimPanel::SelectTaskReward(int32_t choice) const {
    RewardChoiceQuestModel *const paying = questModel ? questModel->RewardChoiceQuestModel() : nullptr;
    if (!paying)
        return Services::GetLogger<DailySpecialsV2RewardClaimPanel>().Warn(
            "Can not grant a reward because RewardChoiceQuestModel is null");
    // The choice has to be stored before CheckQuests() runs, so that the check finds it in the
    // paying quest.
    paying->SetVarsData("currentChoice", choice);
    SeasonalRewardsMainQuestModel *const season = questModel->SeasonalQuestModel();
    const int32_t before = season ? season->SeasonalQuestItems() : 0;
    DailySpecialsV2MainPopup::CheckQuests();
    // Records how many items this selection added, without those above the maximum. With 95 items
    // before, 105 after and a maximum of 100, it records 5.
    if (season)
        season->SetGrantedSeasonalQuestItems(std::min(season->SeasonalQuestItems(), season->MaxProgress()) - before);
}

void DailySpecialsV2RewardClaimPanel::FinishSelection() const {
    // Checks the quests again, as the reward popup may have run since the check in
    // SelectTaskReward().
    DailySpecialsV2MainPopup::CheckQuests();
    mainPopupQuestPanel->SetTrigger("claim_hat");
    mainPopupQuestPanel->OfferWaitingTreat();
    // A season in progress isn't refreshed here.
    if (questModel && !questModel->SeasonInProgress())
        mainPopupQuestPanel->RefreshSeasonalQuests();
}

// --- Descriptions ---

void DailySpecialsV2QuestElement::DSChefHatPanel::Describe(TypeDescription<DSChefHatPanel> type) {
    type.Field<&DSChefHatPanel::HatText>("HatText")
        .Field<&DSChefHatPanel::HatSceneObject>("HatSceneObject")
        .Field<&DSChefHatPanel::BlueBackground>("BlueBackground");
}
void DailySpecialsV2QuestElement::Describe(TypeDescription<DailySpecialsV2QuestElement> type) {
    using Self = DailySpecialsV2QuestElement;
    // The handlers of the green button are attached by SetPlayButton(). These two methods are
    // registered with the type instead.
    type.Base<RectComponent>()
        .Fields<&Self::mainText, &Self::progressText, &Self::progressBar, &Self::greenButton, &Self::greenButtonText,
                &Self::previewRewardButton, &Self::animationComponent, &Self::lockedPanel, &Self::unlockedPanel>()
        .Methods<&Self::PreviewRewardButtonTapped, &Self::SetPlayButtonSceneObjectName>();
}
void DailySpecialsV2QuestPanel::Describe(TypeDescription<DailySpecialsV2QuestPanel> type) {
    using Self = DailySpecialsV2QuestPanel;
    type.Base<QuestComponent>()
        .Fields<&Self::rewardElements, &Self::timerText, &Self::descriptionText, &Self::claimAvailable, &Self::textUi,
                &Self::timerRoot>();
}
void DailySpecialsV2RewardClaimPanel::RewardView::Describe(TypeDescription<RewardView> type) {
    type.Field<&RewardView::Root>("Root").Field<&RewardView::Image>("Image").Field<&RewardView::Text>("Text");
}
void DailySpecialsV2RewardClaimPanel::RewardContainer::Describe(TypeDescription<RewardContainer> type) {
    type.Field<&RewardContainer::Button>("Button").Field<&RewardContainer::RewardViews>("RewardViews");
}
void DailySpecialsV2RewardClaimPanel::Describe(TypeDescription<DailySpecialsV2RewardClaimPanel> type) {
    type.Base<QuestComponent>().Fields<&DailySpecialsV2RewardClaimPanel::rewardContainers>();
}
DESCRIBED_TYPE(DailySpecialsV2QuestElement, "Tarrowby.DailySpecialsV2QuestElement")
DESCRIBED_TYPE(DailySpecialsV2QuestPanel, "Tarrowby.DailySpecialsV2QuestPanel")
DESCRIBED_TYPE(DailySpecialsV2RewardClaimPanel, "Tarrowby.DailySpecialsV2RewardClaimPanel")

}
