#pragma once

#include "MatchGame/Simulator/Simulator.h"

#include <optional>

namespace MatchGame {

// Another mechanic of the same simulator, which is looked up once. It is a plain member of the mechanic, never a part
// of its state: a clone finds its own.
template <typename T>
class MechanicLink {
public:
    // None where the board has no such mechanic.
    T *In(const Simulator &simulator) const {
        if (!found)
            found = simulator.GetMechanic<T>();
        return *found;
    }

private:
    mutable std::optional<T *> found;
};

}
