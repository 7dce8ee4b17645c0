#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// The native side of the help desk, created by FindPlugin.
class IHelpDeskPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.HelpDesk";
    // Unlinks the player's account, and then calls onComplete.
    using Unlink = Delegate<void(const Action &onComplete)>;

    virtual ~IHelpDeskPlugin() = default;
    virtual void showFAQs(const Dictionary &config) = 0;
    virtual void deleteAccount(const std::string &appName, const Unlink &unlink) = 0;
};

// Screens of a help desk, where players can ask for help. Does nothing if the program has no native side.
struct HelpDesk {
    // Shows the help desk's questions and answers. The key "cifs" of `config` has the fields for the issue that a
    // player may write there: {KEY: {"type", "value"}}.
    static void ShowFAQs(const Dictionary &config);
    static void DeleteAccount(const std::string &appName, const IHelpDeskPlugin::Unlink &unlink);
};

}
