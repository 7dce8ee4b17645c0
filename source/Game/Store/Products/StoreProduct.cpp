/*
 * Sells one catalogue item from a tile and keeps the store to one purchase at a time. Setup stores
 * the context, registers the tile and looks up the item; ValidateAndBind then decides whether the
 * tile shows and fills in its pictures, price and rewards. A tap blocks the input, reports the
 * click and hands the tile to the purchase service as the purchase context. The attempt ends in
 * CompletePurchaseAttempt, reached from onComplete or from an event, and that lifts the block. The
 * blockade is shared by type, so a token held by one tile stops the taps on the others too.
 */
#include "Game/Store/Products/StoreProduct.h"

#include "Game/Events/StoreEvents.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Sprites/ImageExtensions.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Registration ---

// Activates the tile for a moment, since components below it can only register with it while it is active.
void StoreProduct::Register() {
    const bool wasActive = Host()->IsActiveSelf();
    Host()->SetActive(true);
    // Drops an earlier registration first, so Setup can run again on a reused tile. The calls name
    // the base class on purpose: OnCreated is empty in this class, and a virtual Unregister would
    // make MoreButton open the inputs.
    BindableComponentContainer::OnDestroyed();
    BindableComponentContainer::OnCreated();
    Host()->SetActive(wasActive);
}

void StoreProduct::Unregister() { BindableComponentContainer::OnDestroyed(); }

void StoreProduct::OnDestroyed() {
    Unregister();
    // Without this, a tile destroyed in the middle of a purchase could leave the store's input
    // blocked.
    blockadeToken.reset();
}

// --- What the tile shows ---

void StoreProduct::Setup(const ProductContentContext &context) {
    if (!SetupCommon(context))
        return;
    // The main reward shows only the first reward of the item, and is hidden when the item has
    // none.
    if (mainReward) {
        mainReward->Host()->SetActive(!productRewards.empty());
        if (!productRewards.empty())
            mainReward->Setup(productRewards.front());
    }
    if (scalingBuyButton)
        scalingBuyButton->Setup(productData);
}

bool StoreProduct::SetupCommon(const ProductContentContext &context) {
    // The context has to be stored before the lookup, because FindProduct reads the layout from
    // it. It stays stored even if the item turns out to be unknown.
    productContext = context;
    Register();
    if (!FindProduct())
        return false;
    Host()->SetName(LayoutData()->productLayoutId);
    return true;
}

// Tries the items sold for money first, then those sold for coins, so the money item wins if both
// know the id. If neither does, productData and the rewards keep their earlier values.
bool StoreProduct::FindProduct() {
    const std::string id = LayoutData() ? LayoutData()->storeProductId : "";
    std::shared_ptr<HardStoreItem> hard;
    std::shared_ptr<SoftStoreItem> soft;
    if (hardPurchasableItemUiAccessor && HardPurchasableItemUiAccessor::TryGetHardPurchasableItem(id, hard))
        productData = hard;
    else if (ServiceRef<IStoreItemProvider>()->TryGetItem(id, soft))
        productData = soft;
    else
        return false;
    // Validate passes this context to the product definition, so it must carry the item that was
    // just found.
    productContext.Item = productData;
    InitializeProductRewards();
    return true;
}

void StoreProduct::ShowPrice() {
    if (!scalingBuyButton)
        return;
    // The button holds its own pointer to the item and would go on showing the old price if only
    // productData were replaced.
    scalingBuyButton->Setup(productData);
    scalingBuyButton->UpdateView();
}

// Rebuilds the list from nothing, so repeated calls don't add the rewards twice. Without an item
// the list ends up empty.
void StoreProduct::InitializeProductRewards() {
    productRewards.clear();
    for (const RewardModel &reward : productData ? productData->Rewards : RewardModels())
        productRewards.push_back(*reward.Clone());
}

