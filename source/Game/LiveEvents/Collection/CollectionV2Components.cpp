/*
 * Supplies the validation and the analytics of collection events. The validator accepts an event
 * only if its data can be read and it has the score that the collection counts by. The tracking
 * component holds no state: each value is read from the model at the time of the call, after a
 * cast to the collection model, and a model of another kind yields a neutral value. Reports on
 * filled tiers are built separately from those on the current tier, but share the same form of id.
 */
#include "Game/EventKit/Gem/GemTrackingComponent.h"
#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/EventKit/Gem/TBGemModelManager.h"
#include "Game/LiveEvents/Collection/CollectionV2GemModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

// The components of a collection event besides its model.
namespace Tarrowby {

using namespace Norvex;

// Rejects events whose data can't be read, or that don't count pieces.
class CollectionV2GemUserEventScriptableValidator final : public GemUserEventScriptableDataValidator {
public:
    bool IsDataValid(const IGemModel::UserEvent &event) override {
        if (!event)
            return false;
        // The results of GetData are thrown away, since the calls are made only to see whether
        // they throw. One unreadable reward is enough to reject the whole event. An event without
        // Event or Rewards skips the checks concerned and isn't rejected for that.
        try {
            if (event->Event) {
                event->Event->GetData<CollectionV2Data>();
                if (event->Event->Rewards)
                    for (const auto &[id, reward] : *event->Event->Rewards)
                        reward.GetData<CollectionV2RewardData>();
            }
        } catch (const std::exception &) {
            CaughtExceptionLogger::Error<CollectionV2GemUserEventScriptableValidator>();
            return false;
        }
        // Scores can be missing altogether, so it is tested before the lookup.
        return event->Scores && event->Scores->Find(CollectionV2GemModel::SCORE_NAME);
    }

    static void Describe(TypeDescription<CollectionV2GemUserEventScriptableValidator> type) {
        type.Base<GemUserEventScriptableDataValidator>();
    }
};
DESCRIBED_TYPE(CollectionV2GemUserEventScriptableValidator, "Tarrowby.CollectionV2GemUserEventScriptableValidator")

// Reports to analytics the current tier, and also each tier that a level has filled.
class CollectionV2TrackingComponent final : public GemTrackingComponent {
public:
    static constexpr std::string_view EventId = "CollectionV2";

    std::string GetEventId(IEventModel &) const override { return std::string(EventId); }
    std::string GetSubEventId(IEventModel &model) const override {
        const auto *collection = AsCollection(model);
        const auto tier = collection ? collection->GemEventSequentialRewards().CurrentRewardTier : nullptr;
        // Without a collection or a current tier, the id is built with tier 0, the same number as
        // for the first tier.
        return SubEventIdOf(model, tier ? tier->TierIndex : 0);
    }
    int32_t GetCompletionRate(IEventModel &model) const override {
        const auto *collection = AsCollection(model);
        // The progress is a fraction of 1, so 0.456 is reported as 46.
        return collection
                   ? Math::RoundToInt(collection->GemEventSequentialRewards().CurrentRewardProgressPercentage() * 100)
                   : 0;
    }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *collection = AsCollection(model);
        return collection ? collection->Amount() : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        const auto *collection = AsCollection(model);
        // An empty value means that there is no collection, which keeps this case apart from a
        // collection with a count of 0.
        return collection ? std::optional(collection->GetCount(true)) : std::nullopt;
    }
    int32_t GetRoundsSinceStart(IEventModel &model) const override {
        const auto *collection = AsCollection(model);
        // The value -1 stands for a missing start both in the model and in the result, so the
        // rounds are only asked for once a starting round is set.
        return collection && collection->StartingRound() != -1 ? collection->RoundsSinceStart() : -1;
    }

    static void Describe(TypeDescription<CollectionV2TrackingComponent> type) { type.Base<GemTrackingComponent>(); }

protected:
    std::string GetScoreType(IEventModel &model) const override {
        const auto *collection = AsCollection(model);
        // For example, an object type "Cube" with the variant "GreenVariant" gives
        // "Cube_GreenVariant".
        return collection ? collection->ObjectType() + "_" + collection->Variant() : "";
    }

    void TryDispatchPreviousTierCompleted(IEventModel &model) override {
        const auto *collection = AsCollection(model);
        if (!collection || !collection->LastCollectedStuff().HasRewardsToBeCollected)
            return;
        for (const CollectionV2CollectedStuffTierInfo &tier :
             collection->LastCollectedStuff().CollectedStuffTierInfos) {
            // Only tiers that the last level has filled are reported, and only until their reward is claimed.
            if (tier.WasFull || !tier.HasReachedTargetScore() ||
                GemUtil::AreRewardsClaimed(*collection->GemUserEvent(), tier.TierRewardId))
                continue;
            // The event is filled by hand because GetSubEventId, GetCompletionRate and the
            // quantity getters describe the current tier, whereas this one has been filled
            // already. A level that fills two tiers sends two events, each with its own tier index
            // in the id.
            GemUpdateEvent event;
            event.EventId = EventId;
            event.SubEventId = SubEventIdOf(model, tier.TierIndex);
            event.CompletionRate = 100;
            event.StartDate = GetStartDate(model);
            event.EndDate = GetEndDate(model);
            event.ScoreType = GetScoreType(model);
            event.RoundsSinceStart = GetRoundsSinceStart(model);
            // Both quantities are the tier's target, even if the level brought more: a target of
            // 20 passed with 23 pieces is reported as 20 of 20.
            event.TaskRequiredQuantity = event.TaskCurrentQuantity = tier.TierTargetValue;
            Services::Event()->Dispatch(event);
        }
    }

private:
    static const CollectionV2GemModel *AsCollection(const IEventModel &model) {
        return dynamic_cast<const CollectionV2GemModel *>(&model);
    }
    std::string SubEventIdOf(IEventModel &model, int32_t tier) const {
        // Tier 2 gives an id that starts with "CollectionV2_", goes on with the start date and
        // ends in "_r0_m2". The tier counts from 0 here, unlike the number in the popup's rows.
        return Format("{0}_{1}_r0_m{2}", EventId, GetStartDate(model), tier);
    }
};
DESCRIBED_TYPE(CollectionV2TrackingComponent, "Tarrowby.CollectionV2TrackingComponent")

}
