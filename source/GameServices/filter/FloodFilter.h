#pragma once

#include "Foundation/Target.h"
#include "GameServices/filter/DynamicFilter.h"
#include "GameServices/log/Logger.h"

namespace gs::filter {

// Keeps bursts of calls from the backend by limits that the configuration may change, and reports what it has refused
// once calls pass again.
class FloodFilter : public Target {
public:
    // Counts this call. Whether it is refused.
    bool ShouldFilter(std::string_view elementName);

    using Limits = std::array<DynamicFilterConfig, 3>;
    // They hold where the configuration gives none.
    const Limits &GetDefaultConfig() const { return defaults; }

protected:
    struct Wording {
        std::string_view restored;
        std::string_view beforeName;
    };

    FloodFilter(const system::TimeService &time, const Limits &defaults, Wording wording, const Type &ownClass);

    // Begins anew with the sets in this list, or with the defaults where there is none. After a bad set, which is an
    // APIError, the old filter stays.
    void Rebuild(const Value &configured);
    // The first time. A bad set is only logged: it has been saved, and must not keep the client from starting and
    // fetching a better one.
    void Build(const Value &configured);

private:
    struct Episode {
        int64_t start;
        std::string trigger;
        int32_t refused = 1;
        // Of the calls after the first.
        Dictionary timesByName;
    };

    DynamicFilter DefaultFilter() const { return {time, {defaults.begin(), defaults.end()}}; }
    void EndEpisode();

    const log::DefaultLogger logger;
    const system::TimeService &time;
    const Limits defaults;
    const Wording wording;
    DynamicFilter filter = DefaultFilter();
    std::optional<Episode> episode;
};

}
