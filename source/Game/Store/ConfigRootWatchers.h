#pragma once

#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Foundation/Value.h"

#include <set>

namespace Tarrowby {

// For developers: counts the changes to some top-level keys of the live configuration, and notes the latest. Changes
// while the debug service is disabled are missed.
class BaseConfigRootWatcher {
public:
    virtual ~BaseConfigRootWatcher() = default;

    // {"rootKey", "contentCount", "lastUpdateTime", "latestSource", "numUpdates"}; empty before the first change.
    const Dictionary &MetadataDict() const { return metadata; }
    const std::set<std::string, std::less<>> &RootKeys() const { return rootKeys; }
    void OnConfigChangeEvent(const Norvex::ConfigChangeEvent &event);

protected:
    explicit BaseConfigRootWatcher(std::set<std::string, std::less<>> rootKeys);
    // The number of entries that the root has now.
    virtual int32_t ContentCount() const = 0;

private:
    const std::set<std::string, std::less<>> rootKeys;
    const Dictionary metadata;
    int32_t updates = 0;
};

class StoreLayoutConfigRootWatcher final : public BaseConfigRootWatcher {
public:
    StoreLayoutConfigRootWatcher() : BaseConfigRootWatcher({"storeLayout"}) {}

private:
    int32_t ContentCount() const override;
};

class DynamicStorefrontConfigRootWatcher final : public BaseConfigRootWatcher {
public:
    DynamicStorefrontConfigRootWatcher() : BaseConfigRootWatcher({"dynamicStorefront"}) {}

private:
    int32_t ContentCount() const override;
};

}
