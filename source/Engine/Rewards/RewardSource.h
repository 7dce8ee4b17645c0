#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Target.h"

#include <map>

namespace Norvex {

struct RewardConstants {
    // On which terms a source gives.
    struct Context {
        static constexpr std::string_view PURCHASE = "Purchase";
        static constexpr std::string_view FREE = "Free";
        static constexpr std::string_view GIFT = "Gift";
    };
};

// Who gives a reward, as analytics and the reward popups are told. It need only live while it grants: whoever remembers
// one holds a KeptRewardSource.
class IRewardSource {
public:
    // What the reward service and the payout tables note while they grant.
    class OptSourceData {
    public:
        struct PayoutKeyData {
            std::string PayoutTableKey;
            // Tells two drawings of one table apart.
            int32_t UniqueId = 0;
        };

        // Forgets the fallbacks and the payout keys.
        void Reset(bool clearContext);

        // The tables that are paying, one within the other.
        void PushPayoutKey(std::string payoutKey);
        void PopPayoutKey();
        // The innermost, or none.
        const PayoutKeyData *CurrentPayoutKey() const;
        bool HasPayoutKey(std::string_view payoutKey) const;

        void AddFallback(const std::string &rewardKey, RewardModel originalReward);
        // What rewards of this key were given in place of, or none. The list grows until the next Reset.
        std::shared_ptr<const RewardModels> GetFallbacks(const std::string &rewardKey) const;

        // Which substitutes are given for what cannot be granted; empty for the default ones.
        std::string context;

    private:
        std::map<std::string, std::shared_ptr<RewardModels>> fallbackMap;
        std::vector<PayoutKeyData> payoutKeyStack;
    };

    virtual ~IRewardSource();

    virtual std::optional<std::string> Id() const = 0;
    virtual std::optional<std::string> DisplayName() const = 0;
    // One of RewardConstants::Context, or empty.
    virtual std::string Context() const = 0;

    // Made where there is none yet.
    OptSourceData &SourceData() { return OptionalSourceData ? *OptionalSourceData : OptionalSourceData.emplace(); }

    std::optional<OptSourceData> OptionalSourceData;

private:
    friend class KeptRewardSource;

    Target sourceLife;
};

// A source as it was when it granted, for those who may outlive it.
class KeptRewardSource {
public:
    KeptRewardSource(IRewardSource *source = nullptr);

    // Whether there was a source, also if it has ended.
    bool IsPresent() const { return Class != nullptr; }
    // None once it has ended.
    IRewardSource *Get() const { return source.Get(); }
    // The same id, or the same object. A missing source is like no other.
    static bool SourcesAreEqual(const KeptRewardSource &a, const KeptRewardSource &b);

    std::optional<std::string> Id;
    std::optional<std::string> DisplayName;
    std::string Context;
    const Type *Class = nullptr;

private:
    Ref<IRewardSource> source;
};

}
