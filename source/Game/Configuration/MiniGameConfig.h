#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// The mini game that may open a player's first session, and the levels that are played with the SecondEngine.
class MiniGameConfig final : public Norvex::AbstractConfigRoot {
public:
    bool Enabled = true;
    bool FirstSessionMiniGameEnabled = false;
    // The chance that the mini game opens. TimedProbabilities can replace it: each key is the Unix time (in seconds)
    // from which its chance applies.
    float ProbabilityEnabled = 1;
    Norvex::ConfigMap<float, int32_t> TimedProbabilities;
    // From the number of a level to its board.
    Norvex::ConfigMap<std::string> DefaultProgression;

    // The level's board for the SecondEngine. Null for a level that is played with the usual engine.
    const std::string *GetLevelMapping(std::string_view levelNum) const { return DefaultProgression.Find(levelNum); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<MiniGameConfig> type);
};

}
