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

// Keeps the campaign's sale that is on at the moment, for its badge on the map and its row in the store. One that comes
// in shows its popup, but not again for as long as it is on.
class TemplateSaleActionInstanceManager final : public Target {
public:
    TemplateSaleActionInstanceManager();

    // False when there is none.
    bool TryGetCurrentTemplateSaleAction(std::shared_ptr<TemplateSaleAction> &action) const;

private:
    void OnReceived(TemplateSaleActionReceivedEvent &event);
    void OnComplete(TemplateSaleActionCompleteEvent &event);
    void OnPurchase(Norvex::CampaignPurchaseCompletedEvent &event);
    // The next entry of the map asks for the new player's own.
    void OnPlayerIdChanged() { SetCurrent(nullptr); }
    void SetCurrent(std::shared_ptr<TemplateSaleAction> action);
    void OnSecond();

    std::shared_ptr<TemplateSaleAction> currentAction;
};

}
