/*
 * Keeps a list of box objects as a cache of the stored list. Writing goes to the state and only
 * marks the cache as stale; the next call of OwnedBoxes rebuilds it, and a replaced state rebuilds
 * it at once.
 */
#include "Game/Player/Records/FomoBoxData.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"

namespace Tarrowby {

void FomoBoxData::UpdateStateDictionary(const Dictionary &state) {
    Bind(state);
    RefreshCachedOwnedBoxesFromState();
}

std::vector<FomoBox> &FomoBoxData::OwnedBoxes() {
    if (isCacheStale)
        RefreshCachedOwnedBoxesFromState();
    return cachedOwnedBoxes;
}

void FomoBoxData::SetOwnedBoxes(const std::vector<FomoBox> &boxes) {
    const List stored;
    for (const FomoBox &box : boxes)
        stored.Add(box.ToObject());
    Set("ownedBoxes", stored);
    // The cache isn't cleared here, since `boxes` may be the very list that OwnedBoxes returned.
    isCacheStale = true;
}

// A damaged box keeps its place, because boxes are known by their index.
void FomoBoxData::RefreshCachedOwnedBoxesFromState() {
    cachedOwnedBoxes.clear();
    isCacheStale = false;
    const List stored = GetList("ownedBoxes", false);
    if (!stored)
        return;
    for (const Value &box : stored) {
        try {
            // The box is added before it is read, so an error leaves an entry at this index.
            if (!box.IsNull())
                cachedOwnedBoxes.emplace_back().FromObject(box);
        } catch (const Error &) {
            Norvex::CaughtExceptionLogger::Error<FomoBoxData>();
        }
    }
}

}
