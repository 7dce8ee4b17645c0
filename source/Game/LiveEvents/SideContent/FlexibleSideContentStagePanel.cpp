/*
 * Shows one stage of the event as a row in a pooled list. SetupWithData takes the stage's data and
 * derives marks, background, opacity, icon and chest from it, then requests the event's theme for
 * the icon. Because rows are reused, the theme callbacks check that the row still shows the same
 * data before they change it. Each animation keeps its caller's callback in a member until the
 * clip's end calls the matching handler, and going back to the pool resets what clips may have
 * altered.
 */
#include "Game/LiveEvents/SideContent/FlexibleSideContentStagePanel.h"

#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// The opacity of locked and completed stages. Unlocked and lost ones are shown in full.
static constexpr float fadedOpacity = 0.7f;

void FlexibleSideContentStagePanelScrollObject::OnCreated() {
    ScrollObjectV2::OnCreated();
    // ApplyTheme overwrites the two working sprites, so the row's own pair is kept here for
    // RestoreDefaultMainIcon.
    defaultCompleteSprite = completeSprite;
    defaultIncompleteSprite = incompleteSprite;
    StopLockBurstVfx();
}

FlexibleSideContentStagePanelScrollObjectData *FlexibleSideContentStagePanelScrollObject::Stage() const {
    return dynamic_cast<FlexibleSideContentStagePanelScrollObjectData *>(Data().get());
}

void FlexibleSideContentStagePanelScrollObject::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    // The row is in use again. While this flag is set, theme callbacks drop their results.
    isPooled = false;
    const auto *stage = dynamic_cast<const FlexibleSideContentStagePanelScrollObjectData *>(item.get());
    if (!stage)
        return;
    ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
    caption->SetText(Services::Translation()->Translate(FlexibleSideContentConstants::STAGE_LOC_KEY, stage->stageKey));
    SetupPanelStatusIcon(stage->status);
    // The tooltip is shared by the whole list, so setting up a row hides it at once, whichever
    // stage has opened it.
    if (stage->rewardTooltip)
        stage->rewardTooltip->HideInstant();
    SetupRewards(stage->rewardModels);
    if (stage->gemModel)
        ApplyTheme(*stage->gemModel);
}

// --- What a stage shows ---

void FlexibleSideContentStagePanelScrollObject::SetupPanelStatusIcon(StagePanelStatus status) {
    // Set for every status, so that a faded stage takes input too, for example a click for its
    // reward tooltip.
    canvasGroup->SetInteractable(true);
    canvasGroup->SetBlocksRaycasts(true);
    // A lost stage counts as open: it gets the failed mark, the highlighted background and opacity
    // 1. A completed one gets the check mark, the regular background, opacity 0.7 and the complete
    // icon.
    const bool isOpen = status == StagePanelStatus::Unlocked || status == StagePanelStatus::Lost;
    lockMark->SetActive(status == StagePanelStatus::Locked);
    failedMark->SetActive(status == StagePanelStatus::Lost);
    checkMark->SetActive(status == StagePanelStatus::Completed);
    SetupBackground(isOpen);
    SetCanvasGroup(isOpen ? 1 : fadedOpacity);
    SetupMainIconComplete(status == StagePanelStatus::Completed);
}

void FlexibleSideContentStagePanelScrollObject::SetupBackground(bool highlight) {
    background->SetSprite((highlight ? highlightSprite : regularSprite).Get());
    caption->SetColor(highlight ? activeColor : inactiveColor);
}

void FlexibleSideContentStagePanelScrollObject::SetupMainIconComplete(bool isComplete) {
    mainIcon->SetSprite((isComplete ? completeSprite : incompleteSprite).Get());
}

// Changes nothing on screen; for that, SetupPanelStatusIcon must be called as well. IsCompleted
// sees the new status at once, and so does a theme that arrives later.
void FlexibleSideContentStagePanelScrollObject::SetStatus(StagePanelStatus status) {
    if (Stage())
        Stage()->status = status;
}

