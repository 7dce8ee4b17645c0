#pragma once

#include "CommonSdk/Injection/CommonService.h"

namespace Kelvane::CommonSdk {

// The game's way into the common library. The game calls Init before it starts any other client library:
//
//     HostCommonService::Init(CommonSettingsBuilder::Create(gameId).LogServiceEnable(true).Build());
//
// All but the last function are for the main thread.
class HostCommonService {
public:
    // Starts the common library in the current InjectorScope. Does nothing if it is running already. After Dispose, it
    // can be started again.
    static void Init(const std::shared_ptr<const CommonSettings> &settings);
    static bool IsRunning();
    // Throws an InvalidOperationError before Init and after the end of the scope.
    static ICommonService &Service();
    // Disposes of the scope, and thus of all client libraries in it.
    static void Dispose();

    // Returns logServiceEnabled from the settings of the last Init, or nullopt before the first Init. Log writers may
    // call this on any thread.
    static std::optional<bool> LogServiceEnabled();
};

}
