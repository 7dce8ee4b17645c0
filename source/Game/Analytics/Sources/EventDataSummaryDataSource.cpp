/*
 * Adds what live events tell about themselves to the analytics of round starts and round ends. The
 * lambdas keep no results: at each call SummaryOf finds the running event, asks its tracking
 * component for a dictionary and returns a clone. ProvideSummary registers a name for both ends of
 * a round, and lowers the round counters only at the start. The battle leaderboard is told at the
 * start only, the fomobox data at the end only.
 */
#include "Game/EventKit/BaseEventTracking.h"
#include "Game/EventKit/EventLookup.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/FomoBox/IFomoBoxService.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"
#include "Game/LiveEvents/Leaderboards/ILeaderboardModels.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Summaries that live events give of themselves. At the start of a round they already count that round, so it is taken
// off again.
class EventDataSummaryDataSource final : public AnalyticsDataSource {
public:
    EventDataSummaryDataSource() {
        ProvideSummary<ISuperRainbowCakeQuestModel>("SuperRainbowCakeQuestModel", {"rounds_since_start"});
        ProvideSummary<IRainbowCakeLeaderboardGemPvpModel>("RainbowCakeLeaderboardGemPvpModel",
                                                           {"rclb_round", "rclb_src_round"});
        Provide<RoundStartEvent>({"data"},
                                 [](const RoundStartEvent &) { return SummaryOf<IBattleLeaderboardGemModel>(); });
        Provide<RoundEndEvent>({"fomobox"}, [](const RoundEndEvent &) {
            const ServiceRef<IFomoBoxService> boxes;
            // Null both when the service is missing and when it is switched off.
            return boxes && boxes->Enabled() ? boxes->GetRoundEndTrackingData() : nullptr;
        });
    }
    static void Describe(TypeDescription<EventDataSummaryDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    template <typename Model>
    void ProvideSummary(std::string_view name, const std::vector<std::string_view> &roundCounts) {
        // The list is captured by value, since the caller's temporary is gone when a round starts.
        // The views in it aren't copied text, so they must point to something lasting, such as
        // literals.
        Provide<RoundStartEvent>({name}, [roundCounts](const RoundStartEvent &) {
            const Dictionary summary = SummaryOf<Model>();
            for (const std::string_view count : roundCounts) {
                const Value *const rounds = summary ? summary.Find(count) : nullptr;
                // A counter that is absent or not an integer is left alone. A count of 5 becomes
                // 4, and 0 stays 0 instead of turning negative.
                if (rounds && rounds->IsInteger())
                    summary.Set(count, std::max(0, Convert<int32_t>(*rounds) - 1));
            }
            return summary;
        });
        Provide<RoundEndEvent>({name}, [](const RoundEndEvent &) { return SummaryOf<Model>(); });
    }
    // Returns a copy of the event's summary; null if the event isn't running, or has nothing to tell.
    template <typename Model>
    static Dictionary SummaryOf() {
        Model *const model = FindFirstActiveEvent<Model>();
        const auto *const tracking =
            model ? model->template GetComponent<IEventTrackingDataSummaryProvider>() : nullptr;
        const Dictionary summary = tracking ? tracking->GetTrackingDataSummary(model) : nullptr;
        // Because of the clone, ProvideSummary can lower counters while the dictionary that the
        // event handed out stays as it was.
        return summary && !summary.IsEmpty() ? Value(summary).Clone().AsDictionary() : nullptr;
    }
};
DESCRIBED_TYPE(EventDataSummaryDataSource, "Tarrowby.EventDataSummaryDataSource")

}
