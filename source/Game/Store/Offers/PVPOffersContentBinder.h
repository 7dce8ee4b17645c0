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

// Sells the offer that a competition has for this player, beside its ranking. Bindable parts below it are bound only
// while there is one.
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
    // Shows what stands there with an offer, or without one.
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

    // Without it there is no offer.
    Ref<SceneObject> offerTemplate;
    Ref<StoreProduct> offerBundle;
    // All of them must agree.
    std::vector<Ref<AbstractStoreProductValidator>> offerValidators;
    // What takes its place, and what is there only with it.
    Ref<SceneObject> hideOffers;
    Ref<SceneObject> hideNoOffers;
    // The way to the store, for who lacks the coins.
    Ref<ScriptablePopupSequencer> storeSequencer;

    bool hasOffer = false;
    std::string sku;
    std::vector<Norvex::IBindableComponent *> components;
    Norvex::BusHandlers handlers;
};

}
