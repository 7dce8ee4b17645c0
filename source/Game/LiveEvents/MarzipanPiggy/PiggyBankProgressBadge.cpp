#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/MarzipanPiggy/IPiggyBankQuestModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows the coins that the level puts into the bank.
class PiggyBankProgressBadge final : public BaseQuestProgressBadge {
public:
    void Refresh() override {
        const auto *bank = ModelAs<IPiggyBankQuestModel>();
        coinAmount->SetText(ToText(bank ? bank->CoinsForCurrentLevel() : 0));
    }

    static void Describe(TypeDescription<PiggyBankProgressBadge> type) {
        type.Base<BaseQuestProgressBadge>().Fields<&PiggyBankProgressBadge::coinAmount>();
    }

protected:
    // Shows no loss if the bank has ended during the level.
    bool CanShowLoseProgress(Norvex::IEventModel &model) override {
        return model.IsActive() && BaseQuestProgressBadge::CanShowLoseProgress(model);
    }

private:
    Ref<Label> coinAmount;
};
DESCRIBED_TYPE(PiggyBankProgressBadge, "Tarrowby.PiggyBankProgressBadge")

}
