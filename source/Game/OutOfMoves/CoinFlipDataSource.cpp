/*
 * Adds the number of coin flips and the moves won by them to the analytics of RoundEndEvent.
 */
#include "Game/Events/TrackedEvents.h"
#include "Game/OutOfMoves/CoinFlipService.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Tells analytics of the coins that were tossed for moves.
class CoinFlipDataSource final : public AnalyticsDataSource {
public:
    CoinFlipDataSource() {
        // Both values come from the service and not from the event, so its counters must still
        // hold the finished round's numbers when these functions run.
        Provide<RoundEndEvent>({"coin_flips"},
                               [](const RoundEndEvent &) { return ServiceRef<CoinFlipService>()->CoinFlipAttempts(); });
        Provide<RoundEndEvent>({"coin_moves"}, [](const RoundEndEvent &) {
            return ServiceRef<CoinFlipService>()->AwardedCoinFlipMoves();
        });
    }
    static void Describe(TypeDescription<CoinFlipDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(CoinFlipDataSource, "Tarrowby.CoinFlipDataSource")

}
