#pragma once

#include "Foundation/Target.h"
#include "Foundation/Value.h"

#include <map>
#include <string>
#include <vector>

namespace Norvex {
class Observable;
}

// The player's state has another SessionStats, hence the namespace.
namespace Tarrowby::Dts {

// What has happened since this was created, for the tuning server: the start of each round with the result of the one
// before, and every change of a currency. The keys of entries are Unix seconds.
class SessionStats final : public Target {
public:
    SessionStats();

    // The most entries in each of the three histories; 0 for no limit.
    int32_t sessionHistoryCap = 0;
    int64_t SessionStart() const { return sessionStart; }

    // Resets only the counts of rounds and wins.
    void Reset();
    // Adds the start of a round. It replaces an earlier entry of the same second.
    void AddRoundEntry(int32_t newLevelIndex, const Dictionary &roundData);
    Dictionary SessionHistorySequenceToDictionary() const;

private:
    struct CurrencyChange {
        std::string key;
        int32_t amount;
        Dictionary entry;
    };

    void OnVCChanged(Norvex::Observable &currency);
    void OnHCChanged(Norvex::Observable &currency);
    CurrencyChange CreateCurrencyDeltaEntry(Norvex::Observable &currency);
    // The history's entry for this second; adds `entry` if there is none.
    Dictionary EntryOfNow(const Dictionary &history, const Dictionary &entry);
    void EnforceHistoryCap(const Dictionary &history, const std::string &key);

    int64_t sessionStart;
    int32_t winsAtSessionStart = 0;
    int32_t roundsAtSessionStart = 0;
    int32_t sessionWins = 0;
    int32_t sessionRounds = 0;
    int32_t levelIndex = 0;
    int32_t lastLevelIndex = 0;
    Dictionary sessionRoundSequence;
    Dictionary sessionVCDelta;
    Dictionary sessionHCDelta;
    // The keys of the three histories above, the oldest first. Added only while sessionHistoryCap isn't 0.
    std::vector<std::string> timestampStrs;
    std::map<std::string, int32_t> previousQuantities;
};

}
