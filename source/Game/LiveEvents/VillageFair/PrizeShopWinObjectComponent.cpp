/*
 * Lets the manager have this component's asset only while a prize shop model is active and expects
 * tickets from the win. Without an active model the answer is no, and the manager itself plays no
 * part in it.
 */
#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/LiveEvents/VillageFair/PrizeShopQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// For the card before a level: says that its win will bring tickets.
class PrizeShopWinObjectComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<PrizeShopWinObjectComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &) const override {
        const auto *const shop = ActiveModel<PrizeShopQuestModel>();
        return shop && shop->WillBringTickets();
    }
};
DESCRIBED_TYPE(PrizeShopWinObjectComponent, "Tarrowby.PrizeShopWinObjectComponent")

}
