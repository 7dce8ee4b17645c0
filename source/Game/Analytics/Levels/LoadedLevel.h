#pragma once

#include "MatchGame/Simulator/Simulator.h"

namespace Tarrowby {

class LevelAnalyticsEventsHandler;

// Gives analytics access to the level that is being played.
struct LoadedLevel {
    static bool IsThere();
    // Null between levels.
    static MatchGame::Simulator *Simulator();
    // The level's figures, also after its end.
    static const LevelAnalyticsEventsHandler &Figures();

    // Tuning returns the level's first tuning record of a type, MechanicOf its mechanic of a type. Both return null
    // between levels.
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
