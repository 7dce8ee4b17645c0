#pragma once

#include "MatchGame/Simulator/Simulator.h"

namespace Tarrowby {

class LevelAnalyticsEventsHandler;

// The level that is being played, as analytics ask for it.
struct LoadedLevel {
    static bool IsThere();
    // Null between levels.
    static MatchGame::Simulator *Simulator();
    // The level's figures, also after its end.
    static const LevelAnalyticsEventsHandler &Figures();

    // The first record of this type by which the level was tuned. MechanicOf returns the first mechanic of its type.
    // Both are null between levels, too.
    template <typename Record>
    static const Record *Tuning() {
        const MatchGame::Simulator *const simulator = IsThere() ? Simulator() : nullptr;
        return simulator ? simulator->GetTuningData<Record>() : nullptr;
    }
    template <typename Mechanic>
    static const Mechanic *MechanicOf() {
        const MatchGame::Simulator *const simulator = Simulator();
        return simulator ? simulator->GetMechanic<Mechanic>() : nullptr;
    }
};

}
