#include "Game/LiveEvents/BakingClass/PastryClassQuestModels.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void PastryClassEventQuestModel::Describe(TypeDescription<PastryClassEventQuestModel> type) {
    type.Base<RecurringTaskEventQuestModel>();
}
void PastryClassRecipeQuestModel::Describe(TypeDescription<PastryClassRecipeQuestModel> type) {
    type.Base<RecurringTaskBonusQuestModel>();
}
DESCRIBED_TYPE(PastryClassEventQuestModel, "Tarrowby.PastryClassEventQuestModel")
DESCRIBED_TYPE(PastryClassRecipeQuestModel, "Tarrowby.PastryClassRecipeQuestModel")

}
