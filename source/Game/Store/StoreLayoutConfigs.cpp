/*
 * Takes in the store's layouts and the fallback definition as raw values, and signals each change
 * that it accepts. Both classes are bound to their part of the configuration by the root name
 * given in Describe.
 */
#include "Game/Store/StoreLayoutConfigs.h"

#include "Game/Store/Layouts/StoreLayoutSources.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

// Appends and doesn't replace: two calls without a clear between them leave two objects, in the
// order of the calls. The signal comes last, so that listeners already find the new object.
void StoreLayoutConfig::FromObject(const Value &value) {
    configObjects.push_back(value);
    ConfigUpdated.Raise();
}

// Reads all keys that any type of layout may have, so that only misspelt ones are reported as unread.
void StoreLayoutConfig::Check() const {
    for (const Value &object : configObjects)
        for (const auto &[name, layout] : object.AsDictionary()) {
            ConfigReader(layout).Find("layoutType");
            StoreDefinition().FromObject(layout);
            StoreSectionLayout().FromObject(layout);
            StoreProductLayout().FromObject(layout);
        }
}

void StoreLayoutConfig::Describe(TypeDescription<StoreLayoutConfig> type) {
    type.Mark(ConfigRootAttribute{"storeLayout"});
}
DESCRIBED_TYPE(StoreLayoutConfig, "Tarrowby.StoreLayoutConfig")
DESCRIBED_TYPE(ConfigRootHandler<StoreLayoutConfig>, "Tarrowby.StoreLayoutConfigHandler")

void DynamicStorefrontConfig::FromObject(const Value &value) {
    // Anything but a dictionary is ignored: the former fallback stays, and nobody is notified.
    if (!value.IsDictionary())
        return;
    ConfigReader(value).Read("fallbackStoreDefinition", FallbackConfigObject);
    ConfigUpdated.Raise();
}

void DynamicStorefrontConfig::Describe(TypeDescription<DynamicStorefrontConfig> type) {
    type.Mark(ConfigRootAttribute{"dynamicStorefront"});
}
DESCRIBED_TYPE(DynamicStorefrontConfig, "Tarrowby.DynamicStorefrontConfig")
DESCRIBED_TYPE(ConfigRootHandler<DynamicStorefrontConfig>, "Tarrowby.DynamicStorefrontConfigHandler")

}
