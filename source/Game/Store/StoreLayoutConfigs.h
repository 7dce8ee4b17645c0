#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Foundation/Signal.h"

// Layouts of the store as raw values of the configuration: StoreLayoutSources.h reads them.
namespace Tarrowby {

// Collects the layouts: each FromObject adds some, and ClearConfigObjects removes all.
class StoreLayoutConfig final : public Norvex::AbstractConfigRoot {
public:
    Signal<StoreLayoutConfig> ConfigUpdated;

    const std::vector<Value> &GetConfigObjects() const { return configObjects; }
    void ClearConfigObjects() { configObjects.clear(); }

    void FromObject(const Value &value) override;
    void Check() const override;
    static void Describe(TypeDescription<StoreLayoutConfig> type);

private:
    std::vector<Value> configObjects;
};

class DynamicStorefrontConfig final : public Norvex::AbstractConfigRoot {
public:
    // The product layouts of the store if no campaign has any.
    Value FallbackConfigObject;
    Signal<DynamicStorefrontConfig> ConfigUpdated;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<DynamicStorefrontConfig> type);
};

}
