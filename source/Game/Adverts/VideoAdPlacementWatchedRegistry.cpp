/*
 * Keeps one shared set of placement names for the process; registering a name twice is the same as
 * once, unregistering an absent one does nothing, and an unknown name is simply not found.
 */
#include "Game/Adverts/IVideoAdService.h"

#include "Foundation/ProcessState.h"

#include <set>

namespace Tarrowby {

static constinit ProcessWide<std::set<std::string>> watchedPlacements;

void VideoAdPlacementWatchedRegistry::Register(std::string_view placement) {
    watchedPlacements.Get().emplace(placement);
}
void VideoAdPlacementWatchedRegistry::Unregister(std::string_view placement) {
    watchedPlacements.Get().erase(std::string(placement));
}
bool VideoAdPlacementWatchedRegistry::Has(std::string_view placement) {
    return watchedPlacements.Get().contains(std::string(placement));
}
void VideoAdPlacementWatchedRegistry::Clear() { watchedPlacements.Get().clear(); }

}
