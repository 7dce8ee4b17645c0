#pragma once

#include "Game/Configuration/Tuning/MoveModifiers.h"
#include "Game/Configuration/Tuning/TuningRoot.h"

namespace Tarrowby {

// How much the number of moves changes after an episode or the rainbow run was unlocked: first by tier1Modification,
// then by tier2Modification. Both periods are in seconds, and begin with the unlocking.
struct UnlockedEpisodeTieredMoveChange {
    int32_t tier1Period = 0;
    float tier1Modification = 0;
    int32_t tier2Period = 0;
    float tier2Modification = 0;

    void FromObject(const Value &value);
};

// Settings for the factor by which the number of moves changes. Below the entry's first level the factor is 1.
struct EveryoneHardDeltaEntry : TuningEntry, StatisticModifiers {
    // The key of the portal that must be open for this entry; PORTAL_CLOSED if none may be, empty if it doesn't matter.
    std::string openPortalKey;
    // The factor's limits. changeMin is a change, such as -0.2 for 20 % less, but changeMax is a factor, such as 1.2.
    float changeMin = 0;
    float changeMax = 0;

    // How the number of moves changes in the player's newest episode: beforeEoc if the game has later episodes, eoc if
    // it is the last.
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
    // Whether lapsedModifier is applied after the factor was limited by changeMin and changeMax, not before.
    bool cappedPostProcessLapsed = false;

    void FromObject(const Value &value);
};

// Who gets how many more moves, or fewer.
class EveryoneHardDeltaConfig final : public TuningRoot<EveryoneHardDeltaEntry> {
public:
    static void Describe(TypeDescription<EveryoneHardDeltaConfig> type);
};

}
