#pragma once

#include "Game/LiveEvents/Collection/CollectionV2EventIslandProgressBarView.h"
#include "Game/LiveEvents/Collection/CollectionV2GemModel.h"

#include "Engine/Utilities/Future.h"
#include "Hostside/Drawing/Texture.h"

namespace Tarrowby {

// Builds the data that a collection's bars show, and loads the pictures for it. A black dot replaces a missing picture.
// If the builder is destroyed meanwhile, its futures never get a value.
class CollectionV2ViewDataBuilder final : public Target {
public:
    using BarData = CollectionV2EventProgressBarView::ViewData;
    using CollectedTier = CollectionV2EventIslandProgressBarView::CollectedTierViewData;
    using CollectedRewards = CollectionV2EventIslandProgressBarView::CollectedRewardItemAnimationData;
    using ChestSprites = std::shared_ptr<const CollectionV2GemModel::ChestSprites>;
    template <typename T>
    using Future = std::shared_ptr<Norvex::Future<T>>;
    using SpriteFuture = Future<Ref<Sprite>>;

    struct IslandCollectViewData {
        int32_t CollectedAmount = 0;
        // One for each tier that the animation passes through.
        std::vector<CollectedTier> CollectAnimationViewDataList;
        // The last tier, if it was begun but not filled.
        std::optional<CollectedTier> NonRewardedOverFlowViewData;

        bool HasNonRewardedOverflowProgressToDisplay() const { return NonRewardedOverFlowViewData.has_value(); }
    };
    struct IslandProgressBarData {
        BarData ViewData;
        // True if the bar has yet to animate what the last level has brought.
        bool HasCollectedTargetObjects = false;
        IslandCollectViewData CollectViewData;
    };

    explicit CollectionV2ViewDataBuilder(ChestSprites chestSpriteMap) : chestSpriteMap(std::move(chestSpriteMap)) {}

    // The bar as it is now.
    Future<BarData> GetFutureProgressBarViewDataCurrentTier(CollectionV2GemModel &model);
    Future<IslandProgressBarData> GetFutureIslandProgressBarData(CollectionV2GemModel &model);
    // The bar as it was before the last level. Call the first function if that level has filled no tier, else the
    // second.
    Future<IslandProgressBarData> GetFutureIslandProgressBarDataForCollectAnimation(CollectionV2GemModel &model);
    Future<IslandProgressBarData> GetFutureIslandProgressBarDataForRewardCollection(CollectionV2GemModel &model);
    // The rewards that wait to be claimed, and the tier that follows.
    Future<CollectedRewards> GetCollectedRewardItemAnimationData(CollectionV2GemModel &model);
    SpriteFuture GetItemRewardIcon(const std::string &itemId);

    static RewardHolderView::RewardType InternalGetRewardTypeByItemId(const std::string &itemId, bool isBundleReward);

private:
    using ItemMap = Kelvane::GemSdk::ItemMap;

    // A copy of what is shown of a tier, since the event may end before the pictures are loaded.
    struct TierToShow {
        std::string block;
        std::string variant;
        int32_t index = 0;
        ItemMap items;
        int32_t currentScore = 0;
        int32_t targetScore = 0;
        TimeLeftView::ViewData timeLeft;
    };

    static TierToShow Describe(CollectionV2GemModel &model, const CollectionV2GemModel::Tier &tier,
                               int32_t currentScore, int32_t targetScore);
    static TierToShow DescribeCurrent(CollectionV2GemModel &model);
    static TierToShow DescribeFirstTouched(CollectionV2GemModel &model);

    Future<BarData> BuildBar(TierToShow tier);
    Routine BuildBar(Future<BarData> result, TierToShow tier);
    Routine BuildRewardCollection(Future<IslandProgressBarData> result, TierToShow first,
                                  CollectionV2CollectedStuff collected);
    Routine BuildCollectedRewards(Future<CollectedRewards> result, TierToShow next, ItemMap items);

    static SpriteFuture TargetObjectSprite(const std::string &block, const std::string &variant);
    SpriteFuture MainRewardIcon(const ItemMap &items, int32_t tier);
    std::vector<SpriteFuture> RewardIcons(const ItemMap &items);
    // Returns the picture, or a black dot if it is null.
    Ref<Sprite> OrDot(const Ref<Sprite> &picture);
    Ref<Sprite> PictureOf(const SpriteFuture &loaded) { return OrDot(loaded->Value()); }
    static RewardHolderView::ViewData MainReward(const ItemMap &items, const Ref<Sprite> &picture);
    static RewardHolderView::ViewData PlainReward(const std::string &itemId, int32_t amount,
                                                  const Ref<Sprite> &picture);

    // The pictures of the chests, by tier.
    const ChestSprites chestSpriteMap;
    Owned<Texture2D> dotTexture;
    Owned<Sprite> dot;
};

}
