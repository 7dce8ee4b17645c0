/*
 * Reads the switch of the debug tools, the list of barred devices and an optional endpoint from a
 * configuration value. FromObject can run again on the same object, so it has to replace what an
 * earlier reading left.
 */
#include "Game/Debug/DebugConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/SecretRootAttribute.h"

namespace Tarrowby {

using namespace Norvex;

void TavroEndpointInfo::FromObject(const Value &value) {
    ConfigReader(value).Read("gameId", gameId).Read("environmentURL", environmentURL).Read("tavroUserId", tavroUserId);
}

void DebugConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    if (!reader)
        return;
    reader.Read("enabled", Enabled).ReadWith("blackList", [&](const Value &devices) { ReadBlackList(devices); });
    // Cleared first, so that an endpoint from an earlier reading doesn't outlive its section.
    productionEndpoint.reset();
    if (reader.Section("tavroInfo"))
        reader.Read("tavroInfo", productionEndpoint);
}

void DebugConfig::ReadBlackList(const Value &devices) {
    if (!devices.IsList())
        return;
    // Only a real list replaces the old one; any other value leaves it as it was.
    BlackList.clear();
    for (const Value &device : devices.AsList())
        BlackList.emplace_back(device.IsNull() ? "" : device.AsText());
}

void DebugConfig::Describe(TypeDescription<DebugConfig> type) {
    type.Mark(ConfigRootAttribute{"debug"}).Mark(SecretRootAttribute());
}
DESCRIBED_TYPE(DebugConfig, "Tarrowby.DebugConfig")
DESCRIBED_TYPE(ConfigRootHandler<DebugConfig>, "Tarrowby.DebugConfigHandler")

}
