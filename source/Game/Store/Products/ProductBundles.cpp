/*
 * Fills the store's product tiles from the layout and rewards that StoreProduct holds, and handles
 * taps on those that do more than a plain purchase. Overrides run the base version first, then add
 * their own part, because they read what it may have prepared, such as productRewards. Setup picks
 * out what Bind shows later, for example the booster's key. Taps lead to a purchase, a popup, a
 * login or a video, and the results come back through callbacks or events. The Describe functions
 * list the fields and button methods of each tile.
 */
#include "Game/Store/Products/ProductBundles.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Friends/SendLivesPopup.h"
#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/Store/Purchases/PurchaseHandlers.h"
#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Large bundles ---

void ProductBundleLarge::Bind() {
    StoreProduct::Bind();
    BindProductSprite();
    BindTitleText();
    BindSnipe();
}

void ProductBundleLarge::BindComponents() {
    // The first reward gets no row here. With three rewards, the rows receive the second and
    // third; with one, they receive an empty list. The test for an empty list is needed because
    // begin() + 1 would step past the end. The rows are handed over before the base class binds
    // its components.
    if (rewardItemContainersController)
        rewardItemContainersController->Initialize(
            productRewards.empty() ? RewardModels() : RewardModels(productRewards.begin() + 1, productRewards.end()));
    StoreProduct::BindComponents();
}

void ProductBundleLarge::BindProductSprite() {
    ShowSprite(productImage, LayoutText(&StoreProductLayout::ProductSpriteKey), defaultProductSprite.Get());
}

void ProductBundleLarge::BindTitleText() {
    LabelTextUtility::SetKey(titleText, LayoutText(&StoreProductLayout::TitleKey));
}

void ProductBundleLarge::BindSnipe() {
    if (!snipe)
        return;
    const std::string key = LayoutText(&StoreProductLayout::BannerTextKey);
    // The banner text also decides whether the banner is there: a layout without a key hides the
    // whole object. Colour and text are still set on the hidden object.
    snipe->SetActive(!key.empty());
    ShowColor(snipeImage, LayoutText(&StoreProductLayout::BannerHexColor));
    LabelTextUtility::SetKey(snipeText, key);
}

void ProductBundleLarge::Describe(TypeDescription<ProductBundleLarge> type) {
    type.Base<StoreProduct>()
        .Fields<&ProductBundleLarge::titleText, &ProductBundleLarge::productImage, &ProductBundleLarge::snipe,
                &ProductBundleLarge::snipeImage, &ProductBundleLarge::snipeText,
                &ProductBundleLarge::rewardItemContainersController, &ProductBundleLarge::defaultProductSprite>();
}
DESCRIBED_TYPE(ProductBundleLarge, "Tarrowby.ProductBundleLarge")

void ProductBundleLargeTimed::Unbind() {
    ProductBundleLarge::Unbind();
    StopTimer();
}

void ProductBundleLargeTimed::StartTimer() {
    // The pointer names a virtual method, so the ticker reaches the override of the derived tile.
    // The direct call afterwards fills the label at once instead of leaving old text until the
    // next tick.
    SecondTicker::Follow({this, &ProductBundleLargeTimed::UpdateTimerOnSecond});
    UpdateTimerOnSecond();
}

void ProductBundleLargeTimed::StopTimer() {
    // Must name the same object and method as StartTimer, since this pair identifies the follower
    // to remove.
    SecondTicker::Leave({this, &ProductBundleLargeTimed::UpdateTimerOnSecond});
}

void ProductBundleLargeTimed::Describe(TypeDescription<ProductBundleLargeTimed> type) {
    type.Base<ProductBundleLarge>().Fields<&ProductBundleLargeTimed::eventTimer>();
}
DESCRIBED_TYPE(ProductBundleLargeTimed, "Tarrowby.ProductBundleLargeTimed")

// --- Small bundles ---

