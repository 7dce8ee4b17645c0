/*
 * Shows the event's stages as a scrolling list and plays out the result of the last stage. Display
 * first sets the list up as it was before a win; OnShowComplete then starts a chain of callbacks
 * that runs through the bar, the panel's animation, the claim, the reward popup and the scroll to
 * the next stage. The model keeps the result pending until the chain reports it as done, so one
 * that was cut short can be played at a later visit. Meanwhile a tick each second watches for the
 * event's end.
 */
#include "Game/LiveEvents/SideContent/FlexibleSideContentCanvasView.h"

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentPopups.h"
#include "Game/Rewards/ShownRewards.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;
using EndScreen = FlexibleSideContentStartPopupConfig::ScreenType;

static TypedLogger &StagesLogger() { return Services::GetLogger<FlexibleSideContentCanvasView>(); }

// --- Lifecycle ---

void FlexibleSideContentCanvasView::OnCreated() {
    StandardEventModelCanvasView::OnCreated();
    // Has to come before a theme is loaded, so that the original background can be put back.
    background.Remember(backgroundImage);
    milestoneNotice->SetActive(false);
}

void FlexibleSideContentCanvasView::OnDestroyed() {
    scrollRoutine.Stop();
    StandardEventModelCanvasView::OnDestroyed();
}

void FlexibleSideContentCanvasView::OnEventModelResolved() {
    StagesLogger().Debug("FlexibleSideContentCanvasView initialized for event ID: {0}", EventModel()->Id());
    BindComponents();
    ApplyTheme();
}

void FlexibleSideContentCanvasView::BindComponents() {
    if (FlexibleSideContentGemModel *const model = EventModel()) {
        // These parts are optional in a layout, so each is checked before it is bound.
        if (componentDriver) {
            componentDriver->SetupComponents(model);
            componentDriver->Bind();
        }
        if (mainIcon)
            mainIcon->BindModel(model);
        if (titleBar)
            titleBar->BindModel(model);
        if (popupOverrideGroup)
            Services::Popup()->SetPopupOverrideGroupAndPreWarm(popupOverrideGroup.Get());
    }
    StandardEventModelCanvasView::BindComponents();
}

void FlexibleSideContentCanvasView::ApplyTheme() {
    if (FlexibleSideContentGemModel *const model = EventModel())
        model->LoadThemeData(Delegate(this, &FlexibleSideContentCanvasView::OnThemeLoaded));
}

// If the theme can't be had, or the model has gone by the time it arrives, the original sprites
// return, so no earlier theme is left on the screen.
void FlexibleSideContentCanvasView::OnThemeLoaded(const FlexibleSideContentThemeData *theme) {
    if (theme && EventModel())
        background.Load(*EventModel(), theme->canvasBackground);
    else
        RestoreOriginalSprites();
}

void FlexibleSideContentCanvasView::Display() {
    // Hidden first, because a pending result must be played out before the next stage may start.
    // Setup shows it again if nothing is pending.
    playButton->SetActive(false);
    if (!EventModel())
        StagesLogger().Warn("Cannot display: event model not resolved");
    ApplyTheme();
    Setup(false);
    milestoneNotice->SetActive(false);
    // Paired with the Leave in Hide. OnSecond also leaves by itself once the end has been handled.
    SecondTicker::Follow({this, &FlexibleSideContentCanvasView::OnSecond});
    StandardEventModelCanvasView::Display();
}

void FlexibleSideContentCanvasView::Hide(Action onHideComplete) {
    SecondTicker::Leave({this, &FlexibleSideContentCanvasView::OnSecond});
    StandardEventModelCanvasView::Hide(std::move(onHideComplete));
}

void FlexibleSideContentCanvasView::OnHideComplete() {
    StandardEventModelCanvasView::OnHideComplete();
    // Ends what could still act on the panels before the container is cleaned up below.
    scrollRoutine.Stop();
    afterAnimation = {};
    stageContainer->Cleanup(false, true);
}

