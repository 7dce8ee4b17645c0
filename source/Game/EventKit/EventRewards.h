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

// Only shows the player that he is in.
class BakingOptInReward final : public EventBoundReward {
public:
    using EventBoundReward::Apply;
    // Nothing for any source but the challenge's own.
    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<BakingOptInReward> type);

private:
    Norvex::IEventModel *FindEvent() const override;
};

class BingoMarkerReward final : public EventBoundReward {
public:
    using EventBoundReward::Apply;
    // Nothing for any source but a challenge, which gets them.
    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<BingoMarkerReward> type);

private:
    Norvex::IEventModel *FindEvent() const override;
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

class BingoV2SpinTokenReward final : public EventTokenReward {
public:
    static void Describe(TypeDescription<BingoV2SpinTokenReward> type);

private:
    Norvex::IEventModel *FindEvent() const override;
    void GiveTo(Norvex::IEventModel &event, int32_t count) const override;
};

class HintWordGuessReward final : public EventTokenReward {
public:
    static void Describe(TypeDescription<HintWordGuessReward> type);

private:
    Norvex::IEventModel *FindEvent() const override;
    void GiveTo(Norvex::IEventModel &event, int32_t count) const override;
};

// The tickets go to the task that was last the source of some.
class ZozivAdUvuvireTicketReward final : public ClientRewardStrategy {
public:
    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<ZozivAdUvuvireTicketReward> type);

private:
    void KeepTask(Norvex::IRewardSource *source);
    bool ApplyQuantity(int32_t count, Norvex::RewardModels &fallbackList) override;

    Norvex::KeptRewardSource zauSubQuestModel;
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

// Grants what a dropped ball has won: an entry of a table in the configuration of its event.
class RewardTableLookUpReward final : public ClientRewardStrategy {
public:
    using ClientRewardStrategy::Apply;
    // Nothing where any link from the model to that entry is missing.
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<RewardTableLookUpReward> type);

private:
    bool ApplyQuantity(int32_t, Norvex::RewardModels &) override { return true; }
    Value FindWonReward(const Norvex::RewardModel &model) const;

    std::string RewardModelQuestIdKey = "targetQuestId";
    std::string RewardIndexKey = "rewardWon";
    std::string RewardTableIdKey = "rewardTableId";
    std::string MainQuestRewardTableId = "rewardTables";
    std::string RewardListId = "rewards";
    // The tasks whose rewards are being granted.
    std::vector<std::string> openTasks;
};

}
