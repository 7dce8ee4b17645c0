#pragma once

#include <string>

namespace Norvex {

// The native side of changing the app's icon, created by FindPlugin.
class IIconSwapperPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.IconSwapper";

    virtual ~IIconSwapperPlugin() = default;
    virtual std::string getEnabledIcon() = 0;
    virtual void swapIcon(const std::string &name) = 0;
};

// Changes the app's icon on the home screen. The default icon has an empty name. Does nothing if the program has no
// native side.
struct IconSwapper {
    static std::string GetEnabledIcon();
    static void SwapIcon(const std::string &icon);
};

}
