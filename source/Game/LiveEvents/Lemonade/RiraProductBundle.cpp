/*
 * Takes a purchase from its prepared context to one result for the derived class. Setup stores the
 * model and calls Bind, where the derived class gets a context from NewPurchaseContext and has the
 * model fill it in. Buy then waits for the store's answer, and End removes the handlers before it
 * reports, so that a second answer isn't reported again. Buy dereferences the context, so a press
 * checks Item() first.
 */
#include "Game/LiveEvents/Lemonade/RiraProductBundle.h"

#include "Game/Events/PurchaseEvents.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void RiraProductBundle::Setup(RiraQuestModel *model) {
    riraQuestModel = model;
    Bind();
}

RiraQuestModel *RiraProductBundle::QuestModel() {
    if (!riraQuestModel)
        riraQuestModel = ServiceRef<IQuestModelManager>()->GetFirstActiveQuest<RiraQuestModel>();
    return riraQuestModel.Get();
}

RiraPurchaseContext &RiraProductBundle::NewPurchaseContext(std::string_view suffix) {
    // Stops waiting for an earlier purchase, whose answer would otherwise be compared with the new
    // context.
    handlers.Remove();
    purchaseContext = std::make_shared<RiraPurchaseContext>();
    purchaseContext->context = context;
    purchaseContext->placementID = Format("{0}_{1}", id, suffix);
    purchaseContext->id = purchaseContext->placementID;
    if (const RiraQuestModel *sale = QuestModel())
        purchaseContext->note.title = sale->DisplayName().value_or("");
    // A failure is ignored here, since End(false) reports it through OnPurchaseAttempt.
    purchaseContext->onComplete = {this, [this](bool success) {
                                       if (success)
                                           OnRewardsComplete();
                                   }};
    return *purchaseContext;
}

const HardStoreItem *RiraProductBundle::Item() const {
    return purchaseContext ? dynamic_cast<const HardStoreItem *>(purchaseContext->Item().get()) : nullptr;
}

void RiraProductBundle::Buy() {
    using Self = RiraProductBundle;
    // The handlers are added before the purchase starts, so that an answer sent during the call
    // isn't missed.
    handlers.Add<PurchaseSuccessEvent>(this, &Self::OnPurchaseSuccess);
    handlers.Add<PurchasePendingEvent>(this, &Self::OnPurchasePending);
    handlers.Add<PurchaseFailureEvent>(this, &Self::OnPurchaseFailure);
    handlers.Add<HardPurchaseFailure>(this, &Self::OnPurchaseRefused);
    handlers.Add<UninitializedStoreEvent>(this, &Self::OnStoreMissing);
    handlers.Add<UninitializedStorePurchaseEvent>(this, &Self::OnStoreMissing);
    PurchaseBeginCallback();
    ServiceRef<IPurchaseService>()->Purchase(*purchaseContext);
}

void RiraProductBundle::End(bool success) {
    handlers.Remove();
    OnPurchaseAttempt(success);
}

void RiraProductBundle::OnPurchaseSuccess(PurchaseSuccessEvent &event) {
    // Drinks may share a product, so success is matched by BundleID. For a context with rewards,
    // this is made of placement ID and SKU: "rira_1" and "drink" give "rira_1_drink".
    if (Item() && event.BundleID() == Item()->BundleID)
        End(true);
}

void RiraProductBundle::OnPurchasePending(PurchasePendingEvent &event) {
    // The SKU is enough here, because a bundle listens only after its own call of Buy.
    if (Item() && Item()->IsSoldAs(event.productSku))
        End(false);
}

void RiraProductBundle::OnPurchaseFailure(PurchaseFailureEvent &event) {
    if (Item() && Item()->IsSoldAs(event.productSku))
        End(false);
}

// Called when a purchase has failed before it reached the store.
void RiraProductBundle::OnPurchaseRefused(HardPurchaseFailure &event) {
    if (event.Context == purchaseContext.get())
        End(false);
}

void RiraProductBundle::Describe(TypeDescription<RiraProductBundle> type) {
    type.Base<Component>().Fields<&RiraProductBundle::id, &RiraProductBundle::context>();
}

}
