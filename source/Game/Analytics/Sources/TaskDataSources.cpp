/*
 * Maps analytics keys for quests, gem events, competitions and leaderboards to members of the
 * events that carry them. There are two ways to do so: events that implement interfaces such as
 * IQuestTask are covered through the getters of those interfaces, while the gem events are
 * registered type by type with the templates of TaskFieldsDataSource. Both ways use the same keys,
 * such as task_req_qty and comp_rate, so a renamed key has to change in both. All registration
 * happens in constructors; only the two lists of quest progress ask a service when they run.
 */
#include "Game/Events/GemTrackingEvents.h"
#include "Game/Events/PvpTrackingEvents.h"
#include "Game/Events/QuestTrackingEvents.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

// Data for analytics about how far the player is in quests, competitions and other events.
namespace Tarrowby {

using namespace Norvex;

// The base of data sources for events that have fields such as TaskRequiredQuantity, but don't implement IQuestTask.
class TaskFieldsDataSource : public AnalyticsDataSource {
protected:
    // Event needs members with these names but no common interface. If one is missing, the code
    // doesn't compile.
    template <typename Event>
    void ProvideDates() {
        Provide<Event>({"sub_event_id"}, &Event::SubEventId);
        Provide<Event>({"start_date"}, &Event::StartDate);
        Provide<Event>({"end_date"}, &Event::EndDate);
    }
    // Includes the dates, so a source calls either this or ProvideDates for an event, not both.
    template <typename Event>
    void ProvideProgress() {
        ProvideDates<Event>();
        Provide<Event>({"task_req_qty"}, &Event::TaskRequiredQuantity);
        Provide<Event>({"task_current_qty"}, &Event::TaskCurrentQuantity);
        Provide<Event>({"comp_rate"}, &Event::CompletionRate);
    }
};

class GemPvpDataSource final : public TaskFieldsDataSource {
public:
    GemPvpDataSource() {
        // The start and the update event share the fields of the competition. The keys registered
        // directly below are for updates alone.
        ProvideCompetition<GemPvpStartEvent>();
        ProvideCompetition<GemPvpUpdateEvent>();
        Provide<GemPvpUpdateEvent>({"event_id"}, &GemPvpUpdateEvent::EventId);
        Provide<GemPvpUpdateEvent>({"rounds_since_start"}, &GemPvpUpdateEvent::RoundsSinceStart);
        Provide<GemPvpUpdateEvent>({"category"}, &GemPvpUpdateEvent::Category);
        Provide<GemPvpUpdateEvent>({"state"}, &GemPvpUpdateEvent::State);
    }
    // Names AnalyticsDataSource as the base, since TaskFieldsDataSource has no description of its
    // own. The other sources built on it do the same.
    static void Describe(TypeDescription<GemPvpDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // Builds on ProvideProgress, so an event used here needs the dates and the task fields as well
    // as these three members.
    template <typename Event>
    void ProvideCompetition() {
        ProvideProgress<Event>();
        Provide<Event>({"team_id"}, &Event::TeamId);
        Provide<Event>({"score"}, &Event::Score);
        Provide<Event>({"data"}, &Event::Data);
    }
};
DESCRIBED_TYPE(GemPvpDataSource, "Tarrowby.GemPvpDataSource")

template <typename Event>
class GemEventDataSource : public TaskFieldsDataSource {
protected:
    // Registers all keys for the one event type that the subclass picks. A key added here reaches
    // both the start and the update event, so both need the member.
    GemEventDataSource() {
        ProvideProgress<Event>();
        Provide<Event>({"event_id"}, &Event::EventId);
        Provide<Event>({"rounds_since_start"}, &Event::RoundsSinceStart);
    }
};
// Needs no constructor, since the implicit one runs that of GemEventDataSource, which registers
// the keys.
class GemStartEventDataSource final : public GemEventDataSource<GemStartEvent> {
public:
    static void Describe(TypeDescription<GemStartEventDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(GemStartEventDataSource, "Tarrowby.GemStartEventDataSource")
class GemUpdateEventDataSource final : public GemEventDataSource<GemUpdateEvent> {
public:
    static void Describe(TypeDescription<GemUpdateEventDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(GemUpdateEventDataSource, "Tarrowby.GemUpdateEventDataSource")

class DailySpecialGemTrackingDataSource final : public TaskFieldsDataSource {
public:
    DailySpecialGemTrackingDataSource() {
        ProvideSpecial<DailySpecialGemStartEvent>();
        ProvideSpecial<DailySpecialGemUpdateEvent>();
        // Only the update event is given this key; the rest is the same for both events.
        Provide<DailySpecialGemUpdateEvent>({"data"}, &DailySpecialGemUpdateEvent::Data);
    }
    static void Describe(TypeDescription<DailySpecialGemTrackingDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    template <typename Event>
    void ProvideSpecial() {
        // Takes the dates without the progress, so these events get no task_req_qty,
        // task_current_qty or comp_rate from this source.
        ProvideDates<Event>();
        Provide<Event>({"event_id"}, &Event::EventId);
        Provide<Event>({"level_cd"}, &Event::LevelCD);
    }
};
DESCRIBED_TYPE(DailySpecialGemTrackingDataSource, "Tarrowby.DailySpecialGemTrackingDataSource")

// Provides the fields of IQuestTask and similar interfaces for all events that implement them, and the progress of
// every quest.
class QuestDataSource final : public AnalyticsDataSource {
public:
    QuestDataSource() {
        // The class of the getter decides which events a key applies to, so a new event gets these
        // keys by implementing the interface.
        Provide({"event_id"}, &IEventId::EventId);
        Provide({"sub_event_id"}, &IQuestTask::SubEventId);
        Provide({"task_req_qty"}, &IQuestTask::TaskRequiredQuantity);
        Provide({"task_current_qty"}, &IQuestTask::TaskCurrentQuantity);
        Provide({"comp_rate"}, &IQuestTask::CompletionRate);
        Provide({"achiev_id"}, &IAchievementId::AchievementId);
        Provide({"task_id"}, &ITaskId::TaskId);
        // These three need BaseQuestEvent as a base class; implementing IQuestTask alone doesn't
        // bring them.
        Provide({"rounds_since_start"}, &BaseQuestEvent::RoundsSinceStart);
        Provide({"start_date"}, &BaseQuestEvent::StartDate);
        Provide({"end_date"}, &BaseQuestEvent::EndDate);
        // Lists the IDs of all quest models, whatever the event. The key achiev_val goes through
        // the same collection, so entry n of one list belongs to entry n of the other as long as
        // the models don't change in between.
        Provide({"achiev_meta"}, [] {
            std::vector<std::string> ids;
            for (const auto &[id, model] : ServiceRef<IQuestModelManager>()->Models())
                ids.push_back(id);
            return ids;
        });
        Provide({"achiev_val"}, [] {
            std::vector<float> progress;
            for (const auto &[id, model] : ServiceRef<IQuestModelManager>()->Models()) {
                const auto *const quest = dynamic_cast<const IQuestModel *>(model.get());
                // A model that isn't an IQuestModel still adds a 0, since leaving it out would
                // shift the later values against the IDs. For a, b and c, where b is no quest,
                // progress of 0.5 and 1 gives 0.5, 0, 1.
                progress.push_back(quest ? quest->Progress() : 0);
            }
            return progress;
        });
    }
    static void Describe(TypeDescription<QuestDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(QuestDataSource, "Tarrowby.QuestDataSource")

class PVPDataSource final : public AnalyticsDataSource {
public:
    PVPDataSource() {
        // The team applies to everything that implements IPVPTask, while the position and group
        // are known to the update event alone.
        Provide({"team_id"}, &IPVPTask::TeamId);
        Provide<PVPUpdateEvent>({"rounds_since_start"}, &PVPUpdateEvent::RoundsSinceStart);
        Provide<PVPUpdateEvent>({"position"}, &PVPUpdateEvent::Position);
        Provide<PVPUpdateEvent>({"group_info"}, &PVPUpdateEvent::GroupInfo);
    }
    static void Describe(TypeDescription<PVPDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(PVPDataSource, "Tarrowby.PVPDataSource")

class LeaderboardDataSource final : public AnalyticsDataSource {
public:
    LeaderboardDataSource() {
        // All five come from one interface, so an event has to implement the whole of
        // ILeaderboardDataEvent to supply any of them here.
        Provide({"leaderboard_position"}, &ILeaderboardDataEvent::LeaderboardPosition);
        Provide({"distance_from_top"}, &ILeaderboardDataEvent::DistanceFromTop);
        Provide({"distance_from_next"}, &ILeaderboardDataEvent::DistanceFromNext);
        Provide({"leaderboard_id"}, &ILeaderboardDataEvent::LeaderboardId);
        Provide({"leaderboard_detail"}, &ILeaderboardDataEvent::LeaderboardDetail);
    }
    static void Describe(TypeDescription<LeaderboardDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(LeaderboardDataSource, "Tarrowby.LeaderboardDataSource")

}
