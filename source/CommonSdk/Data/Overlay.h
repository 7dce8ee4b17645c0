#pragma once

#include "CommonSdk/Data/Data.h"

// An overlay is a dictionary that tells how to turn one tree into another. For a dictionary it contains
//     "key": value             the new value; a dictionary is an overlay for the old value, if there is one
//     "=key": value            the new value, even if it is a dictionary
//     "-": ["key", ...]        what to remove
// For a list it has indices in place of keys, and these forms of its own:
//     "+": [value, ...]        what to add at the end
//     "-": 3                   the length to cut it to
// A key that itself begins with "=", "-" or "\" gets a "\" in front, but not in the form "=key". Configuration updates
// arrive as overlays.
namespace Kelvane::CommonSdk {

// Returns the overlay that turns `from` into `to`, and shares its values with `to`. Parts that would be longer as an
// overlay are written as a whole.
Dictionary MakeOverlay(const Dictionary &from, const Dictionary &to);
// Changes the target, which then shares values with the overlay. Does nothing if the target is neither a dictionary nor
// a list.
void LayOverlay(const Value &target, const Dictionary &overlay);

template <typename Library>
class BasicOverlayUtils {
    using DataError = typename Library::DataError;

public:
    static Dictionary ConstructOverlay(const Dictionary &from, const Dictionary &to) {
        if (!from)
            throw DataError("from");
        if (!to)
            throw DataError("to");
        return MakeOverlay(from, to);
    }
    static Dictionary Apply(const Dictionary &obj, const Dictionary &overlay, bool clone = false) {
        const Dictionary target = clone ? BasicData<Library>::Clone(obj) : obj;
        LayOverlay(target, overlay);
        return target;
    }
};
using OverlayUtils = BasicOverlayUtils<DataLibrary>;

}
