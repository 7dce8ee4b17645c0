#pragma once

#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/EventKit/Pvp/PVPComponents.h"
#include "Game/Store/IStoreLayoutProvider.h"
#include "Game/UI/Sequences/ScriptablePopupSequencer.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class AbstractStoreProductValidator;
class StoreProduct;
struct HardPurchaseFinished;
struct SoftPurchaseSuccess;

// Sells the offer that a competition has for this player, beside its ranking. Bindable components below it are bound
// only while there is an offer.
class PVPOffersContentBinder : public PVPPopupComponent, public Norvex::IComponentBinder {
public:
    void Setup(Norvex::IEventModel *const &model) override;
    void Bind() override;
    void Unbind() override;
    void BindComponents() override;
    void UnbindComponents() override;
    void RegisterComponentToBind(Norvex::IBindableComponent &component) override;
    void UnregisterComponentToBind(Norvex::IBindableComponent &component) override {
        std::erase(components, &component);
    }
    // Hides hideOffers while there is an offer, and hideNoOffers while there is none.
    virtual void HideContainers();

    static void Describe(TypeDescription<PVPOffersContentBinder> type);

protected:
    bool HasOffer() const { return hasOffer; }

private:
    void ShowOffer(const StoreProductLayoutPtr &layout);
    void OnHardPurchase(HardPurchaseFinished &event);
    void OnSoftPurchase(SoftPurchaseSuccess &event);
    void OnPurchaseSuccess(std::string_view productId);
    void OnInsufficientFunds();

    // If null, no offer is shown.
    Ref<SceneObject> offerTemplate;
    Ref<StoreProduct> offerBundle;
    // An offer is shown only if all of these accept it.
    std::vector<Ref<AbstractStoreProductValidator>> offerValidators;
    // hideOffers is shown only without an offer, hideNoOffers only with one.
    Ref<SceneObject> hideOffers;
    Ref<SceneObject> hideNoOffers;
    // Opens the store for a player who lacks the coins.
    Ref<ScriptablePopupSequencer> storeSequencer;

    bool hasOffer = false;
    std::string sku;
    std::vector<Norvex::IBindableComponent *> components;
    Norvex::BusHandlers handlers;
};

}
