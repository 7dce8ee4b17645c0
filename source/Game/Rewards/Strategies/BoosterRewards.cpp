/*
 * Carries out grants of boosters, free time and moves, and finds their pictures. A grant from a
 * RewardModel is reduced to its quantity for boosters and time, and then runs through
 * ApplyQuantity and DispatchRewardGranted of the base class. TimedReward keeps the model's data
 * and the source's history in its own fields between these calls, so they must be set before the
 * base Apply runs. Moves skip the inventory and go straight to the level in progress.
 */
#include "Game/Rewards/Strategies/BoosterRewards.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Leagues/ILeagueFeatureModifiers.h"
#include "Game/Levels/IGameMoves.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/User.h"
#include "Game/RewardBoost/IBoostARewardManager.h"
#include "Game/Store/IPurchaseContext.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Tarrowby {

using namespace Norvex;

void GameplayReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    // The base class makes the announced model from the count by Generate, so listeners don't get
    // a copy of this model.
    Apply(model.Quantity, source, fallbackList);
}

WeakReference GameplayReward::GetAsset(std::string_view assetKey) const {
    const RewardAsset *other = FindAsset(newGameplayAssets, assetKey);
    // A picture for the new gameplay counts only if it is set. A missing or empty one falls back
    // to the ordinary picture.
    if (other && !other->Value.IsEmpty() && LevelUtil::IsInLevelNewGameplay())
        return other->Value;
    return PurchasableReward::GetAsset(assetKey);
}

ICurrency *BoosterReward::InventoryItem() const {
    return ServiceRef<BaseUser>()->GetComponent<Inventory>()->Boosters()[key];
}

void TimedReward::Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) {
    // Must come before the base call, since ApplyQuantity stores the history in the timebox. The
    // multiplied time is both granted and announced: 30 minutes with a multiplier of 1.5 give 45.
    sourceHistory = GetHistory(source);
    GameplayReward::Apply(GetModifiedTimeInMinutes(count), source, fallbackList);
}

void TimedReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    // Kept for ApplyQuantity and DispatchRewardGranted, which get no model from the call with a
    // count.
    rewardData = model.Data;
    Apply(model.Quantity, source, fallbackList);
}

bool TimedReward::ApplyQuantity(int32_t minutes, RewardModels &) {
    TimeboxEventConfig timebox;
    timebox.Id = key;
    // Converts minutes to seconds, so 30 become 1800. The product is 64 bits wide, because more
    // than 35,791,394 minutes would overflow 32 bits.
    timebox.Duration = 60 * int64_t(minutes);
    // A clone, so that the entries set below don't end up in rewardData, which is announced
    // afterwards. They replace entries of the same name in the clone.
    timebox.Data = rewardData ? Value(rewardData).Clone().AsDictionary() : Dictionary();
    timebox.Data.Set("history", sourceHistory);
    timebox.Data.Set("s", TimeFormat::NowCached());
    ServiceRef<ITimeboxService>()->AddEvent(timebox);
    return true;
}

// Gives the model the reward's data, too, which may hold a flag that keeps the reward from being shown.
void TimedReward::DispatchRewardGranted(std::shared_ptr<RewardModel> model, IRewardSource *source) {
    // Clears the field, so that a later Apply with only a count doesn't reuse this grant's data.
    // ApplyQuantity has read it by now.
    model->Data = Value(std::exchange(rewardData, nullptr)).Clone().AsDictionary();
    GameplayReward::DispatchRewardGranted(std::move(model), source);
}

int32_t TimedReward::MinLevel() const {
    // An override of zero or less counts as not set.
    const int32_t configured = Services::Config()->Get<SmallFeatureConfig>()->timedRewardUnlockLevelOverride;
    return configured > 0 ? configured : minLevel;
}

float TimedReward::AmountMultiplierModifiers() const {
    const ServiceRef<ILeagueTimedRewardFeatureModifier> league;
    return league ? league->Apply(AmountMutiplier) : AmountMutiplier;
}

int32_t TimedReward::GetModifiedTimeInMinutes(int32_t baseTime) const {
    // Drops the fraction, so 15 minutes times 1.5 give 22. The limits are compared as double
    // because float can't hold INT32_MAX exactly, and converting a number outside the range of
    // int32_t is undefined.
    return int32_t(std::clamp<double>(AmountMultiplierModifiers() * float(baseTime), INT32_MIN, INT32_MAX));
}

std::string TimedReward::GetTimeFromQuantity(const RewardModel &model) const {
    // Uses the same multiplier as Apply, so the text shows the time that a grant of this model
    // gives.
    return std::to_string(GetModifiedTimeInMinutes(model.Quantity)) +
           Services::Translation()->Translate(TimeFormatTranslation::STD_MINUNTE_ABBREVIATION);
}

std::string TimedReward::GetHistory(const IRewardSource *source) {
    // A free reward is recorded by its source's id, a purchase by its product, and others by the
    // context itself. Without a source, the history is empty.
    const std::string context = source ? source->Context() : "";
    if (context == RewardConstants::Context::FREE)
        return source->Id().value_or("");
    const auto *purchase = dynamic_cast<const IPurchaseContext *>(source);
    return purchase && context == RewardConstants::Context::PURCHASE ? purchase->ProductId() : context;
}

void MovesReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    // Adds the moves before the announcement. The call below changes no inventory item, and
    // announces a copy of the model whatever the source.
    if (dynamic_cast<IBoostARewardManager *>(source))
        Require(ServiceRef<MatchGame::ILevelManager>()->GetModule<IGameMoves>(), "moves").Add(model.Quantity);
    AnnouncedReward::Apply(model, source, fallbackList);
}

void GameplayReward::Describe(TypeDescription<GameplayReward> type) {
    type.Base<PurchasableReward>().Fields<&GameplayReward::newGameplayAssets>();
}

void TimedReward::Describe(TypeDescription<TimedReward> type) {
    // Lists only the configured fields. sourceHistory and rewardData are left out, as they hold
    // the state of a grant.
    type.Base<GameplayReward>().Fields<&TimedReward::minLevel, &TimedReward::AmountMutiplier>();
}
DESCRIBED_TYPE(TimedReward, "Tarrowby.TimedReward")
DESCRIBED_STRATEGY(BoosterReward, GameplayReward)
DESCRIBED_STRATEGY(MovesReward, AnnouncedReward)

}
