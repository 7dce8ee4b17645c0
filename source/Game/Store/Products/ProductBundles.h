#pragma once

#include "Game/Rewards/Flows/RewardItemContainers.h"
#include "Game/Store/IStoreFeatures.h"
#include "Game/Store/Products/StoreProduct.h"

// The store's product tiles that show more than a price. Those of offers are in OfferBundles.h.
namespace Tarrowby {

struct UnawaitedItemGranted;

// A tile with a picture, a title, a banner across its corner, and rows for all rewards after the first.
class ProductBundleLarge : public StoreProduct {
public:
    void Bind() override;
    void BindComponents() override;
    virtual void BindProductSprite();
    virtual void BindTitleText();
    virtual void BindSnipe();

    static void Describe(TypeDescription<ProductBundleLarge> type);

protected:
    Ref<Label> titleText;
    Ref<Image> productImage;
    Ref<SceneObject> snipe;
    Ref<Image> snipeImage;
    Ref<Label> snipeText;
    Ref<RewardItemContainersController> rewardItemContainersController;
    Ref<Sprite> defaultProductSprite;
};

// Base class of the tiles that count down. The timer runs until they are unbound.
class ProductBundleLargeTimed : public ProductBundleLarge {
public:
    void Unbind() override;

    static void Describe(TypeDescription<ProductBundleLargeTimed> type);

protected:
    // Called by StartTimer at once, and then every second.
    virtual void UpdateTimerOnSecond() {}
    void StartTimer();
    void StopTimer();

    Ref<Label> eventTimer;
};

// Sells coins, perhaps with some time of unlimited hearts.
class ProductBundleSmall final : public StoreProduct {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<ProductBundleSmall> type);

private:
    Ref<SceneObject> unlimitedHearts;
    Ref<Label> unlimitedHeartsText;
    // In minutes.
    int32_t unlimitedHeartsTime = 0;
};

// Sells a booster, and shows how many the player has.
class ProductBundleBooster : public StoreProduct {
public:
    void Setup(const ProductContentContext &context) override;
    void Bind() override;

    static void Describe(TypeDescription<ProductBundleBooster> type);

private:
    Ref<Label> boostersOwned;
    // Empty if the tile sells no booster.
    std::string boosterKey;
};

class ProductBundleBoosterHappyHour final : public ProductBundleBooster {
public:
    void Bind() override;

    static void Describe(TypeDescription<ProductBundleBoosterHappyHour> type);

private:
    Ref<SceneObject> happyHourOverlay;
};

// Sends lives to friends, or asks for them.
class ProductBundleLives final : public StoreProduct {
public:
    static constexpr std::string_view PRODUCT_SEND_LIVES = "product_send_lives";
    static constexpr std::string_view SocialClickRef = "SendLives";

    void Bind() override;
    // Opens the popup to send or request lives. A player who isn't logged in to the social network is asked to log in
    // instead. Called by the button.
    void ShowPopup();

    static void Describe(TypeDescription<ProductBundleLives> type);

private:
    bool IsSend() const { return LayoutData() && LayoutData()->productLayoutId == PRODUCT_SEND_LIVES; }
    void Login();
    void OnPinged(bool isConnected);

    Ref<Label> buttonText;
    bool processing = false;
};

// Sells the bundle that is offered before a hard level. The popup around it chooses the pictures.
class ProductBundleOffer final : public StoreProduct {
public:
    static constexpr std::string_view MOST_POPULAR = "most_popular";
    static constexpr std::string_view SPECIAL_OFFER = "unified_store_crm_sale_header_text";
    static constexpr std::string_view VALUE = "unified_store_value";
    static constexpr std::string_view HARD_TITLE = "store_hard_level_tier_1";
    static constexpr std::string_view EXTREME_TITLE = "store_extreme_level_tier_1";

    bool IsPopular() const { return isPopular; }
    bool OnSale() const { return onSale; }

    void Setup(const ProductContentContext &context) override;
    void Bind() override;
    void OnButton() override;
    // Shows these pictures. A null sprite leaves the one that is there.
    void UpdateUI(Sprite *background, Sprite *icon, Sprite *titleBannerSprite) const;
    void UpdateTitleText(int32_t levelDifficulty, Material *fontMaterial) const;
    PurchaseNote Note() const override;
    std::string PlacementID() const override;

    static void Describe(TypeDescription<ProductBundleOffer> type);

protected:
    void onComplete(bool success) override;

private:
    // Completes the purchase after a late payment, if the popup is still open.
    void OnPaidLate(UnawaitedItemGranted &event);

    Ref<Image> productImage;
    Ref<Sprite> defaultProductSprite;
    // A purchase restarts the cooldown for offers of this type. Its length is in the requirements with the
    // requirementsId.
    OfferType type = OfferType::SIMPLE;
    std::string requirementsId;
    Ref<Label> titleText;
    Ref<Image> backgroundImageOverride;
    Ref<Image> difficultyLevelIcon;
    Ref<Image> titleBanner;
    Ref<SceneObject> valueBadge;
    Ref<Label> badgeText;
    Ref<Label> valueText;
    std::vector<Ref<RewardItem>> rewardItems;

    bool isPopular = false;
    bool onSale = false;
};

// Gives a life for watching a video.
class ProductVideoAdLives final : public StoreProduct {
public:
    void Setup(const ProductContentContext &context) override;
    // Called by the button.
    void ShowVideo();

    static void Describe(TypeDescription<ProductVideoAdLives> type);

private:
    Ref<Label> buttonText;
};

}
