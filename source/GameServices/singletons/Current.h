#pragma once

#include "GameServices/log/LogManager.h"

namespace gs::singletons {

// Process-wide access to the log manager of the client that was set up last. Can be used from any thread.
class Current {
public:
    // Null before the first client, and once the last one has been disposed of.
    static std::shared_ptr<log::LogManager> LogManager() { return log::LogManager::Current(); }
    static void SetLogManager(std::shared_ptr<log::LogManager> manager) {
        log::LogManager::SetCurrent(std::move(manager));
    }
};

}
