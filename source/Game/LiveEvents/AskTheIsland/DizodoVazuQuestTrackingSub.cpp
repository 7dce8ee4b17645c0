/*
 * Turns a survey quest into the details that analytics receives for an answer.
 */
#include "Game/EventKit/RecurringTasks/AnsweringQuestTracking.h"
#include "Game/LiveEvents/AskTheIsland/DizodoVazuQuestModels.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Reports a survey to analytics.
class DizodoVazuQuestTrackingSub final : public AnsweringTaskQuestTracking {
public:
    Details GetData(Norvex::IEventModel &model) const override {
        const auto *const survey = dynamic_cast<const DizodoVazuSurveyQuestModel *>(&model);
        const Dictionary task = survey ? survey->CurrentTask() : nullptr;
        // Another kind of model, or a task that is present but empty, gives empty details. A null
        // task doesn't: the answer is still reported.
        return survey && !(task && task.IsEmpty()) ? AnswerOf(*survey) : Details();
    }

    static void Describe(TypeDescription<DizodoVazuQuestTrackingSub> type) { type.Base<AnsweringTaskQuestTracking>(); }
};
DESCRIBED_TYPE(DizodoVazuQuestTrackingSub, "Tarrowby.DizodoVazuQuestTrackingSub")

}
