/*
 * Keeps the address from which the out-of-band web variant can fetch the current base, and
 * registers both web variants with their constructor parameters. The address comes from the
 * startup settings, then from the live ones after each configuration change;
 * GetResyncBaseSourcePath builds the path from it.
 */
#include "GameServices/configurationv2/WebConfigurationV2.h"

#include "Foundation/Describe.h"

namespace gs::configurationv2 {

WebOOBConfigurationV2::WebOOBConfigurationV2(system::SystemServices &sys, file::FileSystem &fs, ConfigCache &cache,
                                             environment::Environment &env, persist::DeviceOnlyPersistence &persistence,
                                             net::Network &network, oob::OOBManager &oob, connection::Connection &conn)
    : ThreadFree(sys, fs, cache, env, persistence, oob, network, conn), startupServerURL(TokenServiceIn(startupInfo)) {
    // Without a startup address, serverURL stays empty, and a resync gets no path until a
    // configuration change sets one.
    if (startupServerURL && !startupServerURL->empty())
        serverURL = ServiceAddress(startupServerURL);
}

void WebOOBConfigurationV2::OnConfigurationChange() {
    AbstractConfigurationV2::OnConfigurationChange();
    // Reads the settings after the base class has handled the change, with the startup address as
    // the fallback.
    serverURL = ServiceAddress(TokenServiceIn(Gs(), startupServerURL));
    logger.Debug("serverURL={0}", serverURL);
}

OptionalText WebOOBConfigurationV2::GetResyncBaseSourcePath() const {
    if (serverURL)
        return CurrentBaseAt(*serverURL);
    logger.Error("Attempting to resync embedded base but url not configured");
    return std::nullopt;
}

void WebOOBConfigurationV2::Describe(TypeDescription<WebOOBConfigurationV2> type) {
    // Has the constructor's own order, in which the network comes before the OOB manager, unlike
    // in the base class.
    type.Constructor<system::SystemServices &, file::FileSystem &, ConfigCache &, environment::Environment &,
                     persist::DeviceOnlyPersistence &, net::Network &, oob::OOBManager &, connection::Connection &>();
}
DESCRIBED_TYPE(WebOOBConfigurationV2, "gs.configurationv2.WebOOBConfigurationV2")

void WebPollingConfigurationV2::Describe(TypeDescription<WebPollingConfigurationV2> type) {
    type.Constructor<system::SystemServices &, file::FileSystem &, ConfigCache &, environment::Environment &,
                     persist::DeviceOnlyPersistence &, net::Network &, services::ClientInformation &,
                     services::ServerInformation &>();
}
DESCRIBED_TYPE(WebPollingConfigurationV2, "gs.configurationv2.WebPollingConfigurationV2")

}
