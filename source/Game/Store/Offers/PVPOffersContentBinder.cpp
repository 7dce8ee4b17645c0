/*
 * Shows the current offer of a competition in its popup, and removes it once it is bought. Setup
 * clears the old state and requests the offer's layout, which may arrive later in ShowOffer; that
 * method fills the product and sets hasOffer. This flag decides which containers are visible and
 * whether Bind and Unbind pass calls on to the registered components. While bound, the binder
 * listens for purchases of its sku, and for a lack of funds, which opens the store.
 */
#include "Game/Store/Offers/PVPOffersContentBinder.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/Products/StoreProduct.h"
#include "Game/Store/StoreContext.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void PVPOffersContentBinder::Setup(IEventModel *const &model) {
    PVPPopupComponent::Setup(model);
    // The old offer is cleared before the early returns below, so a model without an offer doesn't
    // keep showing the one before it.
    hasOffer = false;
    sku.clear();
    HideContainers();
    const auto *competition = ModelAs<BasicPVPModel>();
    const PVPOfferData *offer = competition ? competition->CurrentOffer() : nullptr;
    if (!offer)
        return;
    const auto layout = ServiceRef<IStoreLayoutProvider>()->GetStoreProductLayout(
        {.layoutId = offer->StoreItemID(), .context = "PVPOffersContentBinder"});
    if (layout)
        layout->WithValue(Delegate(this, &PVPOffersContentBinder::ShowOffer));
}

void PVPOffersContentBinder::ShowOffer(const StoreProductLayoutPtr &layout) {
    ProductContentContext context;
    context.ProductLayout = layout;
    context.EventModel = EventModel();
    context.StoreContext = std::make_shared<StoreContext>();
    // The layout may be null, in which case no item is found and the next check leaves with
    // hasOffer still false.
    context.Item = layout ? ProductContentContext::FindItem(layout->storeProductId) : nullptr;
    if (!offerBundle || !offerTemplate || !context.EventModel || !context.Item)
        return;
    sku = context.Item->ProductId;
    for (const Ref<AbstractStoreProductValidator> &validator : offerValidators)
        if (!validator->IsDataValid(&context))
            return;
    // The product is filled before hasOffer is set and the components are bound, so they don't
    // bind to a product without content.
    offerBundle->Setup(context);
    hasOffer = true;
    // The store may answer after Bind(), so the components are bound here, too.
    BindComponents();
    HideContainers();
}

void PVPOffersContentBinder::HideContainers() {
    if (hideOffers)
        hideOffers->SetActive(!hasOffer);
    if (hideNoOffers)
        hideNoOffers->SetActive(hasOffer);
}

void PVPOffersContentBinder::RegisterComponentToBind(IBindableComponent &component) {
    // A component that registers twice is kept once, so one pass doesn't bind it twice.
    if (!std::ranges::count(components, &component))
        components.push_back(&component);
}
void PVPOffersContentBinder::BindComponents() {
    // Goes by index and reads the size anew each time, because Bind() may register further
    // components. The vector may then move its elements, which would break iterators, and the
    // added ones are still bound in this pass.
    for (size_t i = 0; i < components.size(); ++i)
        components[i]->Bind();
}
void PVPOffersContentBinder::UnbindComponents() {
    for (size_t i = 0; i < components.size(); ++i)
        components[i]->Unbind();
}

void PVPOffersContentBinder::Bind() {
    // If the layout hasn't arrived yet, the components are left out here and ShowOffer binds them
    // later.
    if (hasOffer)
        BindComponents();
    HideContainers();
    handlers.Add<HardPurchaseFinished>(this, &PVPOffersContentBinder::OnHardPurchase);
    handlers.Add<SoftPurchaseSuccess>(this, &PVPOffersContentBinder::OnSoftPurchase);
    handlers.Add<InsufficientFundsEvent>(this, &PVPOffersContentBinder::OnInsufficientFunds);
}
void PVPOffersContentBinder::Unbind() {
    if (hasOffer)
        UnbindComponents();
    handlers.Remove();
}

static std::string_view ProductOf(const AbstractPurchaseSuccess &event) {
    const auto item = event.Context ? event.Context->Item() : nullptr;
    // An empty view means that the event has no context or item. It matches no offer, because
    // OnPurchaseSuccess leaves if sku is empty, and otherwise the two differ.
    return item ? std::string_view(item->ProductId) : std::string_view();
}
void PVPOffersContentBinder::OnHardPurchase(HardPurchaseFinished &event) { OnPurchaseSuccess(ProductOf(event)); }
void PVPOffersContentBinder::OnSoftPurchase(SoftPurchaseSuccess &event) { OnPurchaseSuccess(ProductOf(event)); }

void PVPOffersContentBinder::OnPurchaseSuccess(std::string_view productId) {
    if (sku.empty() || productId != sku)
        return;
    const auto *competition = ModelAs<BasicPVPModel>();
    // The purchase is counted in the competition only while this component is active, but the
    // offer is hidden in either case.
    if (competition && IsActiveAndEnabled())
        competition->IncrementNumPurchasedOffer();
    // The offer stays gone until Setup runs again and the layout of the next one arrives.
    hasOffer = false;
    HideContainers();
}

void PVPOffersContentBinder::OnInsufficientFunds() {
    // Filled by TryGetItem, the last of the conditions, so the lookup happens only if the others
    // allow a visit to the store.
    std::shared_ptr<SoftStoreItem> item;
    // If this popup isn't on top, a store may already be open over it, and sells the coins itself.
    if (!hasOffer || !storeSequencer ||
        GetComponentInParent<AbstractPopup>(true) != Services::Popup()->CurrentPopup() ||
        !ServiceRef<IStoreItemProvider>()->TryGetItem(sku, item))
        return;
    const auto visit = std::make_shared<StoreContext>();
    visit->SetStore(std::string(Store::Type::MAIN));
    visit->SetEntryPoint(std::string(Store::StoreEntryPoints::COINS));
    // The target is the full price, not the missing part: for an item that costs 500, a player who
    // has 200 is still sent with a target of 500.
    visit->SetTargetReward(std::make_shared<RewardModel>(item->Currency, item->Cost));
    storeSequencer->Execute({}, visit);
}

void PVPOffersContentBinder::Describe(TypeDescription<PVPOffersContentBinder> type) {
    using Self = PVPOffersContentBinder;
    type.Base<PVPPopupComponent>()
        .Fields<&Self::offerTemplate, &Self::offerBundle, &Self::offerValidators, &Self::hideOffers,
                &Self::hideNoOffers, &Self::storeSequencer>();
}
DESCRIBED_TYPE(PVPOffersContentBinder, "Tarrowby.PVPOffersContentBinder")

}
