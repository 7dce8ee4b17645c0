/*
 * Turns changes in the quests of both versions of the daily specials into tracking events. The
 * first version's tracker builds its start and update events itself, through the shared Tell().
 * The second version's tracker supplies only the event id and the quantities, and leaves the
 * sending to its base class. Its quantities come from the main quest, which it finds through the
 * task's own quest. Models of another class yield 0 instead of an error.
 */
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsDefinitions.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsQuestModels.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2QuestModels.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// Reports the tasks of the daily specials' first version by their difficulty. Each update's id contains its time, so
// that all updates count as different.
class DailySpecialsQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(IEventModel &) const override { return "DailySpecials"; }
    std::string GetSubEventId(IEventModel &model) const override {
        // The id of a task's quest is its difficulty, so it can be compared directly. Any other id
        // gives an empty sub-event id.
        const std::string difficulty = model.Id();
        return difficulty == DailySpecialsType::Easy     ? "dailyspecials_milestone1"
               : difficulty == DailySpecialsType::Medium ? "dailyspecials_milestone2"
               : difficulty == DailySpecialsType::Hard   ? "dailyspecials_milestone3"
                                                         : "";
    }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        // The target is stored only in the first version's task model, so any other model counts
        // as requiring 0.
        const auto *task = dynamic_cast<const DailySpecialsSubQuestModel *>(&model);
        return task ? task->TargetValue() : 0;
    }
    int32_t GetCompletionRate(IEventModel &model) const override {
        // The type check comes before the base class's calculation, so a foreign model has a rate
        // of 0 and TrackProgress() stays silent for it.
        return dynamic_cast<const DailySpecialsSubQuestModel *>(&model) ? BaseQuestTracking::GetCompletionRate(model)
                                                                        : 0;
    }

    static void Describe(TypeDescription<DailySpecialsQuestTracking> type) { type.Base<BaseQuestTracking>(); }

protected:
    // The start is reported with the bare sub-event id, such as "dailyspecials_milestone1",
    // without a time.
    void TrackStart(IEventModel &model) override { Tell<QuestStartEvent>(model, GetSubEventId(model)); }
    void TrackProgress(IEventModel &model) override {
        // Rates below 1 are not reported. For an easy task the id becomes
        // "dailyspecials_milestone1_" followed by the current time.
        if (GetCompletionRate(model) >= 1)
            Tell<QuestUpdateEvent>(model, Format("{0}_{1}", GetSubEventId(model), TimeFormat::NowCached()));
    }

private:
    // Event may be any event type with these four fields. The caller passes the sub-event id,
    // because updates add a time to it and starts don't.
    template <typename Event>
    void Tell(IEventModel &model, std::string subEventId) const {
        Event event;
        event.EventId = GetEventId(model);
        event.SubEventId = std::move(subEventId);
        event.CompletionRate = GetCompletionRate(model);
        event.TaskRequiredQuantity = GetRequiredQuantity(model);
        Services::Event()->Dispatch(event);
    }
};
DESCRIBED_TYPE(DailySpecialsQuestTracking, "Tarrowby.DailySpecialsQuestTracking")

// Reports how many levels a task requires, and how many of them are won.
class DailySpecialsV2SubQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(IEventModel &) const override { return "DailySpecials"; }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        // Passes the getter as a member pointer, so that this quantity and the current one share
        // the same lookup in Ask().
        return Ask(model, &DailySpecialsV2MainQuestModel::GetWinsRequired);
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        return Ask(model, &DailySpecialsV2MainQuestModel::GetCurrentProgress);
    }
    int32_t GetCompletionRate(IEventModel &model) const override {
        return dynamic_cast<const WinLevelsQuestModel *>(&model) ? BaseQuestTracking::GetCompletionRate(model) : 0;
    }

    static void Describe(TypeDescription<DailySpecialsV2SubQuestTracking> type) { type.Base<BaseQuestTracking>(); }

private:
    // Goes from the task's quest to its main quest by MainQuestId(), then calls the given getter
    // with the task's index. The result is 0 if the model is no WinLevelsQuestModel, the quest
    // service is absent or the main quest has another class.
    static int32_t Ask(const IEventModel &model, int32_t (DailySpecialsV2MainQuestModel::*wins)(int32_t task) const) {
        const auto *task = dynamic_cast<const WinLevelsQuestModel *>(&model);
        const ServiceRef<IQuestModelManager> quests;
        const auto *specials =
            task && quests ? dynamic_cast<const DailySpecialsV2MainQuestModel *>(quests->GetById(task->MainQuestId()))
                           : nullptr;
        // A task without a stored index asks for task -1, which no real task has, rather than for
        // the first task.
        return specials ? (specials->*wins)(task->GetVarsData<int32_t>("taskIndex", -1)) : 0;
    }
};
DESCRIBED_TYPE(DailySpecialsV2SubQuestTracking, "Tarrowby.DailySpecialsV2SubQuestTracking")

}
