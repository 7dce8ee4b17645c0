#pragma once

#include "Foundation/Target.h"

#include <memory>

namespace Norvex {
struct CampaignPurchaseCompletedEvent;
}

namespace Tarrowby {

class TemplateSaleAction;
struct TemplateSaleActionCompleteEvent;
struct TemplateSaleActionReceivedEvent;

// Keeps the campaign's sale that is on at the moment, for its badge on the map and its row in the store. The popup of a
// sale is shown only once as long as the sale is on.
class TemplateSaleActionInstanceManager final : public Target {
public:
    TemplateSaleActionInstanceManager();

    bool TryGetCurrentTemplateSaleAction(std::shared_ptr<TemplateSaleAction> &action) const;

private:
    void OnReceived(TemplateSaleActionReceivedEvent &event);
    void OnComplete(TemplateSaleActionCompleteEvent &event);
    void OnPurchase(Norvex::CampaignPurchaseCompletedEvent &event);
    // Drops the former player's sale; the next entry to the map asks for the new player's.
    void OnPlayerIdChanged() { SetCurrent(nullptr); }
    void SetCurrent(std::shared_ptr<TemplateSaleAction> action);
    void OnSecond();

    std::shared_ptr<TemplateSaleAction> currentAction;
};

}
