#pragma once

#include <string>

namespace Norvex {

// The native side. It is found by the name of its class.
class IIconSwapperPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.IconSwapper";

    virtual ~IIconSwapperPlugin() = default;
    virtual std::string getEnabledIcon() = 0;
    virtual void swapIcon(const std::string &name) = 0;
};

// The app's icon on the home screen; the usual one has no name. Without a native side nothing happens.
struct IconSwapper {
    static std::string GetEnabledIcon();
    static void SwapIcon(const std::string &icon);
};

}
