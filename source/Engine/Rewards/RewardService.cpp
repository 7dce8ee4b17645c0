/*
 * Grants rewards through registered strategies and settles what those hand back. The Apply
 * overloads lead to Grant, which seeds the generator, runs the strategy and then grants
 * substitutes for whatever the strategy put into unappliedFallbackRewards. A substitute goes
 * through Apply again, so grants nest; seed scopes, the emptying of the pending list and the path
 * of substituted keys keep them apart and finite. GetReward, GetRewards and Generate use the same
 * lists of substitutes without granting. The random generator belongs to the process, not to one
 * service.
 */
#include "Engine/Rewards/RewardService.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Rewards/RewardPath.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"

#include <algorithm>
#include <cmath>

namespace Norvex {
namespace {

struct RewardDraws {
    Randomizer randomizer;
    // The state from before the last seeding, or empty if there is nothing to restore.
    std::optional<RandomState> cachedRandomState;
};
constinit ProcessWide<RewardDraws> rewardDraws;

// Only strategies that implement IValidateable can be unavailable. A null pointer counts as
// available, too, so callers have to check for it themselves.
bool IsAvailable(IRewardStrategy *strategy) {
    auto *validateable = dynamic_cast<IValidateable *>(strategy);
    return !validateable || validateable->Validate();
}

// Multiplies, and rounds up. Uses single precision, so that a tenth of 30 is 3, not 4.
int32_t SubstituteQuantity(int32_t quantity, float ratio) {
    // A ratio of zero or less keeps the quantity. Otherwise, 25 with a ratio of 0.1 gives 2.5,
    // which becomes 3.
    const double scaled = ratio > 0 ? double(std::ceil(ratio * float(quantity))) : quantity;
    // The result is at least 1, even for a quantity of 0. The cap comes before the cast, since
    // converting a larger double to int32_t is undefined.
    return scaled > 1 ? int32_t(std::min(scaled, double(INT32_MAX))) : 1;
}

}

// --- Random numbers ---

Randomizer &RewardService::Randomizer() { return rewardDraws.Get().randomizer; }

void RewardService::SetRandomSeed(int32_t seed) {
    if (seed < 0)
        return;
    // Saved before seeding, which overwrites the state. A second call without a restore would save
    // the seeded state and lose the original one.
    rewardDraws.Get().cachedRandomState = Randomizer().State();
    Randomizer().SetSeed(seed);
}

void RewardService::RestoreRandomState() {
    // The exchange empties the saved state, so another call without a new seed does nothing.
    if (const auto state = std::exchange(rewardDraws.Get().cachedRandomState, std::nullopt))
        Randomizer().SetState(*state);
}

// Remembers the enclosing scope's saved state before SetRandomSeed replaces it. If an outer scope
// saved state A and this one saves B, the destructor restores B and puts A back, so that the outer
// scope can still return to A.
RewardService::SeedScope::SeedScope(int32_t seed)
    : isSeeded(seed >= 0), outerState(rewardDraws.Get().cachedRandomState) {
    SetRandomSeed(seed);
}

RewardService::SeedScope::~SeedScope() {
    if (!isSeeded)
        return;
    RestoreRandomState();
    rewardDraws.Get().cachedRandomState = outerState;
}

// --- Strategies ---

RewardService::RewardService(TypedLogger &logger, const Config &config) : logger(logger), fallback(config.fallback) {
    // Strategies are added before the substitutes, because StoreFallbacks looks up the owner of
    // each substitute among the registered strategies.
    Randomizer().SetSeed(Randomizer::RandomSeed());
    for (const Strategy &strategy : config.strategies)
        Add(strategy);
    for (const FallbackInfo &info : config.fallbacks)
        AddFallbacks(info);
}

// The first strategy of a key wins; a second one is logged and dropped. Use Replace to exchange
// it.
void RewardService::Add(const std::string &key, Strategy strategy) {
    if (FindRegistration(key))
        logger.Error("Cannot add a strategy '{0}' because the key is already in use!", key);
    else if (MayRegister(key, strategy))
        strategies.push_back({key, std::move(strategy)});
}

// Makes the key an alias: both keys then share one strategy object and its state. If the target is
// unknown, the alias gets the fallback strategy.
void RewardService::Add(const std::string &key, const std::string &target) { Add(key, FindStrategy(target)); }

void RewardService::Replace(const std::string &key, Strategy strategy) {
    Registration *taken = FindRegistration(key);
    if (!taken)
        Add(key, std::move(strategy));
    else if (MayRegister(key, strategy))
        taken->strategy = std::move(strategy);
}

bool RewardService::MayRegister(const std::string &key, const Strategy &strategy) {
    if (!strategy)
        logger.Error("Cannot add a strategy '{0}' because it is missing!", key);
    else if (key.empty())
        logger.Error("Cannot add a strategy without a key!");
    return strategy && !key.empty();
}

// The pointer leads into the vector, so it is valid only until another strategy is added.
RewardService::Registration *RewardService::FindRegistration(const std::string &key) {
    const auto found = std::ranges::find(strategies, key, &Registration::key);
    return found == strategies.end() ? nullptr : &*found;
}

// Logs an unknown key and returns the fallback strategy, which may be null, so callers must check
// the result.
IRewardService::Strategy RewardService::FindStrategy(const std::string &key) {
    if (const Registration *found = FindRegistration(key))
        return found->strategy;
    logger.Error(key.empty() ? "Reward key is empty!"
                             : "Cannot get a strategy '" + key + "' because it does not exist!");
    if (!fallback)
        logger.Error("Fallback strategy is null because it was not defined!");
    return fallback;
}

// Finds the shared owner of a raw pointer. Returns null for a strategy that isn't registered, such
// as a fallback strategy that has no key here.
IRewardService::Strategy RewardService::HolderOf(const IRewardStrategy *strategy) const {
    for (const Registration &registration : strategies) {
        if (registration.strategy.get() == strategy)
            return registration.strategy;
    }
    return nullptr;
}

IRewardStrategy *RewardService::GetReward(const std::string &key, bool doValidation, const std::string &context) {
    const Registration *found = FindRegistration(key);
    // An unknown key gives the fallback strategy without validation.
    return found ? ValidateRewardStrategy(*found->strategy, doValidation, context) : FindStrategy(key).get();
}

std::vector<IRewardStrategy *> RewardService::GetRewards(const Predicate &predicate, bool doValidation,
                                                         const std::string &context) {
    std::vector<IRewardStrategy *> found;
    for (const auto &[key, strategy] : strategies) {
        // The predicate sees the registered strategy, not the substitute that may be returned in
        // its place. A strategy with several keys is returned once for each.
        if (!predicate || predicate(*strategy))
            found.push_back(ValidateRewardStrategy(*strategy, doValidation, context));
    }
    return found;
}

std::shared_ptr<RewardModel> RewardService::Generate(const std::string &key, int32_t count, bool doValidation,
                                                     const std::string &context) {
    const Strategy strategy = FindStrategy(key);
    if (!strategy)
        return nullptr;
    const std::shared_ptr<RewardModel> model = strategy->Generate(count, doValidation);
    // Substitutes are looked up by the requested key, even if the fallback strategy has stood in
    // for it.
    return model ? model : GetFallbackRewardModel({key, count}, context, true);
}

// --- Substitutes ---

void RewardService::AddFallbacks(const FallbackInfo &info) {
    if (!info.IsValid())
        return logger.Error("RewardService: Invalid fallback info!");
    const std::string &key = info.fromReward->Key();
    // The default list is required, since it also serves contexts that have no list of their own.
    // A faulty context below is skipped without affecting the others.
    CheckFallbacks(DEFAULT_CONTEXT_TYPE, info.defaultToRewards);
    StoreFallbacks(key, DEFAULT_CONTEXT_TYPE, info.defaultToRewards);
    for (const auto &[context, toRewards] : info.contexts) {
        if (context.empty()) {
            logger.Warn("Fallback context for reward '{0}' has empty context and will be skipped!", key);
        } else if (toRewards.empty()) {
            logger.Warn("Fallback context '{0}' for reward '{1}' has empty toRewards and will be skipped!", context,
                        key);
        } else {
            CheckFallbacks(context, toRewards);
            StoreFallbacks(key, context, toRewards);
        }
    }
}

// Reports substitutes that are null. Also reports a last substitute that isn't always available, since no other one
// follows it.
void RewardService::CheckFallbacks(std::string_view context, const std::vector<ToRewardInfo> &toRewards) {
    for (const ToRewardInfo &entry : toRewards) {
        if (!entry.toReward)
            logger.Error("RewardService: {0} contains a null reward!", context);
    }
    // The list must not be empty here, or back() would be undefined; AddFallbacks checks that
    // before each call.
    if (dynamic_cast<IValidateable *>(toRewards.back().toReward.Get()))
        logger.Error("RewardService: last reward in {0} is invalid!", context);
}

void RewardService::StoreFallbacks(const std::string &fromKey, std::string_view context,
                                   const std::vector<ToRewardInfo> &toRewards) {
    std::vector<Substitute> list;
    for (const ToRewardInfo &entry : toRewards)
        list.push_back({entry, HolderOf(entry.toReward.Get())});
    // Replaces the whole list of this context and leaves the reward's other contexts as they are.
    fallbackStrategies[fromKey][std::string(context)] = std::move(list);
}

void RewardService::ReplaceFallback(const std::string &fromKey, const std::vector<ToRewardInfo> &toRewards,
                                    const std::string &context) {
    const std::string_view name = context.empty() ? DEFAULT_CONTEXT_TYPE : context;
    // Stored under the strategy's own key, which can differ from fromKey if that is an alias.
    // ValidateRewardStrategy looks there.
    if (const Strategy from = toRewards.empty() ? nullptr : FindStrategy(fromKey))
        return StoreFallbacks(from->Key(), name, toRewards);
    logger.Error("Cannot replace fallback for '{0}' with context '{1}'; {2}", fromKey, name,
                 toRewards.empty() ? "invalid toRewardInfoObj" : "fromKey not found");
}

IRewardStrategy *RewardService::ValidateRewardStrategy(IRewardStrategy &strategy, bool doValidation,
                                                       const std::string &context) {
    if (!doValidation || IsAvailable(&strategy))
        return &strategy;
    // With the system fallback allowed, EvaluateFallbackContext always returns an entry, so it can
    // be dereferenced. The strategy in that entry may still be null.
    if (const auto found = fallbackStrategies.find(strategy.Key()); found != fallbackStrategies.end())
        return EvaluateFallbackContext(found->second, context, true)->toReward.Get();
    logger.Warn("Reward strategy '{0}' failed to find fallback!", strategy.Key());
    return fallback.get();
}

std::optional<ToRewardInfo> RewardService::EvaluateFallbackContext(const Substitutes &substitutes,
                                                                   const std::string &context, bool useSystemFallback) {
    const std::string_view chosen = substitutes.contains(context) ? context : DEFAULT_CONTEXT_TYPE;
    // Tries the context's own list first, then the default one. If the context has no list, both
    // names are the default, and the second pass only repeats the first.
    for (const std::string_view name : {chosen, DEFAULT_CONTEXT_TYPE}) {
        const auto list = substitutes.find(name);
        if (list == substitutes.end())
            continue;
        for (const ToRewardInfo &entry : list->second) {
            if (IsAvailable(entry.toReward.Get()))
                return entry;
        }
    }
    if (!useSystemFallback)
        return std::nullopt;
    logger.Error("Failed to find any fallback for context '{0}'; using system fallback", chosen);
    // An entry holds a RewardStrategy, so a fallback strategy of another class gives a null one
    // here.
    return ToRewardInfo{dynamic_cast<RewardStrategy *>(fallback.get())};
}

std::shared_ptr<RewardModel> RewardService::GetFallbackRewardModel(const RewardModel &original,
                                                                   const std::string &context, bool useSystemFallback) {
    const auto substitutes = fallbackStrategies.find(original.Key);
    // A reward without any registered substitutes gets none, even if useSystemFallback is set.
    if (substitutes == fallbackStrategies.end())
        return nullptr;
    const std::optional<ToRewardInfo> entry = EvaluateFallbackContext(substitutes->second, context, useSystemFallback);
    if (!entry)
        logger.Warn("Failed to find fallback for fromKey/context '{0}/{1}'!", original.Key, context);
    if (!entry || !entry->toReward)
        return nullptr;
    // Not validated again, since the entry was chosen with that in mind. The strategy may still
    // return null.
    return entry->toReward->Generate(SubstituteQuantity(original.Quantity, entry->ratio), false);
}

// --- Granting ---

void RewardService::Apply(const std::string &key, int32_t count, IRewardSource *source, int32_t seed) {
    Apply(FindStrategy(key).get(), count, source, seed);
}

void RewardService::Apply(IRewardStrategy *strategy, int32_t count, IRewardSource *source, int32_t seed) {
    // Keeps the strategy alive, since a handler of the grant's event may replace it.
    const Strategy holder = HolderOf(strategy);
    if (strategy)
        Grant(source, seed, [&] { strategy->Apply(count, source, unappliedFallbackRewards); });
}

void RewardService::Apply(const RewardModel &reward, IRewardSource *source, int32_t seed) {
    // Without a strategy nothing is granted; FindStrategy has already logged why.
    if (const Strategy strategy = FindStrategy(reward.Key))
        Grant(source, seed, [&] { strategy->Apply(reward, source, unappliedFallbackRewards); });
}

void RewardService::ApplyAll(const RewardModels &rewards, IRewardSource *source, int32_t seed) {
    // A copy, since granting may change the list.
    for (const RewardModel &reward : RewardModels(rewards)) {
        // Each reward is granted on its own, so that one failure doesn't cost the player the rest.
        try {
            // The seed is set anew for each reward, so with a seed every reward draws from the
            // start of the same sequence.
            Apply(reward, source, seed);
        } catch (...) {
            CaughtExceptionLogger::Error<RewardService>();
        }
        // Forgets which rewards were given as substitutes, so that the next one doesn't count as such. Not done while a
        // payout table is paying, since Reset would forget the table, too.
        if (source && source->OptionalSourceData && !source->OptionalSourceData->CurrentPayoutKey())
            source->OptionalSourceData->Reset(false);
    }
}

void RewardService::Grant(IRewardSource *source, int32_t seed, const std::function<void()> &apply) {
#ifdef DEVELOPMENT_BUILD
    // Reports a prize that is paid without PaidOnce, since another device of the player would pay it again.
    if (PaidOnce::PresentMark().empty() && Services::Client() && dynamic_cast<IEventModel *>(source))
        logger.Error("{0} pays a prize without a name", source->Id().value_or(""));
#endif
    // Lives through HandleFallbackRewards as well, so substitutes are granted before the generator
    // returns to its earlier state.
    const SeedScope seeded(seed);
    const size_t handedBackBefore = unappliedFallbackRewards.size();
    try {
        apply();
        HandleFallbackRewards(source);
    } catch (...) {
        // Drops what the failed grant handed back, so that a later grant doesn't pay substitutes
        // for it. The minimum matters if HandleFallbackRewards has already emptied the list: with
        // 2 entries before and 0 now, resizing to 2 would create blank rewards.
        unappliedFallbackRewards.resize(std::min(unappliedFallbackRewards.size(), handedBackBefore));
        throw;
    }
}

void RewardService::HandleFallbackRewards(IRewardSource *source) {
    std::vector<std::pair<RewardModel, std::shared_ptr<RewardModel>>> substituted;
    // Emptied before anything is granted, since each substitute runs through Grant and gets here
    // again, where it would find the same rewards.
    for (const RewardModel &original : std::exchange(unappliedFallbackRewards, {})) {
        // Without the system fallback, a reward that has no available substitute is dropped here.
        const auto substitute = GetFallbackRewardModel(original, source ? source->SourceData().context : "", false);
        if (!substitute)
            continue;
        substituted.emplace_back(original, substitute);
        if (source)
            source->SourceData().AddFallback(substitute->Key, original);
    }
    // Granted only after all originals were recorded with the source. If two rewards become the
    // same substitute, the first grant's event can already find both originals.
    for (const auto &[original, substitute] : substituted)
        ApplyFallback(original, *substitute, source);
}

void RewardService::ApplyFallback(const RewardModel &original, const RewardModel &substitute, IRewardSource *source) {
    // Stays on the path while the substitute is granted. If A is replaced by B and B by A, and
    // neither can be granted, the path grows to A, B, and the next attempt to replace A stops.
    const RewardPathStep step(substitutedKeys, original.Key);
    if (!step)
        return;
    Apply(substitute, source);
    logger.Info("Applying fallback reward '{0}' for unapplied reward '{1}'; original quantity: {2}, new quantity: {3}",
                substitute.Key, original.ToString(), original.Quantity, substitute.Quantity);
}

void RewardServiceInstaller::SetConfigurationObject() {
    // A missing asset stays null instead of being left out.
    const auto copyOf = [](const Ref<RewardStrategy> &asset) -> IRewardService::Strategy {
        return asset ? CopyOf(*asset) : nullptr;
    };
    const auto config = std::make_shared<RewardService::Config>();
    config->fallback = copyOf(fallback);
    std::ranges::transform(strategies, std::back_inserter(config->strategies), copyOf);
    config->fallbacks = fallbacks;
    Services().SetServiceConfigurationObject<IRewardService>(config);
}

void ToRewardInfo::Describe(TypeDescription<ToRewardInfo> type) {
    type.Fields<&ToRewardInfo::toReward, &ToRewardInfo::ratio>();
}
void RewardService::FallbackInfo::FallbackContextInfo::Describe(TypeDescription<FallbackContextInfo> type) {
    type.Fields<&FallbackContextInfo::context, &FallbackContextInfo::toRewards>();
}
void RewardService::FallbackInfo::Describe(TypeDescription<FallbackInfo> type) {
    type.Fields<&FallbackInfo::fromReward, &FallbackInfo::contexts, &FallbackInfo::defaultToRewards>();
}

void RewardService::Describe(TypeDescription<RewardService> type) {
    type.Interface<IRewardService>().Constructor<TypedLogger &, const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(RewardService, "Norvex.Service.Reward.RewardService")

void RewardServiceInstaller::Describe(TypeDescription<RewardServiceInstaller> type) {
    using Self = RewardServiceInstaller;
    // A new setting must be listed here and also passed on in SetConfigurationObject, or the
    // service won't receive it.
    type.Base<AssetInstaller>().Fields<&Self::fallback, &Self::strategies, &Self::fallbacks>();
}
DESCRIBED_TYPE(RewardServiceInstaller, "Norvex.RewardServiceInstaller")

}
