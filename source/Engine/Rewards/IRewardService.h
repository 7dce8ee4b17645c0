#pragma once

#include "Engine/Rewards/RewardStrategy.h"

namespace Norvex {

// What is given in place of a reward that cannot be granted.
struct ToRewardInfo {
    Ref<RewardStrategy> toReward;
    // Of the quantity, rounded up and at least 1. One of 0 or less leaves the quantity as it is.
    float ratio = 1;

    static void Describe(TypeDescription<ToRewardInfo> type);
};

// Gives the player what he has earned, through one strategy for each reward key.
//
//     ServiceRef<IRewardService>()->Apply("SmallChest", 1, &source);
//
// A context chooses among the fallbacks of a key; an empty one stands for "Default".
class IRewardService {
public:
    using Strategy = std::shared_ptr<IRewardStrategy>;
    using Predicate = std::function<bool(IRewardStrategy &strategy)>;
    static constexpr int32_t UNSEEDED = -1;

    virtual ~IRewardService() = default;

    // A key that is taken keeps its strategy.
    virtual void Add(const std::string &key, Strategy strategy) = 0;
    void Add(const Strategy &strategy) { Add(strategy ? strategy->Key() : "", strategy); }
    // A second key for the strategy of the target.
    virtual void Add(const std::string &key, const std::string &target) = 0;
    virtual void Replace(const std::string &key, Strategy strategy) = 0;
    virtual void ReplaceFallback(const std::string &fromKey, const std::vector<ToRewardInfo> &toRewards,
                                 const std::string &context = {}) = 0;

    // For an unknown key the last resort, or none; with validation the substitute of what cannot be had now. It is good
    // until its key is replaced.
    virtual IRewardStrategy *GetReward(const std::string &key, bool doValidation = false,
                                       const std::string &context = {}) = 0;
    // One of another class is a CastError.
    template <typename T>
    T *GetReward(const std::string &key, bool doValidation = false, const std::string &context = {}) {
        return As<T>(GetReward(key, doValidation, context));
    }
    // One for each key, in the order of adding.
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

    // The source may be none. With a seed of 0 or more, what is drawn by chance is the same every time, and other draws
    // are not disturbed.
    virtual void Apply(const std::string &key, int32_t count, IRewardSource *source, int32_t seed = UNSEEDED) = 0;
    virtual void Apply(IRewardStrategy *strategy, int32_t count, IRewardSource *source, int32_t seed = UNSEEDED) = 0;
    virtual void Apply(const RewardModel &reward, IRewardSource *source, int32_t seed = UNSEEDED) = 0;
    // Each on its own: one that throws is logged, and takes nothing of the others along.
    virtual void ApplyAll(const RewardModels &rewards, IRewardSource *source, int32_t seed = UNSEEDED) = 0;
    // What would be granted, or none.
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
