#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Norvex {

// The native side. It is found by the name of its class.
class INativeSharePlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.NativeShare";

    virtual ~INativeSharePlugin() = default;
    // It may call back from any thread.
    virtual void share(const std::string &text, const std::string &url, Action onComplete) = 0;
};

// The phone's sheet for passing a link on.
struct NativeShare {
    // The phone doesn't tell whether the link was passed on, so the callback always gets false; on the main thread.
    static void Share(const std::string &text, const std::string &url, Delegate<void(bool)> callback = {});
};

}
