#include "Game/Events/TrackedEvents.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Map/Worlds/IWorld.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/User.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Tells analytics how far the player is in the run.
class RainbowRunDataSource final : public AnalyticsDataSource {
public:
    RainbowRunDataSource() {
        Provide({"order"}, [](const RoundEndEvent *roundEnd) { return OrderInRainbowRun(roundEnd != nullptr); });
    }
    static void Describe(TypeDescription<RainbowRunDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // The level that the player has come to, or that has just ended. Empty in any other world.
    static std::optional<int32_t> OrderInRainbowRun(bool isRoundEnd) {
        const ServiceRef<IIslandManager> islands;
        const AbstractWorld *const island = islands ? islands->CurrentIsland() : nullptr;
        const auto *const run = ServiceRef<User>()->GetComponent<RainbowRun>();
        if (!island || island->Type() != WorldType::RAINBOW_RUN || !run)
            return std::nullopt;
        return run->UnlockedLevel() - (isRoundEnd ? 1 : 0);
    }
};
DESCRIBED_TYPE(RainbowRunDataSource, "Tarrowby.RainbowRunDataSource")

}