// When the time is over, tells a player who is idle on this screen, and leads him back to the map. If the result of the
// last stage is still to be shown, that comes first.
void FlexibleSideContentCanvasView::OnSecond() {
    const FlexibleSideContentGemModel *const model = EventModel();
    // A missing model is treated like an ended event: the button goes, and the ticking stops
    // without a popup.
    if (model && !model->IsEnded())
        return;
    playButton->SetActive(false);
    const bool isResting = ServiceRef<IGameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE) &&
                           !Services::Popup()->Showing();
    // IsPlayerHere is true only with a model, so model may be used after it. While the player is
    // busy or a result is pending, the check is put off to the next second.
    if (IsPlayerHere() && (!isResting || model->HasMadeProgress() || model->HasLostProgress()))
        return;
    // Leaves before the popup opens, so the end is announced once and not every second.
    SecondTicker::Leave({this, &FlexibleSideContentCanvasView::OnSecond});
    if (IsPlayerHere())
        FlexibleSideContentStartPopupConfig::Open(model->Id(), EndScreen::OutOfTime);
}

// --- The stages ---

void FlexibleSideContentCanvasView::Setup(bool reset) {
    const FlexibleSideContentGemModel *const model = EventModel();
    if (!model)
        return;
    // CurrentLevel counts from 1, the list from 0. If stage 3 has just been won, CurrentLevel is 4
    // and next is 3, but index 2 is centred, so that the won stage can play its animation. Without
    // a new win it is index 3. The clamp keeps the index in the list after the last stage, and at
    // 0 when the list is empty.
    const int32_t next = model->CurrentLevel() - 1;
    currentCenteredIndex =
        std::clamp(model->HasMadeProgress() ? next - 1 : next, 0, std::max(0, model->MaxAvailableTiers() - 1));
    // After a win the bar starts from its old values, which gives OnShowComplete something to
    // fill.
    if (model->HasMadeProgress())
        progressBar->SetInitialState(model->PreviousProgress(), model->PreviousTarget());
    else
        ShowProgress();
    RefreshStageContainer();
    // After a reset the list scrolls back to the first stage, and the button waits until it has
    // arrived there.
    if (reset)
        return ScrollToIndex(0, Delegate(this, &FlexibleSideContentCanvasView::ShowPlayButton));
    CenterOnIndex(currentCenteredIndex);
    // With a result pending, the button is left to the end of that result's animations.
    if (model->CurrentLevelProgressState() == FlexibleSideContentGemModel::LevelProgressState::None)
        ShowPlayButton();
}

void FlexibleSideContentCanvasView::ShowProgress() {
    int32_t progress = 0, target = 1;
    EventModel()->GetCurrentProgressToNextReward(progress, target);
    progressBar->SetInitialState(progress, target);
}

// Shows the button if there is a stage to play, and no reward to claim first.
void FlexibleSideContentCanvasView::ShowPlayButton() {
    const FlexibleSideContentGemModel *const model = EventModel();
    playButton->SetActive(model && !model->IsEnded() && !model->HasReachedLastTier() &&
                          model->GetUnclaimedTier().empty());
}

void FlexibleSideContentCanvasView::RefreshStageContainer() {
    FlexibleSideContentGemModel *const model = EventModel();
    if (!model)
        return;
    PooledSingleAxisLayoutContainerV2::TemplateMapping templates;
    for (const ScrollObjectTypeTemplate &item : itemTemplates)
        templates[item.ScrollObjectType] = item.ScrollObjectRef;

    std::vector<ListItem> stages;
    for (const std::string &tier : model->GetAvailableTiers()) {
        // A tier without rewards still gets its stage, with an empty list.
        const RewardModels *const rewards = model->GetRewardsForTier(tier);
        // The size before the push plus one is the stage's number counted from 1, as
        // GetStagePanelStatus expects.
        const auto stage = std::make_shared<FlexibleSideContentStagePanelScrollObjectData>(
            tier, GetStagePanelStatus(int32_t(stages.size()) + 1), rewards ? *rewards : RewardModels());
        stage->gemModel = model;
        stage->rewardTooltip = rewardTooltip;
        stages.push_back(stage);
    }
    // Without a template the height counts as 0. In a viewport of 1000 a panel of 300 gets a
    // margin of 350 above and below; a panel taller than the viewport gets 0.
    const auto panel = templates.find(ScrollObjectTypeEnum::FlexibleSideContentStagePanel);
    const float height = panel == templates.end() ? 0 : panel->second->GetSize().y;
    // With this margin the first and the last stage can be scrolled to the middle, too.
    const int margin = int(std::nearbyint(std::max(0.f, (scrollController->ViewportHeight() - height) * 0.5f)));
    stageContainer->SetVerticalPadding(margin, margin);
    stageContainer->SetData(templates, std::move(stages));
    scrollController->RefreshItemContainers(true);
}

