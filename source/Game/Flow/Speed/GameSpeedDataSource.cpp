/*
 * Provides three readings of the speed, each taken when its function is called. The time scale is
 * the momentary one, including any acceleration; the other two depend only on the player's choice.
 */
#include "Game/Flow/Speed/AnimationSpeedController.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

// Tells analytics how fast the game runs.
class GameSpeedDataSource final : public AnalyticsDataSource {
public:
    GameSpeedDataSource() {
        Provide({"time_scale"}, [] { return FrameTime::Scale(); });
        // Speeds are at least 1, so 0 means that there is no controller.
        Provide({"game_speed"}, [] {
            const ServiceRef<AnimationSpeedController> speed;
            return speed ? speed->CurrentSpeed() : 0.0f;
        });
        // Differs from game_speed where the configuration overrides the choice.
        Provide({"game_speed_override"}, [] {
            const ServiceRef<AnimationSpeedController> speed;
            return speed ? speed->ActualSpeed() : 0.0f;
        });
    }
    static void Describe(TypeDescription<GameSpeedDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(GameSpeedDataSource, "Tarrowby.GameSpeedDataSource")

}
