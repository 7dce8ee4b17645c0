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

// Settings for how a set of rewards is presented. The screen chooses what is left empty.
struct RewardSetData {
    // The effect shown with the rewards. With None the screen chooses it by the number of rewards.
    enum class VFXLevel : int32_t { None, Tiny, Small, Medium, Large, Sale, SingleReward, Custom };
    enum class VFXPlacement : int32_t { Foreground, Middleground, Background };
    using Arguments = std::vector<Value>;

    static constexpr Vector2 DefaultAnchorMin{-0.05107912f, 0.007194245f};
    static constexpr Vector2 DefaultAnchorMax{1.107194f, 1.165468f};

    RewardSetData() = default;
    RewardSetData(const RewardSetData &toCopy) { toCopy.CopyTo(*this); }
    virtual ~RewardSetData() = default;

    // Copies everything except forceSkipContainer, autoOpen and its delay, which apply to one presentation only.
    void CopyTo(RewardSetData &other) const;
    bool ShouldContainerTween() const { return useContainerTween && containerTweenReferenceTransform; }

    // Set the override, or the default if the override is null.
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
    // The anchors of the open container's picture within its frame.
    Vector2 containerOpenAnchorMin = DefaultAnchorMin;
    Vector2 containerOpenAnchorMax = DefaultAnchorMax;
    // Whether a container is shown even for a single reward.
    bool alwaysUseContainer = false;
    bool forceSkipContainer = false;

    std::string containerScreenTitleTextKey;
    std::string containerScreenSubtitleTextKey;
    std::string rewardsScreenTitleTextKey;
    std::string rewardsScreenSubtitleTextKey;

    VFXLevel vfxOverride = VFXLevel::None;
    VFXPlacement customVfxPlacement = VFXPlacement::Background;
    // If the pooling id beside a template isn't empty, the object made from the template is kept for the next use.
    Ref<SceneObject> customVfxTemplate;
    std::string customVfxPoolingId;
    Ref<AbstractRewardSetContainer> customContainerTemplate;
    std::string customContainerPoolingId;

    // Whether the container flies in from the position of the following transform.
    bool useContainerTween = false;
    Ref<RectTransform> containerTweenReferenceTransform;
    // Whether the container opens without waiting for a tap.
    bool autoOpen = false;
    float autoOpenDelaySeconds = 0.5f;

    // Arguments for the texts of the four TextKey fields. Set by code, not by designers.
    Arguments ContainerScreenTitleArgs;
    Arguments ContainerScreenSubtitleArgs;
    Arguments RewardsScreenTitleArgs;
    Arguments RewardsScreenSubtitleArgs;
};

// The chest, or another container, on the reward screen.
class AbstractRewardSetContainer : public Component {
public:
    // The position that the rewards fly out from.
    virtual Transform *RewardStartPos() const = 0;
    // The first callback shows the container's effect, the second makes the rewards fly.
    virtual void Setup(const RewardSetData &data, Action showVfx, Action tweenRewards) = 0;

    virtual void AnimateTween() = 0;
    virtual void AnimateIdle() = 0;
    virtual void AnimateOpen(Action onComplete) = 0;
    virtual void ShowContainerVfx() = 0;
    virtual void TweenRewards() = 0;
    virtual void TweenToOrigin(float duration) = 0;
    virtual void KillTween() = 0;
    // Prepares the container for its next use.
    virtual void Cleanup() = 0;

    static void Describe(TypeDescription<AbstractRewardSetContainer> type);
};

// Implemented by the configurations of popups that present a set of rewards.
class IRewardSetDataPopupConfig {
public:
    virtual ~IRewardSetDataPopupConfig() = default;
    virtual std::shared_ptr<Norvex::RewardSetData> RewardSetData() const = 0;
    virtual void SetRewardSetData(std::shared_ptr<Norvex::RewardSetData> data) = 0;
};

// Implemented by reward sources that have their own way to present their rewards.
class IRewardSetDataOverrider {
public:
    virtual ~IRewardSetDataOverrider() = default;
    virtual bool ShouldOverrideRewardSetData() const = 0;
    virtual std::shared_ptr<RewardSetData> OverrideRewardSetData() const = 0;
};

}
