/*
 * Shows one bundle and sells it. Setup keeps a copy of the bundle, looks up its store item by SKU
 * and gives the resulting purchase context to the purchase helper, which reports back when the
 * rewards are done. A null purchaseContext means that there is nothing to sell, and the refresh,
 * discount, animation and analytics methods rely on it before they read the bundle. The look of
 * the button and the coin amount depends on whether web payment is in use and can be refreshed
 * without a new Setup.
 */
#include "Game/Store/OutOfCoins/OutOfCoinsSaleLayout.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/CatalogueEvents.h"
#include "Game/Events/OfferEvents.h"
#include "Game/Store/CurrencyLocalizationService.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/OutOfCoinsConfig.h"
#include "Game/Store/WebPayments/IPaymentLinksService.h"
#include "Game/Store/WebPayments/PaymentLinkExtraCoins.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"

namespace Tarrowby {

using namespace Norvex;

// Adds the clip to the player first and plays it by the name of the added clip. If the player or
// the clip is not set, nothing happens.
static void PlayClip(const Ref<ClipPlayer> &player, const Ref<AnimationClip> &clip) {
    if (player && clip)
        player->Play(player->AddClip(clip.Get())->Name());
}

// The phone's store may send its prices after the bundle is shown, so the bundle listens for them.
void OutOfCoinsSaleLayout::OnCreated() {
    Services::Event()->AddEventHandler<StoreConfigInitializedFromStore>(this, &OutOfCoinsSaleLayout::OnCurrencyKnown);
}

// May run before Setup. HasVisualDiscount is then false, as there is no purchase context, and the
// empty bundle is not read.
void OutOfCoinsSaleLayout::OnCurrencyKnown() {
    if (!HasVisualDiscount())
        return;
    // Changes this layout's copy alone; the bundle in the popup's config keeps its earlier text.
    outOfCoinsBundleData->CalculatedStrikePriceString =
        ServiceRef<CurrencyLocalizationService>()->LocaleCurrencyFormatter(outOfCoinsBundleData->StrikePrice);
    scalingBuyButtonTmp->SetText(outOfCoinsBundleData->CalculatedStrikePriceString);
}

void OutOfCoinsSaleLayout::Setup(const BundleData &bundle, bool setupToAnimate, Action newPurchaseAndRewardsSuccess,
                                 bool isForced) {
    outOfCoinsBundleData = bundle;
    purchaseAndRewardsSuccess = std::move(newPurchaseAndRewardsSuccess);
    forcedPopup = isForced;
    // Reads the bundle stored above, and HasVisualDiscount further down needs both. Keep this
    // order.
    purchaseContext = BuildPurchaseContext();
    Host()->SetActive(purchaseContext != nullptr);
    if (!purchaseContext)
        return;
    saleLayoutPurchaseHelperComponent->Setup(purchaseContext, {}, {},
                                             Delegate(this, &OutOfCoinsSaleLayout::OnRewardsCompleteCallback));
    BindCoinAmount();
    bonusRewardIconView->Dismiss();
    if (bundle.BonusRewardModel) {
        bonusRewardIconView->UpdateViewData(*bundle.BonusRewardModel);
        // When the popup is to animate, the icon stays dismissed until TweenBonusReward displays
        // it.
        if (!setupToAnimate)
            bonusRewardIconView->Display();
    }
    scalingBuyButton->Setup(purchaseContext->Item());
    scalingBuyButton->UpdateView();
    BindPaymentLinkOfferStyle();

    // Both marks are set either way, so a Setup without a discount also clears those of an earlier
    // bundle.
    const bool isOnSale = HasVisualDiscount();
    saleTagObj->SetActive(isOnSale);
    redSlashObj->SetActive(isOnSale);
    if (!isOnSale)
        return;
    // On a sale, the label on the button gets the price before the discount, and the sale tag gets
    // the item's own price.
    scalingBuyButtonTmp->SetText(bundle.CalculatedStrikePriceString);
    // The cast to a reference throws if the item has another type. It holds because
    // BuildPurchaseContext puts in nothing but a HardStoreItem.
    PriceText::Show(*saleTagTmp, dynamic_cast<const HardStoreItem &>(*purchaseContext->Item()));
    // Brings the strike price to its starting look; AnimateStrikePrice plays the main clip later.
    if (setupToAnimate)
        PlayClip(strikePriceAnimationComponent, strikePriceAnimationStartClip);
}

std::shared_ptr<OutOfCoinsSaleLayout::PurchaseContext> OutOfCoinsSaleLayout::BuildPurchaseContext() const {
    const std::string &sku = outOfCoinsBundleData->StorekitSku;
    std::vector<std::shared_ptr<HardStoreItem>> items;
    ServiceRef<IStoreItemProvider>()->TryGetItems(items);
    // If several items share the SKU, the first one is taken.
    const auto item = std::ranges::find(items, sku, [](const auto &each) { return each->storekitSku; });
    if (item == items.end()) {
        Services::GetLogger<OutOfCoinsSaleLayout>().Error(
            "OutOfCoinsSale BuildPurchaseContext failed to get storeItem with storekitSku: {0}", sku);
        return nullptr;
    }
    // Leaves out the display name, which would become the title over the rewards.
    const auto context = std::make_shared<PurchaseContext>();
    context->id = context->sourceId = "OutOfCoins";
    context->placementID = "out_of_coins_popup";
    // The main reward comes first and the bonus, if there is one, second. One purchase covers
    // both.
    context->Rewards = {outOfCoinsBundleData->RewardModel};
    if (outOfCoinsBundleData->BonusRewardModel)
        context->Rewards.push_back(*outOfCoinsBundleData->BonusRewardModel);
    context->productId = (*item)->ProductId;
    context->SetItem(*item);
    return context;
}

// A failure is not passed on, so the popup stays open and the player can try again.
void OutOfCoinsSaleLayout::OnRewardsCompleteCallback(bool success) const {
    if (success)
        purchaseAndRewardsSuccess();
}

// --- Paying on the web ---

void OutOfCoinsSaleLayout::RefreshPaymentLinkVisuals() {
    // Before Setup, or with an unknown product, there may be no bundle to read the coins from.
    if (!purchaseContext)
        return;
    BindCoinAmount();
    BindPaymentLinkOfferStyle();
}

// Shows the quantity after PaymentLinkExtraCoins has worked on it, so the label must be bound
// again when the way of paying changes.
void OutOfCoinsSaleLayout::BindCoinAmount() const {
    mainRewardTmp->SetText(
        ToText(PaymentLinkExtraCoins::DisplayedQuantity(outOfCoinsBundleData->RewardModel.Quantity)));
}

void OutOfCoinsSaleLayout::BindPaymentLinkOfferStyle() {
    if (!scalingBuyButton)
        return;
    // The service is optional. Without it the button keeps the colours for the phone's store.
    const IPaymentLinksService *links = Services::Container().ResolveOpt<IPaymentLinksService>();
    const bool uses = links && links->UsePaymentLinks();
    scalingBuyButton->SetButtonColor(uses ? paymentLinkButtonTop : storeButtonTop,
                                     uses ? paymentLinkButtonBottom : storeButtonBottom);
    scalingBuyButton->SetPriceTextMaterial(paymentLinkBuyButtonFontMaterial.Get(), uses);
    if (!mainRewardTmp || !paymentLinkCoinAmountFontMaterial)
        return;
    // Remembered once, before the label's material is first replaced. Reading it later could
    // return the web payment material, and the label could not go back to its own look.
    if (!defaultCoinAmountFontMaterial)
        defaultCoinAmountFontMaterial = mainRewardTmp->SharedMaterial();
    // Web payment without extra coins changes the button but leaves the coin amount in its default
    // material.
    const bool hasMore = uses && PaymentLinkExtraCoins::Percentage() > 0;
    mainRewardTmp->SetSharedMaterial(
        (hasMore ? paymentLinkCoinAmountFontMaterial : *defaultCoinAmountFontMaterial).Get());
}

// --- Discount ---

bool OutOfCoinsSaleLayout::HasVisualDiscount() const {
    // The discount must be above the threshold: with a threshold of 20, a discount of 20 shows
    // nothing and 21 does. The purchase context is tested first, since the bundle may still be
    // empty without it.
    const OutOfCoinsConfig *config = Services::Config()->Get<OutOfCoinsConfig>();
    return purchaseContext && config && outOfCoinsBundleData->CalculatedDiscount > config->DiscountThreshold &&
           !outOfCoinsBundleData->CalculatedStrikePriceString.empty();
}

void OutOfCoinsSaleLayout::AnimateStrikePrice() const {
    if (HasVisualDiscount())
        PlayClip(strikePriceAnimationComponent, strikePriceAnimationClip);
}

// --- The bonus flies in ---

void OutOfCoinsSaleLayout::TweenBonusReward() {
    // The popup calls this for all three layouts, so one that is hidden or has no bonus must drop
    // out here.
    if (!purchaseContext || !outOfCoinsBundleData->BonusRewardModel)
        return;
    bonusRewardIconView->Display();
    Transform *icon = bonusRewardIconView->GetTransform();
    // Moved before the start is read, so that the flight begins at tweenStartRect wherever the
    // icon was left.
    icon->SetPosition(tweenStartRect->Position());
    const Vector3 start = icon->Position(), end = tweenEndRect->Position();
    // Moves one axis for half a second. As x and y have different easing, the icon flies in a
    // curve.
    const auto moveAlong = [&](float Vector3::*axis, EaseKind ease) {
        // Runs after TweenBonusReward has returned, so it holds the icon and the axis by value. It
        // reads the current position each time and changes one coordinate; writing a whole stored
        // position would undo the other axis.
        const auto move = [kept = Ref(icon), axis](float value) {
            Vector3 position = kept->Position();
            position.*axis = value;
            kept->SetPosition(position);
        };
        return TweenStep::Number(start.*axis, end.*axis, 0.5f, {icon, move}).SetEase(ease);
    };
    // Both axes run together for 0.5 seconds. The bounce clip then starts, while the icon grows to
    // 1.15 in 0.25 seconds and returns to 1 in 0.5. The shine follows after 1.25 seconds in all.
    TweenSequence()
        .LinkTo(Host())
        .Append(moveAlong(&Vector3::x, EaseKind::InSine))
        .Join(moveAlong(&Vector3::y, EaseKind::InQuint))
        .AppendCallback(Delegate(this, &OutOfCoinsSaleLayout::PlayBounceAnimation))
        .Append(TweenStep::Scale(icon, Vector3::Filled(1.15f), 0.25f))
        .Append(TweenStep::Scale(icon, Vector3::One, 0.5f))
        .AppendCallback(Delegate(this, &OutOfCoinsSaleLayout::PlayRewardShineAndSparkle));
}

void OutOfCoinsSaleLayout::PlayBounceAnimation() const { PlayClip(animationComponent, bounceAnimationClip); }

void OutOfCoinsSaleLayout::PlayRewardShineAndSparkle() const {
    bonusRewardIconView->PlayRewardShine();
    bonusRewardIconView->PlaySparklePfx();
}

// Reports the bundle's plain quantity, without the extra coins for web payment that the label may
// include.
void OutOfCoinsSaleLayout::HandleScalingBuyButtonAnalytics() const {
    if (!purchaseContext)
        return;
    OutOfCoinsClickedEvent event;
    event.ItemID = outOfCoinsBundleData->AnalyticsName;
    event.Coins = outOfCoinsBundleData->RewardModel.Quantity;
    event.Price = dynamic_cast<const HardStoreItem &>(*purchaseContext->Item()).Price();
    event.ForcedPopup = forcedPopup;
    Services::Event()->Dispatch(event);
}

void OutOfCoinsSaleLayout::Describe(TypeDescription<OutOfCoinsSaleLayout> type) {
    using Self = OutOfCoinsSaleLayout;
    type.Base<Component>()
        .Fields<&Self::tweenStartRect, &Self::tweenEndRect, &Self::mainRewardTmp, &Self::bonusRewardIconView,
                &Self::scalingBuyButton, &Self::scalingBuyButtonTmp, &Self::saleTagObj, &Self::saleTagTmp,
                &Self::redSlashObj, &Self::animationComponent, &Self::bounceAnimationClip,
                &Self::strikePriceAnimationComponent, &Self::strikePriceAnimationClip,
                &Self::strikePriceAnimationStartClip, &Self::saleLayoutPurchaseHelperComponent, &Self::storeButtonTop,
                &Self::storeButtonBottom, &Self::paymentLinkButtonTop, &Self::paymentLinkButtonBottom,
                &Self::paymentLinkCoinAmountFontMaterial, &Self::paymentLinkBuyButtonFontMaterial>()
        .Methods<&Self::HandleScalingBuyButtonAnalytics>();
}
DESCRIBED_TYPE(OutOfCoinsSaleLayout, "Tarrowby.OutOfCoinsSaleLayout")

}
