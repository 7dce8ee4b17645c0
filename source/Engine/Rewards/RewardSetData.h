#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/Component.h"

#include <memory>

namespace Hostside {
class Image;
class RectTransform;
class Transform;
}

namespace Norvex {

class AbstractRewardSetContainer;

// How a set of rewards is presented. What is left empty here, the screen chooses.
struct RewardSetData {
    // With None the screen goes by the number of rewards.
    enum class VFXLevel : int32_t { None, Tiny, Small, Medium, Large, Sale, SingleReward, Custom };
    enum class VFXPlacement : int32_t { Foreground, Middleground, Background };
    using Arguments = std::vector<Value>;

    static constexpr Vector2 DefaultAnchorMin{-0.05107912f, 0.007194245f};
    static constexpr Vector2 DefaultAnchorMax{1.107194f, 1.165468f};

    RewardSetData() = default;
    RewardSetData(const RewardSetData &toCopy) { toCopy.CopyTo(*this); }
    virtual ~RewardSetData() = default;

    // Everything but forceSkipContainer, autoOpen and its delay, which belong to one showing.
    void CopyTo(RewardSetData &other) const;
    bool ShouldContainerTween() const { return useContainerTween && containerTweenReferenceTransform; }

    // Each takes the override where there is one.
    static void SetSprite(Ref<Sprite> &target, Ref<Sprite> defaultSprite, Ref<Sprite> overrideSprite);
    static void SetImage(Image &image, Ref<Sprite> defaultSprite, Ref<Sprite> overrideSprite);
    static void SetImageShared(Image &image, Ref<Sprite> defaultSprite, Ref<Sprite> overrideSprite) {
        SetImage(image, defaultSprite, overrideSprite);
    }
    static void SetImageWithTransformParams(Image &image, RectTransform &rectangle, Ref<Sprite> defaultSprite,
                                            Ref<Sprite> overrideSprite, Vector2 minAnchor, Vector2 maxAnchor);
    void SetOpenContainerImage(Image &image, RectTransform &rectangle, Ref<Sprite> defaultSprite) const;
    void SetClosedContainerImage(Image &image, Ref<Sprite> defaultSprite) const;

    static void Describe(TypeDescription<RewardSetData> type);

    Ref<Sprite> containerClosedSprite;
    Ref<Sprite> containerOpenSprite;
    // Of the open picture within its frame.
    Vector2 containerOpenAnchorMin = DefaultAnchorMin;
    Vector2 containerOpenAnchorMax = DefaultAnchorMax;
    // Also for a single reward.
    bool alwaysUseContainer = false;
    bool forceSkipContainer = false;

    std::string containerScreenTitleTextKey;
    std::string containerScreenSubtitleTextKey;
    std::string rewardsScreenTitleTextKey;
    std::string rewardsScreenSubtitleTextKey;

    VFXLevel vfxOverride = VFXLevel::None;
    VFXPlacement customVfxPlacement = VFXPlacement::Background;
    // With a pooling id, what is made of a template is kept for the next time.
    Ref<SceneObject> customVfxTemplate;
    std::string customVfxPoolingId;
    Ref<AbstractRewardSetContainer> customContainerTemplate;
    std::string customContainerPoolingId;

    // The container comes flying from there.
    bool useContainerTween = false;
    Ref<RectTransform> containerTweenReferenceTransform;
    // Without waiting for a tap.
    bool autoOpen = false;
    float autoOpenDelaySeconds = 0.5f;

    // For the four texts. Code sets them, designers do not.
    Arguments ContainerScreenTitleArgs;
    Arguments ContainerScreenSubtitleArgs;
    Arguments RewardsScreenTitleArgs;
    Arguments RewardsScreenSubtitleArgs;
};

// The chest on the reward screen.
class AbstractRewardSetContainer : public Component {
public:
    // Where the rewards fly out from.
    virtual Transform *RewardStartPos() const = 0;
    // It calls back when its effect should play, and when the rewards should fly.
    virtual void Setup(const RewardSetData &data, Action showVfx, Action tweenRewards) = 0;

    virtual void AnimateTween() = 0;
    virtual void AnimateIdle() = 0;
    virtual void AnimateOpen(Action onComplete) = 0;
    virtual void ShowContainerVfx() = 0;
    virtual void TweenRewards() = 0;
    virtual void TweenToOrigin(float duration) = 0;
    virtual void KillTween() = 0;
    // For its next use.
    virtual void Cleanup() = 0;

    static void Describe(TypeDescription<AbstractRewardSetContainer> type);
};

// For the configurations of popups that present one.
class IRewardSetDataPopupConfig {
public:
    virtual ~IRewardSetDataPopupConfig() = default;
    virtual std::shared_ptr<Norvex::RewardSetData> RewardSetData() const = 0;
    virtual void SetRewardSetData(std::shared_ptr<Norvex::RewardSetData> data) = 0;
};

// For a source that wants its own presentation whenever its rewards are shown.
class IRewardSetDataOverrider {
public:
    virtual ~IRewardSetDataOverrider() = default;
    virtual bool ShouldOverrideRewardSetData() const = 0;
    virtual std::shared_ptr<RewardSetData> OverrideRewardSetData() const = 0;
};

}
