/*
 * Shows products with pet clothes as tiles, and buys them through CostumePurchase. The two
 * collection tiles are filled in two steps: Setup clears the old state and asks for the running
 * sale's layout, then OnStoreProductLayoutValueSet finds the collection and shows the price. The
 * layout may arrive before or after Bind, so both Bind and the callback lead to ShowCollection,
 * which copes with a collection that isn't known yet. ProductBundlePetShop needs no sale and fills
 * its slots directly in Setup.
 */
#include "Game/Pets/Costumes/PetProducts.h"

#include "Game/Pets/Costumes/CostumeLookup.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Shared by both products with a collection ---

void WearableRow::Show(const std::vector<Ref<Image>> &images, const WearableCollectionDefinition &collection) {
    // Loaders that exist already survive the resize, so showing another collection in the same row
    // uses them again.
    loads.resize(images.size());
    // Stops at the end of the shorter list: with 5 images and 3 wearables, the last 2 images are
    // left untouched.
    for (size_t i = 0; i < std::min(images.size(), collection.wearables.size()); ++i) {
        const Ref<WearableDefinition> &wearable = collection.wearables[i];
        if (!wearable || wearable->uiSprite.IsEmpty())
            continue;
        if (!loads[i])
            loads[i] = std::make_shared<LatestSprite>();
        loads[i]->Load(images[i].Get(), wearable->uiSprite);
    }
}

static std::string CollectionName(const WearableCollectionDefinition &collection) {
    return Services::Translation()->Translate(collection.nameKey);
}

// Shows the title, whose text has a placeholder for the collection's name.
static void ShowCollectionTitle(const Ref<Label> &label, const StoreProduct &product,
                                const WearableCollectionDefinition &collection) {
    if (label && product.LayoutData())
        label->SetText(
            Services::Translation()->Translate(product.LayoutData()->TitleKey(), CollectionName(collection)));
}

// Passes the running sale's layout to the callback, which is never called without a sale.
static void RequestLayoutOnSale(
    std::string tile,
    const Delegate<void(const StoreProductLayoutPtr &layout, const ITimeboxService::Timebox &sale)> &arrived) {
    const std::optional<CostumeSale> sale = CostumeSale::Running();
    // The lambda captures the timebox rather than the CostumeSale, because the local sale is gone
    // when a layout arrives late.
    if (sale)
        sale->RequestLayout(std::move(tile), [arrived, event = sale->Timebox()](const StoreProductLayoutPtr &layout) {
            arrived(layout, event);
        });
}

// The running sale may offer another product than the one on this tile, so the two layouts are
// compared by id. A missing layout on either side counts as no match.
static bool IsLayoutOf(const StoreProductLayoutPtr &layout, const StoreProduct &product) {
    return layout && product.LayoutData() && layout->productLayoutId == product.LayoutData()->productLayoutId;
}

// Finds the collection that the reward names. If it names none, the collection stays as it is.
static void FindCollection(const std::optional<RewardModel> &reward, Ref<WearableCollectionDefinition> &collection) {
    const std::string id = reward ? CostumeLookup::IdIn(*reward) : "";
    // An id that matches nothing sets the collection to null; just an empty id leaves it alone.
    if (!id.empty())
        collection = CostumeLookup::CollectionOf(id);
}

// Shows the reward in the slot, or hides the slot if there is none.
static void ShowReward(RewardItem &slot, const RewardModel *reward) {
    slot.Host()->SetActive(reward != nullptr);
    if (!reward)
        return;
    slot.Setup(*reward);
    slot.UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
}

// --- A collection ---

void ProductPetCollection::Setup(const ProductContentContext &context) {
    // The tile may be set up again for another product. The old timer, sale and collection are
    // dropped before SetupCommon, so they are gone even if it fails.
    StopTimer();
    timebox = nullptr;
    collection = nullptr;
    if (!SetupCommon(context))
        return;
    RequestLayoutOnSale("ProductPetCollection", Delegate(this, &ProductPetCollection::OnStoreProductLayoutValueSet));
}

void ProductPetCollection::OnStoreProductLayoutValueSet(const StoreProductLayoutPtr &layout,
                                                        const ITimeboxService::Timebox &saleEvent) {
    // Tiles whose product isn't the one on sale stop here, and so get no timer and no collection.
    if (!IsLayoutOf(layout, *this))
        return;
    timebox = saleEvent;
    if (!timebox)
        return;
    if (eventTimer) {
        // The ticker reports the seconds to come, and the direct call fills in the text right
        // away.
        SecondTicker::Follow({this, &ProductPetCollection::UpdateTimerOnSecond});
        UpdateTimerOnSecond();
    }
    // The first reward is taken as the one that names the clothes; the others aren't looked at
    // here.
    collectionRewardModel = productRewards.empty() ? std::nullopt : std::optional(productRewards.front());
    FindCollection(collectionRewardModel, collection);
    ShowPrice();
    // If the layout arrives after Bind, the collection has not been shown yet.
    if (isBound)
        ShowCollection();
}

