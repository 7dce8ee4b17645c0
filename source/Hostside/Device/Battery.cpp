/*
 * Holds a battery level and status for the whole process, which stay at -1 and Unknown until Set
 * replaces both together.
 */
#include "Hostside/Device/Battery.h"

#include "Foundation/ProcessState.h"

namespace Hostside {

namespace {

struct BatteryState {
    float level = -1;
    BatteryStatus status = BatteryStatus::Unknown;
};
constinit ProcessWide<BatteryState> batteryState;

}

float Battery::Level() { return batteryState.Get().level; }
BatteryStatus Battery::Status() { return batteryState.Get().status; }
void Battery::Set(float level, BatteryStatus status) { batteryState.Get() = {level, status}; }

}
