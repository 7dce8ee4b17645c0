#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

namespace Norvex {
class IEventModel;
}

// Rewards that are moves in a live event.
namespace Tarrowby {

class IBaseQuestModel;

// For one kind of event. A model is granted as its bare quantity.
class EventBoundReward : public ClientRewardStrategy {
public:
    using ClientRewardStrategy::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<EventBoundReward> type);

protected:
    // May be none.
    virtual Norvex::IEventModel *FindEvent() const = 0;
    // A grant with the event as its source, which announces itself.
    bool ApplyQuantity(int32_t count, Norvex::RewardModels &fallbackList) override;
};

// It can be had while its event is active and has not come to its end. Else it is handed back for its substitute.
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

// Adds to the counter of a quest that is named like its key: of the quest that a model's data names, or of the one
// that is the source of a bare quantity.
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