void ProductBundleSmall::Bind() {
    StoreProduct::Bind();
    // Only the first reward with this key counts. A quantity of 60 shows the hearts and formats 60
    // minutes; without such a reward the time is 0, the hearts are hidden and the text stays as it
    // was.
    const auto lives = std::ranges::find(productRewards, "UnlimitedLives", &RewardModel::Key);
    unlimitedHeartsTime = lives == productRewards.end() ? 0 : lives->Quantity;
    if (unlimitedHearts)
        unlimitedHearts->SetActive(unlimitedHeartsTime > 0);
    if (unlimitedHeartsTime > 0)
        LabelTextUtility::SetText(unlimitedHeartsText,
                                  TimeFormat::MinutesToStandardizedHumanReadable(unlimitedHeartsTime));
}

void ProductBundleSmall::Unbind() {
    StoreProduct::Unbind();
    unlimitedHeartsTime = 0;
}

void ProductBundleSmall::Describe(TypeDescription<ProductBundleSmall> type) {
    type.Base<StoreProduct>().Fields<&ProductBundleSmall::unlimitedHearts, &ProductBundleSmall::unlimitedHeartsText>();
}
DESCRIBED_TYPE(ProductBundleSmall, "Tarrowby.ProductBundleSmall")

// --- Boosters ---

void ProductBundleBooster::Setup(const ProductContentContext &context) {
    StoreProduct::Setup(context);
    const auto isBooster = [](const RewardModel &reward) {
        // A null strategy counts as no booster too, since dynamic_cast turns null into null.
        return dynamic_cast<const BoosterReward *>(FindRewardStrategy(reward.Key)) != nullptr;
    };
    // If a bundle holds several boosters, the first one decides which count Bind shows. Setup
    // therefore has to run before Bind.
    const auto booster = std::ranges::find_if(productRewards, isBooster);
    boosterKey = booster == productRewards.end() ? "" : booster->Key;
}

void ProductBundleBooster::Bind() {
    StoreProduct::Bind();
    if (!boostersOwned)
        return;
    const IBooster *booster = ServiceRef<User>()->GetComponent<Inventory>()->Boosters()[boosterKey];
    // The label's whole object disappears if the inventory gives no booster for the key, rather
    // than showing a count of zero.
    boostersOwned->Host()->SetActive(booster != nullptr);
    boostersOwned->SetText(
        booster ? Services::Translation()->Translate("unified_store_booster_own_amount", booster->Quantity()) : "");
}

void ProductBundleBooster::Describe(TypeDescription<ProductBundleBooster> type) {
    type.Base<StoreProduct>().Fields<&ProductBundleBooster::boostersOwned>();
}
DESCRIBED_TYPE(ProductBundleBooster, "Tarrowby.ProductBundleBooster")

void ProductBundleBoosterHappyHour::Bind() {
    ProductBundleBooster::Bind();
    const ServiceRef<IHappyHourHelper> sale;
    // The overlay needs an active sale that includes this very product. The service is tested
    // first, so that the later conditions are not evaluated without it.
    happyHourOverlay->SetActive(sale && sale->IsHappyHourActive() &&
                                std::ranges::count(sale->SaleProductIds(), ProductId()) > 0);
}

void ProductBundleBoosterHappyHour::Describe(TypeDescription<ProductBundleBoosterHappyHour> type) {
    type.Base<ProductBundleBooster>().Fields<&ProductBundleBoosterHappyHour::happyHourOverlay>();
}
DESCRIBED_TYPE(ProductBundleBoosterHappyHour, "Tarrowby.ProductBundleBoosterHappyHour")

// --- Lives from friends ---

void ProductBundleLives::Bind() {
    StoreProduct::Bind();
    LabelTextUtility::SetKey(buttonText, IsSend() ? "send" : "ask");
}

void ProductBundleLives::ShowPopup() {
    // Without a login the tap ends in Login, which reports its own social click instead of the
    // tile's click.
    const auto network = Services::Facebook();
    if (!network || !network->LoggedIn())
        return Login();
    DispatchClick();
    const auto popups = Services::Popup();
    // The cast gives null both when no popup is open and when another kind is, and then the new
    // one is shown. If the send and receive popup is already current, a further tap opens no
    // second one.
    if (!dynamic_cast<SendReceivePopupConfig *>(popups->CurrentPopupConfig().get()))
        popups->DisplayImmediate(std::make_shared<SendReceivePopupConfig>(IsSend()));
}

