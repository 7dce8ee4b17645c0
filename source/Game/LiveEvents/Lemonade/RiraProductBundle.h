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

// What sells something in Rira's sale. From the purchase on it follows the store until that has an answer; a payment
// that is left pending counts as a failure.
class RiraProductBundle : public Component {
public:
    Action PurchaseBeginCallback;

    void Setup(RiraQuestModel *model);
    // Shows what the sale offers now.
    virtual void Bind() = 0;

    static void Describe(TypeDescription<RiraProductBundle> type);

protected:
    // The one it was given, else the first that runs.
    RiraQuestModel *QuestModel();
    // For the model to fill.
    RiraPurchaseContext &NewPurchaseContext(std::string_view suffix);
    const RiraPurchaseContext *PurchaseContext() const { return purchaseContext.get(); }
    // None where the offer has no product of the store.
    const HardStoreItem *Item() const;

    void Buy();
    virtual void OnPurchaseAttempt(bool success) = 0;
    // What was bought has been shown.
    virtual void OnRewardsComplete() = 0;

private:
    void End(bool success);
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    void OnPurchasePending(Norvex::PurchasePendingEvent &event);
    void OnPurchaseFailure(Norvex::PurchaseFailureEvent &event);
    void OnPurchaseRefused(HardPurchaseFailure &event);
    void OnStoreMissing() { End(false); }

    // What analytics call the purchases begins with the id.
    std::string id = "rira";
    std::string context{Norvex::RewardConstants::Context::PURCHASE};

    Ref<RiraQuestModel> riraQuestModel;
    std::shared_ptr<RiraPurchaseContext> purchaseContext;
    Norvex::BusHandlers handlers;
};

}
