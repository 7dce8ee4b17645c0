/*
 * Builds the view data for a collection's bars and reward displays from its CollectionV2GemModel,
 * and hands it out as futures because the pictures may arrive later. Each request first copies
 * scores, items and tier infos out of the model; routines and callbacks then work on those copies,
 * so a later change in the model doesn't mix into them. All bars pass through BuildBar, and the
 * larger results are put together around it. Lists of icons and of item ids are paired by index,
 * which relies on ItemIdsOf giving the same order for the same items.
 */
#include "Game/LiveEvents/Collection/CollectionV2ViewDataBuilder.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using namespace Norvex;

using RewardType = RewardHolderView::RewardType;

// Shared, so that the callback that fills the future and the caller that waits for it may finish
// in either order.
template <typename T>
static std::shared_ptr<Norvex::Future<T>> Promise() {
    return std::make_shared<Norvex::Future<T>>();
}

// --- Tiers ---

CollectionV2ViewDataBuilder::TierToShow CollectionV2ViewDataBuilder::Describe(CollectionV2GemModel &model,
                                                                              const CollectionV2GemModel::Tier &tier,
                                                                              int32_t currentScore,
                                                                              int32_t targetScore) {
    const int64_t duration = model.Duration();
    // The provider gets the address of the model, not a copy, so take care that the model outlives
    // the view data. A duration of 0 gives a threshold of 0.
    const TimeLeftView::ViewData timeLeft{std::make_shared<EventTimeLeftProvider>(&model),
                                          duration ? ILowTimeProvider::LowTimeThreshold(duration) / 1000 : 0};
    // Without a tier only the time left is set, and the other members keep their defaults.
    if (!tier)
        return {.timeLeft = timeLeft};
    return {tier->BlockName(), tier->VariantName(), tier->TierIndex, tier->Config.ItemAmountByItemId,
            currentScore,      targetScore,         timeLeft};
}

CollectionV2ViewDataBuilder::TierToShow CollectionV2ViewDataBuilder::DescribeCurrent(CollectionV2GemModel &model) {
    const CollectionV2GemEventSequentialRewards &tiers = model.GemEventSequentialRewards();
    return Describe(model, tiers.CurrentRewardTier, tiers.CurrentScoreInTier(), tiers.TargetScoreInTier());
}

// Goes back to the tier where the last collection began, as the current tier may already be a
// later one. Without touched tiers it falls back to the current one.
CollectionV2ViewDataBuilder::TierToShow CollectionV2ViewDataBuilder::DescribeFirstTouched(CollectionV2GemModel &model) {
    const std::vector<CollectionV2CollectedStuffTierInfo> &touched = model.LastCollectedStuff().CollectedStuffTierInfos;
    if (touched.empty())
        return DescribeCurrent(model);
    const CollectionV2CollectedStuffTierInfo &first = touched.front();
    return Describe(model, model.GemEventSequentialRewards().GetSequentialScoreRewardTier(first.TierIndex),
                    first.TierPreviousValue, first.TierNewValue);
}

// --- Pictures ---

Ref<Sprite> CollectionV2ViewDataBuilder::OrDot(const Ref<Sprite> &picture) {
    if (picture)
        return picture;
    // Made on first need and then reused. The sprite is built on a raw pointer to the texture, so
    // both stay in members.
    if (!dot) {
        dotTexture = Texture2D::Create(1, 1);
        dotTexture->SetPixel(0, 0, Color::Black);
        dotTexture->Apply();
        dot = Sprite::Create(dotTexture.get(), {0, 0, 1, 1});
    }
    return dot.get();
}

CollectionV2ViewDataBuilder::SpriteFuture CollectionV2ViewDataBuilder::GetItemRewardIcon(const std::string &itemId) {
    const IRewardStrategy *strategy = FindRewardStrategy(itemId);
    const auto icon = Promise<Ref<Sprite>>();
    // An id without a strategy gets the dot at once, so a routine that awaits the icon isn't left
    // hanging.
    if (!strategy)
        icon->SetValue(OrDot(nullptr));
    else
        Services::Asset()
            ->Load<Sprite>(strategy->GetAsset(RewardAssetKeys::ICON))
            ->WithValue({this, [this, icon](const Ref<Sprite> &loaded) { icon->SetValue(OrDot(loaded)); }});
    return icon;
}

