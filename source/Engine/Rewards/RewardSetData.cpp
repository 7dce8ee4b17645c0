/*
 * Copies reward presentation settings from one object to another and puts container sprites into
 * images. A sprite set in the data wins over the default that the caller passes, for the open and
 * the closed container alike. The open picture also receives the anchors stored in the data, while
 * the closed one keeps the anchors it has. The descriptions at the end tie the fields and enum
 * values to their names.
 */
#include "Engine/Rewards/RewardSetData.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Norvex {

// The copy constructor runs through here too, so a copy starts with forceSkipContainer and
// autoOpen false and a delay of 0.5, whatever the original holds. An existing target keeps its own
// values of these three. A new field is copied only if it is added to one of the lists below.
void RewardSetData::CopyTo(RewardSetData &other) const {
    // Field is a pack, so one call can take members of different types. The fold assigns them from
    // left to right.
    const auto copy = [&]<typename... Field>(Field RewardSetData::*...field) { ((other.*field = this->*field), ...); };
    using Set = RewardSetData;
    copy(&Set::containerClosedSprite, &Set::containerOpenSprite, &Set::containerOpenAnchorMin,
         &Set::containerOpenAnchorMax, &Set::alwaysUseContainer);
    copy(&Set::containerScreenTitleTextKey, &Set::containerScreenSubtitleTextKey, &Set::rewardsScreenTitleTextKey,
         &Set::rewardsScreenSubtitleTextKey);
    copy(&Set::vfxOverride, &Set::customVfxPlacement, &Set::customVfxTemplate, &Set::customVfxPoolingId);
    copy(&Set::customContainerTemplate, &Set::customContainerPoolingId, &Set::containerTweenReferenceTransform,
         &Set::useContainerTween);
    copy(&Set::ContainerScreenTitleArgs, &Set::ContainerScreenSubtitleArgs, &Set::RewardsScreenTitleArgs,
         &Set::RewardsScreenSubtitleArgs);
}

// With both sprites null, the target becomes null instead of keeping its old sprite.
void RewardSetData::SetSprite(Ref<Sprite> &target, Ref<Sprite> defaultSprite, Ref<Sprite> overrideSprite) {
    target = overrideSprite ? overrideSprite : defaultSprite;
}

void RewardSetData::SetImage(Image &image, Ref<Sprite> defaultSprite, Ref<Sprite> overrideSprite) {
    image.SetSprite((overrideSprite ? overrideSprite : defaultSprite).Get());
}

void RewardSetData::SetImageWithTransformParams(Image &image, RectTransform &rectangle, Ref<Sprite> defaultSprite,
                                                Ref<Sprite> overrideSprite, Vector2 minAnchor, Vector2 maxAnchor) {
    // The anchors are set even when the default sprite ends up being shown. DefaultAnchorMin and
    // DefaultAnchorMax span 1.107194 + 0.05107912 of the parent's width and 1.165468 - 0.007194245
    // of its height, about 1.158 each, so the anchored area is larger than the parent.
    rectangle.SetAnchorMin(minAnchor);
    rectangle.SetAnchorMax(maxAnchor);
    SetImage(image, defaultSprite, overrideSprite);
}

void RewardSetData::SetOpenContainerImage(Image &image, RectTransform &rectangle, Ref<Sprite> defaultSprite) const {
    SetImageWithTransformParams(image, rectangle, defaultSprite, containerOpenSprite, containerOpenAnchorMin,
                                containerOpenAnchorMax);
}

void RewardSetData::SetClosedContainerImage(Image &image, Ref<Sprite> defaultSprite) const {
    SetImage(image, defaultSprite, containerClosedSprite);
}

// Unlike CopyTo, this includes forceSkipContainer, autoOpen and its delay, and leaves out the four
// argument lists.
void RewardSetData::Describe(TypeDescription<RewardSetData> type) {
    using Self = RewardSetData;
    type.Fields<&Self::containerClosedSprite, &Self::containerOpenSprite, &Self::containerOpenAnchorMin,
                &Self::containerOpenAnchorMax, &Self::alwaysUseContainer, &Self::forceSkipContainer,
                &Self::containerScreenTitleTextKey, &Self::containerScreenSubtitleTextKey,
                &Self::rewardsScreenTitleTextKey, &Self::rewardsScreenSubtitleTextKey, &Self::vfxOverride,
                &Self::customVfxPlacement, &Self::customVfxTemplate, &Self::customVfxPoolingId,
                &Self::customContainerTemplate, &Self::customContainerPoolingId, &Self::useContainerTween,
                &Self::containerTweenReferenceTransform, &Self::autoOpen, &Self::autoOpenDelaySeconds>();
}
DESCRIBED_TYPE(RewardSetData, "Norvex.CommonServices.Reward.Flow.RewardSetData")
DESCRIBED_ENUM(RewardSetData::VFXLevel, "Norvex.CommonServices.Reward.Flow.RewardSetData.VFXLevel",
               {"None", RewardSetData::VFXLevel::None}, {"Tiny", RewardSetData::VFXLevel::Tiny},
               {"Small", RewardSetData::VFXLevel::Small}, {"Medium", RewardSetData::VFXLevel::Medium},
               {"Large", RewardSetData::VFXLevel::Large}, {"Sale", RewardSetData::VFXLevel::Sale},
               {"SingleReward", RewardSetData::VFXLevel::SingleReward}, {"Custom", RewardSetData::VFXLevel::Custom})
DESCRIBED_ENUM(RewardSetData::VFXPlacement, "Norvex.CommonServices.Reward.Flow.RewardSetData.VFXPlacement",
               {"Foreground", RewardSetData::VFXPlacement::Foreground},
               {"Middleground", RewardSetData::VFXPlacement::Middleground},
               {"Background", RewardSetData::VFXPlacement::Background})

void AbstractRewardSetContainer::Describe(TypeDescription<AbstractRewardSetContainer> type) { type.Base<Component>(); }
DESCRIBED_TYPE(AbstractRewardSetContainer, "Norvex.CommonServices.Reward.Flow.AbstractRewardSetContainer")

}
