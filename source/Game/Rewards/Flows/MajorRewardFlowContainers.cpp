/*
 * Chooses, prepares and animates the chest and the custom effect of a reward popup.
 * MajorRewardFlowContainerManager picks a chest for the RewardSetData, swaps it in for the former
 * one and hands it the data and two callbacks. The chest resets its looks and its pose, and the
 * base class comes last, as it starts the move or the idle animation.
 * MajorRewardFlowCustomVfxManager does the same kind of choice for effects. Both managers pool
 * their objects under an id from the data, so each setup has to undo what an earlier popup has
 * left.
 */
#include "Game/Rewards/Flows/MajorRewardFlowContainers.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::RewardSetData;

// --- The base of all chests ---

void BaseMajorRewardFlowContainer::Setup(const RewardSetData &data, Action showVfx, Action tweenRewards) {
    showVfxCallback = std::move(showVfx);
    tweenRewardsCallback = std::move(tweenRewards);
    // The reference transform is read only in this case, and then it must be set. The chest takes
    // over its size and pose, so that it seems to start out from there.
    if (data.ShouldContainerTween()) {
        const RectTransform &origin = *data.containerTweenReferenceTransform;
        tweener->SetSize(origin.Size());
        tweener->SetPosition(origin.Position());
        tweener->SetLocalScale(origin.LocalScale());
        tweener->SetRotation(origin.Rotation());
        return AnimateTween();
    }
    // A pooled chest may still have the size and pose of an earlier tween, so each is put back to
    // rest.
    tweener->SetSize(rectTransform->Size());
    tweener->SetAnchoredPosition(Vector2::Zero);
    tweener->SetLocalScale(Vector3::One);
    tweener->SetLocalEulerAngles(Vector3::Zero);
    AnimateIdle();
}

void BaseMajorRewardFlowContainer::TweenToOrigin(float duration) {
    const Vector2 away = tweener->AnchoredPosition();
    // The jump needs a local position, but the chest's resting place is where its anchored
    // position is zero. Taking the anchored offset away from the local position gives that place:
    // local (30, 50) with an anchored position of (10, 20) leads to (20, 30). The depth is kept.
    const Vector3 origin = tweener->LocalPosition() - Vector3{away.x, away.y, 0};
    // Goes from the present size to that of rectTransform, which is read again at each step. From
    // a width of 100 to one of 200, a part of 0.25 gives 125.
    const auto resize = [this, from = tweener->Size()](float part) {
        tweener->SetSize(from + (rectTransform->Size() - from) * part);
    };
    TweenSequence()
        .Append(TweenStep::JumpLocal(tweener.Get(), origin, jumpPower, 1, duration))
        .Join(TweenStep::Scale(tweener.Get(), Vector3::One, duration).SetEase(tweenEase))
        .Join(TweenStep::Rotate(tweener.Get(), Vector3::Zero, duration).SetEase(tweenEase))
        .Join(TweenStep::Number(0, 1, duration, {this, resize}).SetEase(tweenEase));
}

void BaseMajorRewardFlowContainer::KillTween() { KillTweens(tweener.Get()); }

// Drops the callbacks of the popup that is over, so that a chest waiting in the pool doesn't hold
// on to what they captured.
void BaseMajorRewardFlowContainer::Cleanup() { onAnimateOpenComplete = showVfxCallback = tweenRewardsCallback = {}; }

// --- Chests that are moved by clips ---

void LegacyAnimationMajorRewardFlowContainer::Play(const Ref<AnimationClip> &clip, float fadeSeconds) {
    if (!clip)
        return;
    // The clip is played by its name, so it has to be part of the animation first. A reused chest
    // already has it.
    if (!containerAnimation->GetClip(clip->Name()))
        containerAnimation->AddClip(clip.Get());
    if (fadeSeconds > 0)
        containerAnimation->CrossFade(clip->Name(), fadeSeconds);
    else
        containerAnimation->Play(clip->Name());
}

// Puts the chest into the first pose of the clip that is played next, whatever pose the last opening has left.
void LegacyAnimationMajorRewardFlowContainer::Setup(const RewardSetData &data, Action showVfx, Action tweenRewards) {
    containerAnimation->Rewind();
    Play(data.ShouldContainerTween() && containerAnimTween ? containerAnimTween : containerAnimIdle);
    // Applies the pose at once. Without this, stopping right after would leave the chest in its
    // old pose.
    containerAnimation->Sample();
    containerAnimation->Stop();
    // Must come after Stop, which would otherwise end the animation that the base starts.
    BaseMajorRewardFlowContainer::Setup(data, std::move(showVfx), std::move(tweenRewards));
}

