/*
 * Feeds event badges with the state of the daily quests. The base classes run the badge and ask
 * these overrides whether it is ready, which count and timer text it has, and whether achievements
 * may be shown. The answers are read from the event model through dynamic casts, so a model of
 * another type yields no count, no reward and no achievements. One badge looks up its running
 * subquest in the quest manager, while the others ask the model itself.
 */
#include "Game/EventKit/Badges/CountingEventBadge.h"
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsModels.h"
#include "Game/LiveEvents/DailySpecials/Season/ISeasonalQuestItems.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// Shows the progress of the running task. While no task runs, the badge is hidden.
class DailySpecialsQuestBadge final : public CountingEventBadge<> {
public:
    static void Describe(TypeDescription<DailySpecialsQuestBadge> type) { type.Base<CountingEventBadge>(); }

protected:
    // Runs OnStart again if the badge is active but no longer ready after an update, as when the
    // running task has ended.
    void UpdateProgress() override {
        CountingEventBadge::UpdateProgress();
        if (!IsReady() && IsActiveAndEnabled())
            OnStart();
    }
    bool IsReady() const override { return CountingEventBadge::IsReady() && GetCount(); }
    std::optional<EventBadgeCount> GetCount() const override {
        const auto *specials = dynamic_cast<const IDailySpecialsQuestModel *>(EventModel());
        const ServiceRef<IQuestModelManager> quests;
        // Without a fitting model or a quest manager the loop gets an empty list. Otherwise the
        // first active subquest in the order of the ids is counted, and ids that aren't found are
        // skipped.
        for (const std::string &id : specials &&quests ? specials->SubQuestIds() : std::vector<std::string>()) {
            const auto *task = quests->GetQuestById<IDailySpecialsSubQuestModel>(id);
            if (task && task->IsActive())
                return EventBadgeCount::OfProgress(task->Progress(), task->TargetValue());
        }
        return std::nullopt;
    }
};

// Opens the popup on the tab tabIndex. The badge stays after the day's end while the player has a reward to choose.
class DailySpecialsV2QuestBadge final : public CountingEventBadge<BaseQuestBadge> {
public:
    void Show() override {
        // The tab has to be set on the model before the base class shows the event.
        if (auto *specials = dynamic_cast<IDailySpecialsV2MainQuestModel *>(EventModel()))
            specials->SetTabIndex(tabIndex);
        BaseQuestBadge::Show();
    }

    static void Describe(TypeDescription<DailySpecialsV2QuestBadge> type) {
        type.Base<CountingEventBadge>().Fields<&DailySpecialsV2QuestBadge::tabIndex>();
    }

protected:
    bool IsReady() const override { return HasReward() || BaseQuestBadge::IsReady(); }
    // The wins of the current task. When the day's tasks are done, the last goal is shown as reached.
    std::optional<EventBadgeCount> GetCount() const override {
        const auto *specials = dynamic_cast<const IDailySpecialsV2MainQuestModel *>(EventModel());
        if (!specials)
            return std::nullopt;
        // With a last goal of 5 and no current task, the count is 5 of 5.
        const int32_t last = specials->LastCompletedGoal();
        return specials->CurrentTask()
                   ? EventBadgeCount::Of(specials->CurrentTaskWins(), specials->CurrentTaskWinsRequired())
                   : EventBadgeCount::Of(last, last);
    }
    std::string GetTimerText() const override {
        return HasReward() ? Services::Translation()->Translate("claim") : BaseQuestBadge::GetTimerText();
    }

private:
    bool HasReward() const {
        const auto *specials = dynamic_cast<const IProgressEvent *>(EventModel());
        // EventModel() can't be null once the cast has succeeded, so it is tested second. The same
        // check drives both readiness and the "claim" text, which keeps them in step.
        return specials && EventModel()->IsActive() && specials->MilestoneReached();
    }

    int32_t tabIndex = 0;
};

class DailySpecialsV2ProgressBadge final : public BaseQuestProgressBadge {
public:
    static void Describe(TypeDescription<DailySpecialsV2ProgressBadge> type) { type.Base<BaseQuestProgressBadge>(); }

protected:
    bool CanShowContextAchievements(IEventModel &model) override {
        const auto *specials = dynamic_cast<const IDailySpecialsV2MainQuestModel *>(&model);
        // Achievements are held back unless a task was completed in this level.
        return specials && specials->HasCompletedTaskThisLevel();
    }
};

DESCRIBED_TYPE(DailySpecialsQuestBadge, "Tarrowby.DailySpecialsQuestBadge")
DESCRIBED_TYPE(DailySpecialsV2QuestBadge, "Tarrowby.DailySpecialsV2QuestBadge")
DESCRIBED_TYPE(DailySpecialsV2ProgressBadge, "Tarrowby.DailySpecialsV2ProgressBadge")

}
