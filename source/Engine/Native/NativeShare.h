#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Norvex {

// The native side of sharing, created by FindPlugin.
class INativeSharePlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.NativeShare";

    virtual ~INativeSharePlugin() = default;
    // May call back on any thread.
    virtual void share(const std::string &text, const std::string &url, Action onComplete) = 0;
};

// The phone's dialog for sharing a link.
struct NativeShare {
    // The callback, on the main thread, always gets false, since the phone doesn't tell whether the link was shared.
    static void Share(const std::string &text, const std::string &url, Delegate<void(bool)> callback = {});
};

}
