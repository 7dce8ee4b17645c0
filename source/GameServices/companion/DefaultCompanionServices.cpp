#include "GameServices/companion/DefaultCompanionServices.h"

#include "Foundation/Describe.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/system/SystemServices.h"

namespace gs::companion {

void NullCompanionService::Describe(TypeDescription<NullCompanionService>) {}
DESCRIBED_TYPE(NullCompanionService, "gs.companion.NullCompanionService")

void DefaultCompanionMessagesNotifier::Register(CompanionDataReceiver &receiver, std::string_view messageType) {
    std::vector<CompanionDataReceiver *> &list = receivers[std::string(messageType)];
    if (std::ranges::find(list, &receiver) == list.end())
        list.push_back(&receiver);
}

void DefaultCompanionMessagesNotifier::Unregister(CompanionDataReceiver &receiver, std::string_view messageType) {
    const auto found = receivers.find(messageType);
    if (found != receivers.end() && std::erase(found->second, &receiver) > 0 && found->second.empty())
        receivers.erase(found);
}

void DefaultCompanionMessagesNotifier::Notify(std::string_view messageType, const Value &data) {
    if (const auto found = receivers.find(messageType); found != receivers.end()) {
        for (CompanionDataReceiver *receiver : std::vector(found->second))
            receiver->OnCompanionDataReceived(messageType, data);
    }
}

void DefaultCompanionMessagesNotifier::Describe(TypeDescription<DefaultCompanionMessagesNotifier>) {}
DESCRIBED_TYPE(DefaultCompanionMessagesNotifier, "gs.companion.DefaultCompanionMessagesNotifier")

DefaultCompanionTimeoutService::DefaultCompanionTimeoutService(const environment::Environment &env,
                                                               system::SystemServices &system) {
    const float seconds = data::Data::Opt<float>(env.StartupInfo(), "companion.timeout1", 0);
    stopTimeout = system.DelayedExecution(int64_t((seconds == 0 ? DEFAULT_TIMEOUT : seconds) * 1000),
                                          {this, [this] { RaiseTimeout(); }});
}

void DefaultCompanionTimeoutService::Describe(TypeDescription<DefaultCompanionTimeoutService> type) {
    type.Constructor<const environment::Environment &, system::SystemServices &>();
}
DESCRIBED_TYPE(DefaultCompanionTimeoutService, "gs.companion.DefaultCompanionTimeoutService")

}
