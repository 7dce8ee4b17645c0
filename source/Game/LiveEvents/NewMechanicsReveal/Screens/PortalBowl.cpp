#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalBowl.h"

#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

static constexpr float secondsToFill = 1;

// --- The bar ---

void NewMechanicsRevealProgressBarView::Initialize(const NewMechanicsRevealQuestModel &portal) {
    if (eventIdBeingPresented == portal.Id())
        return;
    eventIdBeingPresented = portal.Id();
    if (newMechanicsRevealCompletePortalVfxView)
        newMechanicsRevealCompletePortalVfxView->Setup(portal);
    if (progressBarSmallRewardIcon) {
        Sprite *const icon = portal.Assets().ClosedPortalProgressPopupSmallRewardIconSprite.Get();
        progressBarSmallRewardIcon->Host()->SetActive(icon);
        if (icon)
            progressBarSmallRewardIcon->SetSprite(icon);
    }
    for (const Ref<SceneObject> &tick : std::exchange(instantiatedBarTicks, {}))
        Destroy(tick);
    numberOfSteps = portal.WinRequireLevels();
    for (int32_t step = 1; step < numberOfSteps; ++step)
        InstantiateTickMark(step);
}

void NewMechanicsRevealProgressBarView::InstantiateTickMark(int32_t step) {
    SceneObject *const tick =
        instantiatedBarTicks.emplace_back(Instantiate(tickMarkTemplate.Get(), progressBarTransform.Get())).Get();
    auto &place = static_cast<RectTransform &>(*tick->GetTransform());
    place.SetAnchorMin({PartOf(step), 0.5f});
    place.SetAnchorMax({PartOf(step), 0.5f});
    place.SetAnchoredPosition({});
    tick->SetActive(true);
}

void NewMechanicsRevealProgressBarView::UpdateProgress(int32_t step) {
    animRoutine.Stop();
    progressSlicedFilledImage->SetFillAmount(PartOf(step));
}

void NewMechanicsRevealProgressBarView::UpdateProgressWithAnimation(int32_t startStep, int32_t targetStep,
                                                                    float seconds) {
    animRoutine.Stop();
    animRoutine = StartRoutine(Fill(startStep, targetStep, seconds));
}

Routine NewMechanicsRevealProgressBarView::Fill(int32_t startStep, int32_t targetStep, float seconds) {
    const float start = PartOf(startStep), target = PartOf(targetStep);
    for (float elapsed = 0; elapsed < seconds; elapsed += FrameTime::Delta()) {
        progressSlicedFilledImage->SetFillAmount(start + elapsed / seconds * (target - start));
        co_await NextFrame();
    }
    progressSlicedFilledImage->SetFillAmount(target);
}

// --- The bowl ---

using BowlStage = NewMechanicsRevealPopupBowlAnimations::BowlStage;

BowlStage NewMechanicsRevealPopupBowlAnimations::GetCurrentBowlStage(int32_t currentWinCount, int32_t targetWinCount) {
    if (currentWinCount == 0)
        return BowlStage::Zero;
    if (currentWinCount == targetWinCount)
        return BowlStage::Six;
    const float part = float(currentWinCount) / float(targetWinCount);
    for (int32_t stage = 1; stage <= 5; ++stage)
        if (float(stage - 1) / 5 <= part && part <= float(stage) / 5)
            return BowlStage(stage);
    return BowlStage::One;
}

std::set<int32_t>
NewMechanicsRevealPopupBowlAnimations::BuildProgressStepThatHaveFirstTimeAnimation(int32_t winRequireLevels) {
    std::set<int32_t> counts{0, winRequireLevels};
    std::set<BowlStage> reached;
    for (int32_t count = 1; count < winRequireLevels; ++count)
        if (reached.insert(GetCurrentBowlStage(count, winRequireLevels)).second)
            counts.insert(count);
    return counts;
}

void NewMechanicsRevealPopupBowlAnimations::Initialize(const NewMechanicsRevealQuestModel &portal) {
    progressBarView->Initialize(portal);
    if (animationElementsVfxView)
        animationElementsVfxView->Setup(portal);
    progressWinCountThatPlayFirstTimeAnimation = BuildProgressStepThatHaveFirstTimeAnimation(portal.WinRequireLevels());
}

void NewMechanicsRevealPopupBowlAnimations::ResetBowlAnimations() {
    mustAnimateProgressBarOnTrigger1 = false;
    popupAnimation->Stop();
    for (const auto *elements : {&openPortalElements, &batterElements})
        for (const Ref<SceneObject> &element : *elements)
            if (element)
                element->SetActive(false);
}