// A win that hasn't been played out yet shows the list one step behind. With CurrentLevel 4 and
// such a win, stages 1 and 2 are Completed, 3 is Unlocked and 4 is Locked. Once it has been played
// out, 3 is Completed and 4 Unlocked. After a loss, stage 4 is Lost.
StagePanelStatus FlexibleSideContentCanvasView::GetStagePanelStatus(int32_t stageIndex) const {
    const FlexibleSideContentGemModel *const model = EventModel();
    const int32_t next = model ? model->CurrentLevel() : 1;
    const bool isWon = model && model->HasMadeProgress();
    if (stageIndex > next || (isWon && stageIndex == next))
        return StagePanelStatus::Locked;
    if (stageIndex == next)
        return model && model->HasLostProgress() ? StagePanelStatus::Lost : StagePanelStatus::Unlocked;
    return isWon && stageIndex == next - 1 ? StagePanelStatus::Unlocked : StagePanelStatus::Completed;
}

// The callbacks of animations and popups ask this before they go on, since the player may have
// left in the meantime.
bool FlexibleSideContentCanvasView::IsPlayerHere() const {
    return EventModel() && FlexibleSideContentLevelProgression::CurrentGemModel() == EventModel();
}

// Gives null for a negative index and where no stage panel is active, so callers have to check.
FlexibleSideContentStagePanelScrollObject *FlexibleSideContentCanvasView::PanelAt(int32_t index) const {
    return index < 0 ? nullptr
                     : dynamic_cast<FlexibleSideContentStagePanelScrollObject *>(
                           stageContainer->GetActiveScrollObject(index));
}

void FlexibleSideContentCanvasView::ScrollToIndex(int32_t index, Action callback) {
    // Set before the scroll begins, so OnScrollingDone and a later resize already work with the
    // new stage.
    currentCenteredIndex = index;
    scrollRoutine.Stop();
    scrollRoutine =
        StartRoutine(scrollController->ScrollToIndex(stageContainer, index, true, true, 0.5f, std::move(callback)));
}

// Jumps without an animation and leaves currentCenteredIndex as it is.
void FlexibleSideContentCanvasView::CenterOnIndex(int32_t index) {
    scrollRoutine.Stop();
    scrollController->SnapToIndex(*stageContainer, index, true, true);
    scrollController->RefreshItemContainers(true);
}

void FlexibleSideContentCanvasView::OnLateUpdate() {
    // While the view is hidden or a scroll is running the flag stays set, so the resize is handled
    // later and not lost.
    if (!isResized || !IsShowing() || !EventModel() || !scrollRoutine.IsOver())
        return;
    isResized = false;
    RefreshStageContainer();
    CenterOnIndex(currentCenteredIndex);
    // The rebuild may have interrupted a panel's animation, so the sequence is continued here just
    // as the end of the animation would.
    GoOn();
}

// --- The result of the last stage ---

void FlexibleSideContentCanvasView::OnShowComplete() {
    StandardEventModelCanvasView::OnShowComplete();
    FlexibleSideContentGemModel *const model = EventModel();
    if (!model)
        return;
    // A new win or loss goes first. Rewards left over from earlier are only looked at when neither
    // is pending, because the win's own chain ends in ClaimRewards too.
    if (model->HasMadeProgress()) {
        progressBar->AnimateFill(model->GetProgressTarget(),
                                 Delegate(this, &FlexibleSideContentCanvasView::OnProgressBarFillComplete));
    } else if (model->HasLostProgress()) {
        Animate(currentCenteredIndex, &FlexibleSideContentStagePanelScrollObject::PlayLostAnimation,
                Delegate(this, &FlexibleSideContentCanvasView::OnLostAnimationDone));
    } else if (!model->GetUnclaimedTier().empty() || model->HasReachedLastTier()) {
        // Catches up on what the player has missed because the game was closed or a claim failed: a reward, or the
        // popup after the last stage.
        ClaimRewards();
    }
}

