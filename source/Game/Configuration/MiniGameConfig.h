#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// The mini game that may open a player's first session, and the boards of the levels that are prototypes.
class MiniGameConfig final : public Norvex::AbstractConfigRoot {
public:
    bool Enabled = true;
    bool FirstSessionMiniGameEnabled = false;
    // The chance that the mini game opens, until the first of the timed ones begins. The keys of those are their
    // starts, in Unix seconds.
    float ProbabilityEnabled = 1;
    Norvex::ConfigMap<float, int32_t> TimedProbabilities;
    // From the number of a level to its board.
    Norvex::ConfigMap<std::string> DefaultProgression;

    // Null for a level that is no prototype.
    const std::string *GetLevelMapping(std::string_view levelNum) const { return DefaultProgression.Find(levelNum); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<MiniGameConfig> type);
};

}
