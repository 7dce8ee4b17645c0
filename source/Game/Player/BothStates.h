#pragma once

#include "Engine/State/Versions.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

namespace StateTree {

// An empty one where it is missing: changes of that are lost.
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

// A player's state on two devices, or a part of it: as another one has it, as this one has it, and as it was when both
// knew the same.
struct BothStates {
    Dictionary present, own, former;

    BothStates At(std::string_view key) const {
        return {StateTree::PartOf(present, key), StateTree::PartOf(own, key), StateTree::PartOf(former, key)};
    }
    bool IsChanged(const Dictionary &state, std::string_view key) const {
        return !Norvex::Versions::AreSame(ValueAt(state, key), ValueAt(former, key));
    }
    // Takes back what one device has made of it. So it stays whole, as the other one has it.
    void GiveWay(const Dictionary &leaving, std::string_view key) const {
        if (former.Has(key))
            leaving.Set(key, former[key].Clone());
        else
            leaving.Remove(key);
    }
};

}