void ProductBundleLives::Login() {
    if (AbstractPopup *popup = Services::Popup()->CurrentPopup())
        popup->Close();
    const auto *features = Services::Config()->Get<SmallFeatureConfig>();
    // While a ping is unanswered, processing turns further taps away.
    if (processing || !features || !features->facebookConnectEnabled)
        return;
    // Set before the ping, because OnPinged clears it. Setting it afterwards would leave it on for
    // good if the answer came at once.
    processing = true;
    SocialClickEvent click;
    click.SocialReferrer = SocialClickRef;
    Services::Event()->Dispatch(click);
    ServiceRef<IConnectionService>()->Ping(Delegate(this, &ProductBundleLives::OnPinged));
}

void ProductBundleLives::OnPinged(bool isConnected) {
    // Cleared on both paths, so that the player can try again after a failure. A missing Facebook
    // service leads to the same message as a missing connection.
    processing = false;
    if (isConnected && Services::Facebook())
        return Services::Facebook()->LoginWithReadPermissions();
    const auto message = BasicMessagePopupConfig::Trouble("network_unavailable_body");
    message->hasCloseButton = true;
    Services::Popup()->SetNextPopup(message);
}

void ProductBundleLives::Describe(TypeDescription<ProductBundleLives> type) {
    using Self = ProductBundleLives;
    type.Base<StoreProduct>().Fields<&Self::buttonText>().Methods<&Self::ShowPopup>();
}
DESCRIBED_TYPE(ProductBundleLives, "Tarrowby.ProductBundleLives")

// --- Before a hard level ---

void ProductBundleOffer::Setup(const ProductContentContext &context) {
    StoreProduct::Setup(context);
    Services::Event()->AddEventHandler<UnawaitedItemGranted>(this, &ProductBundleOffer::OnPaidLate);
    if (!productData)
        return;
    for (size_t i = 0; i < rewardItems.size(); ++i) {
        // Surplus views are hidden: with two rewards and three views, the third goes dark. With
        // four rewards, the fourth has no view here.
        const bool isThere = i < productRewards.size();
        rewardItems[i]->Host()->SetActive(isThere);
        if (isThere)
            rewardItems[i]->SetupAndAutoDetectRewardType(productRewards[i]);
    }
}

void ProductBundleOffer::Bind() {
    StoreProduct::Bind();
    ShowSprite(productImage, LayoutText(&StoreProductLayout::ProductSpriteKey), defaultProductSprite.Get());
    onSale = productData && productData->Discount > std::numeric_limits<float>::denorm_min();
    // A sale takes precedence, so a tile is never on sale and popular at once, even if its banner
    // key says most popular.
    isPopular = !onSale && LayoutText(&StoreProductLayout::BannerTextKey) == MOST_POPULAR;
    const float value = productData ? productData->RewardValue : 0;
    if (valueBadge)
        valueBadge->SetActive(value > 0);
    // Without product data the value is 0, which hides the badge and leaves its texts alone. A
    // value of 3 gives the number, then "x " and the translated word.
    if (value > 0) {
        const auto texts = Services::Translation();
        LabelTextUtility::SetText(valueText, ToText(value) + "x " + texts->Translate(VALUE));
        LabelTextUtility::SetKey(badgeText, SPECIAL_OFFER);
    }
    for (const Ref<RewardItem> &item : rewardItems) {
        if (!item)
            continue;
        item->ShowX = true;
        item->UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
    }
}

void ProductBundleOffer::OnButton() {
    if (IsInputBlocked())
        return;
    // Blocked before the purchase begins, so that a second tap stops at the check above.
    BlockInputs();
    BeginPurchase();
}

void ProductBundleOffer::onComplete(bool success) {
    StoreProduct::onComplete(success);
    // A failed purchase leaves the popup open and the cooldown untouched.
    if (!success)
        return;
    // The popup may have been closed before the store answered.
    if (AbstractPopup *popup = GetComponentInParent<AbstractPopup>(true); popup && popup->IsOpen())
        popup->Close();
    // Runs whether or not the popup was still open, because the purchase counts either way.
    if (const ServiceRef<IOffersManager> offers; offers)
        offers->ResetOfferPurchaseCooldownFromRequirements(type, requirementsId);
}

