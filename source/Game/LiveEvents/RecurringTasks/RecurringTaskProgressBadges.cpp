/*
 * Defines progress badges for recurring tasks, which share one extra condition for the
 * achievements context and otherwise rely on the base quest badge. The Pegfall badge also writes
 * its own count into a label.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/Pegfall/IPegfallModels.h"
#include "Game/LiveEvents/RecurringTasks/IRecurringTaskBonusQuestModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// After a win these are only seen if that very win has counted.
class RecurringTaskProgressBadge : public BaseQuestProgressBadge {
protected:
    bool CanShowContextAchievements(Norvex::IEventModel &model) override {
        // A model that isn't a recurring task gives null here, so the badge stays hidden. The base
        // class is asked last and can still refuse.
        const auto *task = dynamic_cast<const IRecurringTaskBonusQuestModel *>(&model);
        return task && task->HasProgressedThisLevel() && BaseQuestProgressBadge::CanShowContextAchievements(model);
    }
};

class DizodoVazuProgressBadge final : public RecurringTaskProgressBadge {
public:
    // Names BaseQuestProgressBadge as the base because RecurringTaskProgressBadge in between has
    // no description of its own.
    static void Describe(TypeDescription<DizodoVazuProgressBadge> type) { type.Base<BaseQuestProgressBadge>(); }
};

class PastryClassProgressBadge final : public RecurringTaskProgressBadge {
public:
    static void Describe(TypeDescription<PastryClassProgressBadge> type) { type.Base<BaseQuestProgressBadge>(); }
};

class PegfallProgressBadge final : public RecurringTaskProgressBadge {
public:
    void Refresh() override {
        // With a model of another kind the label keeps its present text.
        if (const auto *pegfall = ModelAs<IPegfallTaskQuestModel>())
            valueText->SetText(ToText(pegfall->CoinWinCount()));
    }

    static void Describe(TypeDescription<PegfallProgressBadge> type) {
        type.Base<BaseQuestProgressBadge>().Field<&PegfallProgressBadge::valueText>("valueText");
    }

private:
    Ref<Label> valueText;
};

DESCRIBED_TYPE(DizodoVazuProgressBadge, "Tarrowby.DizodoVazuProgressBadge")
DESCRIBED_TYPE(PastryClassProgressBadge, "Tarrowby.PastryClassProgressBadge")
DESCRIBED_TYPE(PegfallProgressBadge, "Tarrowby.PegfallProgressBadge")

}
