#pragma once

#include "Foundation/Target.h"
#include "GameServices/filter/DynamicFilter.h"
#include "GameServices/log/Logger.h"

namespace gs::filter {

// Refuses bursts of calls to the backend, by limits that the configuration may change. Once calls pass again, logs what
// was refused.
class FloodFilter : public Target {
public:
    // Counts this call, and returns whether it is refused.
    bool ShouldFilter(std::string_view elementName);

    using Limits = std::array<DynamicFilterConfig, 3>;
    // The limits if the configuration has none.
    const Limits &GetDefaultConfig() const { return defaults; }

protected:
    struct Wording {
        std::string_view restored;
        std::string_view beforeName;
    };

    FloodFilter(const system::TimeService &time, const Limits &defaults, Wording wording, const Type &ownClass);

    // Makes a new filter with the sets of limits in this list, or with the defaults if there are none. Throws an
    // APIError for an invalid set, and keeps the old filter.
    void Rebuild(const Value &configured);
    // Like Rebuild, but only logs an invalid set. Called at the start: a mistake in the saved configuration must not
    // keep the client from fetching a better one.
    void Build(const Value &configured);

private:
    struct Episode {
        int64_t start;
        std::string trigger;
        int32_t refused = 1;
        // How many calls of each name were refused. The first refused call isn't counted: `trigger` names it.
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