void ProductPetCollection::UpdateTimerOnSecond() const {
    if (timebox && eventTimer)
        eventTimer->SetText(CostumeSale::TimeLeftIn(*timebox));
}

void ProductPetCollection::StopTimer() { SecondTicker::Leave({this, &ProductPetCollection::UpdateTimerOnSecond}); }

void ProductPetCollection::Bind() {
    StoreProduct::Bind();
    // From here on, a layout that arrives shows the collection itself. One that came earlier is
    // shown by the call below.
    isBound = true;
    ShowCollection();
    // The sale banner stays hidden on this tile, even during a sale. The popular banner depends on
    // the banner text key of the layout.
    onSale = false;
    isPopular = LayoutText(&StoreProductLayout::BannerTextKey) == MOST_POPULAR;
    if (saleBanner)
        saleBanner->SetActive(false);
    if (popularBanner)
        popularBanner->SetActive(isPopular);
}

void ProductPetCollection::ShowCollection() {
    if (!collection)
        return;
    productSprite.Load(productImage.Get(), collection->uiFullCollectionSprite);
    wearableRow.Show(wearableImages, *collection);
    // A collection without a name leaves the title as it is.
    if (!collection->nameKey.empty())
        ShowCollectionTitle(titleText, *this, *collection);
}

void ProductPetCollection::Unbind() {
    StoreProduct::Unbind();
    // A layout that arrives after this no longer shows its collection.
    isBound = false;
    StopTimer();
}

void ProductPetCollection::PurchaseRewards() {
    // The lambda reads onComplete when the purchase ends, not when it starts, so a handler set in
    // between is the one that gets called.
    purchase.Buy(ProductId(), Context(), source, {this, [this](bool success) { onComplete(success); }});
}

void ProductPetCollection::Describe(TypeDescription<ProductPetCollection> type) {
    using Self = ProductPetCollection;
    type.Base<StoreProduct>()
        .Fields<&Self::eventTimer, &Self::titleText, &Self::productImage, &Self::wearableImages, &Self::source,
                &Self::saleBanner, &Self::saleValue, &Self::popularBanner>();
}
DESCRIBED_TYPE(ProductPetCollection, "Tarrowby.ProductPetCollection")

// --- A bundle with a collection ---

void ProductBundlePetCollection::Setup(const ProductContentContext &context) {
    StopTimer();
    timebox = nullptr;
    petRewardModel.reset();
    // FindCollection keeps the present collection if no reward names one, so without this reset
    // the clothes of the former product could stay on show.
    collection = nullptr;
    if (!SetupCommon(context))
        return;
    // Switches the main slot on before the layout is there; SetupRewards fills it later if it
    // comes upon coins.
    if (mainReward && !productRewards.empty())
        mainReward->Host()->SetActive(true);
    RequestLayoutOnSale("ProductBundlePetCollection",
                        Delegate(this, &ProductBundlePetCollection::OnStoreProductLayoutValueSet));
}

void ProductBundlePetCollection::OnStoreProductLayoutValueSet(const StoreProductLayoutPtr &layout,
                                                              const ITimeboxService::Timebox &saleEvent) {
    if (!IsLayoutOf(layout, *this))
        return;
    timebox = saleEvent;
    if (!timebox)
        return;
    if (eventTimer)
        StartTimer();
    // Has to run before FindCollection, because it fills the petRewardModel in which the
    // collection is looked up.
    SetupRewards();
    FindCollection(petRewardModel, collection);
    ShowPrice();
    if (isBound)
        ShowCollection();
}

// Shows coins in the mainReward and other rewards in the slots. Clothes are only remembered here, because they have
// pictures of their own.
void ProductBundlePetCollection::SetupRewards() {
    // Returns true for a reward that must not take up a slot. Among several clothes, the last one
    // visited is remembered. Coins stay out of the slots even if there is no mainReward.
    const auto hasPlaceOfItsOwn = [this](const RewardModel &reward) {
        const bool isCostume =
            reward.Key == AvatarRewards::WEARABLE || reward.Key == AvatarRewards::WEARABLE_COLLECTION;
        if (isCostume)
            petRewardModel = reward;
        else if (reward.Key == "Coins" && mainReward)
            ShowReward(*mainReward, &reward);
        return isCostume || reward.Key == "Coins";
    };
    // One iterator moves through the rewards while the loop moves through the slots. With the
    // rewards coins, wearable, A and B and three slots, the first slot passes over coins and
    // wearable and shows A, the second shows B, and the third is hidden.
    auto reward = productRewards.begin();
    for (const Ref<RewardItem> &slot : rewardItems) {
        while (reward != productRewards.end() && hasPlaceOfItsOwn(*reward))
            ++reward;
        // The postfix increment gives the current reward to this slot and moves on, so no reward
        // fills two slots.
        ShowReward(*slot, reward != productRewards.end() ? &*reward++ : nullptr);
    }
}

