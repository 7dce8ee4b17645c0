#pragma once

namespace Tarrowby {

// Whether the daily features may count days: only with a connection, and on a device whose clock agrees with the
// backend's. The live configuration can drop each of these two conditions.
struct DailyReach {
    static DailyReach Current();

    bool IsGood() const { return isClockGood && (isConnected || needsNoConnection); }
    bool HasOnlyClockTrouble() const { return !isClockGood && isConnected; }

    bool isClockGood;
    bool isConnected;
    bool needsNoConnection;
};

}
