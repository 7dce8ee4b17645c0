#pragma once

#include "Game/UI/Lists/ScrollObject.h"

#include "Engine/Rewards/RewardModel.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class MinorRewardFlowContainer;

// A spot of a stamp card, for its list. The grand prize is not in it.
struct StampCardEventScrollObjectData final : ScrollObjectData {
    using ScrollObjectData::ScrollObjectData;

    // From 1 on.
    int32_t Index = 0;
    bool Completed = false;
    // The next win stamps it.
    bool Current = false;
    bool IsLast = false;
    bool IsFirst = false;
    std::optional<Norvex::RewardModel> Reward;
};

// How a spot's number looks, there and on the grand prize.
class StampCardSpotNumber {
public:
    // "#9A01DF"
    static constexpr Color currentSlotColor{0x9A / 255.f, 0x01 / 255.f, 0xDF / 255.f};

    void Mark(Label &label, Material *currentSlotFontMaterial, bool isCurrent);

private:
    // The label's own.
    Ref<Material> usualMaterial;
};

// Its view: a round spot, or a star where it carries a reward. Trails lead on to its neighbours.
class StampCardEventScrollObject final : public ScrollObjectV2 {
public:
    // Also the places of the sprites.
    enum SlotStatus : int32_t { SLOT_OFF, SLOT_ON, SLOT_STAMPED };

    int32_t SlotIndex() const { return slotIndex; }

    // Data of another kind is ignored.
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void TurnCurrent();
    void MarkPreviousCompleted();
    void MarkCompleted();
    // Shows what the spot has paid.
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
    // To the next spot, to the one before, and from the last one to the grand prize.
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
