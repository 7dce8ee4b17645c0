/*
 * Writes the coins that the current level brings into a badge's label. Each Refresh asks the
 * badge's model for the number anew, through the bank interface, and stores nothing itself.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/PiggyBank/IPiggyBankQuestModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The coins that the level puts into it.
class PiggyBankProgressBadge final : public BaseQuestProgressBadge {
public:
    void Refresh() override {
        const auto *bank = ModelAs<IPiggyBankQuestModel>();
        // Without a bank model the badge shows 0.
        coinAmount->SetText(ToText(bank ? bank->CoinsForCurrentLevel() : 0));
    }

    static void Describe(TypeDescription<PiggyBankProgressBadge> type) {
        type.Base<BaseQuestProgressBadge>().Fields<&PiggyBankProgressBadge::coinAmount>();
    }

private:
    Ref<Label> coinAmount;
};
DESCRIBED_TYPE(PiggyBankProgressBadge, "Tarrowby.PiggyBankProgressBadge")

}
