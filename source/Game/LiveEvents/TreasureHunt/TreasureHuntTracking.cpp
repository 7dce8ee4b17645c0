/*
 * Turns the state of a hunt model into the ids, percentages and counts that the event tracking
 * base class asks for. Overrides that need the hunt cast the generic model through AsHunt() and
 * fall back to a fixed text or number if it is of another type. Nothing is stored here, so the
 * answers follow the model as it is at the time of the call.
 */
#include "Game/EventKit/Gem/GemTrackingComponent.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// Reports the older of the two treasure hunts to analytics, with the chest that the player is at.
class TreasureHuntTracking final : public GemTrackingComponent {
public:
    static constexpr std::string_view EventId = "TreasureHunt";

    std::string GetEventId(IEventModel &) const override { return std::string(EventId); }
    std::string GetSubEventId(IEventModel &model) const override {
        const auto *hunt = AsHunt(model);
        if (!hunt)
            return "Error getting TreasureHunt SubEventID";
        // Once the event has started, the id names the chest: tier index 2 gives
        // "TreasureHunt_Chest2".
        return hunt->GetMostRecentDataOrDefault().hasStartedEvent
                   ? GetEventId(model) + "_" + GetCurrentMilestoneFormatted(hunt)
                   : "TreasureHunt_MainProgress";
    }
    std::string GetCurrentMilestoneFormatted(const TreasureHuntGEMModel *hunt) const {
        return hunt ? "Chest" + ToText(hunt->CurrentTierIndex()) : "Error getting CurrentMilestoneFormatted";
    }
    int32_t GetCompletionRate(IEventModel &model) const override {
        const auto *hunt = AsHunt(model);
        const auto last = hunt ? hunt->SequentialRewards()->GetLastRewardTier() : nullptr;
        // The target of the last reward tier stands for 100 percent. Without a hunt or a last tier
        // it stays 0, which skips the division below.
        const int32_t target = last ? last->InternalTargetScoreRaw() : 0;
        // With 7 of 20 levels cleared this gives 35. Levels beyond the last target are capped at
        // 100.
        return target > 0 ? std::min(100, Math::RoundToInt(float(hunt->TotalLevelsCleared()) / float(target) * 100))
                          : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        const auto *hunt = AsHunt(model);
        return hunt ? hunt->CurrentChestLevelsCleared() : 0;
    }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *hunt = AsHunt(model);
        const int32_t tier = hunt ? hunt->CurrentTierIndex() : 0;
        // With 4 pips of 3 levels each, the current chest requires 12 levels.
        return hunt ? hunt->NumOfPipsAtTier(tier) * hunt->NumOfLevelsPerPipAtTier(tier) : 0;
    }
    int32_t GetRoundsSinceStart(IEventModel &model) const override {
        const auto *hunt = AsHunt(model);
        return hunt ? hunt->GetCurrentLevel() - hunt->StartingLevel() : -1;
    }

    static void Describe(TypeDescription<TreasureHuntTracking> type) { type.Base<GemTrackingComponent>(); }

private:
    static const TreasureHuntGEMModel *AsHunt(const IEventModel &model) {
        // The pointer form of the cast yields null for another model type instead of throwing, and
        // the callers test for that.
        return dynamic_cast<const TreasureHuntGEMModel *>(&model);
    }
};
DESCRIBED_TYPE(TreasureHuntTracking, "Tarrowby.TreasureHuntTracking")

}
