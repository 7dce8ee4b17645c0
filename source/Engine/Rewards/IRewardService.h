#pragma once

#include "Engine/Rewards/RewardStrategy.h"

namespace Norvex {

// A substitute for a reward that cannot be granted.
struct ToRewardInfo {
    Ref<RewardStrategy> toReward;
    // Multiplies the quantity, which is rounded up and at least 1. A ratio of 0 or less leaves it unchanged.
    float ratio = 1;

    static void Describe(TypeDescription<ToRewardInfo> type);
};

// Grants rewards to the player. Each reward key has a strategy that does this.
//
//     ServiceRef<IRewardService>()->Apply("SmallChest", 1, &source);
//
// A reward that can't be granted may be replaced by a substitute. A key can have several lists of these: `context`
// names one, and empty means "Default".
class IRewardService {
public:
    using Strategy = std::shared_ptr<IRewardStrategy>;
    using Predicate = std::function<bool(IRewardStrategy &strategy)>;
    static constexpr int32_t UNSEEDED = -1;

    virtual ~IRewardService() = default;

    // Ignored if the key has a strategy already.
    virtual void Add(const std::string &key, Strategy strategy) = 0;
    void Add(const Strategy &strategy) { Add(strategy ? strategy->Key() : "", strategy); }
    // Lets the key use the same strategy as the key `target`.
    virtual void Add(const std::string &key, const std::string &target) = 0;
    virtual void Replace(const std::string &key, Strategy strategy) = 0;
    virtual void ReplaceFallback(const std::string &fromKey, const std::vector<ToRewardInfo> &toRewards,
                                 const std::string &context = {}) = 0;

    // Returns the key's strategy, or for an unknown key the fallback strategy, which may be null. With doValidation, a
    // reward that isn't available now is replaced by its substitute. The pointer is valid until its key gets another
    // strategy.
    virtual IRewardStrategy *GetReward(const std::string &key, bool doValidation = false,
                                       const std::string &context = {}) = 0;
    // Returns the reward's strategy as a T. Throws a CastError if it has another class.
    template <typename T>
    T *GetReward(const std::string &key, bool doValidation = false, const std::string &context = {}) {
        return As<T>(GetReward(key, doValidation, context));
    }
    // Returns the strategy of each reward key, in the order in which the keys were added.
    virtual std::vector<IRewardStrategy *> GetRewards(const Predicate &predicate = {}, bool doValidation = false,
                                                      const std::string &context = {}) = 0;
    template <typename T>
    std::vector<T *> GetRewards(const std::function<bool(T &strategy)> &predicate = {}, bool doValidation = false,
                                const std::string &context = {}) {
        const auto isWanted = [&](IRewardStrategy &strategy) {
            T *typed = dynamic_cast<T *>(&strategy);
            return typed && (!predicate || predicate(*typed));
        };
        std::vector<T *> found;
        for (IRewardStrategy *strategy : GetRewards(isWanted, doValidation, context))
            found.push_back(As<T>(strategy));
        return found;
    }

    // Grants a reward. The source may be null. With a seed of 0 or more, random rewards depend only on the seed, and
    // other random draws are not affected.
    virtual void Apply(const std::string &key, int32_t count, IRewardSource *source, int32_t seed = UNSEEDED) = 0;
    virtual void Apply(IRewardStrategy *strategy, int32_t count, IRewardSource *source, int32_t seed = UNSEEDED) = 0;
    virtual void Apply(const RewardModel &reward, IRewardSource *source, int32_t seed = UNSEEDED) = 0;
    // Grants the rewards one by one: an error is logged, and doesn't stop the others.
    virtual void ApplyAll(const RewardModels &rewards, IRewardSource *source, int32_t seed = UNSEEDED) = 0;
    // Returns the reward that would be granted, or null.
    virtual std::shared_ptr<RewardModel> Generate(const std::string &key, int32_t count, bool doValidation = false,
                                                  const std::string &context = {}) = 0;

private:
    template <typename T>
    static T *As(IRewardStrategy *strategy) {
        T *typed = dynamic_cast<T *>(strategy);
        if (strategy && !typed)
            throw CastError(Type::OfObject(*strategy).FullName() + " is no " + Type::Of<T>().FullName());
        return typed;
    }
};

}
