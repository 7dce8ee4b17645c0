#pragma once

namespace Hostside {

enum class BatteryStatus { Unknown, Charging, Discharging, NotCharging, Full };

// The battery of the phone. This host has none that it knows of: level and status are unknown.
class Battery {
public:
    // From 0 to 1, or -1 where it is unknown.
    static float Level();
    static BatteryStatus Status();
    // For tests.
    static void Set(float level, BatteryStatus status);
};

}

using namespace Hostside;
