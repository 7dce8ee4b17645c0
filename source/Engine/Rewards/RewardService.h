#pragma once

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Utilities/Randomizer.h"

namespace Norvex {

// Passes each reward to the strategy of its key, and finds substitutes for rewards that a strategy can't grant. Also
// has the random generator for all payout tables.
class RewardService final : public IRewardService {
public:
    static constexpr std::string_view DEFAULT_CONTEXT_TYPE = "Default";

    // The substitutes of one reward, in order of preference: the first available one is granted.
    struct FallbackInfo {
        using ToRewardInfo = Norvex::ToRewardInfo;
        struct FallbackContextInfo {
            std::string context;
            std::vector<ToRewardInfo> toRewards;
            static void Describe(TypeDescription<FallbackContextInfo> type);
        };

        bool IsValid() const { return fromReward && !defaultToRewards.empty(); }
        static void Describe(TypeDescription<FallbackInfo> type);

        Ref<RewardStrategy> fromReward;
        std::vector<FallbackContextInfo> contexts;
        std::vector<ToRewardInfo> defaultToRewards;
    };

    struct Config {
        // The strategy for unknown keys.
        Strategy fallback;
        std::vector<Strategy> strategies;
        std::vector<FallbackInfo> fallbacks;
    };

    // While this exists, random draws follow the seed; then the generator goes on as if there had been no seed. A
    // negative seed changes nothing. Scopes can be nested.
    class SeedScope {
    public:
        explicit SeedScope(int32_t seed);
        ~SeedScope();
        SeedScope(const SeedScope &) = delete;

    private:
        bool isSeeded;
        std::optional<RandomState> outerState;
    };

    RewardService(TypedLogger &logger, const Config &config);

    static Norvex::Randomizer &Randomizer();
    // Only one earlier state of the generator is remembered, so calls can't be nested: prefer a SeedScope.
    static void SetRandomSeed(int32_t seed);
    static void RestoreRandomState();

    using IRewardService::Add;
    using IRewardService::GetReward;
    using IRewardService::GetRewards;
    void Add(const std::string &key, Strategy strategy) override;
    void Add(const std::string &key, const std::string &target) override;
    void Replace(const std::string &key, Strategy strategy) override;
    void ReplaceFallback(const std::string &fromKey, const std::vector<ToRewardInfo> &toRewards,
                         const std::string &context = {}) override;
    IRewardStrategy *GetReward(const std::string &key, bool doValidation = false,
                               const std::string &context = {}) override;
    std::vector<IRewardStrategy *> GetRewards(const Predicate &predicate = {}, bool doValidation = false,
                                              const std::string &context = {}) override;
    void Apply(const std::string &key, int32_t count, IRewardSource *source, int32_t seed = UNSEEDED) override;
    void Apply(IRewardStrategy *strategy, int32_t count, IRewardSource *source, int32_t seed = UNSEEDED) override;
    void Apply(const RewardModel &reward, IRewardSource *source, int32_t seed = UNSEEDED) override;
    void ApplyAll(const RewardModels &rewards, IRewardSource *source, int32_t seed = UNSEEDED) override;
    std::shared_ptr<RewardModel> Generate(const std::string &key, int32_t count, bool doValidation = false,
                                          const std::string &context = {}) override;

    static void Describe(TypeDescription<RewardService> type);

private:
    struct Registration {
        std::string key;
        Strategy strategy;
    };
    struct Substitute : ToRewardInfo {
        // Keeps the strategy alive, even after its key was given another one.
        Strategy holder;
    };
    using Substitutes = std::map<std::string, std::vector<Substitute>, std::less<>>;

    bool MayRegister(const std::string &key, const Strategy &strategy);
    Registration *FindRegistration(const std::string &key);
    Strategy FindStrategy(const std::string &key);
    Strategy HolderOf(const IRewardStrategy *strategy) const;

    void AddFallbacks(const FallbackInfo &info);
    void CheckFallbacks(std::string_view context, const std::vector<ToRewardInfo> &toRewards);
    void StoreFallbacks(const std::string &fromKey, std::string_view context,
                        const std::vector<ToRewardInfo> &toRewards);
    IRewardStrategy *ValidateRewardStrategy(IRewardStrategy &strategy, bool doValidation, const std::string &context);
    std::optional<ToRewardInfo> EvaluateFallbackContext(const Substitutes &substitutes, const std::string &context,
                                                        bool useSystemFallback);
    std::shared_ptr<RewardModel> GetFallbackRewardModel(const RewardModel &original, const std::string &context,
                                                        bool useSystemFallback);

    void Grant(IRewardSource *source, int32_t seed, const std::function<void()> &apply);
    void HandleFallbackRewards(IRewardSource *source);
    void ApplyFallback(const RewardModel &original, const RewardModel &substitute, IRewardSource *source);

    TypedLogger &logger;
    Strategy fallback;
    std::vector<Registration> strategies;
    std::map<std::string, Substitutes> fallbackStrategies;
    // The rewards that strategies couldn't grant, until the service looks for substitutes.
    RewardModels unappliedFallbackRewards;
    // The keys of the rewards whose substitutes are being granted: several if a substitute needs a substitute itself.
    std::vector<std::string> substitutedKeys;
};

// Gives the service copies of the strategies, since strategies may keep state.
class RewardServiceInstaller final : public AbstractServiceInstaller<IRewardService, RewardService> {
public:
    static void Describe(TypeDescription<RewardServiceInstaller> type);

private:
    void SetConfigurationObject() override;

    Ref<RewardStrategy> fallback;
    std::vector<Ref<RewardStrategy>> strategies;
    std::vector<RewardService::FallbackInfo> fallbacks;
};

}
