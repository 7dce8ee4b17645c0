#pragma once

#include "Game/Rewards/RewardContainers.h"

#include "Engine/Rewards/RewardSetData.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Animation/Eases.h"
#include "Hostside/Canvas/CanvasGroup.h"

// The chests of the big reward screen, and the managers of chests and effects.
namespace Tarrowby {

// A chest that can fly in from elsewhere. Each of its callbacks runs once.
class BaseMajorRewardFlowContainer : public Norvex::AbstractRewardSetContainer {
public:
    Transform *RewardStartPos() const override { return rewardStartPos.Get(); }
    void Setup(const Norvex::RewardSetData &data, Action showVfx, Action tweenRewards) override;
    void AnimateTween() override {}
    void AnimateIdle() override {}
    void AnimateOpen(Action onComplete) override { onAnimateOpenComplete = std::move(onComplete); }
    void TweenToOrigin(float duration) override;
    void KillTween() override;
    void Cleanup() override;

    // Called by the clip that opens the chest.
    void ShowContainerVfx() override { std::exchange(showVfxCallback, {})(); }
    void TweenRewards() override { std::exchange(tweenRewardsCallback, {})(); }
    virtual void OnAnimateOpenComplete() { std::exchange(onAnimateOpenComplete, {})(); }

    static void Describe(TypeDescription<BaseMajorRewardFlowContainer> type);

private:
    Ref<Transform> rewardStartPos;
    // The chest's own place, and the part within it that moves.
    Ref<RectTransform> rectTransform;
    Ref<RectTransform> tweener;
    EaseKind tweenEase = EaseKind::OutQuad;
    float jumpPower = 0;

    Action onAnimateOpenComplete;
    Action showVfxCallback;
    Action tweenRewardsCallback;
};

// A chest that is moved by clips. The opening clip ends with a call of OnAnimateOpenComplete.
class LegacyAnimationMajorRewardFlowContainer : public BaseMajorRewardFlowContainer {
public:
    void Setup(const Norvex::RewardSetData &data, Action showVfx, Action tweenRewards) override;
    void AnimateTween() override { Play(containerAnimTween); }
    void AnimateIdle() override { Play(containerAnimIdle); }
    void AnimateOpen(Action onComplete) override;
    void Cleanup() override;

    static void Describe(TypeDescription<LegacyAnimationMajorRewardFlowContainer> type);

protected:
    // Does nothing if the clip is null.
    void Play(const Ref<AnimationClip> &clip, float fadeSeconds = 0);

    Ref<ClipPlayer> containerAnimation;
    Ref<AnimationClip> containerAnimTween;
    Ref<AnimationClip> containerAnimIdle;
    Ref<AnimationClip> containerAnimOpen;
};

// The usual chest: a picture of it closed, and one of it open. A set of rewards may bring its own pictures.
class MajorRewardFlowContainer final : public LegacyAnimationMajorRewardFlowContainer {
public:
    void Setup(const Norvex::RewardSetData &data, Action showVfx, Action tweenRewards) override;
    // Opens the chest, and calls onComplete after a fixed time.
    void AnimateOpen(Action onComplete) override;

    static void Describe(TypeDescription<MajorRewardFlowContainer> type);

private:
    Ref<CanvasGroup> canvasGroup;
    Ref<Image> closedImage;
    Ref<Image> openImage;
    Ref<RectTransform> openTransform;
    Ref<RewardContainerProvider> containerSpriteProvider;
};

// Shows the chest that a set of rewards asks for. Chests with a pooling id are kept for reuse.
class MajorRewardFlowContainerManager final : public Component {
public:
    using Container = Norvex::AbstractRewardSetContainer;

    Container *DefaultContainer() const { return defaultContainer.Get(); }
    Container *ActiveContainer() const { return activeContainer.Get(); }
    void SetActiveContainer(Container *container);

    void Setup(const Norvex::RewardSetData &data, Action showVfx, Action tweenRewards);
    void HideAllContainers();
    void Cleanup();

    static void Describe(TypeDescription<MajorRewardFlowContainerManager> type);

protected:
    void OnCreated() override;

private:
    Container *ContainerFor(const Norvex::RewardSetData &data);

    Ref<Transform> containerParent;
    Ref<Container> defaultContainer;

    std::map<std::string, Ref<Container>> containerDictionary;
    Ref<Container> activeContainer;
};

// Holds the effect that a set of rewards brings, hidden until the screen switches it on.
class MajorRewardFlowCustomVfxManager final : public Component {
public:
    SceneObject *ActiveCustomVfx() const { return activeCustomVfx.Get(); }
    void SetActiveCustomVfx(SceneObject *effect);

    void Setup(const Norvex::RewardSetData &data, Norvex::RewardSetData::VFXLevel popupVfxLevel);
    void HideAllCustomVfx();

    static void Describe(TypeDescription<MajorRewardFlowCustomVfxManager> type);

private:
    Transform *ParentFor(Norvex::RewardSetData::VFXPlacement placement) const;

    Ref<Transform> BgVfxParent;
    Ref<Transform> MgVfxParent;
    Ref<Transform> FgVfxParent;

    std::map<std::string, Ref<SceneObject>> vfxDictionary;
    Ref<SceneObject> activeCustomVfx;
};

}
