/*
 * Keeps one flag of the main quest in its saved state and registers the event's quest types.
 * Reading goes through StateObject(), while writing goes through the quest manager's record for
 * the same quest.
 */
#include "Game/LiveEvents/StarBiscuits/StarBiscaneQuestModels.h"

#include "Game/EventKit/EventSettings.h"

#include "Foundation/Describe.h"
#include "GameServices/quest/DefaultQuestManager.h"

namespace Tarrowby {

static constexpr std::string_view HAS_SHOWN_FTUE = "hasShownFTUE";

bool StarBiscaneQuestModel::HasShownFTUE() const {
    // If no value can be read, the flag counts as false, as for a quest that has never set it.
    return Lenient<bool>(StateObject(), HAS_SHOWN_FTUE).value_or(false);
}

void StarBiscaneQuestModel::SetHasShownFTUE(bool has) {
    auto *manager = dynamic_cast<gs::quest::DefaultQuestManager *>(&questManager());
    // With a manager of another type, or without a record for this quest, nothing is written and
    // the flag keeps its value.
    const Dictionary record = manager ? manager->GetQuestState(Id()) : nullptr;
    if (!record)
        return;
    record.Set(HAS_SHOWN_FTUE, has);
    // Comes after Set, so that the record already holds the new value when the manager is told.
    OnSetStateDataComplete(*manager);
}

void StarBiscaneQuestModel::Describe(TypeDescription<StarBiscaneQuestModel> type) {
    type.Base<BaseCollectionMainQuestModel>().Mark(EventSettings());
}
void StarBiscaneSubQuestModel::Describe(TypeDescription<StarBiscaneSubQuestModel> type) {
    type.Base<BaseCollectionSubQuestModel>().Mark(EventSettings());
}
DESCRIBED_TYPE(StarBiscaneQuestModel, "Tarrowby.StarBiscaneQuestModel")
DESCRIBED_TYPE(StarBiscaneSubQuestModel, "Tarrowby.StarBiscaneSubQuestModel")

class StarBiscaneSubQuestTracking final : public BaseCollectionSubQuestTracking {
public:
    std::string GetEventId(Norvex::IEventModel &) const override { return "StarBiscane"; }
    static void Describe(TypeDescription<StarBiscaneSubQuestTracking> type) {
        type.Base<BaseCollectionSubQuestTracking>();
    }
};
DESCRIBED_TYPE(StarBiscaneSubQuestTracking, "Tarrowby.StarBiscaneSubQuestTracking")

}
