#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// The native side. It is found by the name of its class.
class IHelpDeskPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.HelpDesk";
    // It calls back when it is done with the account.
    using Unlink = Delegate<void(const Action &onComplete)>;

    virtual ~IHelpDeskPlugin() = default;
    virtual void showFAQs(const Dictionary &config) = 0;
    virtual void deleteAccount(const std::string &appName, const Unlink &unlink) = 0;
};

// Where players ask for help, in screens of its own. Without a native side nothing happens.
struct HelpDesk {
    // Under "cifs" it gets the fields of the issue that a player may write: {KEY: {"type", "value"}}.
    static void ShowFAQs(const Dictionary &config);
    static void DeleteAccount(const std::string &appName, const IHelpDeskPlugin::Unlink &unlink);
};

}
