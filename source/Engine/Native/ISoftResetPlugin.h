#pragma once

#include <string_view>

namespace Norvex {

// The native side of a restart from within. It is found by the name of its class.
class ISoftResetPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.SoftReset";

    virtual ~ISoftResetPlugin() = default;
    // Has the game begin again with its first scene, in this process or in another one.
    virtual void performReset() = 0;
};

}
