#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// A look that the game wears for a time.
struct ThemeConfig {
    std::string themeName;
    // In Unix seconds. One that ends at 0 goes on.
    int64_t startTime = 0;
    int64_t endTime = 0;
    // By the name of a container's class: the bundle that holds it.
    std::map<std::string, std::string> featureDataMap;

    void FromObject(const Value &value);
};

class ThemeSetConfig : public Norvex::AbstractConfigRoot {
public:
    std::vector<ThemeConfig> themeSets;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<ThemeSetConfig> type);
};

}
