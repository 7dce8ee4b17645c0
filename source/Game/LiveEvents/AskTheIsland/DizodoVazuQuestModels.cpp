/*
 * Implements the bubble hint of the survey's event and describes the settings and the field that
 * its quest models take from data.
 */
#include "Game/LiveEvents/AskTheIsland/DizodoVazuQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/QuestGuides.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

bool DizodoVazuEventQuestModel::ShouldShowBubbleFtue(bool incrementIfTrue) {
    // Without a bubbleFtue the answer is false and no showing is counted.
    return bubbleFtue && bubbleFtue->ShouldShow(this, incrementIfTrue);
}

void DizodoVazuEventQuestModel::Describe(TypeDescription<DizodoVazuEventQuestModel> type) {
    type.Base<RecurringTaskEventQuestModel>().Fields<&DizodoVazuEventQuestModel::bubbleFtue>().Mark(
        EventSettings().Has<List>("tasks", TaskSettings(EventSettings().Has<int32_t>("count"))));
}
void DizodoVazuSurveyQuestModel::Describe(TypeDescription<DizodoVazuSurveyQuestModel> type) {
    type.Base<RecurringTaskBonusQuestModel>().Mark(EventSettings());
}
DESCRIBED_TYPE(DizodoVazuEventQuestModel, "Tarrowby.DizodoVazuEventQuestModel")
DESCRIBED_TYPE(DizodoVazuSurveyQuestModel, "Tarrowby.DizodoVazuSurveyQuestModel")

}
