#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Target.h"

#include <map>

namespace Norvex {

struct RewardConstants {
    // How the player gets the rewards: bought, free or as a gift.
    struct Context {
        static constexpr std::string_view PURCHASE = "Purchase";
        static constexpr std::string_view FREE = "Free";
        static constexpr std::string_view GIFT = "Gift";
    };
};

// The origin of a reward, such as a live event, for analytics and the reward popups. A source may be destroyed after
// granting: to remember it, use a KeptRewardSource.
class IRewardSource {
public:
    // Tells which payout table is paying, and which rewards were replaced by others.
    class OptSourceData {
    public:
        struct PayoutKeyData {
            std::string PayoutTableKey;
            // A random number for this payout, since one payout table can pay several times.
            int32_t UniqueId = 0;
        };

        // Forgets the fallbacks and payout keys, and with clearContext the context.
        void Reset(bool clearContext);

        // Called when a payout table begins and ends its payment. Tables can be nested.
        void PushPayoutKey(std::string payoutKey);
        void PopPayoutKey();
        // Returns the innermost payout table that is paying, or null.
        const PayoutKeyData *CurrentPayoutKey() const;
        bool HasPayoutKey(std::string_view payoutKey) const;

        void AddFallback(const std::string &rewardKey, RewardModel originalReward);
        // Returns the rewards that couldn't be granted and were replaced by the one with this key; null if there are
        // none. The list grows until the next Reset.
        std::shared_ptr<const RewardModels> GetFallbacks(const std::string &rewardKey) const;

        // Chooses the list of substitutes for rewards that can't be granted; empty for the default one.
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

    OptSourceData &SourceData() { return OptionalSourceData ? *OptionalSourceData : OptionalSourceData.emplace(); }

    std::optional<OptSourceData> OptionalSourceData;

private:
    friend class KeptRewardSource;

    Target sourceLife;
};

// A copy of a source's data at the time of granting, which may outlive the source.
class KeptRewardSource {
public:
    KeptRewardSource(IRewardSource *source = nullptr);

    // Whether there was a source, even if it doesn't exist any more.
    bool IsPresent() const { return Class != nullptr; }
    // Null if the source doesn't exist any more.
    IRewardSource *Get() const { return source.Get(); }
    // Whether both have the same id, or are the same object. A missing source equals no other.
    static bool SourcesAreEqual(const KeptRewardSource &a, const KeptRewardSource &b);

    std::optional<std::string> Id;
    std::optional<std::string> DisplayName;
    std::string Context;
    const Type *Class = nullptr;

private:
    Ref<IRewardSource> source;
};

}
