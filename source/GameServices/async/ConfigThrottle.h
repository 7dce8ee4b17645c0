#pragma once

#include <cstdint>

namespace gs::async {

// Decides when a client fetches its configurations: at its first request, after each change of the live configuration,
// and otherwise every ten minutes at most. Times are in epoch milliseconds.
struct ConfigThrottle {
    static constexpr int64_t MIN_MILLIS_BETWEEN_CONFIG_REFRESH = 600000;

    bool IsFresh(int64_t now) const {
        return !configChanged && now - MIN_MILLIS_BETWEEN_CONFIG_REFRESH < lastConfigRefresh;
    }
    void Refreshed(int64_t now) { *this = {false, now}; }

    bool configChanged = true;
    int64_t lastConfigRefresh = 0;
};

}
