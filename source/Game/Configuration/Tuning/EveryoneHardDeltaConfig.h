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

// Below its first level the factor is 1.
struct EveryoneHardDeltaEntry : TuningEntry, StatisticModifiers {
    // Empty for every state of the portal.
    std::string openPortalKey;
    // The factor lies between 1 + changeMin and changeMax itself.
    float changeMin = 0;
    float changeMax = 0;

    // In the player's newest episode: while more are open, and when it is the last.
    bool beforeEocEnabled = false;
    std::optional<UnlockedEpisodeTieredMoveChange> beforeEoc;
    bool eocEnabled = false;
    std::optional<UnlockedEpisodeTieredMoveChange> eoc;
    std::optional<UnlockedEpisodeTieredMoveChange> rainbowRun;

    bool winstreakMoveChangeEnabled = false;
    std::vector<WinstreakMoveChange> winstreakMoveChange;
    std::vector<NewContentModifier> newContentModifier;
    std::vector<ConsecutiveLossesModifier> consecutiveLossesModifier;

    // After so many days away. When it has run out, it rests for the other number of days.
    std::vector<LapsedModifier> lapsedModifier;
    int32_t lapsedDaysRequired = 0;
    int32_t lapsedCooldownDays = 0;
    // It counts after the bounds, not within them.
    bool cappedPostProcessLapsed = false;

    void FromObject(const Value &value);
};

// Who gets how many more moves, or fewer.
class EveryoneHardDeltaConfig final : public TuningRoot<EveryoneHardDeltaEntry> {
public:
    static void Describe(TypeDescription<EveryoneHardDeltaConfig> type);
};

}