void FlexibleSideContentCanvasView::Animate(int32_t index,
                                            void (FlexibleSideContentStagePanelScrollObject::*play)(Action),
                                            Action next) {
    // Stored before anything is played, because GoOn is called at once if the stage has no active
    // panel. The sequence thus goes on without the animation.
    afterAnimation = std::move(next);
    if (FlexibleSideContentStagePanelScrollObject *const panel = PanelAt(index))
        (panel->*play)(Delegate(this, &FlexibleSideContentCanvasView::GoOn));
    else
        GoOn();
}

void FlexibleSideContentCanvasView::OnProgressBarFillComplete() {
    Animate(currentCenteredIndex, &FlexibleSideContentStagePanelScrollObject::PlayCompletedAnimation,
            Delegate(this, &FlexibleSideContentCanvasView::ClaimRewards));
}

// Applies the consequences of a lost stage. Until then the loss stays saved, so that nobody avoids them by going back
// to the map.
void FlexibleSideContentCanvasView::OnLostAnimationDone() {
    if (!IsPlayerHere())
        return;
    FlexibleSideContentGemModel *const model = EventModel();
    // There are three outcomes. Without retries the losing screen opens. With retries the loss is
    // marked as done and the same stage can be played again. If the event demands consecutive
    // wins, the progress is reset and the list returns to the first stage.
    if (!model->AllowRetries())
        return FlexibleSideContentStartPopupConfig::Open(model->Id(), EndScreen::LoseEnd);
    if (!model->CustomData().ConsecutiveWin) {
        model->ProgressAnimationDone();
        return ShowPlayButton();
    }
    model->ResetProgression();
    Setup(true);
}

void FlexibleSideContentCanvasView::ClaimRewards() {
    FlexibleSideContentGemModel *const model = EventModel();
    if (!model)
        return StagesLogger().Warn("FlexibleSideContent: eventModel is null in OnProgressBarFillComplete");
    // Unclaimed rewards of earlier stages come first.
    const std::string tier = model->GetUnclaimedTier();
    // Nothing left to claim leads straight to the step after the rewards, which also opens the
    // final popup when the last stage is done.
    if (tier.empty())
        return OnMajorRewardFlowComplete();
    milestoneText->SetText(Services::Translation()->Translate(FlexibleSideContentConstants::MILE_STONE_KEY));
    milestoneNotice->SetActive(true);
    // Both callbacks keep their own copy of the tier, because the local is gone when the answer
    // comes.
    model->ClaimTierReward(tier, {this, [this, tier] { OnTierRewardClaimed(tier); }},
                           {this, [this, tier] { OnTierRewardClaimFailed(tier); }});
}

void FlexibleSideContentCanvasView::OnTierRewardClaimed(const std::string &tierKey) {
    const FlexibleSideContentGemModel *const model = EventModel();
    if (!model)
        return StagesLogger().Warn("FlexibleSideContent: eventModel is null in OnTierRewardClaimed");
    const RewardModels rewards = model->GetExpandedRewardsForTier(tierKey);
    // With nothing to show, the popup is skipped, but the chain has to go on.
    if (rewards.empty())
        OnMajorRewardFlowComplete();
    else
        ShowMajorRewardFlow(rewards);
}

void FlexibleSideContentCanvasView::OnTierRewardClaimFailed(const std::string &tierKey) {
    StagesLogger().Warn("FlexibleSideContent: Failed to claim tier reward for key '{0}'", tierKey);
    StagesLogger().Debug("OnTierRewardClaimFailed()!");
    FlexibleSideContentGemModel *const model = EventModel();
    if (!model)
        return;
    // Without new progress, the reward is left over from an earlier visit: the player can go on, and claim it later.
    if (!model->HasMadeProgress()) {
        milestoneNotice->SetActive(false);
        // ShowPlayButton can't be used here: it hides the button while a tier is unclaimed, and
        // this tier still is.
        playButton->SetActive(!model->IsEnded() && !model->HasReachedLastTier());
    }
    model->ProgressAnimationDone();
}