void LegacyAnimationMajorRewardFlowContainer::AnimateOpen(Action onComplete) {
    BaseMajorRewardFlowContainer::AnimateOpen(std::move(onComplete));
    Play(containerAnimOpen);
}

void LegacyAnimationMajorRewardFlowContainer::Cleanup() {
    BaseMajorRewardFlowContainer::Cleanup();
    containerAnimation->Rewind();
    containerAnimation->Stop();
}

// --- The usual chest ---

void MajorRewardFlowContainer::Setup(const RewardSetData &data, Action showVfx, Action tweenRewards) {
    // The chest may come back from an earlier opening, so it is made opaque and closed again.
    canvasGroup->SetAlpha(1);
    openImage->Host()->SetActive(false);
    closedImage->Host()->SetActive(true);
    const auto &usual = containerSpriteProvider->GetContainerSprites(RewardContainerProvider::ContainerTier::Default);
    data.SetOpenContainerImage(*openImage, *openTransform, usual.spriteOpen);
    data.SetClosedContainerImage(*closedImage, usual.spriteClosed);
    // Done after the data has set the open image, since that call is given the same transform.
    // Offsets of zero make the image fill its anchors exactly.
    openTransform->SetOffsetMin(Vector2::Zero);
    openTransform->SetOffsetMax(Vector2::Zero);
    LegacyAnimationMajorRewardFlowContainer::Setup(data, std::move(showVfx), std::move(tweenRewards));
}

// Doesn't go through the AnimateOpen of its bases. The clip is faded in over 0.4 seconds and
// onComplete is called after the same time, however long the clip itself is.
void MajorRewardFlowContainer::AnimateOpen(Action onComplete) {
    constexpr float seconds = 0.4f;
    Play(containerAnimOpen, seconds);
    Norvex::Services::Async()->AfterDelay(seconds, std::move(onComplete));
}

// --- The manager of chests ---

void MajorRewardFlowContainerManager::OnCreated() {
    // Being in the dictionary keeps the default chest from being destroyed when another takes its
    // place, and lets HideAllContainers and Cleanup reach it.
    if (defaultContainer)
        containerDictionary["DefaultContainerPoolId"] = activeContainer = defaultContainer;
}

void MajorRewardFlowContainerManager::SetActiveContainer(Container *container) {
    // The former chest is stopped, cleaned and hidden even if it is also the new one, so that it
    // starts afresh. It is destroyed only if it is neither the new one nor pooled, as nothing
    // would use it again.
    if (Container *previous = activeContainer.Get()) {
        previous->KillTween();
        previous->Cleanup();
        previous->Host()->SetActive(false);
        const auto isPrevious = [&](const auto &pooled) { return pooled.second == previous; };
        if (previous != container && std::ranges::none_of(containerDictionary, isPrevious))
            Destroy(previous->Host());
    }
    activeContainer = container;
    if (container)
        container->Host()->SetActive(true);
}

MajorRewardFlowContainerManager::Container *MajorRewardFlowContainerManager::ContainerFor(const RewardSetData &data) {
    if (!data.customVfxTemplate && !data.customContainerTemplate)
        return DefaultContainer();
    // A pooled chest is preferred to the template, and is found even if the data brings only a
    // custom effect. If none is pooled, such data gets the default chest.
    const std::string &id = data.customContainerPoolingId;
    if (const auto pooled = containerDictionary.find(id); pooled != containerDictionary.end())
        return pooled->second.Get();
    if (!data.customContainerTemplate)
        return DefaultContainer();
    Container *made = Instantiate(data.customContainerTemplate, containerParent.Get());
    // A chest without an id serves one time only: SetActiveContainer destroys it when the next one
    // comes.
    if (!id.empty())
        containerDictionary[id] = made;
    return made;
}

void MajorRewardFlowContainerManager::Setup(const RewardSetData &data, Action showVfx, Action tweenRewards) {
    // The chest is switched on before its own Setup starts an animation on it.
    SetActiveContainer(ContainerFor(data));
    if (activeContainer)
        activeContainer->Setup(data, std::move(showVfx), std::move(tweenRewards));
}

void MajorRewardFlowContainerManager::HideAllContainers() {
    // The active chest is hidden separately, because one without a pooling id isn't in the
    // dictionary.
    if (activeContainer)
        activeContainer->Host()->SetActive(false);
    for (const auto &[id, container] : containerDictionary)
        container->Host()->SetActive(false);
}

void MajorRewardFlowContainerManager::Cleanup() {
    for (const auto &[id, container] : containerDictionary)
        container->Cleanup();
}

// --- The manager of effects ---

