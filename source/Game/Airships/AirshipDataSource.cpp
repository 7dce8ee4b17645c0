/*
 * Provides the analytics value "airship_id" from the player's record.
 */
#include "Game/Player/User.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Tells analytics which airship the player has chosen.
class AirshipDataSource final : public AnalyticsDataSource {
public:
    AirshipDataSource() {
        // The key is read whenever the function runs, so a later change of airship is seen.
        Provide({"airship_id"}, [] { return ServiceRef<User>()->CurrentAirship(); });
    }
    static void Describe(TypeDescription<AirshipDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(AirshipDataSource, "Tarrowby.AirshipDataSource")

}
