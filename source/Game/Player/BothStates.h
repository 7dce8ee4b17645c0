#pragma once

#include "Engine/State/Versions.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

namespace StateTree {

// Returns the part of the state, or an empty dictionary if it is missing. Changes to that dictionary are lost.
inline Dictionary PartOf(const Dictionary &state, std::string_view key) {
    const Dictionary part = DictionaryAt(state, key);
    return part ? part : Dictionary();
}
inline Dictionary MakeAt(const Dictionary &state, std::string_view key) {
    if (!DictionaryAt(state, key))
        state.Set(key, Dictionary());
    return state[key].AsDictionary();
}
inline int64_t NumberIn(const Dictionary &record, std::string_view key) {
    return Lenient<int64_t>(record, key).value_or(0);
}

}

// A player's state on two devices, or a part of it: `present` is that of the other device, `own` that of this one, and
// `former` the state as it was when both were the same.
struct BothStates {
    Dictionary present, own, former;

    BothStates At(std::string_view key) const {
        return {StateTree::PartOf(present, key), StateTree::PartOf(own, key), StateTree::PartOf(former, key)};
    }
    bool IsChanged(const Dictionary &state, std::string_view key) const {
        return !Norvex::Versions::AreSame(ValueAt(state, key), ValueAt(former, key));
    }
    // Resets the key in one device's state to its former value, so that the other device's value wins.
    void GiveWay(const Dictionary &leaving, std::string_view key) const {
        if (former.Has(key))
            leaving.Set(key, former[key].Clone());
        else
            leaving.Remove(key);
    }
};

}
