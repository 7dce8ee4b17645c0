#pragma once

#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/EventKit/Pvp/PVPComponents.h"
#include "Game/Store/IStoreLayoutProvider.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class AbstractStoreProductValidator;
class StoreProduct;
struct HardPurchaseFinished;
struct SoftPurchaseSuccess;

// Sells the offer that a competition has for this player, beside its ranking.
class PVPOffersContentBinder : public PVPPopupComponent {
public:
    void Setup(Norvex::IEventModel *const &model) override;
    void Bind() override;
    void Unbind() override;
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

    Ref<StoreProduct> offerBundle;
    // All of them must agree.
    std::vector<Ref<AbstractStoreProductValidator>> offerValidators;
    // What takes its place, and what is there only with it.
    Ref<SceneObject> hideOffers;
    Ref<SceneObject> hideNoOffers;

    bool hasOffer = false;
    std::string sku;
    Norvex::BusHandlers handlers;
};

}
