#pragma once

#include "CommonSdk/Injection/CommonService.h"

namespace Kelvane::CommonSdk {

// The game's way into the common library. It calls Init before it starts any other client library:
//
//     HostCommonService::Init(CommonSettingsBuilder::Create(gameId).LogServiceEnable(true).Build());
//
// All but the last function are for the main thread.
class HostCommonService {
public:
    // Makes the common injector of the current scope. Until that scope is disposed, further calls do nothing.
    static void Init(const std::shared_ptr<const CommonSettings> &settings);
    static bool IsRunning();
    // An InvalidOperationError before the library has been started, and after the end of its scope.
    static ICommonService &Service();
    // Disposes of the scope, and so of all client libraries in it.
    static void Dispose();

    // For log writers, on any thread: what the settings of the last Init say, or none before it.
    static std::optional<bool> LogServiceEnabled();
};

}
