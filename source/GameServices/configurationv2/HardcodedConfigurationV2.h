#pragma once

#include "Foundation/Types.h"
#include "GameServices/configurationv2/ConfigurationV2.h"

namespace gs::configurationv2 {

// A live configuration without documents (roots), settings or changes. Reading a root into an object leaves the object
// as it is.
class NullConfigurationV2 : public ConfigurationV2 {
public:
    Dictionary Gs() const override { return {}; }
    using ConfigurationV2::GetConfig;
    using ConfigurationV2::SetConfig;
    Dictionary GetConfig(std::string_view) override { return nullptr; }
    void SetConfig(std::string_view, const Dictionary &) override {}
    void ReleaseConfig(std::string_view, bool = false) override {}
    std::vector<std::string> RootNames() const override { return {}; }
    std::vector<std::string> Labels() const override { return {}; }
    void Poll(PollCallback callback, int32_t timeout = -1) override;

    static void Describe(TypeDescription<NullConfigurationV2> type);

private:
    bool ReadRoot(std::string_view, const msgpack::Slot &, const msgpack::Template<void> *) override { return true; }
    void OverrideRoot(std::string_view, const msgpack::Slot &, const msgpack::Template<void> *) override {}
};

// A live configuration with only settings and labels, both set in code. GetConfig finds nothing. Call NotifyUpdate
// after a change.
class HardcodedConfigurationV2 : public NullConfigurationV2 {
public:
    explicit HardcodedConfigurationV2(const Dictionary &settings = nullptr)
        : settings(settings ? settings : Dictionary()) {}

    Dictionary Gs() const override { return settings; }
    void SetGs(const Dictionary &value) { settings = value; }
    std::vector<std::string> Labels() const override { return labels; }
    void SetLabels(std::vector<std::string> value) { labels = std::move(value); }
    void Poll(PollCallback callback, int32_t timeout = -1) override;
    void NotifyUpdate() const;

    static void Describe(TypeDescription<HardcodedConfigurationV2> type);

private:
    Dictionary settings;
    std::vector<std::string> labels;
};

// The injector creates this without arguments, so its settings are set beforehand, by SetNextGs.
class InjectableHardcodedConfigurationV2 final : public HardcodedConfigurationV2, public Target {
public:
    InjectableHardcodedConfigurationV2();

    static Dictionary NextGs();
    static void SetNextGs(const Dictionary &settings);
    // The object that was made last; null if it no longer exists.
    static InjectableHardcodedConfigurationV2 *Instance();

    static void Describe(TypeDescription<InjectableHardcodedConfigurationV2> type);
};

}
