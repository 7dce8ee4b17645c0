#pragma once

namespace Hostside {

enum class BatteryStatus { Unknown, Charging, Discharging, NotCharging, Full };

// The battery of the phone. This host isn't known to have one: its level and status are unknown.
class Battery {
public:
    // From 0 to 1; -1 if it is unknown.
    static float Level();
    static BatteryStatus Status();
    // For tests.
    static void Set(float level, BatteryStatus status);
};

}

using namespace Hostside;
