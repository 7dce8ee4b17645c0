/*
 * Picks one of two copies of a user event: the offline one only if both have an update time and
 * its own is later, otherwise the online one.
 */
#include "Game/LiveEvents/Gem/GemServiceWrapper.h"

namespace Tarrowby {

using Kelvane::GemSdk::GemUserEventPtr;

GemUserEventPtr GemOfflineConflictResolver::Merge(const GemUserEventPtr &offline, const GemUserEventPtr &online) {
    const bool isOfflineNewer = offline->UpdatedAt && online->UpdatedAt && *offline->UpdatedAt > *online->UpdatedAt;
    return isOfflineNewer ? offline : online;
}

}
