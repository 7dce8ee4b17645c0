#pragma once

#include "Game/Configuration/Tuning/MoveModifiers.h"
#include "Game/Configuration/Tuning/TuningRoot.h"

namespace Tarrowby {

// A change of the moves for the first seconds after levels were unlocked, and another one up to a later time.
struct UnlockedEpisodeTieredMoveChange {
    int32_t tier1Period = 0;
    float tier1Modification = 0;
    int32_t tier2Period = 0;
    float tier2Modification = 0;

    void FromObject(const Value &value);
};

// Below the entry's first level the factor is 1.
struct EveryoneHardDeltaEntry : TuningEntry, StatisticModifiers {
    // The state of the portal for which the entry is meant; empty for every state.
    std::string openPortalKey;
    // The bounds of the factor are 1 + changeMin, and changeMax as it is.
    float changeMin = 0;
    float changeMax = 0;

    // The changes in the player's newest episode: while later ones are open, and when it is the last.
    bool beforeEocEnabled = false;
    std::optional<UnlockedEpisodeTieredMoveChange> beforeEoc;
    bool eocEnabled = false;
    std::optional<UnlockedEpisodeTieredMoveChange> eoc;
    std::optional<UnlockedEpisodeTieredMoveChange> rainbowRun;

    bool winstreakMoveChangeEnabled = false;
    std::vector<WinstreakMoveChange> winstreakMoveChange;
    std::vector<NewContentModifier> newContentModifier;
    std::vector<ConsecutiveLossesModifier> consecutiveLossesModifier;

    // For players who were away for lapsedDaysRequired days. When the modifier has run out, it rests for the days of
    // the cooldown.
    std::vector<LapsedModifier> lapsedModifier;
    int32_t lapsedDaysRequired = 0;
    int32_t lapsedCooldownDays = 0;
    // Whether lapsedModifier counts after the bounds, not within them.
    bool cappedPostProcessLapsed = false;

    void FromObject(const Value &value);
};

// Who gets how many more moves, or fewer.
class EveryoneHardDeltaConfig final : public TuningRoot<EveryoneHardDeltaEntry> {
public:
    static void Describe(TypeDescription<EveryoneHardDeltaConfig> type);
};

}
