/*
 * Ties a cooldown to the attempts of one event's task. TimeboxData supplies the task's latest
 * attempt number as data for the timebox, and CheckTimebox compares the number it finds there with
 * the current one. Both must use the same key and look the task up in the same way, or the numbers
 * can't be compared.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"
#include "Game/UI/Validators/Cooldowns.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// A cooldown that ends early when the player gets another round of an event's task, or has none left to play.
class WaitingRoundsCooldown final : public TimeboxCooldown {
public:
    static void Describe(TypeDescription<WaitingRoundsCooldown> type) {
        type.Base<TimeboxCooldown>().Fields<&WaitingRoundsCooldown::eventTypeName>();
    }

private:
    static constexpr std::string_view roundsKey = "rounds";

    const RecurringTaskQuestModel *Task() const {
        for (const Norvex::IEventModel *model : FindEventsOfType(eventTypeName))
            if (const auto *task = dynamic_cast<const RecurringTaskQuestModel *>(model))
                return task;
        return nullptr;
    }
    Dictionary TimeboxData() const override {
        const RecurringTaskQuestModel *const task = Task();
        return {{roundsKey, task ? task->LatestAttempt() : 0}};
    }
    bool CheckTimebox(const Norvex::ITimeboxEventModel &eventState) const override {
        const RecurringTaskQuestModel *const task = Task();
        // The cases that end the wait come before the base's own check. If 3 was stored and
        // LatestAttempt() is now 4, the answer is true at once; if it is still 3 with attempts
        // pending, the base class decides.
        return !task || !task->HasPendingAttempts() ||
               Lenient<int64_t>(eventState.Data(), roundsKey) != task->LatestAttempt() ||
               TimeboxCooldown::CheckTimebox(eventState);
    }

    // The class of the task's quest model.
    Norvex::ModelKind eventTypeName;
};
DESCRIBED_TYPE(WaitingRoundsCooldown, "Tarrowby.WaitingRoundsCooldown")

}
