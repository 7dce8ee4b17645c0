#pragma once

namespace Tarrowby {

// Whether the daily features may count days: they need the backend, and a device whose clock agrees with it. The live
// configuration can do without either.
struct DailyReach {
    static DailyReach Current();

    bool IsGood() const { return isClockGood && (isConnected || needsNoConnection); }
    bool HasOnlyClockTrouble() const { return !isClockGood && isConnected; }

    bool isClockGood;
    bool isConnected;
    bool needsNoConnection;
};

}
