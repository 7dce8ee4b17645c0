#pragma once

#include "GameServices/configuration/Configuration.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/di/Service.h"

namespace gs::configurationv2 {

// For a game whose live configuration is a single tree, not named documents (roots). Reads the client's own settings
// from that tree, and passes on the configuration's labels and change events.
class DelegatingConfigurationV2 final : public di::Service, public ConfigurationV2 {
public:
    static constexpr int32_t DEFAULT_POLL_TIMEOUT = 5000;

    DelegatingConfigurationV2(configuration::Configuration &configV1, connection::Connection &conn)
        : configV1(configV1), conn(conn) {}
    void OnConstructed() override;

    Dictionary Gs() const override;
    std::vector<std::string> Labels() const override { return configV1.Labels(); }
    std::vector<std::string> RootNames() const override { return {}; }
    void Poll(PollCallback callback, int32_t timeout = -1) override;

    // All functions that take a root throw an APIError, as this class has no roots.
    using ConfigurationV2::GetConfig;
    using ConfigurationV2::SetConfig;
    Dictionary GetConfig(std::string_view) override { Refuse(); }
    void SetConfig(std::string_view, const Dictionary &) override { Refuse(); }
    void ReleaseConfig(std::string_view, bool = false) override { Refuse(); }

    static void Describe(TypeDescription<DelegatingConfigurationV2> type);

private:
    bool ReadRoot(std::string_view, const msgpack::Slot &, const msgpack::Template<void> *) override { Refuse(); }
    void OverrideRoot(std::string_view, const msgpack::Slot &, const msgpack::Template<void> *) override { Refuse(); }
    [[noreturn]] static void Refuse();
    void OnConfigV1Change();

    configuration::Configuration &configV1;
    connection::Connection &conn;
};

}
