#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// A look that the game wears for a time.
struct ThemeConfig {
    std::string ThemeName;
    // In Unix seconds. One that ends at 0 goes on.
    int64_t StartTime = 0;
    int64_t EndTime = 0;
    // By the name of a container's class: the bundle that holds it.
    std::map<std::string, std::string> FeatureDataMap;

    void FromObject(const Value &value);
};

class ThemeSetConfig : public Norvex::AbstractConfigRoot {
public:
    std::vector<ThemeConfig> Themes;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<ThemeSetConfig> type);
};

}
