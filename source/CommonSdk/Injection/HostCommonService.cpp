#include "CommonSdk/Injection/HostCommonService.h"

#include "CommonSdk/Settings/CommonSettings.h"
#include "Foundation/ProcessState.h"

namespace Kelvane::CommonSdk {

namespace {

struct HostedCommon {
    ScopePtr scope;
    std::atomic<std::optional<bool>> logServiceEnabled;
};

constinit ProcessWide<HostedCommon> hostedCommon;

}

void HostCommonService::Init(const std::shared_ptr<const CommonSettings> &settings) {
    if (IsRunning())
        return;
    HostedCommon &hosted = hostedCommon.Get();
    hosted.logServiceEnabled = CommonInjector::Create(settings)->CommonSettings()->logServiceEnabled;
    hosted.scope = InjectorScope::GetCurrentScope();
}

bool HostCommonService::IsRunning() {
    const ScopePtr &scope = hostedCommon.Get().scope;
    return scope && !scope->Disposed();
}

ICommonService &HostCommonService::Service() {
    return *InjectorScope::GetInjector<ICommonInjector>(hostedCommon.Get().scope)->CommonService().Value();
}

void HostCommonService::Dispose() {
    if (const ScopePtr scope = hostedCommon.Get().scope)
        scope->Dispose();
}

std::optional<bool> HostCommonService::LogServiceEnabled() { return hostedCommon.Get().logServiceEnabled; }

}
