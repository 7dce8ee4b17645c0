#pragma once

#include "Game/EventKit/Gem/BaseTBGemModel.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/LiveEvents/Collection/CollectionV2Data.h"
#include "Game/Rewards/UnclaimedRewardsService.h"
#include "Game/Store/IPurchaseContext.h"

#include "Hostside/Drawing/Sprite.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

class CollectionV2BoardCommandListener;
class CollectionV2GameBoardEffect;

// Downloads the bundle with the event's own pictures and popups. The event stays hidden until the bundle is loaded.
struct CollectionV2BundleLoader {
    static constexpr std::string_view FeatureName = "CollectionV2";

    void TryDownload() const;
    // Whether the bundle is loaded. Also requests it again if not.
    bool IsFeatureReady() const;
};

// A collection, such as the "Pastry basket": the player gathers one kind of piece in levels that he wins for the first
// time. The pieces fill a row of tiers, each of which pays a reward and may ask for another kind. The bar on the map
// shows what the last level brought, and claims the rewards.
class CollectionV2GemModel final : public BaseTBGemModel,
                                   public virtual ICollectionEvent,
                                   public IAlternateSourceID,
                                   public IShowsItsRewards {
public:
    using Tier = CollectionV2GemEventSequentialRewards::Tier;
    using Tiers = CollectionV2GemEventSequentialRewards::Tiers;
    using ChestSprites = std::map<int32_t, Ref<Sprite>>;

    static constexpr std::string_view SCORE_NAME = "piece";
    // The key in ChestSprites of the usual chest, for tiers without a chest of their own.
    static constexpr int32_t DEFAULT_CHEST = -1;

    CollectionV2GemModel();
    ~CollectionV2GemModel() override;

    void Initialize(UserEvent userEvent) override;
    bool IsActive() const override;
    bool CanMakeProgressOnLevelWin() const override { return IsActive() && IsOnALevelThatCanProgressScore(); }
    bool IsOnALevelThatCanProgressScore() const;
    std::string AlternateID() const override { return std::string(CollectionV2BundleLoader::FeatureName); }

    // --- The piece of the current tier ---

    std::string ObjectType() const override;
    std::string Variant() const override;
    int32_t Amount() const override { return GemEventSequentialScoreRewards->TargetScoreInTier(); }
    // Returns the player's pieces in the current tier or, if fromLastProgress is false, how many a win of this level
    // would add.
    int32_t GetCount(bool fromLastProgress) const override;

    // --- Progress ---

    float Progress() const override;
    bool HasProgressed() const override { return lastCollectedStuff.TotalCollectedAmount > 0; }
    bool MilestoneReached() const override { return true; }
    const CollectionV2GemEventSequentialRewards &GemEventSequentialRewards() const {
        return *GemEventSequentialScoreRewards;
    }
    const Tiers &RewardTiersToCollect() const { return GemEventSequentialScoreRewards->ToCollect; }
    const CollectionV2CollectedStuff &LastCollectedStuff() const { return lastCollectedStuff; }
    // True if the bar on the map has an animation to play.
    bool CanDisplayProgressBarAnimation() const { return hasPendingAnimation && HasProgressed(); }
    void PendingAnimationWasPlayed() { hasPendingAnimation = false; }
    // Adds no more than the tiers can hold.
    void IncrementScore(int32_t delta, const std::string &scoreName, Action success = {}, Action fail = {}) override;
    // Doesn't call onSuccess if the player already has this tier and score.
    void DebugSetTierAndScore(int32_t tierIndex, int32_t scoreInTier, Action onSuccess = {});

    // --- Texts and pictures ---

    const std::string &PopupTitleKey() const { return collectionV2Data.PopupTitleKey; }
    const std::string &PopupDescriptionKey() const { return collectionV2Data.PopupBodyKey; }
    const std::string &PopupSpriteKey() const { return collectionV2Data.PopupSpriteKey; }
    const std::string &PopupColorKey() const { return collectionV2Data.PopupColorKey; }
    const std::string &WelcomeBannerCharacterKey() const { return collectionV2Data.WelcomeBannerCharKey; }
    const std::optional<std::string> &InfoPopupStep1TextKey() const { return collectionV2Data.InfoPopupStep1TextKey; }
    std::optional<int32_t> TryGetTierChestOrdinal(int32_t tier) const {
        return GetGemEventData<CollectionV2Data>().ChestOrdinalOf(tier);
    }
    // The pictures of the closed chests, by tier. Shared, since the views that use them may outlive the event.
    const std::shared_ptr<const ChestSprites> &ClosedChestTierMap() const { return closedChestTierMap; }

    static void Describe(TypeDescription<CollectionV2GemModel> type);

protected:
    void OnGemUserEventSet() override;
    void AddEventListeners() override;
    void RemoveEventListeners() override;
    void CleanupInProgressState() override;

private:
    void ReadTiers(const UserEvent &userEvent);
    int32_t CountPiecesOfLevel() const;
    // The full tiers that the bar hasn't shown yet.
    std::vector<CollectionV2CollectedStuffTierInfo> WaitingTiers() const;
    CollectionV2CollectedStuff GetCollectedStuff(int32_t collectedPiecesAmount) const;
    void SetupLastCollectedStuff();
    void SetUpTierChestKeyMap();
    void OnLevelPreWinEvent(MatchGame::LevelPreWinEvent &event);
    void OnEnteringLevel();

    // The effect that flies up from gathered pieces in a level.
    Ref<CollectionV2GameBoardEffect> breakViewTemplate;

    CollectionV2CollectedStuff lastCollectedStuff;
    CollectionV2Data collectionV2Data;
    CollectionV2BundleLoader collectionV2BundleLoader;
    std::unique_ptr<CollectionV2BoardCommandListener> collectionV2BoardCommandListener;
    std::shared_ptr<const CollectionV2GemEventSequentialRewards> GemEventSequentialScoreRewards;
    std::shared_ptr<const ChestSprites> closedChestTierMap;
    bool hasPendingAnimation = false;
};

}
