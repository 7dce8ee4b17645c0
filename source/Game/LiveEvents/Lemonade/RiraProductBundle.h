#pragma once

#include "Game/LiveEvents/Lemonade/RiraPurchaseContext.h"
#include "Game/LiveEvents/Lemonade/RiraQuestModel.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {
struct PurchaseSuccessEvent;
struct PurchaseFailureEvent;
struct PurchasePendingEvent;
}

namespace Tarrowby {

struct HardPurchaseFailure;

// The base class of what can be bought in Rira's sale. Waits for the store's answer once a purchase has begun. A
// payment that is left pending counts as a failure.
class RiraProductBundle : public Component {
public:
    Action PurchaseBeginCallback;

    void Setup(RiraQuestModel *model);
    // Shows what the sale offers now.
    virtual void Bind() = 0;

    static void Describe(TypeDescription<RiraProductBundle> type);

protected:
    // The sale that was passed to Setup, else the first that is running.
    RiraQuestModel *QuestModel();
    // Replaces the purchase context by a new one, which the model then fills in.
    RiraPurchaseContext &NewPurchaseContext(std::string_view suffix);
    const RiraPurchaseContext *PurchaseContext() const { return purchaseContext.get(); }
    // Null if the offer has no product of the store.
    const HardStoreItem *Item() const;

    void Buy();
    virtual void OnPurchaseAttempt(bool success) = 0;
    // Called after the popup has shown what was bought.
    virtual void OnRewardsComplete() = 0;

private:
    void End(bool success);
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    void OnPurchasePending(Norvex::PurchasePendingEvent &event);
    void OnPurchaseFailure(Norvex::PurchaseFailureEvent &event);
    void OnPurchaseRefused(HardPurchaseFailure &event);
    void OnStoreMissing() { End(false); }

    // The names of the purchases in analytics begin with this id.
    std::string id = "rira";
    std::string context{Norvex::RewardConstants::Context::PURCHASE};

    Ref<RiraQuestModel> riraQuestModel;
    std::shared_ptr<RiraPurchaseContext> purchaseContext;
    Norvex::BusHandlers handlers;
};

}
