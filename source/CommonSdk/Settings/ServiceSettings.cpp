#include "CommonSdk/Settings/ServiceSettings.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Web/ServerRoot.h"

namespace Kelvane::CommonSdk {

namespace {

constexpr std::string_view backendDomain = "services.kelvane.example";
constexpr std::string_view contentNetworkDomain = "content.kelvane.example";

std::string_view UrlCodeOf(RuntimeEnvironment environment) {
    constexpr std::array codes{"dev", "qa", "stg", "prd"};
    return size_t(environment) < codes.size() ? codes[size_t(environment)] : "";
}

std::string ServiceHost(std::string_view id, std::string_view env, std::string_view gameId) {
    const bool isEnvFirst = id == "config" || id == "gem" || id == "crm";
    return Format(isEnvFirst ? "{2}-{0}-{1}.{3}" : "{0}-{1}-{2}.{3}", id, gameId, env,
                  id == "config" ? contentNetworkDomain : backendDomain);
}

}

Uri ServiceSettings::ServiceEndpoint() const {
    if (endpoint)
        return endpoint;
    if (serviceId.empty())
        throw ArgumentError("ServiceEndpoint must be used with constructor that supports serviceId and servicePath");
    return endpoint = GenerateServiceUrl(serviceId, servicePath);
}

Uri ServiceSettings::GenerateServiceUrl(std::string_view id, std::string_view path) const {
    const CommonSdk::CommonSettings &common = Require(commonSettings, "common settings");
    const bool isProduction = common.runtimeEnvironment == RuntimeEnvironment::Production;
    return GenerateServiceUrl(id, path, common.serviceUrlEnvironment.value_or(isProduction ? "prd" : "stg"),
                              common.gsGameId, common.serviceUrlRoot);
}

Uri ServiceSettings::GenerateServiceUrl(std::string_view id, std::string_view path, RuntimeEnvironment env,
                                        std::string_view gsGameId, const Uri &root) {
    return GenerateServiceUrl(id, path, UrlCodeOf(env), gsGameId, root);
}

Uri ServiceSettings::GenerateServiceUrl(std::string_view id, std::string_view path, std::string_view envStr,
                                        std::string_view gsGameId, const Uri &root) {
    if (root)
        return Uri(Join("/", {TrimEnd(root.AbsoluteUri(), "/"), id, path}));
    return Uri(Format("https://{0}/{1}", ServiceHost(id, envStr, gsGameId), path));
}

Uri ServiceSettings::DefaultRoot() { return Uri(ServerRoot::Address()); }

std::string ServiceSettings::ToString() const {
    // Written through a pointer, so that the fields of the derived class are included.
    return ToFullJsonString(std::shared_ptr<const ServiceSettings>(std::shared_ptr<void>(), this));
}

void ServiceSettings::Describe(TypeDescription<ServiceSettings> type) {
    type.Field<&ServiceSettings::serviceId>("serviceId")
        .Field<&ServiceSettings::servicePath>("servicePath")
        .Field<&ServiceSettings::endpoint>("endpoint");
}

}
