#pragma once

#include "Engine/Rewards/RewardSetData.h"

// The game's own ways to present a set of rewards.
namespace Tarrowby {

// The chests that a RewardContainerTracker shows in a popup. Implemented by the popup's RewardSetData.
class IContainerTrackerRewardSetData {
public:
    // The pictures of one chest. Without them the usual chest is shown.
    struct ContainerData {
        void SetOpenSprite(Ref<Sprite> &sprite, Ref<Sprite> defaultSprite) const;
        void SetOpenContainerImage(Image &image, Ref<Sprite> defaultSprite) const;
        void SetClosedContainerImage(Image &image, Ref<Sprite> defaultSprite) const;
        static void Describe(TypeDescription<ContainerData> type);

        Ref<Sprite> containerClosedSprite;
        Ref<Sprite> containerOpenSprite;
        Vector2 containerOpenAnchorMin = Norvex::RewardSetData::DefaultAnchorMin;
        Vector2 containerOpenAnchorMax = Norvex::RewardSetData::DefaultAnchorMax;
    };

    virtual ~IContainerTrackerRewardSetData() = default;
    virtual const std::vector<ContainerData> &RewardContainerData() const = 0;
    // The number of chests that were opened before this one.
    virtual int32_t Progress() const = 0;
};

class ContainerTrackerRewardSetData final : public Norvex::RewardSetData, public IContainerTrackerRewardSetData {
public:
    const std::vector<ContainerData> &RewardContainerData() const override { return containerData; }
    void SetRewardContainerData(std::vector<ContainerData> data) { containerData = std::move(data); }
    int32_t Progress() const override { return progress; }
    void SetProgress(int32_t value) { progress = value; }

    static void Describe(TypeDescription<ContainerTrackerRewardSetData> type);

private:
    int32_t progress = 0;
    std::vector<ContainerData> containerData;
};

struct RewardSetDataUtils {
    // The way in which purchases are presented. All purchases share this object.
    static std::shared_ptr<Norvex::RewardSetData> DefaultPurchaseRewardSetData();
};

}
