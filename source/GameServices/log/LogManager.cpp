/*
 * Holds the process's current log manager in an atomic shared pointer. Current hands out a shared
 * copy, so a manager that is replaced during a call lives until that call lets go of it.
 */
#include "GameServices/log/LogManager.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace gs::log {

DESCRIBED_ENUM(LogLevel, "gs.log.LogLevel", {"Debug", LogLevel::Debug}, {"Info", LogLevel::Info},
               {"Warn", LogLevel::Warn}, {"Error", LogLevel::Error}, {"Max", LogLevel::Max})

namespace {

struct CurrentManager {
    // Removes the manager first, as it may still log while it is destroyed.
    ~CurrentManager() { manager.exchange(nullptr); }

    std::atomic<std::shared_ptr<LogManager>> manager;
};

constinit ProcessWide<CurrentManager> currentManager;

}

std::shared_ptr<LogManager> LogManager::Current() { return currentManager.Get().manager; }

void LogManager::SetCurrent(std::shared_ptr<LogManager> manager) {
    // The old manager is released only after the new one is in place, so anything it logs while
    // being destroyed goes to the new one.
    currentManager.Get().manager.exchange(std::move(manager));
}

void NullLogManager::Describe(TypeDescription<NullLogManager> type) { type.Interface<LogManager>(); }
DESCRIBED_TYPE(NullLogManager, "gs.log.NullLogManager")

}
