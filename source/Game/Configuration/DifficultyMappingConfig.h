#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

#include <map>

namespace Tarrowby {

// Marks levels as harder or easier than their designers did: 0 is normal, then hard, extreme and ultra.
class DifficultyMappingConfig : public Norvex::AbstractConfigRoot {
public:
    // Difficulties, keyed by the level's number. rrIndicators is for the rainbow run.
    std::map<std::string, int32_t> indicators;
    std::map<std::string, int32_t> rrIndicators;

    // The indicator that the configuration has for the level, or else ownIndicator.
    static int32_t LevelDifficultyIndicator(int32_t ownIndicator, int32_t levelNumber);
    // Returns the level's entry in indicators, or defaultValue if there is none. In the rainbow run, an entry in
    // rrIndicators comes first.
    int32_t DifficultyIndicator(const std::string &level, int32_t defaultValue) const;
    static bool IsRainbowRun();

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<DifficultyMappingConfig> type);
};

}
