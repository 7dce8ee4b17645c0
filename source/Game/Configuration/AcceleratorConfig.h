#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// How the game's time runs faster while a turn resolves.
struct AcceleratorConfig {
    // Settings that replace the general ones in a turn. After numMatch matches, the next entry with a higher numMatch
    // takes over; the last one stays in force.
    struct ReduceTierScale {
        void FromObject(const Value &value);

        int32_t numMatch = 0;
        double accelerateScale = 0;
        double decelerateScale = 0;
        // If not set, the accelerator keeps its own values.
        std::optional<double> magnitudeScale;
        std::optional<uint32_t> decelerateStartDelay;
    };

    void FromObject(const Value &value);

    bool acceleratorEnable = false;
    // How far the time scale rises.
    double magnitudeScale = 0;
    // The seconds in which the time scale rises by magnitudeScale, and those in which it falls again.
    double accelerateScale = 0;
    double decelerateScale = 0;
    // Milliseconds from the end of the turn until the time scale falls again.
    uint32_t decelerateStartDelay = 0;
    bool tierEnabled = false;
    std::vector<ReduceTierScale> reduceTierScales;
    // The time scale rises in steps, each after stepNumMatch matches.
    bool stepEnabled = false;
    int32_t stepNumMatch = 0;
};

}
