/*
 * Puts the number from a Pegfall task's CoinWinCount() into a label on each refresh, so it shows
 * the chips left to drop or, without any, what the next win brings. With another model the label
 * keeps its text.
 */
#include "Game/EventKit/Badges/RecurringTaskProgressBadge.h"
#include "Game/LiveEvents/SugarDrop/PegfallQuestModels.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class PegfallProgressBadge final : public RecurringTaskProgressBadge {
public:
    void Refresh() override {
        if (const auto *pegfall = ModelAs<PegfallTaskQuestModel>())
            valueText->SetText(ToText(pegfall->CoinWinCount()));
    }

    static void Describe(TypeDescription<PegfallProgressBadge> type) {
        type.Base<BaseQuestProgressBadge>().Fields<&PegfallProgressBadge::valueText>();
    }

private:
    Ref<Label> valueText;
};
DESCRIBED_TYPE(PegfallProgressBadge, "Tarrowby.PegfallProgressBadge")

}
