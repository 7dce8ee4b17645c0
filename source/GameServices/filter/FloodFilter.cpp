/*
 * Puts a log of refusals around the dynamic filter. The first refused call opens an episode,
 * further ones add to it, and the next call that passes, or a rebuild, closes it with one log
 * entry.
 */
#include "GameServices/filter/FloodFilter.h"

#include "GameServices/system/TimeService.h"

namespace gs::filter {

FloodFilter::FloodFilter(const system::TimeService &time, const Limits &defaults, Wording wording, const Type &ownClass)
    : logger(LoggerFactory::GetLogger(ownClass)), time(time), defaults(defaults), wording(wording) {}

void FloodFilter::Rebuild(const Value &configured) {
    // Must come before the filter is replaced, as the log entry takes its delta from the filter
    // that refused the calls.
    EndEpisode();
    if (configured.IsList() && !configured.AsList().IsEmpty())
        filter = AntiDDoSDynamicFilter(time, configured.AsList());
    else
        filter = DefaultFilter();
}

void FloodFilter::Build(const Value &configured) {
    try {
        Rebuild(configured);
    } catch (const Error &error) {
        logger.Error(error.Message());
    }
}

bool FloodFilter::ShouldFilter(std::string_view elementName) {
    if (!filter.ShouldFilter()) {
        EndEpisode();
        return false;
    }
    if (episode) {
        ++episode->refused;
        Value &times = episode->timesByName.Slot(elementName);
        // For refusals of A, B and A, `refused` is 3, the trigger is A, and both names stand here
        // with 1.
        times = times.IsNull() ? 1 : times.Get<int32_t>() + 1;
    } else {
        episode = {time.EpochMilliseconds(), std::string(elementName)};
    }
    return true;
}

void FloodFilter::EndEpisode() {
    // Empties the member first, so an episode is logged only once.
    const std::optional<Episode> ended = std::exchange(episode, std::nullopt);
    if (!ended)
        return;
    std::string detail = Format("Trigger: {0}.", ended->trigger);
    for (const auto &[name, times] : ended->timesByName)
        detail += Format("{0}Name: {1}. Times: {2}.", wording.beforeName, name, times.Get<int32_t>());
    logger.Error(wording.restored, ended->refused, time.EpochMilliseconds() - ended->start, filter.TimeFromStart(),
                 detail);
}

}