void FlexibleSideContentStagePanelScrollObject::SetCanvasGroup(float opacity) { canvasGroup->SetAlpha(opacity); }

void FlexibleSideContentStagePanelScrollObject::SetupRewards(const RewardModels &rewards) {
    tooltipTarget->Host()->SetActive(!rewards.empty());
    chestIcon->SetActive(!rewards.empty());
}

void FlexibleSideContentStagePanelScrollObject::OnRewardTooltipButton() {
    const FlexibleSideContentStagePanelScrollObjectData *const stage = Stage();
    // A default argument is evaluated where the function is called, so the log names the line of
    // each debug call and not that of the lambda.
    const auto debug = [](const std::string &message, CallSite site = std::source_location::current()) {
        Services::GetLogger<FlexibleSideContentStagePanelScrollObject>().Debug({message, site});
    };
    // Written before the checks, so that a click that opens nothing leaves a trace too. Without a
    // stage the number of rewards stays blank.
    debug(Format("[FSC] tooltip click; rewards={0}", stage ? ToText(stage->rewardModels.size()) : ""));
    if (!stage || stage->rewardModels.empty() || !stage->rewardTooltip)
        return;
    // The seed with which the rewards will be granted.
    const int32_t seed =
        stage->gemModel ? stage->gemModel->RewardSeed({stage->stageKey}) : int32_t(IRewardService::UNSEEDED);
    stage->rewardTooltip
        ->UpdateViewData(stage->rewardModels, tooltipTarget.Get(), RewardHolderView::RewardTextFormat::RewardFormatter,
                         seed)
        .Show(true, GenericTooltip::standardAutoHideTime);
    debug(Format("[FSC] after Show; toolTipActive={0}", stage->rewardTooltip->IsActiveAndEnabled()));
}

// --- The theme ---

void FlexibleSideContentStagePanelScrollObject::ApplyTheme(FlexibleSideContentGemModel &gemModel) {
    // The answer may come after the row has been pooled or given another stage. If it was
    // requested for the third stage and the row now shows the seventh, Data() differs from 'shown'
    // and the answer is dropped.
    const auto onTheme = [this, &gemModel, shown = Data()](const FlexibleSideContentThemeData *theme) {
        if (isPooled || Data() != shown)
            return;
        if (!theme || theme->stageMainIcon.IsEmpty())
            return RestoreDefaultMainIcon();
        // The picture is a second request, so the row may have changed once more and is tested
        // again. If the picture is null, the present icon stays.
        const auto onPicture = [this, shown](Sprite *sprite) {
            if (!sprite || isPooled || Data() != shown)
                return;
            // Both sprites become the loaded picture, so later calls of SetupMainIconComplete keep
            // it instead of going back to the row's own.
            completeSprite = incompleteSprite = sprite;
            mainIcon->SetSprite(sprite);
        };
        gemModel.LoadThemeAsset<Sprite>(IsCompleted() ? theme->stageMainIconCompleted : theme->stageMainIcon,
                                        {this, onPicture});
    };
    gemModel.LoadThemeData({this, onTheme});
}

void FlexibleSideContentStagePanelScrollObject::RestoreDefaultMainIcon() {
    // Both sprites must be back before the icon is redrawn, as SetupMainIconComplete reads them.
    completeSprite = defaultCompleteSprite;
    incompleteSprite = defaultIncompleteSprite;
    SetupMainIconComplete(IsCompleted());
}

// --- Animations ---

void FlexibleSideContentStagePanelScrollObject::Play(const Ref<AnimationClip> &clip, Action &callback,
                                                     Action onComplete) {
    // 'callback' is the member that belongs to the clip. It is filled before the clip starts, so
    // that the handler at the end finds it. Playing the same clip again replaces a callback that
    // is still waiting, which is then not called.
    callback = std::move(onComplete);
    // ResetOnGettingPooled disables the player, so it has to be enabled before each clip.
    animationPlayer->SetEnabled(true);
    animationPlayer->Play(clip->Name());
}