bool StoreProduct::ValidateAndBind() {
    const IStoreContext *visit = productContext.StoreContext.get();
    // Worked out before Validate, which passes the context with this flag on. The layout is tested
    // before the checker runs because the checker takes it by reference.
    productContext.BlockedByMoreButton =
        visit && visit->ShowMoreButton() && blockedByMoreButton && LayoutData() && blockedByMoreButton(*LayoutData());
    const bool isValid = Validate(productContext);
    contentRoot->SetActive(isValid);
    if (isValid)
        Bind();
    return isValid;
}

// A product without a definition has no conditions to meet and counts as valid.
bool StoreProduct::Validate(const ProductContentContext &context) const {
    return !context.ProductDefinition || context.ProductDefinition->IsDataValid(&context);
}

void StoreProduct::Bind() {
    // DefaultBackground is evaluated before ShowSprite runs, so the first Bind saves the
    // template's own picture before another one replaces it.
    ShowSprite(backgroundImage, LayoutText(&StoreProductLayout::BackgroundSpriteKey), DefaultBackground());
    ShowColor(backgroundImage, LayoutText(&StoreProductLayout::BackgroundHexColor));
    if (mainReward)
        mainReward->UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
    if (scalingBuyButton)
        scalingBuyButton->UpdateView();
    // Unbind clears the rewards, so a tile that is bound again without a new Setup needs them
    // copied anew.
    InitializeProductRewards();
    BindComponents();
}

void StoreProduct::Unbind() {
    UnbindComponents();
    productRewards.clear();
}

Sprite *StoreProduct::DefaultBackground() {
    // The optional tells "not read yet" from "read, but there was no picture". Once set it stays:
    // if the image later shows a product's picture, this still returns the first one.
    if (!defaultBackground)
        defaultBackground = backgroundImage ? backgroundImage->Sprite() : nullptr;
    return defaultBackground->Get();
}

// Drops the picture if the tile has been reused for another product before it is loaded.
void StoreProduct::ShowSprite(const Ref<Image> &image, const std::string &key, Sprite *otherwise) const {
    if (!image)
        return;
    const ServiceRef<ISpriteService> sprites;
    const bool isKnown = !key.empty() && sprites && sprites->ContainsKey(key);
    // An empty or unknown key, a missing service and a load that returns no future all lead to the
    // fallback picture at once.
    if (const SpriteFuture load = isKnown ? sprites->TryLoadSprite(key, true) : nullptr)
        ImageExtensions::SafeSetSpriteFuture(image.Get(), load, {this, [this, layout = productContext.ProductLayout] {
                                                                     return productContext.ProductLayout == layout;
                                                                 }});
    else
        image->SetSprite(otherwise);
}

void StoreProduct::ShowColor(const Ref<Image> &image, const std::string &text) {
    if (const auto color = Color::TryParse(text); color && image)
        image->SetColor(*color);
}

// Looks for a single reward that is large enough and doesn't add rewards up: two rewards of 50
// coins don't satisfy a target of 80.
bool StoreProduct::CanProvideReward(const RewardModel &target) const {
    return std::ranges::any_of(productRewards, [&](const RewardModel &reward) {
        return reward.Key == target.Key && reward.Quantity >= target.Quantity;
    });
}

// --- A tap ---

bool StoreProduct::IsInputBlocked() {
    return Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::StoreProductInput));
}

static void LogStoreInput(std::string_view message) { Services::GetLogger<StoreProduct>().Debug(message); }

void StoreProduct::BlockInputs() {
    LogStoreInput("[StorePopupInputDebug] Blocking Input! StoreProductBlockInputs");
    // A token that is still held is used again, so a tile never owns more than one.
    if (!blockadeToken)
        blockadeToken = std::make_unique<TypedBlockadeToken<GameSpecificBlockadeType>>(
            this, GameSpecificBlockadeType::StoreProductInput);
    Services::Blockade()->Add(*blockadeToken);
    if (scalingBuyButton)
        scalingBuyButton->SetLoadingIconVisible(true);
}

// Gives up only this tile's token, so a block held by another tile stays. It may also be called
// when this tile blocks nothing.
void StoreProduct::OpenInputs() {
    LogStoreInput("[StorePopupInputDebug] Accepting Input! StoreProductOpenInputs");
    blockadeToken.reset();
    if (scalingBuyButton)
        scalingBuyButton->SetLoadingIconVisible(false);
}

