/*
 * Answers yes-or-no questions about the daily specials: whether tasks or rewards are left, and
 * whether an event or popup may start by itself. The rules at the top read the models afresh on
 * each call. The classes after them plug into shared validators by overriding IsDataValid. Of
 * these, only DailySpecialsSequencedPopupValidator has a field of its own: one event handler sets
 * it, another clears it, and IsDataValid reads it.
 */
#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/Events/PopupEvents.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemCustomData.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2QuestModels.h"

#include "Engine/LiveEvents/Quests/QuestEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"

namespace Tarrowby {

using namespace Norvex;

// Looks at the quest "ds_hard" alone, whatever the other tasks are doing. Without a quest manager,
// or if that quest is absent or of another type, the answer is false.
RULE_VALIDATOR(DailySpecialsEventModelInProgressValidator, EventModelRule, ) {
    const auto quests = FindService<IQuestModelManager>();
    const auto hardest = quests ? dynamic_cast<IDailySpecialsSubQuestModel *>(quests->GetById("ds_hard")) : nullptr;
    return hardest && hardest->State() < QuestModelState::RewardsGranted;
}

// --- Tasks of the day that aren't done, or whose reward isn't claimed ---

RULE_VALIDATOR(DailySpecialsTasksLeftValidator, EventModelRule, IDailySpecialsQuestModel &model) {
    // A task counts as left in any state ordered before RewardsGranted, so this relies on the
    // order of the enum. An empty list of tasks gives false.
    return std::ranges::any_of(model.SubQuests(), [](const IDailySpecialsSubQuestModel *task) {
        return task->State() < QuestModelState::RewardsGranted;
    });
}
RULE_VALIDATOR(DailySpecialsV2TasksLeftValidator, EventModelRule, DailySpecialsV2MainQuestModel &model) {
    // The second test covers a reward that still waits to be chosen, whatever the state. With 3
    // tasks completed and 2 claimed, MilestoneReached() finds 2 < 3 and the answer stays true.
    return model.State() < QuestModelState::RewardsGranted || model.MilestoneReached();
}
RULE_VALIDATOR(DailySpecialGemTasksLeftValidator, EventModelRule, DailySpecialGemModel &model) {
    return !model.AllTaskCompleted() || model.GetClaimableTaskCount() > 0;
}

// --- Popups that come by themselves ---

// True if the popup of the daily tasks may open by itself again.
RULE_VALIDATOR(DailySpecialsGemSequencedPopupValidator, ValidatedEventRule, DailySpecialGemModel &model) {
    return model.IsActive() && model.DailySpecialsMainPopupCoolDownOver();
}

// Lets the event begin by itself once its prerequisite is complete, if the event's own data can be read.
class ScriptableStartDailySpecialGemModelValidator final : public ScriptableStartGemModelValidator {
public:
    bool IsDataValid(const StartGemModelContext &context) override {
        const auto *model = dynamic_cast<const DailySpecialGemModel *>(context.GemModel);
        if (!model)
            return false;
        try {
            // The result isn't used. The call is made because it throws when the data can't be
            // read, which must keep the event from starting rather than reach the caller.
            model->GetGemEventData<DailySpecialGemCustomData>();
        } catch (const std::exception &) {
            CaughtExceptionLogger::Error<ScriptableStartDailySpecialGemModelValidator>();
            return false;
        }
        return model->PrerequisiteComplete();
    }

    static void Describe(TypeDescription<ScriptableStartDailySpecialGemModelValidator> type) {
        type.Base<ScriptableStartGemModelValidator>();
    }
};
DESCRIBED_TYPE(ScriptableStartDailySpecialGemModelValidator, "Tarrowby.ScriptableStartDailySpecialGemModelValidator")

class DailySpecialRewardFlowPopupValidator final : public SequencedEventPopupValidator {
public:
    bool IsDataValid(const IContext *const &context) override {
        return FindInEvents(&HasClaims) && SequencedEventPopupValidator::IsDataValid(context);
    }

    static void Describe(TypeDescription<DailySpecialRewardFlowPopupValidator> type) {
        type.Base<SequencedEventPopupValidator>();
    }

private:
    static bool HasClaims(IDailySpecialGemModel &model) {
        // Claimable tasks alone aren't enough: the player's event must also be in the state
        // Completed, so rewards earned while it is in another state don't open this popup.
        return model.IsActive() && model.GemUserEvent()->State == GemUserEventState::Completed &&
               model.GetClaimableTaskCount() > 0;
    }
};
DESCRIBED_TYPE(DailySpecialRewardFlowPopupValidator, "Tarrowby.DailySpecialRewardFlowPopupValidator")

// Whether new specials have begun since the last sequence of popups on the map. Always false in the first sequence
// after the player has started the game or come back to it.
class DailySpecialsSequencedPopupValidator final : public InitializedSequencedPopupValidator {
public:
    bool IsDataValid(const IContext *const &context) override {
        return !MapEntryState::IsFirstRun(context) && validCached;
    }

    static void Describe(TypeDescription<DailySpecialsSequencedPopupValidator> type) {
        type.Base<InitializedSequencedPopupValidator>();
    }

private:
    void Initialize() override {
        Services::Event()->AddEventHandler<QuestStateActivated>(this,
                                                                &DailySpecialsSequencedPopupValidator::OnActivated);
        Services::Event()->AddEventHandler<PopupSequenceComplete>(
            this, &DailySpecialsSequencedPopupValidator::OnSequenceComplete);
    }

    void OnActivated(QuestStateActivated &event) {
        // Activations of all kinds of quests arrive here. Only the first specials model found is
        // compared, so another quest's activation leaves the flag as it is.
        const auto specials = FindModels<IDailySpecialsQuestModel, IQuestModelManager>();
        if (!specials.empty() && specials[0]->Id() == event.Key)
            validCached = true;
    }

    // The flag is cleared at the end of a sequence, not when it is read, so repeated checks within
    // one sequence agree. Sequences other than "MapIdle" don't touch it.
    void OnSequenceComplete(PopupSequenceComplete &event) {
        if (event.PopupSequenceId == "MapIdle")
            validCached = false;
    }

    bool validCached = false;
};
DESCRIBED_TYPE(DailySpecialsSequencedPopupValidator, "Tarrowby.DailySpecialsSequencedPopupValidator")

}
