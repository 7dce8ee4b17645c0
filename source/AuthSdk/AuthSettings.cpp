#include "AuthSdk/AuthSettings.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "CommonSdk/Utils/BuildInfo.h"
#include "Foundation/Describe.h"

namespace Kelvane::AuthSdk {

static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

bool AuthPrefs::Validate() {
    QueryPartitionSize = std::min(QueryPartitionSize, MostIdsInLookup);
    return AbstractPrefs::Validate();
}

void AuthPrefs::Describe(TypeDescription<AuthPrefs> type) {
    constexpr CommonSdk::ResourceAttribute resource;
    const auto shown = [](std::string_view help) {
        return CommonSdk::ObjectEditorProperty{.Group = "runtime", .Tooltip = help};
    };
    type.Mark(CommonSdk::ObjectEditorGroups{
        {.Name = "runtime", .Label = "Runtime Settings", .Info = "The defaults of the running game."},
        {.Name = "development", .Label = "Development Settings", .Info = "These count only within the editor."},
    });
    type.Field<&AuthPrefs::RetryDelay>("retryDelay", resource, shown("The pause between two attempts"))
        .Field<&AuthPrefs::MaxAttempts>("maxAttempts", resource, shown("How often a request is tried in all"))
        .Field<&AuthPrefs::TokenRefreshOffset>("tokenRefreshOffset", resource,
                                               shown("So long before its end a token is refreshed"))
        .Field<&AuthPrefs::Timeout>("timeout", resource, shown("How long a login, link or unlink may take"))
        .Field<&AuthPrefs::HttpServiceQueue>("httpServiceQueue", resource, shown("Requests wait for the first login"))
        .Field<&AuthPrefs::QueryPartitionSize>("queryPartititionSize", resource, shown("Ids in one lookup, 25 at most"))
        .Field<&AuthPrefs::QueryParallelRequests>("queryParallelRequests", resource, shown("Lookups at the same time"))
        .Field<&AuthPrefs::UseGsClientId>("useGsClientId", resource, shown("The guest is the game-services client"));
}

void AuthSettings::Describe(TypeDescription<AuthSettings> type) {
    type.Base<ServiceSettings>()
        .Field<&AuthSettings::UseGsClientId>("useGsClientId")
        .Field<&AuthSettings::RetryDelay>("retryDelay")
        .Field<&AuthSettings::TokenRefreshOffset>("tokenRefreshOffset")
        .Field<&AuthSettings::MaxAttempts>("maxAttempts")
        .Field<&AuthSettings::Timeout>("timeout")
        .Field<&AuthSettings::HttpServiceQueue>("httpServiceQueue")
        .Field<&AuthSettings::QueryPartitionSize>("queryPartititionSize")
        .Field<&AuthSettings::QueryParallelRequests>("queryParallelRequests");
}
DESCRIBED_TYPE(AuthSettings, "Kelvane.AuthSdk.AuthSettings")

}
