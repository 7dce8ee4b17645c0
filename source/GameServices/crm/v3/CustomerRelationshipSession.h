/*
 * Supplies what the campaign service is told about the client: session data, and headers on the
 * configuration's source. The session asks the client and server information again at each
 * GenerateSessionData call, while the orientations and the screen size stay as they were at
 * construction. RequestHeaders keeps no copy either and reads the configuration at each call.
 */
#pragma once

#include "GameServices/configuration/Configuration.h"
#include "GameServices/crm/SupportedOrientationsHelper.h"
#include "GameServices/services/ServerInformation.h"
#include "GameServices/system/DeviceInfo.h"

namespace gs::crm::v3 {

// Describes the device to the campaign service.
class CustomerRelationshipSession {
public:
    using SupportedOrientations = SupportedOrientationsHelper::SupportedOrientations;

    // Applies until SetProtocol is called.
    static constexpr std::string_view DEFAULT_PROTOCOL = "1.0.0";

    // Reads the size of the screen, which isn't updated later.
    CustomerRelationshipSession(const services::ClientInformation &clientInformation,
                                const services::ServerInformation &serverInformation,
                                SupportedOrientations supportedOrientations, const system::DeviceInfo &deviceInfo)
        : clientInformation(clientInformation), serverInformation(serverInformation),
          supportedOrientations(supportedOrientations), screenWidth(deviceInfo.ScreenWidth()),
          screenHeight(deviceInfo.ScreenHeight()) {}
    virtual ~CustomerRelationshipSession() = default;

    // SetProtocol(2) gives "2.0.0". Only session data generated afterwards shows the change.
    void SetProtocol(int32_t major, int32_t minor = 0, int32_t patch = 0);
    // Returns {"identifiers": {...}} with the current values.
    virtual Dictionary GenerateSessionData() const;

private:
    // The session owns neither object, so both must outlive it.
    const services::ClientInformation &clientInformation;
    const services::ServerInformation &serverInformation;
    const SupportedOrientations supportedOrientations;
    std::string protocol{DEFAULT_PROTOCOL};
    const int32_t screenWidth;
    const int32_t screenHeight;
};

// Headers that tell the campaign service where the client's configuration comes from.
class RequestHeaders {
public:
    explicit RequestHeaders(const configuration::Configuration &configuration) : configuration(configuration) {}

    // Get doesn't check this itself and names a source either way.
    bool IsConfigReady() const { return configuration.ConfigSourceReady(); }
    Dictionary Get() const {
        return {{"x-kv-config-source", configuration.ConfigSourceBridgeEnabled() ? "bridge" : "gs"}};
    }

private:
    // Not owned, so it must outlive the headers.
    const configuration::Configuration &configuration;
};

}