CollectionV2ViewDataBuilder::SpriteFuture CollectionV2ViewDataBuilder::TargetObjectSprite(const std::string &block,
                                                                                          const std::string &variant) {
    const auto sprite = Promise<Ref<Sprite>>();
    // Without a level service the lookup gets a null board. The found sprite is passed on as it
    // is, with no dot in its place.
    const ServiceRef<ILevelDataPayload> level;
    BlockSpriteUtility::GetThemedSpriteByBlock(level ? level->DefaultBoardDefinition() : nullptr, block, variant,
                                               [sprite](Sprite *found) { sprite->SetValue(found); });
    return sprite;
}

// Returns the picture of the tier's own chest. If the tier has none, a bundle of rewards shows the usual chest, and a
// single reward its own icon.
CollectionV2ViewDataBuilder::SpriteFuture CollectionV2ViewDataBuilder::MainRewardIcon(const ItemMap &items,
                                                                                      int32_t tier) {
    const std::vector<std::string> itemIds = ItemIdsOf(items);
    const bool isBundle = IsRewardBundle(itemIds);
    const auto chestOf = [&](int32_t place) -> Ref<Sprite> {
        const auto found = chestSpriteMap->find(place);
        return found == chestSpriteMap->end() ? nullptr : found->second;
    };
    Ref<Sprite> chest = chestOf(tier);
    if (!chest && isBundle)
        chest = chestOf(CollectionV2GemModel::DEFAULT_CHEST);
    // A bundle gets here only when the map lacks even the default chest, and then shows the icon
    // of GENERIC_PRIZE_BOX_REWARD.
    if (!chest && !itemIds.empty())
        return GetItemRewardIcon(isBundle ? std::string(Rewards::GENERIC_PRIZE_BOX_REWARD) : itemIds.front());
    // With neither chest nor items the picture is null, but the future is still settled.
    const auto picture = Promise<Ref<Sprite>>();
    picture->SetValue(chest);
    return picture;
}

// The icons follow the order of ItemIdsOf, which callers use to match each one to its item.
std::vector<CollectionV2ViewDataBuilder::SpriteFuture> CollectionV2ViewDataBuilder::RewardIcons(const ItemMap &items) {
    std::vector<SpriteFuture> icons;
    for (const std::string &id : ItemIdsOf(items))
        icons.push_back(GetItemRewardIcon(id));
    return icons;
}

// --- Rewards ---

RewardType CollectionV2ViewDataBuilder::InternalGetRewardTypeByItemId(const std::string &itemId, bool isBundleReward) {
    return isBundleReward ? RewardType::NoValue : GenericRewardToolTipRewardTable::GetType(itemId);
}

RewardHolderView::ViewData CollectionV2ViewDataBuilder::PlainReward(const std::string &itemId, int32_t amount,
                                                                    const Ref<Sprite> &picture) {
    const RewardType type = InternalGetRewardTypeByItemId(itemId, false);
    return {type, picture, GenericRewardToolTipRewardTable::GetRewardValueTextFromRewardType(type, amount)};
}

RewardHolderView::ViewData CollectionV2ViewDataBuilder::MainReward(const ItemMap &items, const Ref<Sprite> &picture) {
    const std::vector<std::string> itemIds = ItemIdsOf(items);
    // An empty list has to leave here, since front below needs an item; a bundle leaves because
    // one amount can't speak for several items.
    if (itemIds.empty() || IsRewardBundle(itemIds))
        return {RewardType::NoValue, picture, {}};
    return PlainReward(itemIds.front(), *items.Find(itemIds.front()), picture);
}

// --- The bar of one tier ---

CollectionV2ViewDataBuilder::Future<CollectionV2ViewDataBuilder::BarData>
CollectionV2ViewDataBuilder::BuildBar(TierToShow tier) {
    const auto bar = Promise<BarData>();
    Services::Async()->StartRoutine(BuildBar(bar, std::move(tier)));
    return bar;
}

