#pragma once

#include <string>

// What the launch has to tell the phone. Where the program has no native side, nothing happens.
namespace Norvex {

// The native side. It is found by the name of its class.
class ILaunchPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.Launch";

    virtual ~ILaunchPlugin() = default;
    virtual std::string getEnabledIcon() = 0;
    virtual void swapIcon(const std::string &name) = 0;
    virtual void onAgeGateComplete(bool underAge) = 0;
};

// The app's icon on the home screen; the usual one has no name.
struct IconSwapper {
    static std::string GetEnabledIcon();
    static void SwapIcon(const std::string &name);
};

// Attribution waits until the player's age is known.
struct AdjustInitializer {
    static void OnAgeGateComplete(bool underAge);
};

}
