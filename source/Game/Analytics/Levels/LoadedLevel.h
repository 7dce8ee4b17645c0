#pragma once

#include "MatchGame/Simulator/Simulator.h"

namespace Tarrowby {

class LevelAnalyticsEventsHandler;

// The level that is being played, as analytics ask for it.
struct LoadedLevel {
    static bool IsThere();
    // The rules of its board. None between levels.
    static MatchGame::Simulator *Simulator();
    // What is kept of it, also after its end.
    static const LevelAnalyticsEventsHandler &Figures();

    // The first record of the kind by which the level was tuned, and the first mechanic. None also between levels.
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