void ProductBundlePetCollection::UpdateTimerOnSecond() {
    if (timebox && eventTimer)
        eventTimer->SetText(CostumeSale::TimeLeftIn(*timebox));
}

void ProductBundlePetCollection::Bind() {
    ProductBundleLargeTimed::Bind();
    isBound = true;
    ShowCollection();
}

void ProductBundlePetCollection::Unbind() {
    ProductBundleLargeTimed::Unbind();
    isBound = false;
}

void ProductBundlePetCollection::ShowCollection() {
    // Picture and title are bound here again, because the collection may have become known only
    // after Bind.
    BindProductSprite();
    BindTitleText();
    if (!collection)
        return;
    if (!collection->nameKey.empty())
        LabelTextUtility::SetText(costumeText, CollectionName(*collection));
    wearableRow.Show(wearableImages, *collection);
}

void ProductBundlePetCollection::BindProductSprite() {
    if (collection && !collection->uiFullCollectionSprite.IsEmpty())
        productSprite.Load(productImage.Get(), collection->uiFullCollectionSprite);
}

// Falls back to the base class's title while no collection with a name is known, for instance
// before the layout has arrived.
void ProductBundlePetCollection::BindTitleText() {
    if (collection && !collection->nameKey.empty())
        ShowCollectionTitle(titleText, *this, *collection);
    else
        ProductBundleLargeTimed::BindTitleText();
}

void ProductBundlePetCollection::PurchaseRewards() {
    purchase.Buy(ProductId(), Context(), source, {this, [this](bool success) { onComplete(success); }});
}

void ProductBundlePetCollection::Describe(TypeDescription<ProductBundlePetCollection> type) {
    using Self = ProductBundlePetCollection;
    type.Base<ProductBundleLargeTimed>()
        .Fields<&Self::rewardItems, &Self::source, &Self::costumeText, &Self::wearableImages>();
}
DESCRIBED_TYPE(ProductBundlePetCollection, "Tarrowby.ProductBundlePetCollection")

// --- In the pets' shop ---

void ProductBundlePetShop::Setup(const ProductContentContext &context) {
    productContext = context;
    if (!FindProduct())
        return;
    ShowPrice();
    // The reward at index 0 gets no slot on this tile. With fewer than two rewards there is
    // nothing to fill in, and the slots stay as they are.
    if (productRewards.size() < 2)
        return;
    if (mainReward)
        ShowReward(*mainReward, &productRewards[1]);
    // The slots continue at index 2, after the main reward. With 4 rewards and 3 slots, the first
    // two slots show the rewards 2 and 3, and the last slot is hidden.
    for (size_t i = 0; i < rewardItems.size(); ++i)
        ShowReward(*rewardItems[i], i + 2 < productRewards.size() ? &productRewards[i + 2] : nullptr);
}

void ProductBundlePetShop::Describe(TypeDescription<ProductBundlePetShop> type) {
    type.Base<StoreProduct>().Fields<&ProductBundlePetShop::rewardItems>();
}
DESCRIBED_TYPE(ProductBundlePetShop, "Tarrowby.ProductBundlePetShop")

void PetProductPurchaseButton::PurchaseRewards() { purchase.Buy(ProductId(), Context(), source); }

void PetProductPurchaseButton::Describe(TypeDescription<PetProductPurchaseButton> type) {
    // The source goes into the purchase context, where PET_SHOP keeps the wardrobe from being
    // shown after the purchase.
    type.Base<StoreProductPurchaseButton>().Fields<&PetProductPurchaseButton::source>();
}
DESCRIBED_TYPE(PetProductPurchaseButton, "Tarrowby.PetProductPurchaseButton")

DESCRIBED_ENUM(AvatarWearablePurchaseContext::Source, "Tarrowby.AvatarWearablePurchaseContext.Source",
               {"STORE", CostumePurchase::Source::STORE}, {"PET_SHOP", CostumePurchase::Source::PET_SHOP},
               {"WELCOME_SCREEN", CostumePurchase::Source::WELCOME_SCREEN}, {"POPUP", CostumePurchase::Source::POPUP})

}
