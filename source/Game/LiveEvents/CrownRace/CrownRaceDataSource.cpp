/*
 * Gives analytics four numbers at the end of a round, one per crown type. While a race is found, a
 * win that earned silver gives 0, 1, 0, 0 in the constructor's order; without a race the values
 * are left empty.
 */
#include "Game/EventKit/EventLookup.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/LiveEvents/CrownRace/ICrownRacePVPModel.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Reports to analytics which crown the level has earned.
class CrownRaceDataSource final : public AnalyticsDataSource {
public:
    CrownRaceDataSource() {
        ProvideCrown("cr_gold_crown_num", "gold");
        ProvideCrown("cr_silver_crown_num", "silver");
        ProvideCrown("cr_bronze_crown_num", "bronze");
        ProvideCrown("cr_copper_crown_num", "copper");
    }
    static void Describe(TypeDescription<CrownRaceDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // The lambda keeps just a view of crown, so pass a string that outlives this object, such as a
    // literal.
    void ProvideCrown(std::string_view name, std::string_view crown) {
        Provide({name}, [crown](const RoundEndEvent &event) -> std::optional<int32_t> {
            const auto *const race = FindFirstEvent<ICrownRacePVPModel>();
            if (!race)
                return std::nullopt;
            // The check for a win is needed because LastCrownReceived can still hold the crown of
            // an earlier win when this round is lost.
            return event.ResultType == LevelEndType::Win && race->LastCrownReceived() == crown ? 1 : 0;
        });
    }
};
DESCRIBED_TYPE(CrownRaceDataSource, "Tarrowby.CrownRaceDataSource")

}
