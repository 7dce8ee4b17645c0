#pragma once

#include "GameServices/companion/Companion.h"
#include "GameServices/di/Service.h"

#include <map>

namespace gs::environment {
class Environment;
}
namespace gs::system {
class SystemServices;
}

namespace gs::companion {

// No companion can attach.
class NullCompanionService : public CompanionService {
public:
    static void Describe(TypeDescription<NullCompanionService> type);
};

// Passes a message to each receiver once, in the order of their registration.
class DefaultCompanionMessagesNotifier : public CompanionMessagesNotifier {
public:
    static void Describe(TypeDescription<DefaultCompanionMessagesNotifier> type);

    void Register(CompanionDataReceiver &receiver, std::string_view messageType) override;
    void Unregister(CompanionDataReceiver &receiver, std::string_view messageType) override;
    void Notify(std::string_view messageType, const Value &data) override;

private:
    std::map<std::string, std::vector<CompanionDataReceiver *>, std::less<>> receivers;
};

// Raises OnTimeout some time after its construction, unless CancelTimeout is called first. The startup information's
// "companion.timeout1" says after how many seconds.
class DefaultCompanionTimeoutService : public di::Service, public CompanionTimeoutService {
public:
    static constexpr float DEFAULT_TIMEOUT = 60;

    DefaultCompanionTimeoutService(const environment::Environment &env, system::SystemServices &system);
    static void Describe(TypeDescription<DefaultCompanionTimeoutService> type);

    void CancelTimeout() override { std::exchange(stopTimeout, nullptr)(); }

private:
    Action stopTimeout;
};

}
