/*
 * Describes the metrics service that records nothing, without listing members for it.
 */
#include "GameServices/metrics/MetricsService.h"

#include "Foundation/Describe.h"

namespace gs::metrics {

void NullMetricsService::Describe(TypeDescription<NullMetricsService>) {}
DESCRIBED_TYPE(NullMetricsService, "gs.metrics.NullMetricsService")

}
