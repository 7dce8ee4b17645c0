#pragma once

#include <string_view>

namespace Norvex {

// Lets the native side restart the game. The native class is registered under ClassName.
class ISoftResetPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.SoftReset";

    virtual ~ISoftResetPlugin() = default;
    // Restarts the game with its first scene, in this process or in another one.
    virtual void performReset() = 0;
};

}