// Takes the tier by value, since the routine can outlive the call that starts it.
Routine CollectionV2ViewDataBuilder::BuildBar(Future<BarData> result, TierToShow tier) {
    // All requests go out before the first wait, so the pictures can load side by side instead of
    // one after the other.
    const SpriteFuture piece = TargetObjectSprite(tier.block, tier.variant);
    const SpriteFuture mainIcon = MainRewardIcon(tier.items, tier.index);
    const std::vector<SpriteFuture> icons = RewardIcons(tier.items);
    co_await piece;
    co_await mainIcon;
    for (const SpriteFuture &icon : icons)
        co_await icon;

    BarData bar;
    bar.CurrentScore = tier.currentScore;
    bar.TargetScore = tier.targetScore;
    bar.TargetObjectSprite = PictureOf(piece);
    bar.MainReward = MainReward(tier.items, PictureOf(mainIcon));
    bar.ItemIdsInOrder = ItemIdsOf(tier.items);
    // The icons and ItemIdsInOrder come from the same items, so an index means the same item in
    // both, and Find is only asked for ids that exist.
    for (size_t i = 0; i < icons.size(); ++i) {
        const std::string &id = bar.ItemIdsInOrder[i];
        bar.RewardDataByItemId[id] = PlainReward(id, *tier.items.Find(id), PictureOf(icons[i]));
    }
    bar.TimeLeftViewData = tier.timeLeft;
    result->SetValue(std::move(bar));
}

CollectionV2ViewDataBuilder::Future<CollectionV2ViewDataBuilder::BarData>
CollectionV2ViewDataBuilder::GetFutureProgressBarViewDataCurrentTier(CollectionV2GemModel &model) {
    return BuildBar(DescribeCurrent(model));
}

// --- The bar on the map ---

CollectionV2ViewDataBuilder::Future<CollectionV2ViewDataBuilder::IslandProgressBarData>
CollectionV2ViewDataBuilder::GetFutureIslandProgressBarData(CollectionV2GemModel &model) {
    const auto result = Promise<IslandProgressBarData>();
    const int32_t amount = model.LastCollectedStuff().TotalCollectedAmount;
    // The false marks the data as having nothing collected to animate, even if the amount is above
    // 0. The list still holds one blank tier.
    BuildBar(DescribeCurrent(model))->WithValue([result, amount](const BarData &bar) {
        result->SetValue({bar, false, {amount, {CollectedTier()}, {}}});
    });
    return result;
}

static CollectionV2ViewDataBuilder::CollectedTier TierOf(const CollectionV2CollectedStuffTierInfo &info,
                                                         const Ref<Sprite> &piece,
                                                         const RewardHolderView::ViewData &reward) {
    return {piece, reward, info.TierPreviousValue, info.TierNewValue, info.TierTargetValue};
}

CollectionV2ViewDataBuilder::Future<CollectionV2ViewDataBuilder::IslandProgressBarData>
CollectionV2ViewDataBuilder::GetFutureIslandProgressBarDataForCollectAnimation(CollectionV2GemModel &model) {
    const auto result = Promise<IslandProgressBarData>();
    // A copy, as the callback may run after the model has moved on to another collection.
    const CollectionV2CollectedStuff collected = model.LastCollectedStuff();
    BuildBar(DescribeCurrent(model))->WithValue([result, collected](const BarData &current) {
        BarData bar = current;
        const int32_t amount = collected.TotalCollectedAmount;
        CollectedTier entry;
        if (amount > 0 && !collected.CollectedStuffTierInfos.empty()) {
            entry = TierOf(collected.CollectedStuffTierInfos.front(), bar.TargetObjectSprite, bar.MainReward);
            // Sets the bar back to before the collection: with 7 now and 3 collected it starts at
            // 4, and the entry leads to the new value. This expects the whole amount to have gone
            // into the current tier.
            bar.CurrentScore -= amount;
        }
        result->SetValue({bar, amount > 0, {amount, {entry}, {}}});
    });
    return result;
}

CollectionV2ViewDataBuilder::Future<CollectionV2ViewDataBuilder::IslandProgressBarData>
CollectionV2ViewDataBuilder::GetFutureIslandProgressBarDataForRewardCollection(CollectionV2GemModel &model) {
    const auto result = Promise<IslandProgressBarData>();
    Services::Async()->StartRoutine(
        BuildRewardCollection(result, DescribeFirstTouched(model), model.LastCollectedStuff()));
    return result;
}