void MajorRewardFlowCustomVfxManager::SetActiveCustomVfx(SceneObject *effect) {
    // The new effect is hidden along with the former one, so Setup only gets an effect ready and
    // doesn't show it.
    for (SceneObject *hidden : {activeCustomVfx.Get(), effect}) {
        if (hidden)
            hidden->SetActive(false);
    }
    activeCustomVfx = effect;
}

Transform *MajorRewardFlowCustomVfxManager::ParentFor(RewardSetData::VFXPlacement placement) const {
    using enum RewardSetData::VFXPlacement;
    // Any placement other than Foreground and Middleground goes to the background.
    return (placement == Foreground ? FgVfxParent : placement == Middleground ? MgVfxParent : BgVfxParent).Get();
}

void MajorRewardFlowCustomVfxManager::Setup(const RewardSetData &data, RewardSetData::VFXLevel popupVfxLevel) {
    // Comes before the check, so that the last popup's effect is hidden even if this popup has
    // none of its own.
    SetActiveCustomVfx(nullptr);
    if (!data.customVfxTemplate || popupVfxLevel != RewardSetData::VFXLevel::Custom)
        return;
    Transform *parent = ParentFor(data.customVfxPlacement);
    if (const auto pooled = vfxDictionary.find(data.customVfxPoolingId); pooled != vfxDictionary.end()) {
        // The effect may have been pooled under another placement. Passing false keeps its local
        // pose, so it sits in the new parent as it did in the old one.
        pooled->second->GetTransform()->SetParent(parent, false);
        return SetActiveCustomVfx(pooled->second.Get());
    }
    SetActiveCustomVfx(Instantiate(data.customVfxTemplate, parent));
    if (!data.customVfxPoolingId.empty())
        vfxDictionary[data.customVfxPoolingId] = activeCustomVfx;
}

void MajorRewardFlowCustomVfxManager::HideAllCustomVfx() {
    if (activeCustomVfx)
        activeCustomVfx->SetActive(false);
    for (const auto &[id, effect] : vfxDictionary)
        effect->SetActive(false);
}

void BaseMajorRewardFlowContainer::Describe(TypeDescription<BaseMajorRewardFlowContainer> type) {
    using Self = BaseMajorRewardFlowContainer;
    type.Base<AbstractRewardSetContainer>()
        .Fields<&Self::rewardStartPos, &Self::rectTransform, &Self::tweener, &Self::tweenEase, &Self::jumpPower>()
        .Methods<&Self::ShowContainerVfx, &Self::TweenRewards, &Self::OnAnimateOpenComplete>();
}
void LegacyAnimationMajorRewardFlowContainer::Describe(TypeDescription<LegacyAnimationMajorRewardFlowContainer> type) {
    using Self = LegacyAnimationMajorRewardFlowContainer;
    type.Base<BaseMajorRewardFlowContainer>()
        .Fields<&Self::containerAnimation, &Self::containerAnimTween, &Self::containerAnimIdle,
                &Self::containerAnimOpen>();
}
void MajorRewardFlowContainer::Describe(TypeDescription<MajorRewardFlowContainer> type) {
    type.Base<LegacyAnimationMajorRewardFlowContainer>()
        .Fields<&MajorRewardFlowContainer::canvasGroup, &MajorRewardFlowContainer::closedImage,
                &MajorRewardFlowContainer::openImage, &MajorRewardFlowContainer::openTransform,
                &MajorRewardFlowContainer::containerSpriteProvider>();
}
void MajorRewardFlowContainerManager::Describe(TypeDescription<MajorRewardFlowContainerManager> type) {
    using Self = MajorRewardFlowContainerManager;
    // The dictionary and the active chest aren't described, as they are filled only at run time,
    // by OnCreated, ContainerFor and SetActiveContainer.
    type.Base<Component>().Fields<&Self::containerParent, &Self::defaultContainer>();
}
void MajorRewardFlowCustomVfxManager::Describe(TypeDescription<MajorRewardFlowCustomVfxManager> type) {
    using Self = MajorRewardFlowCustomVfxManager;
    type.Base<Component>().Fields<&Self::BgVfxParent, &Self::MgVfxParent, &Self::FgVfxParent>();
}
DESCRIBED_TYPE(BaseMajorRewardFlowContainer, "Tarrowby.BaseMajorRewardFlowContainer")
DESCRIBED_TYPE(LegacyAnimationMajorRewardFlowContainer, "Tarrowby.LegacyAnimationMajorRewardFlowContainer")
DESCRIBED_TYPE(MajorRewardFlowContainer, "Tarrowby.MajorRewardFlowContainer")
DESCRIBED_TYPE(MajorRewardFlowContainerManager, "Tarrowby.MajorRewardFlowContainerManager")
DESCRIBED_TYPE(MajorRewardFlowCustomVfxManager, "Tarrowby.MajorRewardFlowCustomVfxManager")

}