void FlexibleSideContentStagePanelScrollObject::PlayUnlockAnimation(Action onComplete) {
    Play(unlockClip, onUnlocked, std::move(onComplete));
}
void FlexibleSideContentStagePanelScrollObject::PlayCompletedAnimation(Action onComplete) {
    Play(completedClip, onCompleted, std::move(onComplete));
}
void FlexibleSideContentStagePanelScrollObject::PlayLostAnimation(Action onComplete) {
    Play(failedClip, onLost, std::move(onComplete));
}

// The member is emptied before the callback runs. The callback can thus start the same animation
// again without its new callback being wiped afterwards.
void FlexibleSideContentStagePanelScrollObject::OnUnlockAnimationDone() { std::exchange(onUnlocked, {})(); }
void FlexibleSideContentStagePanelScrollObject::OnCompleteAnimation() {
    SetupMainIconComplete(true);
    std::exchange(onCompleted, {})();
}
void FlexibleSideContentStagePanelScrollObject::OnLostAnimationDone() { std::exchange(onLost, {})(); }

void FlexibleSideContentStagePanelScrollObject::PlayLockBurstVfx() {
    if (lockBurst)
        lockBurst->Play();
}
void FlexibleSideContentStagePanelScrollObject::StopLockBurstVfx() {
    if (lockBurst)
        lockBurst->Stop(true, ParticleSystem::StopMode::StopEmittingAndClear);
}

void FlexibleSideContentStagePanelScrollObject::ResetOnGettingPooled() {
    // Comes first, so that theme answers are ignored from here on.
    isPooled = true;
    ScrollObjectV2::ResetOnGettingPooled();
    // Undoes what an interrupted animation has changed.
    animationPlayer->Rewind();
    // The order matters: the clip is wound back, sampled so that the objects take that pose, and
    // only then stopped.
    animationPlayer->Sample();
    animationPlayer->Stop();
    animationPlayer->SetEnabled(false);
    GetTransform()->SetLocalScale(Vector3::One);
    chestIcon->SetActive(false);
    for (const Ref<SceneObject> &mark : {checkMark, lockMark, failedMark}) {
        // A mark without a CanvasGroup has no opacity to reset; it is only scaled back and hidden.
        if (auto *group = mark->GetComponent<CanvasGroup>())
            group->SetAlpha(1);
        mark->GetTransform()->SetLocalScale(Vector3::One);
        mark->SetActive(false);
    }
    onUnlocked = onCompleted = {};
    SetupMainIconComplete(false);
    StopLockBurstVfx();
}

void FlexibleSideContentStagePanelScrollObject::Describe(
    TypeDescription<FlexibleSideContentStagePanelScrollObject> type) {
    using Self = FlexibleSideContentStagePanelScrollObject;
    // The default sprites are left out, as OnCreated copies them from the listed ones. The
    // handlers for the ends of the clips are listed because the clips call them, not the code
    // here.
    type.Base<ScrollObjectV2>()
        .Fields<&Self::mainIcon, &Self::completeSprite, &Self::incompleteSprite, &Self::background,
                &Self::highlightSprite, &Self::regularSprite, &Self::caption, &Self::activeColor, &Self::inactiveColor,
                &Self::canvasGroup, &Self::tooltipTarget, &Self::chestIcon, &Self::rewardSetData, &Self::lockBurst,
                &Self::checkMark, &Self::lockMark, &Self::failedMark, &Self::animationPlayer, &Self::unlockClip,
                &Self::completedClip, &Self::failedClip>()
        .Method<&Self::OnUnlockAnimationDone>("OnUnlockAnimationDone")
        .Method<&Self::OnCompleteAnimation>("OnCompleteAnimation")
        .Method<&Self::OnLostAnimationDone>("OnLostAnimationDone")
        .Methods<&Self::PlayLockBurstVfx, &Self::StopLockBurstVfx, &Self::OnRewardTooltipButton>();
}
DESCRIBED_TYPE(FlexibleSideContentStagePanelScrollObject, "Tarrowby.FlexibleSideContentStagePanelScrollObject")

}
