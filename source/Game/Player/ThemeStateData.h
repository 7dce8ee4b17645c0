#pragma once

#include "Engine/State/UntypedDictionaryWrapper.h"

namespace Tarrowby {

// The theme that was chosen last for this player.
class ThemeStateData final : public Norvex::StateDictionaryWrapper {
public:
    ThemeStateData() : StateDictionaryWrapper({"themeStateData"}) {}

    std::string ThemeName() const { return GetOrSetDefault<std::string>("themeName", "default"); }
    void SetThemeName(const std::string &name) const { Set("themeName", name); }
    // In Unix seconds.
    int32_t LastKnownThemeStart() const { return GetOrSetDefault<int32_t>("lastKnownThemeStart", 0); }
    void SetLastKnownThemeStart(int32_t start) const { Set("lastKnownThemeStart", start); }
};

}
