/*
 * Answers each poll within the call itself, without a request, so a callback must be ready to run
 * before Poll returns. Settings for an object that the injector creates wait in process-wide
 * state: SetNextGs stores them, the constructor reads them through NextGs and then records the
 * object, which Instance hands out.
 */
#include "GameServices/configurationv2/HardcodedConfigurationV2.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "GameServices/configurationv2/ConfigResult.h"

namespace gs::configurationv2 {

namespace {

struct Injected {
    // Isn't cleared when used, so later objects start with the same dictionary until SetNextGs
    // replaces it. Null gives them an empty one.
    Dictionary settings = nullptr;
    Ref<InjectableHardcodedConfigurationV2> instance;
};
constinit ProcessWide<Injected> injected;

}

void NullConfigurationV2::Poll(PollCallback callback, int32_t) { callback({ConfigResult::Code::Unchanged}); }

void NullConfigurationV2::Describe(TypeDescription<NullConfigurationV2>) {}
DESCRIBED_TYPE(NullConfigurationV2, "gs.configurationv2.NullConfigurationV2")

void HardcodedConfigurationV2::Poll(PollCallback callback, int32_t) { callback({ConfigResult::Code::Changed}); }

void HardcodedConfigurationV2::NotifyUpdate() const {
    // Handlers get null arguments. An exception from one is rethrown instead of logged.
    RaiseConfigChanged(nullptr, [](const std::exception_ptr &error) { std::rethrow_exception(error); });
}

void HardcodedConfigurationV2::Describe(TypeDescription<HardcodedConfigurationV2>) {}
DESCRIBED_TYPE(HardcodedConfigurationV2, "gs.configurationv2.HardcodedConfigurationV2")

InjectableHardcodedConfigurationV2::InjectableHardcodedConfigurationV2() : HardcodedConfigurationV2(NextGs()) {
    injected.Get().instance = this;
}

Dictionary InjectableHardcodedConfigurationV2::NextGs() { return injected.Get().settings; }

void InjectableHardcodedConfigurationV2::SetNextGs(const Dictionary &settings) { injected.Get().settings = settings; }

InjectableHardcodedConfigurationV2 *InjectableHardcodedConfigurationV2::Instance() {
    return injected.Get().instance.Get();
}

void InjectableHardcodedConfigurationV2::Describe(TypeDescription<InjectableHardcodedConfigurationV2>) {}
DESCRIBED_TYPE(InjectableHardcodedConfigurationV2, "gs.configurationv2.InjectableHardcodedConfigurationV2")

}
