#pragma once

#include "Game/UI/Lists/ScrollObject.h"

#include "Engine/Rewards/RewardModel.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class MinorRewardFlowContainer;

// One spot in the list of a stamp card. The spot of the grand prize is not in the list.
struct StampCardEventScrollObjectData final : ScrollObjectData {
    using ScrollObjectData::ScrollObjectData;

    // Counts from 1.
    int32_t Index = 0;
    bool Completed = false;
    // Whether the next win stamps this spot.
    bool Current = false;
    bool IsLast = false;
    bool IsFirst = false;
    std::optional<Norvex::RewardModel> Reward;
};

// Sets the look of a spot's number, in the list and on the grand prize.
class StampCardSpotNumber {
public:
    static constexpr Color currentSlotColor{0x9A / 255.f, 0x01 / 255.f, 0xDF / 255.f};

    void Mark(Label &label, Material *currentSlotFontMaterial, bool isCurrent);

private:
    // The label's original material.
    Ref<Material> usualMaterial;
};

// The view of a spot: round, or a star if it carries a reward. Trails lead on to its neighbours.
class StampCardEventScrollObject final : public ScrollObjectV2 {
public:
    // Each status is also the index of its sprite.
    enum SlotStatus : int32_t { SLOT_OFF, SLOT_ON, SLOT_STAMPED };

    int32_t SlotIndex() const { return slotIndex; }

    // Ignores any item that isn't a StampCardEventScrollObjectData.
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void TurnCurrent();
    void MarkPreviousCompleted();
    void MarkCompleted();
    // Shows the reward that the player has got for this stamp, if any.
    void TryPlayMinorRewardAnimation();

    static void Describe(TypeDescription<StampCardEventScrollObject> type);

protected:
    void OnCreated() override;

private:
    void SetSpotSprite(SlotStatus status);
    void SetUpText(const StampCardEventScrollObjectData &data);
    void SetTrail(const StampCardEventScrollObjectData &data);

    std::vector<Ref<Sprite>> circleSprites;
    std::vector<Ref<Sprite>> starSprites;
    Ref<Label> slotIndexText;
    // Trails to the next spot, to the previous one, and, for the last spot, to the grand prize.
    Ref<Image> trail;
    Ref<Image> trailLeft;
    Ref<Image> lastTrail;
    Ref<Image> stampSpot;
    Ref<MinorRewardFlowContainer> minorRewardFlow;
    Ref<Material> currentSlotFontMaterial;

    StampCardSpotNumber number;
    Color trailColor;
    int32_t slotIndex = 0;
    std::optional<Norvex::RewardModel> reward;
};

}