void ProductBundleOffer::OnPaidLate(UnawaitedItemGranted &event) {
    // The event may be about another product, hence the comparison of IDs. A match finishes
    // through the same OnComplete interface with success, once PurchaseDisplay runs the callback.
    if (IsActiveAndEnabled() && event.Item->ProductId == ProductId())
        PurchaseDisplay::AfterMessages(*this, [](IPurchaseContextWithItem &self) { self.OnComplete(true); });
}

PurchaseNote ProductBundleOffer::Note() const {
    PurchaseNote note = StoreProduct::Note();
    // Adds the requirements' ID to the base note, so that the purchase can be traced to its offer.
    note.offer = requirementsId;
    return note;
}

std::string ProductBundleOffer::PlacementID() const {
    // The cast gives null for a missing layout as well as for one that isn't an offer's. Both, and
    // an empty placement, fall back to the base class.
    const auto *layout = dynamic_cast<const OffersProductLayout *>(LayoutData());
    return layout && !layout->PlacementId.empty() ? layout->PlacementId : StoreProduct::PlacementID();
}

void ProductBundleOffer::UpdateUI(Sprite *background, Sprite *icon, Sprite *titleBannerSprite) const {
    // Skips image fields that are not assigned, so a prefab may leave out any of the three.
    const auto show = [](const Ref<Image> &image, Sprite *sprite) {
        if (image && sprite)
            image->SetSprite(sprite);
    };
    show(backgroundImageOverride, background);
    show(difficultyLevelIcon, icon);
    show(titleBanner, titleBannerSprite);
}

void ProductBundleOffer::UpdateTitleText(int32_t levelDifficulty, Material *fontMaterial) const {
    if (!titleText)
        return;
    if (fontMaterial)
        titleText->SetSharedMaterial(fontMaterial);
    // Difficulty 1 gives the hard title and 2 the extreme one. Any other value, such as 0, keeps
    // the present text, though the material above has already been applied.
    if (levelDifficulty == 1 || levelDifficulty == 2)
        LabelTextUtility::SetKey(titleText, levelDifficulty == 2 ? EXTREME_TITLE : HARD_TITLE);
}

void ProductBundleOffer::Describe(TypeDescription<ProductBundleOffer> type) {
    using Self = ProductBundleOffer;
    type.Base<StoreProduct>()
        .Fields<&Self::productImage, &Self::defaultProductSprite, &Self::type, &Self::requirementsId, &Self::titleText,
                &Self::backgroundImageOverride, &Self::difficultyLevelIcon, &Self::titleBanner, &Self::valueBadge,
                &Self::badgeText, &Self::valueText, &Self::rewardItems>();
}
DESCRIBED_TYPE(ProductBundleOffer, "Tarrowby.ProductBundleOffer")

// --- Lives for a video ---

void ProductVideoAdLives::Setup(const ProductContentContext &context) {
    StoreProduct::Setup(context);
    LabelTextUtility::SetKey(buttonText, "exclusive_ad_booster_button");
}

void ProductVideoAdLives::ShowVideo() {
    const ServiceRef<IVideoAdService> adverts;
    // The placement has to be chosen before Play, which starts the video for it.
    adverts->SetPlacement(WendalVideoAdsPlacements::OOL, false);
    // The tile grants nothing itself; it only announces a video watched to the end with success.
    // The callback captures nothing, so it doesn't depend on the tile still existing when the
    // video ends.
    adverts->Play([](bool success) {
        if (success)
            Services::Event()->Dispatch<StoreVideoAdWatched>();
    });
}

void ProductVideoAdLives::Describe(TypeDescription<ProductVideoAdLives> type) {
    using Self = ProductVideoAdLives;
    type.Base<StoreProduct>().Fields<&Self::buttonText>().Methods<&Self::ShowVideo>();
}
DESCRIBED_TYPE(ProductVideoAdLives, "Tarrowby.ProductVideoAdLives")

}
