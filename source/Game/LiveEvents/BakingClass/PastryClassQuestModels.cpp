/*
 * Registers the baking class's two quest models with their settings. The event has a list "tasks",
 * described with the strings "image" and "finalPastrySpriteID", while the recipe names no settings
 * of its own.
 */
#include "Game/LiveEvents/BakingClass/PastryClassQuestModels.h"

#include "Game/EventKit/EventSettings.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void PastryClassEventQuestModel::Describe(TypeDescription<PastryClassEventQuestModel> type) {
    type.Base<RecurringTaskEventQuestModel>().Mark(EventSettings().Has<List>(
        "tasks", TaskSettings(EventSettings().Has<std::string>("image")).Has<std::string>("finalPastrySpriteID")));
}
void PastryClassRecipeQuestModel::Describe(TypeDescription<PastryClassRecipeQuestModel> type) {
    type.Base<RecurringTaskBonusQuestModel>().Mark(EventSettings());
}
DESCRIBED_TYPE(PastryClassEventQuestModel, "Tarrowby.PastryClassEventQuestModel")
DESCRIBED_TYPE(PastryClassRecipeQuestModel, "Tarrowby.PastryClassRecipeQuestModel")

}
