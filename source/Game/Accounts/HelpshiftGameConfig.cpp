/*
 * Reads the help desk's settings level by level: the root reads the domain and the ids, these hold
 * an optional entry for each mobile platform, and an entry holds its key and app id.
 */
#include "Game/Accounts/HelpshiftGameConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/SecretRootAttribute.h"

namespace Tarrowby {

using namespace Norvex;

void HelpshiftGameConfig::Id::FromObject(const Value &value) {
    ConfigReader(value).Read("apiKey", apiKey).Read("appId", appId);
}

void HelpshiftGameConfig::Ids::FromObject(const Value &value) {
    ConfigReader(value).Read("android", android).Read("ios", ios);
}

void HelpshiftGameConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .ReadWith("config", [&](const Value &settings) { ConfigReader::Into(settings.Clone(), config); })
        .Read("domainName", domainName)
        .Read("ids", ids);
}

void HelpshiftGameConfig::Describe(TypeDescription<HelpshiftGameConfig> type) {
    // Carries the secret mark too, as the object holds API keys.
    type.Mark(ConfigRootAttribute{"helpshift"}).Mark(SecretRootAttribute());
}
DESCRIBED_TYPE(HelpshiftGameConfig, "Tarrowby.HelpshiftGameConfig")
DESCRIBED_TYPE(ConfigRootHandler<HelpshiftGameConfig>, "Tarrowby.HelpshiftGameConfigHandler")

}
