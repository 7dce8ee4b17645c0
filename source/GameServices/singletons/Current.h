#pragma once

#include "GameServices/log/LogManager.h"

namespace gs::singletons {

// What the client that was set up last has published. Any thread may ask.
class Current {
public:
    // None before the first client, and once that one has been disposed.
    static std::shared_ptr<log::LogManager> LogManager() { return log::LogManager::Current(); }
    static void SetLogManager(std::shared_ptr<log::LogManager> manager) {
        log::LogManager::SetCurrent(std::move(manager));
    }
};

}
