/*
 * Fills the widgets of a store bundle that sits in a popup, and starts its purchase. SetBundle
 * only stores the layout and the product; Bind then works out the sale, value and popular flags
 * and runs the virtual steps, which read those flags and the two pointers. Either pointer may be
 * null. Purchase checks the product once more before it passes this object on as the purchase
 * context.
 */
#include "Game/Store/Screen/InPopupBundleBinder.h"

#include "Game/Store/IPurchaseService.h"
#include "Game/Store/StoreContent.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Sprites/ImageExtensions.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

void InPopupBundleBinder::SetBundle(StoreProductLayoutPtr layout, std::shared_ptr<IStorePurchasable> product) {
    layoutData = std::move(layout);
    productData = std::move(product);
}

void InPopupBundleBinder::Bind() {
    isSale = productData && productData->Discount > 0;
    isValue = productData && productData->RewardValue > 0;
    // A sale or extra value outranks the popular mark, so one Bind never switches on both the
    // banner and the snipe.
    isPopular = layoutData && layoutData->BannerTextKey() == MOST_POPULAR && !isSale && !isValue;
    BindProductSprite();
    BindTitleText();
    BindPurchaseButtonText();
    HandleSnipeAndMostPopular();
    // Sets up mainReward with the first reward, so it has to run before mainReward is updated
    // below.
    InitializeProductRewards();
    if (rewardItemContainers)
        rewardItemContainers->Initialize(productData ? productData->Rewards : RewardModels());
    if (mainReward)
        mainReward->UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
}

void InPopupBundleBinder::Unbind() { SetBundle(nullptr, nullptr); }

void InPopupBundleBinder::Purchase() {
    if (StoreContentContext::IsGone(productData.get(), layoutData))
        return Host()->SetActive(false);
    // The item is fetched again and shown with its new price, and nothing is bought yet: the
    // player has to press the button again. If no purchasable item is found, productData becomes
    // null, which Bind can handle.
    if (StoreContentContext::HasNewPrice(productData.get())) {
        productData = std::dynamic_pointer_cast<IStorePurchasable>(StoreContentContext::FindItem(ProductId()));
        return Bind();
    }
    ServiceRef<IPurchaseService>()->Purchase(*this);
}

std::optional<std::string> InPopupBundleBinder::Id() const {
    const AbstractPopup *popup = Services::Popup()->CurrentPopup();
    return popup ? std::optional(std::string(Type::OfObject(*popup).Name())) : std::nullopt;
}

void InPopupBundleBinder::BindProductSprite() {
    if (!productImage)
        return;
    const std::string key = layoutData ? layoutData->ProductSpriteKey() : "";
    // An empty key never reaches the sprite service; it gives the default sprite, as does a null
    // result from the service.
    const auto load = key.empty() ? nullptr : ServiceRef<ISpriteService>()->TryLoadSprite(key, true);
    if (load)
        ImageExtensions::SafeSetSpriteFuture(productImage.Get(), load);
    else
        productImage->SetSprite(defaultProductSprite.Get());
}

void InPopupBundleBinder::BindTitleText() {
    if (titleText)
        titleText->SetText(layoutData ? Services::Translation()->Translate(layoutData->TitleKey()) : "");
}

void InPopupBundleBinder::BindPurchaseButtonText() {
    if (!purchaseButtonText)
        return;
    if (const auto *hard = dynamic_cast<const HardStoreItem *>(productData.get()))
        PriceText::Show(*purchaseButtonText, *hard);
    else if (const auto *soft = dynamic_cast<const SoftStoreItem *>(productData.get()))
        purchaseButtonText->SetText(ToText(soft->Cost));
}

void InPopupBundleBinder::HandleSnipeAndMostPopular() {
    if (snipe)
        snipe->SetActive(isSale || isValue);
    // Both write to snipeText, so the value goes last and wins when a bundle has a discount and a
    // value.
    SetPercentOffUI();
    SetValueUI();
    if (popularBanner)
        popularBanner->SetActive(isPopular);
}

void InPopupBundleBinder::SetPercentOffUI() {
    // Discount is a fraction: 0.3 reads as 30%. It is rounded, not cut off, because 0.29 * 100
    // comes out just below 29 and would otherwise read as 28%.
    if (isSale && snipeText)
        snipeText->SetText(Format("{0}% \n{1}", int32_t(std::nearbyint(double(productData->Discount) * 100)),
                                  Services::Translation()->Translate("unified_store_off")));
}

void InPopupBundleBinder::SetValueUI() {
    if (isValue && snipeText)
        snipeText->SetText(
            Format("{0}x\n{1}", productData->RewardValue, Services::Translation()->Translate("unified_store_value")));
}

void InPopupBundleBinder::InitializeProductRewards() {
    if (!productData || productData->Rewards.empty())
        return;
    // Bind may run again, for instance from Purchase, so the old copies must go first or the
    // rewards would pile up.
    productRewards.clear();
    for (const RewardModel &reward : productData->Rewards)
        productRewards.push_back(*reward.Clone());
    if (mainReward)
        mainReward->Setup(productRewards.front());
}

void InPopupBundleBinder::Describe(TypeDescription<InPopupBundleBinder> type) {
    using Self = InPopupBundleBinder;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::titleText, &Self::snipeText, &Self::purchaseButtonText, &Self::productImage, &Self::snipe,
                &Self::popularBanner, &Self::rewardItemContainers, &Self::mainReward, &Self::source, &Self::placement,
                &Self::defaultProductSprite>()
        .Methods<&Self::Purchase>();
}
DESCRIBED_TYPE(InPopupBundleBinder, "Tarrowby.InPopupBundleBinder")

}
