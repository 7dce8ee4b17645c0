#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/MarzipanPiggy/IPiggyBankQuestModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The coins that the level puts into it.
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
    // A level that was begun in time still adds its coins, but to a bank that may have gone meanwhile.
    bool CanShowLoseProgress(Norvex::IEventModel &model) override {
        return model.IsActive() && BaseQuestProgressBadge::CanShowLoseProgress(model);
    }

private:
    Ref<Label> coinAmount;
};
DESCRIBED_TYPE(PiggyBankProgressBadge, "Tarrowby.PiggyBankProgressBadge")

}