Routine CollectionV2ViewDataBuilder::BuildRewardCollection(Future<IslandProgressBarData> result, TierToShow first,
                                                           CollectionV2CollectedStuff collected) {
    // Refers into the routine's own parameter, so it stays valid across the waits.
    const std::vector<CollectionV2CollectedStuffTierInfo> &infos = collected.CollectedStuffTierInfos;
    std::vector<SpriteFuture> pieces;
    std::vector<SpriteFuture> icons;
    for (const CollectionV2CollectedStuffTierInfo &info : infos) {
        pieces.push_back(TargetObjectSprite(info.ObjectType, info.ObjectVariant));
        icons.push_back(MainRewardIcon(info.RewardItemAmountByItemId, info.TierIndex));
    }
    const Future<BarData> bar = BuildBar(std::move(first));
    co_await bar;
    for (size_t i = 0; i < infos.size(); ++i) {
        co_await pieces[i];
        co_await icons[i];
    }

    IslandProgressBarData data;
    data.ViewData = bar->Value();
    data.HasCollectedTargetObjects = collected.TotalCollectedAmount > 0;
    data.CollectViewData.CollectedAmount = collected.TotalCollectedAmount;
    // With nothing collected the loop doesn't run, and the list and the overflow stay empty.
    for (size_t i = 0; i < infos.size() && data.HasCollectedTargetObjects; ++i) {
        CollectedTier tier =
            TierOf(infos[i], PictureOf(pieces[i]), MainReward(infos[i].RewardItemAmountByItemId, PictureOf(icons[i])));
        // Full tiers go into the list with their reward; only the last tier may be left over
        // unfinished. With 12 pieces from 4 of 10, the tier from 4 to 10 goes into the list and
        // the next, from 0 to 6 of 8, becomes the overflow.
        if (infos[i].HasReachedTargetScore())
            data.CollectViewData.CollectAnimationViewDataList.push_back(std::move(tier));
        else if (i + 1 == infos.size())
            data.CollectViewData.NonRewardedOverFlowViewData = std::move(tier);
    }
    result->SetValue(std::move(data));
}

CollectionV2ViewDataBuilder::Future<CollectionV2ViewDataBuilder::CollectedRewards>
CollectionV2ViewDataBuilder::GetCollectedRewardItemAnimationData(CollectionV2GemModel &model) {
    // Amounts of the same item add up over the tiers, so 50 from one and 100 from another show as
    // a single reward of 150.
    ItemMap items;
    for (const CollectionV2GemModel::Tier &tier : model.RewardTiersToCollect())
        for (const auto &[id, amount] : tier->Config.ItemAmountByItemId)
            items[id] += amount;
    const CollectionV2GemEventSequentialRewards &tiers = model.GemEventSequentialRewards();
    const int32_t target = tiers.TargetScoreInTier();
    // The next tier is shown empty, whatever score it already has. If the event is finished it is
    // shown full, such as 20 of 20.
    const int32_t score = model.LastCollectedStuff().HasFinishedEvent ? target : 0;
    const auto result = Promise<CollectedRewards>();
    Services::Async()->StartRoutine(
        BuildCollectedRewards(result, Describe(model, tiers.CurrentRewardTier, score, target), std::move(items)));
    return result;
}

Routine CollectionV2ViewDataBuilder::BuildCollectedRewards(Future<CollectedRewards> result, TierToShow next,
                                                           ItemMap items) {
    const std::vector<SpriteFuture> icons = RewardIcons(items);
    const Future<BarData> bar = BuildBar(std::move(next));
    co_await bar;
    for (const SpriteFuture &icon : icons)
        co_await icon;
    CollectedRewards rewards;
    // These are the same items that RewardIcons was given, so the ids line up with the icons.
    // Without items only the bar is filled in.
    const std::vector<std::string> itemIds = ItemIdsOf(items);
    for (size_t i = 0; i < icons.size(); ++i)
        rewards.CollectedRewardItemsViewData.push_back(
            PlainReward(itemIds[i], *items.Find(itemIds[i]), PictureOf(icons[i])));
    rewards.NextTierProgressBarViewData = bar->Value();
    result->SetValue(std::move(rewards));
}

}
