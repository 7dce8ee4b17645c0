#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

namespace Norvex {
class IEventModel;
}

// Rewards that count as progress in a live event.
namespace Tarrowby {

class IBaseQuestModel;

// A reward for one kind of event. Only the quantity of its reward model is used.
class EventBoundReward : public ClientRewardStrategy {
public:
    using ClientRewardStrategy::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<EventBoundReward> type);

protected:
    // Returns the event that gets the reward, or null if there is none.
    virtual Norvex::IEventModel *FindEvent() const = 0;
    // Calls Apply with the event as the source. Returns false, so that the reward isn't announced a second time.
    bool ApplyQuantity(int32_t count, Norvex::RewardModels &fallbackList) override;
};

// A reward that can only be granted while its event is active and hasn't come to its end. Otherwise it goes into
// fallbackList, to be replaced.
class EventTokenReward : public EventBoundReward, public Norvex::IValidateable {
public:
    using EventBoundReward::Apply;
    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override;
    bool Validate(const std::string &context = {}) override;
    std::shared_ptr<Norvex::RewardModel> Generate(int32_t count, bool doValidation) override;

    static void Describe(TypeDescription<EventTokenReward> type);

protected:
    virtual void GiveTo(Norvex::IEventModel &event, int32_t count) const = 0;
};

// Adds to a quest's counter that has the reward's key as its name. The reward model's data names the quest. Without a
// model, the quest is the source of the reward.
class GenericQuestReward final : public ClientRewardStrategy {
public:
    static constexpr std::string_view RewardModelQuestIdKey = "targetQuestId";
    static constexpr std::string_view RewardModelQuestTypeKey = "targetQuestType";
    static constexpr std::string_view AllowInactiveQuestsIdKey = "allowInactive";

    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<GenericQuestReward> type);

private:
    bool ApplyQuantity(int32_t, Norvex::RewardModels &) override { return true; }
    static bool GetIsActiveOnly(const Norvex::RewardModel &model);
    static IBaseQuestModel *GetQuestModelFromTypeName(std::string_view questType, bool activeOnly);
    void TryApplyQuestStateReward(const Norvex::RewardModel &model, IBaseQuestModel *quest, bool activeOnly,
                                  std::string_view method, std::string_view keyValue) const;
    void AddToCounter(IBaseQuestModel &quest, int32_t count) const;
};

}
