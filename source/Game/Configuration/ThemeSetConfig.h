#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// A look that the game wears for a time.
struct ThemeConfig {
    std::string ThemeName;
    // In Unix seconds. An end of 0 means that the theme stays.
    int64_t StartTime = 0;
    int64_t EndTime = 0;
    // The bundle for each class of theme data, by the name of the class, such as "TitleScreenThemeData".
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
