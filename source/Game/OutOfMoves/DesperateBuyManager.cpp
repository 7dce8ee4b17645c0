/*
 * Works out what the offer of more moves costs and gives, from the configuration and a small state
 * kept per level. The tier index selects the basic price and rewards, the number of attempts may
 * add a bonus, and the coins help decide on the sale price. DesperateBuyCoinsAtStart has to arrive
 * before CurrentTierCosts is called, since it fixes which price that method splits.
 */
#include "Game/OutOfMoves/DesperateBuyManager.h"

#include "Game/Events/MoveEvents.h"
#include "Game/OutOfMoves/DesperateBuyFtueModel.h"
#include "Game/Player/Boosters.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <numeric>

namespace Tarrowby {

using namespace Norvex;

static bool GivesMoves(const RewardModel &reward) { return Boosters::IsKeepPlayingBooster(reward); }

static RewardModel PlusXMoves(int32_t moves) { return {std::string(DesperateBuyBoosterHelper::PLUS_X_MOVES), moves}; }

int32_t DesperateBuyBoosterHelper::PlusMovesAmount(const RewardModel &reward) {
    if (reward.Key == PLUS_X_MOVES)
        return reward.Quantity;
    // For these keys the quantity counts boosters, so one worth 5 moves with quantity 2 gives 10.
    // For PLUS_X_MOVES it is the number of moves itself.
    const bool isSold = reward.Key == "PlusFiveMovesBooster" || reward.Key == "PlusTenMovesBooster";
    return isSold ? Boosters::MovesOf(reward.Key) * reward.Quantity : 0;
}

DesperateBuyManager::DesperateBuyManager(ConfigService &configService, EventService &eventService)
    : configService(configService), eventService(eventService) {
    fallback.useShortDBDelayXButton = true;
    fallback.shortDBXButtonDelayTime = 0.7333333f;
    RootProjectContext::OnAppInitialized().Add(Delegate(this, &DesperateBuyManager::OnAppInitialized));
    eventService.AddEventHandler<MatchGame::LevelLoadComplete>(this, &DesperateBuyManager::OnLevelLoadComplete);
    eventService.AddEventHandler<MatchGame::LevelUnloadComplete>(this, &DesperateBuyManager::OnLevelUnloadComplete);
}

void DesperateBuyManager::OnAppInitialized() {
    eventService.AddEventHandler<DesperateBuyCoinsAtStart>(this, &DesperateBuyManager::OnCoinsAtStart);
}

// Freezes the decision at the coins in the event. CurrentTierCosts uses it later, when the player
// may hold a different amount.
void DesperateBuyManager::OnCoinsAtStart(DesperateBuyCoinsAtStart &event) {
    canUseSaleValue = CanUseAutoSale(event.Coins);
}

void DesperateBuyManager::OnLevelLoadComplete() {
    // Back to tier 0, with no bundled moves and no purchase flow. placementId and the two sale
    // flags lie outside Attempt and keep their values.
    attempt = {};
    handlers.Add<DesperateBuyPurchaseFlowCompleteEvent>(this, &DesperateBuyManager::OnPurchaseFlowComplete);
}

void DesperateBuyManager::OnLevelUnloadComplete() { handlers.Remove(); }

const DesperateBuyConfig &DesperateBuyManager::Config() const {
    const DesperateBuyConfig *root = configService.Get<DesperateBuyConfig>();
    return root ? *root : fallback;
}

// --- Tiers ---

const SoftStoreItem *DesperateBuyManager::FindTier(int32_t index) const {
    // The tiers are keyed by the index as text, so index 0 looks up "0". A tier without moves is
    // treated like a missing one: an error is logged and the result is null, which callers have to
    // test for.
    const SoftStoreItem *tier = Config().Tiers.Find(ToText(index));
    if (tier && DesperateBuyConfig::BringsMoves(*tier))
        return tier;
    Services::GetLogger<DesperateBuyManager>().Error("desperateBuy.Tiers lacks the tier \"{0}\"", index);
    return nullptr;
}

void DesperateBuyManager::IncrementTier() {
    // The index stops at the last tier: with three tiers it goes 0, 1, 2, 2. Without tiers, the
    // lower bound of 0 keeps it from becoming -1.
    const int32_t last = std::max(0, int32_t(Config().Tiers.size()) - 1);
    attempt.tierIndex = std::min(attempt.tierIndex + 1, last);
}

// Splits the price over the rewards: each booster counts as one coin, and the moves take the rest.
std::map<std::string, int32_t> DesperateBuyManager::CurrentTierCosts(int32_t currentLevelAttempts) const {
    const SoftStoreItem *tier = CurrentTier();
    if (!tier)
        return {};
    const int32_t price = canUseSaleValue ? SaleThreshold() : tier->Cost;
    // With a price of 10 for one moves booster and two other boosters, the moves cost 10 - 2 = 8.
    // The map then holds 8 and 2, which add up to the price.
    int32_t priceOfMoves = price;
    for (const RewardModel &reward : tier->Rewards)
        priceOfMoves -= GivesMoves(reward) ? 0 : reward.Quantity;

    std::map<std::string, int32_t> costs;
    for (const RewardModel &reward : tier->Rewards)
        costs[reward.Key] += GivesMoves(reward) ? priceOfMoves : reward.Quantity;
    if (const auto bonus = GetAttemptOfferReward(currentLevelAttempts))
        costs.emplace(bonus->Key, priceOfMoves);
    if (BundledMovesPurchased() > 0)
        costs.emplace(DesperateBuyBoosterHelper::PLUS_X_MOVES, price);
    return costs;
}

// --- Rewards ---

std::optional<RewardModel> DesperateBuyManager::GetAttemptOfferReward(int32_t attempts) const {
    const auto &offers = Config().AttemptOffersDict;
    // Finds the entry with the largest key that is not above attempts. With keys 3 and 6, 4
    // attempts give the entry of 3, and 2 attempts give nothing. A quantity below 1 switches the
    // offer off until the next key.
    const auto later = offers.upper_bound(attempts);
    if (later == offers.begin() || std::prev(later)->second.Quantity < 1)
        return {};
    return std::prev(later)->second;
}

IDesperateBuyManager::RewardData DesperateBuyManager::GetRewardData(int32_t tier, int32_t attempts,
                                                                    MovesAmount plusMovesAmount) const {
    const SoftStoreItem *tierData = FindTier(tier);
    return tierData ? GetRewardData(*tierData, attempts, plusMovesAmount) : RewardData::Empty();
}

IDesperateBuyManager::RewardData DesperateBuyManager::GetRewardData(const SoftStoreItem &tierData, int32_t attempts,
                                                                    MovesAmount plusMovesAmount) const {
    RewardData data;
    data.Rewards = tierData.Rewards;
    for (const RewardModel &reward : data.Rewards)
        data.BonusMovesBase += plusMovesAmount(reward);
    data.BonusMovesTotal = data.BonusMovesBase;
    // A bonus merges the moves into one reward at the front. With 5 moves in the tier and a bonus
    // of 3, the base is 5 and the total 8, and the bonus shows 8 in place of the tier's own moves.
    // It has to be counted before its quantity is overwritten.
    if (auto bonus = GetAttemptOfferReward(attempts)) {
        data.BonusMovesTotal += plusMovesAmount(*bonus);
        bonus->Quantity = data.BonusMovesTotal;
        std::erase_if(data.Rewards, GivesMoves);
        data.Rewards.insert(data.Rewards.begin(), *bonus);
    }
    data.BonusMoveCounts = {data.BonusMovesTotal};
    return data;
}

// Merges the moves into one reward and keeps the separate amounts in BonusMoveCounts. A booster
// worth 5 with quantity 2, and a moves reward for which MovesOf gives 0 with quantity 3, yield the
// counts 10 and 3 and one reward of 13.
IDesperateBuyManager::RewardData DesperateBuyManager::GetAdRewardData(const RewardModels &grantedRewards) const {
    RewardData data;
    for (const RewardModel &reward : grantedRewards) {
        if (!GivesMoves(reward))
            data.Rewards.push_back(reward);
        else if (reward.Quantity > 0)
            data.BonusMoveCounts.push_back(std::max(1, Boosters::MovesOf(reward.Key)) * reward.Quantity);
    }
    const int32_t moves = std::reduce(data.BonusMoveCounts.begin(), data.BonusMoveCounts.end());
    if (moves > 0)
        data.Rewards.insert(data.Rewards.begin(), PlusXMoves(moves));
    data.BonusMovesTotal = data.BonusMovesBase = moves;
    return data;
}

IDesperateBuyManager::RewardData DesperateBuyManager::GetBundleMovesRewardData() const {
    // A negative number counts as 0, which gives no reward but still one entry of 0 in the counts.
    const int32_t moves = std::max(0, BundledMovesPurchased());
    return {moves > 0 ? RewardModels{PlusXMoves(moves)} : RewardModels(), {moves}, moves, moves};
}

// --- Prices ---

IDesperateBuyManager::DisplayData
DesperateBuyManager::GetDisplayData(int32_t tier, int32_t attempts, MovesAmount plusMovesAmount, int32_t coins) const {
    const SoftStoreItem *tierData = FindTier(tier);
    if (!tierData)
        return {RewardData::Empty(), 0};
    const int32_t price = CanUseAutoSale(tier, coins) ? SaleThreshold() : tierData->Cost;
    // Free moves override the normal and the sale price with 0, yet the tier's own cost is still
    // passed on beside it.
    return {GetRewardData(*tierData, attempts, plusMovesAmount), FtueFreeMovesAvailable() ? 0 : price, tierData->Cost,
            0};
}

// The flag forces the sale for any tier. Without it, the sale needs the first tier and fewer coins
// than the threshold: at a threshold of 500, 499 coins qualify and 500 do not.
bool DesperateBuyManager::CanUseAutoSale(int32_t tier, int32_t coins) const {
    return canShowSaleFlag || (tier == 0 && coins < SaleThreshold());
}

bool DesperateBuyManager::FtueFreeMovesAvailable() const {
    const DesperateBuyFtueModel *model = DesperateBuyFtueModel::Find();
    return model && model->FreeMovesAvailable();
}

void DesperateBuyManager::Describe(TypeDescription<DesperateBuyManager> type) {
    type.Interface<IDesperateBuyManager>().Constructor<ConfigService &, EventService &>();
}
void DesperateBuyManagerInstaller::Describe(TypeDescription<DesperateBuyManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<IDesperateBuyManager, DesperateBuyManager>>();
}
DESCRIBED_TYPE(DesperateBuyManager, "Tarrowby.DesperateBuyManager")
DESCRIBED_TYPE(DesperateBuyManagerInstaller, "Tarrowby.DesperateBuyManagerInstaller")

}
