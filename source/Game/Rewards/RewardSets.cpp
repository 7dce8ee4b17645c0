/*
 * Applies a chest's own pictures to sprites and images, and supplies the presentation that
 * purchases share. The setters pass the chest's sprite and the caller's default on to
 * RewardSetData, which does the actual work.
 */
#include "Game/Rewards/RewardSets.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace Tarrowby {

using Norvex::RewardSetData;

// Changes the caller's sprite reference, while the two functions below work on an Image.
void IContainerTrackerRewardSetData::ContainerData::SetOpenSprite(Ref<Sprite> &sprite,
                                                                  Ref<Sprite> defaultSprite) const {
    RewardSetData::SetSprite(sprite, defaultSprite, containerOpenSprite);
}

void IContainerTrackerRewardSetData::ContainerData::SetOpenContainerImage(Image &image,
                                                                          Ref<Sprite> defaultSprite) const {
    RewardSetData::SetImage(image, defaultSprite, containerOpenSprite);
}

void IContainerTrackerRewardSetData::ContainerData::SetClosedContainerImage(Image &image,
                                                                            Ref<Sprite> defaultSprite) const {
    RewardSetData::SetImage(image, defaultSprite, containerClosedSprite);
}

static constinit ProcessWide<std::shared_ptr<RewardSetData>> purchaseRewardSet;

// Created at the first call and then kept for the process. Callers get the same mutable object, so
// a change made through one pointer shows up in all later purchases.
std::shared_ptr<RewardSetData> RewardSetDataUtils::DefaultPurchaseRewardSetData() {
    std::shared_ptr<RewardSetData> &data = purchaseRewardSet.Get();
    if (!data) {
        data = std::make_shared<RewardSetData>();
        data->containerScreenTitleTextKey = "sc_Thanks";
        data->vfxOverride = RewardSetData::VFXLevel::Sale;
    }
    return data;
}

void IContainerTrackerRewardSetData::ContainerData::Describe(TypeDescription<ContainerData> type) {
    type.Fields<&ContainerData::containerClosedSprite, &ContainerData::containerOpenSprite,
                &ContainerData::containerOpenAnchorMin, &ContainerData::containerOpenAnchorMax>();
}

// Progress is not among the described fields, so it stays 0 until SetProgress is called.
void ContainerTrackerRewardSetData::Describe(TypeDescription<ContainerTrackerRewardSetData> type) {
    type.Base<RewardSetData>().Fields<&ContainerTrackerRewardSetData::containerData>();
}
DESCRIBED_TYPE(ContainerTrackerRewardSetData, "Tarrowby.ContainerTrackerRewardSetData")

}