void NewMechanicsRevealPopupBowlAnimations::Play(const AnimationData &data) {
    ResetBowlAnimations();
    animationData = data;
    currentStage = GetCurrentBowlStage(data.CurrentWinCount, data.WinRequireLevels);
    if (!data.DisplayProgress) {
        progressBarView->UpdateProgress(data.CurrentWinCount);
        return PlayClip(StageClip(idleClips));
    }
    progressBarView->UpdateProgress(data.LastWinCount);
    if (currentStage == BowlStage::Zero || currentStage == BowlStage::Six)
        AnimateBar();
    else
        mustAnimateProgressBarOnTrigger1 = true;
    const bool isFirstTime = progressWinCountThatPlayFirstTimeAnimation.contains(data.CurrentWinCount);
    PlayClip(isFirstTime ? FirstTimeClip() : StageClip(idleClips));
}

void NewMechanicsRevealPopupBowlAnimations::AnimTrigger1() const {
    if (mustAnimateProgressBarOnTrigger1)
        AnimateBar();
}

void NewMechanicsRevealPopupBowlAnimations::AnimateBar() const {
    progressBarView->UpdateProgressWithAnimation(animationData.LastWinCount, animationData.CurrentWinCount,
                                                 secondsToFill);
}

const AnimationClip *NewMechanicsRevealPopupBowlAnimations::FirstTimeClip() const {
    if (currentStage != BowlStage::Six)
        return StageClip(firstTimeClips);
    const auto index = size_t(animationData.RewardAmount - 1);
    return index < sixthFirstTimeClipsPerRewardAmount.size() ? sixthFirstTimeClipsPerRewardAmount[index].Get()
                                                             : fallbackSixthFirstTimeClip.Get();
}
const AnimationClip *NewMechanicsRevealPopupBowlAnimations::StageClip(const Clips &clips) const {
    return size_t(currentStage) < clips.size() ? clips[size_t(currentStage)].Get() : nullptr;
}
void NewMechanicsRevealPopupBowlAnimations::PlayClip(const AnimationClip *clip) const {
    if (clip)
        popupAnimation->Play(clip->Name());
}

// --- For designers ---

void NewMechanicsRevealPopupBowlAnimations::DebugPrint(int32_t max) {
    auto &log = Norvex::Services::GetLogger<NewMechanicsRevealPopupBowlAnimations>();
    log.Info(std::string(20, '-'));
    for (int32_t count = 0; count <= max; ++count)
        log.Info("[{0}] {1}/{2}: {3}", max, count, max, NameOf(GetCurrentBowlStage(count, max)));
    std::vector<std::string> counts;
    for (const int32_t count : BuildProgressStepThatHaveFirstTimeAnimation(max))
        counts.push_back(ToText(count));
    log.Info(Join(", ", counts));
}
void NewMechanicsRevealPopupBowlAnimations::DebugSequence() {
    for (const int32_t max : {1, 2, 3, 4, 5, 6, 7, 8, 10, 20})
        DebugPrint(max);
}

DESCRIBED_ENUM(NewMechanicsRevealPopupBowlAnimations::BowlStage,
               "Tarrowby.NewMechanicsRevealPopupBowlAnimations.BowlStage", {"Zero", BowlStage::Zero},
               {"One", BowlStage::One}, {"Two", BowlStage::Two}, {"Three", BowlStage::Three}, {"Four", BowlStage::Four},
               {"Five", BowlStage::Five}, {"Six", BowlStage::Six})

void NewMechanicsRevealProgressBarView::Describe(TypeDescription<NewMechanicsRevealProgressBarView> type) {
    using Self = NewMechanicsRevealProgressBarView;
    type.Base<RectComponent>()
        .Fields<&Self::tickMarkTemplate, &Self::progressBarTransform, &Self::progressSlicedFilledImage,
                &Self::progressBarSmallRewardIcon, &Self::newMechanicsRevealCompletePortalVfxView>();
}
void NewMechanicsRevealPopupBowlAnimations::Describe(TypeDescription<NewMechanicsRevealPopupBowlAnimations> type) {
    using Self = NewMechanicsRevealPopupBowlAnimations;
    type.Base<Component>()
        .Fields<&Self::popupAnimation, &Self::firstTimeClips, &Self::sixthFirstTimeClipsPerRewardAmount,
                &Self::idleClips, &Self::fallbackSixthFirstTimeClip, &Self::openPortalElements, &Self::batterElements,
                &Self::animationElementsVfxView, &Self::progressBarView>()
        .Methods<&Self::AnimTrigger1, &Self::AnimFirstTimeOver>();
}
DESCRIBED_TYPE(NewMechanicsRevealProgressBarView, "Tarrowby.NewMechanicsRevealProgressBarView")
DESCRIBED_TYPE(NewMechanicsRevealPopupBowlAnimations, "Tarrowby.NewMechanicsRevealPopupBowlAnimations")

}
