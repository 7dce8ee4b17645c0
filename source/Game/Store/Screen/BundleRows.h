#pragma once

#include "Game/Rewards/Flows/RewardItemContainers.h"
#include "Game/Store/Screen/StoreScrollObject.h"

// The store's rows for bundles, coins, boosters and lives.
namespace Tarrowby {

class StoreBundleThemeData;

// Shows a title, a large reward, and rows for all others.
class BundleLargeStoreScrollObject : public StoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;
    void RefreshPaymentLinkVisuals() override;

    static void Describe(TypeDescription<BundleLargeStoreScrollObject> type);

protected:
    Ref<Label> titleLabel;
    // All fields from here on may be null.
    Ref<RewardItem> firstReward;
    Ref<RewardItemContainersController> rewardItemContainers;
    Ref<SceneObject> valueTextObj;
    Ref<Label> valueTextLabel;

private:
    void BindCoinReward(const Norvex::RewardModels &rewards);
    void BindValue() const;
};

// Takes its background and title from the season's theme, which has different ones for players who have never spent
// money.
class ThemedBundleLargeStoreScrollObject final : public BundleLargeStoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;

    static void Describe(TypeDescription<ThemedBundleLargeStoreScrollObject> type);

private:
    void OnThemeLoaded(StoreBundleThemeData *theme);

    Ref<StoreBundleThemeData> themeData;
};

// Sells coins, perhaps with some time of unlimited hearts.
class BundleSmallStoreScrollObject : public StoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;

    static void Describe(TypeDescription<BundleSmallStoreScrollObject> type);

private:
    Ref<SceneObject> unlimitedHearts;
    Ref<Label> unlimitedHeartsText;
    // In minutes.
    int32_t unlimitedHeartsTime = 0;
};

class CoinPackStoreScrollObject final : public BundleSmallStoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;
    void RefreshPaymentLinkVisuals() override;

    static void Describe(TypeDescription<CoinPackStoreScrollObject> type);

private:
    void BindCoinReward();

    Ref<Label> coinRewardLabel;
    // Shows the sprite that the layout names; may be null.
    Ref<Image> productImage;
};

// Sells a booster, and shows how many the player has.
class BoosterStoreScrollObject : public StoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;

    static void Describe(TypeDescription<BoosterStoreScrollObject> type);

private:
    Ref<Label> boostersOwnedLabel;
    Ref<RewardItem> rewardItem;
};

class HappyHourStoreScrollObject final : public BoosterStoreScrollObject {
public:
    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;

    static void Describe(TypeDescription<HappyHourStoreScrollObject> type);

private:
    Ref<SceneObject> happyHourOverlay;
};

// Sends lives to friends, or asks them for some.
class SendReceiveLivesStoreScrollObject final : public StoreScrollObject {
public:
    static constexpr std::string_view SEND_PRODUCT = "item_send_lives";

    void SetupWithData(const ListItem &newItem, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    // Called by the button.
    void ShowPopup();

    static void Describe(TypeDescription<SendReceiveLivesStoreScrollObject> type);

private:
    void OnConnectionChecked(bool isConnected);
    void OnPopupClosed() { showPopupButton->SetInteractable(true); }

    Ref<Label> buttonLabel;
    Ref<Button> showPopupButton;
    bool resetToPool = false;
};

}
