#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

#include <map>

namespace Tarrowby {

// Marks levels as harder or easier than their designers did: 0 is normal, then hard, extreme and ultra.
class DifficultyMappingConfig : public Norvex::AbstractConfigRoot {
public:
    // By the number of the level; the second one for the rainbow run.
    std::map<std::string, int32_t> indicators;
    std::map<std::string, int32_t> rrIndicators;

    // The level's own indicator if the configuration has none for it.
    static int32_t LevelDifficultyIndicator(int32_t ownIndicator, int32_t levelNumber);
    // In the rainbow run, a level without an entry in rrIndicators goes by indicators.
    int32_t DifficultyIndicator(const std::string &level, int32_t defaultValue) const;
    static bool IsRainbowRun();

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<DifficultyMappingConfig> type);
};

}
