#pragma once

#include "GameServices/crm/v3/AssetManager.h"
#include "GameServices/mtx/StorekitHandler.h"

namespace gs::crm::v3::actions {

// What the popup of an action cannot know by itself: where its pictures lie,
class DisplayableActionHelper {
public:
    explicit DisplayableActionHelper(AssetManager &assetManager) : assetManager(assetManager) {}
    virtual ~DisplayableActionHelper() = default;

    OptionalText ResolvePath(const OptionalText &pathname) const { return assetManager.resolvePath(pathname); }

private:
    AssetManager &assetManager;
};

// and for a sale also what its product costs.
class SaleActionHelper final : public DisplayableActionHelper {
public:
    SaleActionHelper(AssetManager &assetManager, mtx::StorekitHandler &storekitHandler)
        : DisplayableActionHelper(assetManager), storekitHandler(storekitHandler) {}

    // As it is shown, at once: the callback is never needed.
    OptionalText GetPrice(std::string_view sku, const Action &onInitialized = {}) const {
        return storekitHandler.GetPrice(sku);
    }

private:
    mtx::StorekitHandler &storekitHandler;
};

}
