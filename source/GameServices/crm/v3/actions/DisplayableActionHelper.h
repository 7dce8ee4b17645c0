#pragma once

#include "GameServices/crm/v3/AssetManager.h"
#include "GameServices/mtx/StorekitHandler.h"

namespace gs::crm::v3::actions {

// Tells the popup of an action where its pictures are.
class DisplayableActionHelper {
public:
    explicit DisplayableActionHelper(AssetManager &assetManager) : assetManager(assetManager) {}
    virtual ~DisplayableActionHelper() = default;

    OptionalText ResolvePath(const OptionalText &pathname) const { return assetManager.resolvePath(pathname); }

private:
    AssetManager &assetManager;
};

// Also tells the popup of a sale what the product costs.
class SaleActionHelper final : public DisplayableActionHelper {
public:
    SaleActionHelper(AssetManager &assetManager, mtx::StorekitHandler &storekitHandler)
        : DisplayableActionHelper(assetManager), storekitHandler(storekitHandler) {}

    // Returns the price as text to show. The callback is never called.
    OptionalText GetPrice(std::string_view sku, const Action &onInitialized = {}) const {
        return storekitHandler.GetPrice(sku);
    }

private:
    mtx::StorekitHandler &storekitHandler;
};

}
