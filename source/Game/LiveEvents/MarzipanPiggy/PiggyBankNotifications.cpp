/*
 * Lets the notification about a full bank be queued only if the base class agrees and the first
 * piggy bank event found is active and at its maximum; without such an event it refuses.
 */
#include "Game/Notifications/Kinds/BaseLocalNotification.h"

#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/MarzipanPiggy/IPiggyBankQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class PiggyBankFullNotification final : public EventNotification {
public:
    bool CanQueue() override {
        if (!EventNotification::CanQueue())
            return false;
        const auto *bank = FindFirstEvent<IPiggyBankQuestModel>();
        return bank && bank->IsActive() && bank->HasMetMaxCoins();
    }
    static void Describe(TypeDescription<PiggyBankFullNotification> type) { type.Base<EventNotification>(); }
};
DESCRIBED_TYPE(PiggyBankFullNotification, "Tarrowby.PiggyBankFullNotification")

}
