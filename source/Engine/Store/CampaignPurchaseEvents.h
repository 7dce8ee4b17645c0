#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Describe.h"

#include <memory>

namespace gs::crm::v3 {
class PendingPurchase;
}

namespace Norvex {

// A campaign's purchase has been paid and granted. It may have begun before the last start of the app. Sent before the
// campaign itself is informed.
struct CampaignPurchaseCompletedEvent : GameEvent<CampaignPurchaseCompletedEvent> {
    static void Describe(TypeDescription<CampaignPurchaseCompletedEvent> type) { type.Interface<IGameEvent>(); }

    std::shared_ptr<gs::crm::v3::PendingPurchase> purchase;
};

}
