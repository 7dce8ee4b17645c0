/*
 * Builds the clubs client from its settings, with default factories for the analytics reporter and
 * the user cache. CreateService takes both from their holders, so a replacement set earlier is
 * what the client receives.
 */
#include "ClubsSdk/ClubsInjector.h"

#include "ClubsSdk/ClubsService.h"
#include "CommonSdk/Utils/BuildInfo.h"

namespace Kelvane::ClubsSdk {

// Nothing refers to this object; constructing it is its whole purpose.
static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

ClubsInjector::ClubsInjector(std::shared_ptr<ClubsSettings> settings) : SocialInjector(std::move(settings)) {
    // The factories are virtual and called through lambdas, so a subclass can override them.
    AnalyticsReporter = [this] { return CreateAnalyticsReporter(); };
    UserCache = [this] { return CreateUserCache(); };
}

ClubsInjector::Pointer ClubsInjector::Create(const std::shared_ptr<ClubsSettings> &settings,
                                             const CommonSdk::ScopePtr &scope) {
    return ClubsService::CreateInjector(settings, scope);
}

std::shared_ptr<IClubsService> ClubsInjector::CreateService() {
    // Checked first, so that no client is made without authentication.
    if (!AuthService.Value())
        throw Error("Auth failed");
    return std::make_shared<ClubsService>(Parts(), ServiceSettings()->ChatEndpoint(), AnalyticsReporter.Value(),
                                          UserCache.Value());
}

std::shared_ptr<IAnalyticsReporter> ClubsInjector::CreateAnalyticsReporter() {
    return std::make_shared<QuorvantAnalyticsReporter>();
}

std::shared_ptr<IUserCache> ClubsInjector::CreateUserCache() {
    // The setting is off by default, which selects the disabled cache.
    if (!ServiceSettings()->UserCache)
        return std::make_shared<DisabledUserCache>();
    return std::make_shared<StorageDictionaryUserCache>(StorageDictionaryFactory()->Create("clubs_sdk_uc"));
}

}
