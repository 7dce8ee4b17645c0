/*
 * Registers the analytics type that does nothing; its description adds no entries.
 */
#include "GameServices/analytics/NullAnalytics.h"

#include "Foundation/Describe.h"

namespace gs::analytics {

void NullAnalytics::Describe(TypeDescription<NullAnalytics>) {}
DESCRIBED_TYPE(NullAnalytics, "gs.analytics.NullAnalytics")

}
