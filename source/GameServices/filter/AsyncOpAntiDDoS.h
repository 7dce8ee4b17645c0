#pragma once

#include "GameServices/filter/FloodFilter.h"

namespace gs::configurationv2 {
class ConfigurationV2;
}

namespace gs::filter {

// The flood filter of the backend's operations. Its limits stand under "ddos" in the client's own settings.
class AsyncOpAntiDDoS : public FloodFilter {
public:
    AsyncOpAntiDDoS(const system::TimeService &time, configurationv2::ConfigurationV2 &config);

    bool ShouldFilterAsyncOp(std::string_view operation) { return ShouldFilter(operation); }
};

}