// Sets the same actions for closing and for confirming, so the chain goes on whichever way the
// player leaves the popup.
void FlexibleSideContentCanvasView::ShowMajorRewardFlow(const RewardModels &rewards) {
    const ServiceRef<IRewardFlowManager> flow;
    FlexibleSideContentGemModel *const model = EventModel();
    const std::shared_ptr<UnifiedRewardPopupConfig> config = flow->NewDefaultRewardPopupConfig();
    UnifiedRewardPopupConfig::RewardList shown;
    // Each reward is copied, because the list passed in belongs to the caller and the popup
    // outlives that call.
    for (const RewardModel &reward : rewards)
        shown.push_back(std::make_shared<RewardFlowData>(std::make_shared<RewardModel>(reward), model));
    config->SetRewards(shown);
    // The rewards were granted with the claim, so this popup only shows them.
    config->closeActions =
        config->affirmativeActions = {RewardFlowDataUtil::WhenSeen(shown, *model),
                                      Delegate(this, &FlexibleSideContentCanvasView::OnMajorRewardFlowComplete)};
    // The panel may be out of view and so not active; the popup then gets no reward set data.
    const FlexibleSideContentStagePanelScrollObject *const panel = PanelAt(currentCenteredIndex);
    flow->SetPopupRewardSetData(*config, {model}, panel ? panel->RewardSetData() : nullptr);
    Services::Popup()->DisplayImmediate(config);
}

void FlexibleSideContentCanvasView::OnMajorRewardFlowComplete() {
    if (!IsPlayerHere())
        return;
    FlexibleSideContentGemModel *const model = EventModel();
    // Forms a loop with ClaimRewards that handles one tier per round: with two unclaimed tiers,
    // two claims are made before the code below is reached.
    if (!model->GetUnclaimedTier().empty())
        return ClaimRewards();
    if (model->HasReachedLastTier())
        return FlexibleSideContentStartPopupConfig::Open(model->Id(), EndScreen::WinEnd);
    ShowProgress();
    // Read before ProgressAnimationDone, which settles the pending win. With CurrentLevel 4 the
    // list moves from index 2 to index 3.
    if (model->HasMadeProgress())
        ScrollToIndex(model->CurrentLevel() - 1, Delegate(this, &FlexibleSideContentCanvasView::OnScrollingDone));
    model->ProgressAnimationDone();
    milestoneNotice->SetActive(false);
    ShowPlayButton();
    StagesLogger().Debug("Major reward flow complete — bar reset to next tier");
}

// By now currentCenteredIndex is the newly unlocked stage, and the one before it is the stage just
// won.
void FlexibleSideContentCanvasView::OnScrollingDone() {
    if (FlexibleSideContentStagePanelScrollObject *const panel = PanelAt(currentCenteredIndex)) {
        panel->SetupBackground(true);
        // The list is rebuilt only when the unlock animation is over, since a rebuild during it
        // would disturb the panel.
        panel->PlayUnlockAnimation(Delegate(this, &FlexibleSideContentCanvasView::RefreshStageContainer));
        panel->SetCanvasGroup(1);
        panel->SetStatus(StagePanelStatus::Unlocked);
    }
    // For the first stage the index is -1, and PanelAt gives null.
    if (FlexibleSideContentStagePanelScrollObject *const panel = PanelAt(currentCenteredIndex - 1)) {
        panel->SetupBackground(false);
        panel->SetCanvasGroup(0.7f);
    }
}

// --- Buttons ---

// Starts the stage that the player has reached.
void FlexibleSideContentCanvasView::PlayStage() { Services::Event()->Dispatch<PlayLevel>(); }

void FlexibleSideContentCanvasView::ShowInfoScreen() {
    if (EventModel())
        Services::Popup()->DisplayImmediate(FlexibleSideContentInfoPopupConfig::New(EventModel()->Id()));
}

// Hands over this view's own model, so that it is this event's levels that are left.
void FlexibleSideContentCanvasView::ExitToDefaultIsland() { FlexibleSideContentLevelProgression::Leave(EventModel()); }

void FlexibleSideContentCanvasView::Describe(TypeDescription<FlexibleSideContentCanvasView> type) {
    using Self = FlexibleSideContentCanvasView;
    type.Base<EventModelCanvasView>()
        .Fields<&Self::itemTemplates, &Self::scrollController, &Self::stageContainer, &Self::rewardTooltip,
                &Self::progressBar, &Self::playButton, &Self::milestoneNotice, &Self::milestoneText,
                &Self::componentDriver, &Self::backgroundImage, &Self::mainIcon, &Self::titleBar,
                &Self::popupOverrideGroup>()
        .Methods<&Self::PlayStage, &Self::ShowInfoScreen, &Self::ExitToDefaultIsland>();
}
DESCRIBED_TYPE(FlexibleSideContentCanvasView, "Tarrowby.FlexibleSideContentCanvasView")

}
