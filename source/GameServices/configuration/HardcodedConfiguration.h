/*
 * Supplies configurations that work without a backend: one that answers with nothing, and one
 * derived from it that returns what its host has set. The derived class inherits the ignored Poll
 * and SetOverlay, and a ConfigSourceReady that stays false. Its setters raise no change, so the
 * host calls NotifyUpdate after it has set data and labels.
 */
#pragma once

#include "Foundation/Types.h"
#include "GameServices/configuration/Configuration.h"

namespace gs::configuration {

// No configuration at all. A poll is never answered.
class NullConfiguration : public Configuration {
public:
    Dictionary Data() const override { return nullptr; }
    std::vector<std::string> Labels() const override { return {}; }
    OptionalText ConfigFingerprint() const override { return std::nullopt; }
    bool ConfigSourceReady() const override { return false; }
    bool ConfigSourceBridgeEnabled() const override { return false; }
    Dictionary Overlay() const override { return nullptr; }
    void SetOverlay(const Dictionary &) override {}
    void Poll(PollCallback, int32_t = -1) override {}

    static void Describe(TypeDescription<NullConfiguration> type);
};

// A configuration that its host sets, and that no backend changes.
class HardcodedConfiguration final : public NullConfiguration {
public:
    // A tree that isn't a dictionary gives an empty-constructed Dictionary instead of an error.
    explicit HardcodedConfiguration(const Value &tree = {})
        : data(tree.IsDictionary() ? tree.AsDictionary() : Dictionary()) {}

    Dictionary Data() const override { return data; }
    void SetData(const Dictionary &value) { data = value; }
    std::vector<std::string> Labels() const override { return labels; }
    void SetLabels(std::vector<std::string> value) { labels = std::move(value); }
    bool ConfigSourceBridgeEnabled() const override { return true; }
    void NotifyUpdate() const { RaiseChange(nullptr); }

    static void Describe(TypeDescription<HardcodedConfiguration> type);

private:
    Dictionary data;
    std::vector<std::string> labels;
};

}
