#pragma once

#include "GameServices/OptionalText.h"
#include "GameServices/StateVersion.h"
#include "GameServices/system/PlatformOptions.h"

namespace gs {

struct ServerEndpoint {
    std::string url;
    // -1 for none.
    int32_t port = -1;

    Dictionary ToObj() const;
};

// The servers that a client talks to.
class DescriptorEnvironment {
public:
    DescriptorEnvironment(std::string name, ServerEndpoint server, ServerEndpoint crm)
        : name(std::move(name)), server(std::move(server)), crm(std::move(crm)) {}

    const std::string &Name() const { return name; }
    Dictionary ToObj() const { return {{"http", server.ToObj()}, {"crm", crm.ToObj()}}; }

private:
    std::string name;
    ServerEndpoint server;
    ServerEndpoint crm;
};

// Builds a descriptor: the settings that a client is started with.
class DescriptorBuilder {
public:
    DescriptorBuilder();

    DescriptorBuilder &SetVersion(StateVersion value) { return Set(version, value); }
    DescriptorBuilder &SetGameId(std::string value) { return Set(gameId, std::move(value)); }
    DescriptorBuilder &SetSocialId(std::string value) { return Set(socialId, std::move(value)); }
    DescriptorBuilder &SetDeviceId(std::string value) { return Set(deviceId, std::move(value)); }
    DescriptorBuilder &SetEnvironment(DescriptorEnvironment value) { return Set(environment, std::move(value)); }
    DescriptorBuilder &SetPackage(std::string value) { return Set(package, std::move(value)); }
    DescriptorBuilder &SetLocale(std::string value) { return Set(locale, std::move(value)); }
    DescriptorBuilder &SetStore(system::PlatformOptions::STORE value);
    DescriptorBuilder &SetAppId(int32_t value);
    // Only needed on the web and on the Mac.
    DescriptorBuilder &SetAppVersion(std::string value);

    // Dictionaries are merged and lists are joined; any other appended value replaces the old one.
    DescriptorBuilder &AppendConfig0(const Dictionary &config);
    DescriptorBuilder &AppendState0(const Dictionary &state);
    // Names the class that runs this operation on the device while the debug flag "gsLocalAsyncOps" is true.
    DescriptorBuilder &AddAsyncOp(std::string_view name, const Value &className);
    // Adds a value to the descriptor, or overrides one that Build sets. Throws an Error if the key was added before.
    DescriptorBuilder &AddValue(std::string_view key, const Value &value);

    // Throws an Error if something mandatory is missing.
    Dictionary Build() const;

private:
    template <typename Field, typename T>
    DescriptorBuilder &Set(Field &field, T value) {
        field = std::move(value);
        return *this;
    }
    void Validate() const;
    Dictionary PlatformValues() const;

    const std::string platform;
    StateVersion version{};
    OptionalText gameId, socialId, deviceId, package, locale, store, appId, appVersion;
    std::optional<DescriptorEnvironment> environment;
    const Dictionary config0;
    const Dictionary state0;
    const Dictionary asyncOps;
    const Dictionary customConfig;
};

}
