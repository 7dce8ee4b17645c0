/*
 * Keeps the state of the offer of more moves and answers questions about it. Settings are fetched
 * through Config at the moment of the call, while the progress of tiers, bundles and purchases
 * lives in Attempt, which a level load replaces as a whole. Callers record that progress through
 * the setters, and the price and reward methods build on it. The placement id and the sale flags
 * last from one level to the next.
 */
#pragma once

#include "Game/OutOfMoves/DesperateBuyConfig.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

struct DesperateBuyCoinsAtStart;

// Gives the prices and rewards in the offer of more moves. Reads them from the configuration at every call.
class DesperateBuyManager final : public IDesperateBuyManager, public Target {
public:
    DesperateBuyManager(Norvex::ConfigService &configService, Norvex::EventService &eventService);

    using IDesperateBuyManager::CanUseAutoSale, IDesperateBuyManager::GetDisplayData,
        IDesperateBuyManager::GetRewardData;

    // Null if the tier is missing or brings no moves. The popup then refuses to open.
    const SoftStoreItem *CurrentTier() const override { return FindTier(attempt.tierIndex); }
    int32_t CurrentTierIndex() const override { return attempt.tierIndex; }
    void IncrementTier() override;
    std::map<std::string, int32_t> CurrentTierCosts(int32_t currentLevelAttempts) const override;

    RewardData GetRewardData(int32_t tier, int32_t attempts, MovesAmount plusMovesAmount) const override;
    // Takes a tier that has already been found, so that GetDisplayData looks it up, and logs a
    // missing one, just once.
    RewardData GetRewardData(const SoftStoreItem &tierData, int32_t attempts, MovesAmount plusMovesAmount) const;
    RewardData GetAdRewardData(const Norvex::RewardModels &grantedRewards) const override;
    RewardData GetBundleMovesRewardData() const override;
    std::optional<Norvex::RewardModel> GetAttemptOfferReward(int32_t attempts) const override;
    DisplayData GetDisplayData(int32_t tier, int32_t attempts, MovesAmount plusMovesAmount,
                               int32_t coins) const override;
    bool CanUseAutoSale(int32_t tier, int32_t coins) const override;
    bool FtueFreeMovesAvailable() const override;

    bool CanShowSaleFlag() const override { return canShowSaleFlag; }
    // While set, the flag gives the sale price for any tier and any number of coins. A level load
    // does not clear it.
    void SetCanShowSaleFlag(bool value) override { canShowSaleFlag = value; }
    const std::string &PlacementId() const override { return placementId; }
    void SetPlacementId(std::string value) override { placementId = std::move(value); }
    bool IsInDBPurchaseFlow() const override { return attempt.isInPurchaseFlow; }
    // Besides this setter, the event for a completed purchase flow and the next level load turn
    // the flag off.
    void SetIsInDBPurchaseFlow(bool value) override { attempt.isInPurchaseFlow = value; }
    bool AwaitsBundle() const override { return attempt.awaitsBundle; }
    void SetAwaitsBundle(bool value) override { attempt.awaitsBundle = value; }
    int32_t BundledMovesPurchased() const override { return attempt.bundledMovesPurchased; }
    // A value above 0 makes CurrentTierCosts consider an entry for bundled moves, and is the
    // amount that GetBundleMovesRewardData reports.
    void SetBundledMovesPurchased(int32_t value) override { attempt.bundledMovesPurchased = value; }
    bool BlockTimedEvents() const override { return attempt.blockTimedEvents; }
    void SetBlockTimedEvents(bool value) override { attempt.blockTimedEvents = value; }
    // The reference leads into attempt, so the next setter call or level load changes what it
    // shows. Copy the data to keep it longer.
    const RewardData &LastRewardsGranted() const override { return attempt.lastRewardsGranted; }
    void SetLastRewardsGranted(RewardData value) override { attempt.lastRewardsGranted = std::move(value); }

    // This getter and those below can change their answer between two calls if the configuration
    // changes. A decision that must hold for a whole opening has to be stored, as canUseSaleValue
    // is.
    int32_t SaleThreshold() const override { return Config().SaleThreshold; }
    float MinRemainingPercent() const override { return Config().MinRemainingPercent; }
    bool CanBundleAppearInDBScreen() const override { return Config().canBundleAppearInDBScreen; }
    bool CanBundleAppearInLCScreen() const override { return Config().canBundleAppearInLCScreen; }
    bool CanAdsBlockBundles() const override { return Config().canAdsBlockBundles; }
    bool AdButtonOptional() const override { return Config().canShowStandardButtonWithAds; }
    bool MovesInBundleIntegrationActive() const override { return Config().MovesInBundleIntegration; }
    bool OptionalAdIncrementsIgnores() const override { return Config().optionalAdIncrementsIgnores; }
    bool BundleIncrementsIgnores() const override { return Config().bundleIncrementsIgnores; }
    bool UseShortDBAddSequence() const override { return Config().useShortDBAddSequence; }
    bool UseShortDBDelayXButton() const override { return Config().useShortDBDelayXButton; }
    float ShortDBXButtonDelayTime() const override { return Config().shortDBXButtonDelayTime; }
    bool UseShortDBAddVfx2() const override { return Config().useShortDBAddVfx2; }
    float CenterDBAreaDelay() const override { return Config().centerDBAreaDelaySeconds; }
    float TopDBAreaDelay() const override { return Config().topDBAreaDelaySeconds; }
    float BottomDBAreaDelay() const override { return Config().bottomDBAreaDelaySeconds; }
    const LossAversionConfig &LossAversion() const override { return Config().LossAversionConfig; }

    static void Describe(TypeDescription<DesperateBuyManager> type);

private:
    // The state that is reset when a level is loaded.
    struct Attempt {
        int32_t tierIndex = 0;
        bool awaitsBundle = false;
        int32_t bundledMovesPurchased = 0;
        bool blockTimedEvents = false;
        bool isInPurchaseFlow = false;
        RewardData lastRewardsGranted;
    };

    const DesperateBuyConfig &Config() const;
    const SoftStoreItem *FindTier(int32_t index) const;

    void OnAppInitialized();
    void OnLevelLoadComplete();
    void OnLevelUnloadComplete();
    void OnCoinsAtStart(DesperateBuyCoinsAtStart &event);
    // The rest of the attempt, such as the tier and the bundled moves, survives the end of a
    // purchase flow.
    void OnPurchaseFlowComplete() { attempt.isInPurchaseFlow = false; }

    // Both services are held by reference and have to outlive the manager.
    Norvex::ConfigService &configService;
    Norvex::EventService &eventService;
    // Used while the configuration has no DesperateBuyConfig.
    DesperateBuyConfig fallback;

    Attempt attempt;
    // Written by the popup when it opens and when its screen changes, and not reset with the
    // level.
    std::string placementId;
    bool canShowSaleFlag = false;
    // Whether the popup was opened with the sale price.
    bool canUseSaleValue = false;
    // Holds the handler that lives from level load to level unload. The handlers from the
    // constructor and OnAppInitialized are registered apart from it and stay.
    Norvex::BusHandlers handlers;
};

class DesperateBuyManagerInstaller final
    : public Norvex::AbstractServiceInstaller<IDesperateBuyManager, DesperateBuyManager> {
public:
    static void Describe(TypeDescription<DesperateBuyManagerInstaller> type);
};

}