void StoreProduct::OnButton() {
    if (IsInputBlocked())
        return;
    // Blocks before anything else happens, so a second tap during the click event or the purchase
    // is ignored.
    BlockInputs();
    DispatchClick();
    BeginPurchase();
}

void StoreProduct::BeginPurchase() {
    // Has to be read before FindProduct, which may replace productData.
    const bool isGone = StoreContentContext::IsGone(productData.get(), productContext.ProductLayout);
    // Nobody pays a price they haven't seen. If the tile shows 100 coins and the item now costs
    // 120, this tap only shows 120, and the next one buys.
    if (isGone || StoreContentContext::HasNewPrice(productData.get())) {
        FindProduct();
        ShowPrice();
        contentRoot->SetActive(!isGone);
        return OpenInputs();
    }
    // These events can end the attempt without onComplete. The handlers are added before the
    // purchase starts, so an event sent during that call is heard as well.
    handlers.Add<InsufficientFundsEvent>(this, &StoreProduct::CompletePurchaseAttempt);
    handlers.Add<UninitializedStorePurchaseEvent>(this, &StoreProduct::CompletePurchaseAttempt);
    PurchaseRewards();
}

void StoreProduct::DispatchClick() const {
    PopupClickEvent event;
    if (AbstractPopup *popup = Services::Popup()->CurrentPopup())
        event = PopupClickEvent(*popup, Name());
    else
        event.CanvasView = ServiceRef<IUserInterfaceService>()->CurrentView();
    event.Identifier = Name();
    Services::Event()->Dispatch(event);
}

void StoreProduct::PurchaseRewards() { ServiceRef<IPurchaseService>()->Purchase(*this); }

void StoreProduct::CompletePurchaseAttempt() {
    // Otherwise this tile would still react to events caused by a later purchase on another tile.
    handlers.Remove();
    OpenInputs();
}

void StoreProduct::onComplete(bool success) {
    CompletePurchaseAttempt();
    if (!success)
        return;
    InitializeProductRewards();
    // Only an item sold for coins is bound again here; for one sold for money, copying the rewards
    // is all that happens.
    if (dynamic_cast<const SoftStoreItem *>(productData.get()))
        Bind();
}

std::optional<std::string> StoreProduct::Id() const {
    const auto popups = Services::Popup();
    const AbstractPopup *popup = popups ? popups->CurrentPopup() : nullptr;
    return popup ? std::optional<std::string>(Type::OfObject(*popup).Name()) : std::nullopt;
}

std::string StoreProduct::PlacementID() const {
    return productContext.StoreContext ? productContext.StoreContext->Store() : "";
}

void StoreProduct::Describe(TypeDescription<StoreProduct> type) {
    type.Base<BindableComponentContainer>()
        .Fields<&StoreProduct::contentRoot, &StoreProduct::backgroundImage, &StoreProduct::scalingBuyButton,
                &StoreProduct::mainReward, &StoreProduct::hardPurchasableItemUiAccessor>()
        .Methods<&StoreProduct::OnButton>();
}
DESCRIBED_TYPE(StoreProduct, "Tarrowby.StoreProduct")

// --- Headings and the "more" button ---

void MoreButton::OnButton() {
    // Neither buys nor reports a click. The block stays until Unregister, which OnDestroyed and
    // Deregister both reach.
    if (!IsInputBlocked())
        BlockInputs();
}

void MoreButton::Unregister() {
    StoreProduct::Unregister();
    OpenInputs();
}

void MoreButton::Describe(TypeDescription<MoreButton> type) { type.Base<StoreProduct>(); }
DESCRIBED_TYPE(MoreButton, "Tarrowby.MoreButton")

void SectionHeader::SetText(std::string_view textKey) const { LabelTextUtility::SetKey(text, textKey); }

void SectionHeader::Describe(TypeDescription<SectionHeader> type) {
    type.Base<Component>().Fields<&SectionHeader::text>();
}
DESCRIBED_TYPE(SectionHeader, "Tarrowby.SectionHeader")

}
