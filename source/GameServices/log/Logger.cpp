/*
 * Connects loggers to whichever log manager is in charge. The manager is looked up at each call
 * and not stored, so a logger created early follows later changes of the current manager.
 */
#include "GameServices/log/Logger.h"

#include "Foundation/ProcessState.h"
#include "GameServices/GS.h"
#include "GameServices/debug/DefaultDebug.h"
#include "GameServices/log/CommonLogging.h"

namespace gs::log {

namespace {

struct FallbackManager {
    // Must be declared before the manager, which gets only a raw pointer to it: members are built
    // in this order and destroyed in reverse.
    std::shared_ptr<debug::DefaultDebug> flags =
        GS::Debug(debug::DefaultDebug::SELF, nullptr).UnboxShared<debug::DefaultDebug>();
    std::shared_ptr<LogManager> manager = std::make_shared<TraceLogManager>(flags.get());
};

struct ConnectedBridge {
    ConnectedBridge() { CommonLoggerBridge::Connect(); }
};

constinit ProcessWide<FallbackManager> fallbackManager;
constinit ProcessWide<ConnectedBridge> connectedBridge;

std::shared_ptr<LogManager> ManagerInCharge() {
    std::shared_ptr<LogManager> current = LogManager::Current();
    return current ? current : fallbackManager.Get().manager;
}

}

bool DefaultLogger::IsLevelEnabled(LogLevel level) const { return ManagerInCharge()->IsLogEnabled(name, level); }

void DefaultLogger::Log(LogLevel level, std::string_view format, std::initializer_list<LogArgument> args) const {
    ManagerInCharge()->Log(level, name, format, args);
}

}

namespace gs {

log::DefaultLogger LoggerFactory::GetLogger(std::string_view name) {
    // Called only for its effect: constructing the held object connects the bridge.
    log::connectedBridge.Get();
    return log::DefaultLogger(name);
}

}
