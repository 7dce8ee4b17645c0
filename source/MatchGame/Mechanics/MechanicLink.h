#pragma once

#include "MatchGame/Simulator/Simulator.h"

#include <optional>

namespace MatchGame {

// Another mechanic of the same simulator, which is looked up only once. Make this a plain member of the mechanic, never
// a part of its state: a clone must find its own.
template <typename T>
class MechanicLink {
public:
    // Returns null if the board has no such mechanic.
    T *In(const Simulator &simulator) const {
        if (!found)
            found = simulator.GetMechanic<T>();
        return *found;
    }

private:
    mutable std::optional<T *> found;
};

}
