/*
 * Records which watched part of the configuration changed last, when, by what kind of update and
 * how often. The base class filters the events and fills the metadata; the derived classes name
 * the root key and count its entries.
 */
#include "Game/Store/ConfigRootWatchers.h"

#include "Game/Store/StoreLayoutConfigs.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "GameServices/configuration/ConfigChangedArgs.h"

namespace Tarrowby {

using namespace Norvex;
using gs::configuration::ConfigChangeType;

BaseConfigRootWatcher::BaseConfigRootWatcher(std::set<std::string, std::less<>> rootKeys)
    : rootKeys(std::move(rootKeys)) {}

void BaseConfigRootWatcher::OnConfigChangeEvent(const ConfigChangeEvent &event) {
    if (!event.ConfigChangedArgs)
        return;
    for (const std::string &path : event.ConfigChangedArgs->KeysModified) {
        // "storeLayout.a.b" gives "storeLayout"; a path without a dot is taken whole, since substr
        // then runs to the end.
        const std::string root = path.substr(0, path.find('.'));
        if (!rootKeys.contains(root))
            continue;
        const ConfigChangeType source = event.ConfigChangedArgs->Type;
        metadata.Set("rootKey", root);
        metadata.Set("contentCount", ContentCount());
        metadata.Set("lastUpdateTime", DateTimeUtil::GetUnixTime());
        metadata.Set("latestSource", source == ConfigChangeType::DELTA       ? "delta"
                                     : source == ConfigChangeType::FULL_SYNC ? "full sync"
                                                                             : "overlay");
        metadata.Set("numUpdates", ++updates);
        // Stops at the first match, so an event that modifies ten watched keys still counts as one
        // update.
        return;
    }
}

int32_t StoreLayoutConfigRootWatcher::ContentCount() const {
    return int32_t(Services::Config()->Get<StoreLayoutConfig>()->GetConfigObjects().size());
}

int32_t DynamicStorefrontConfigRootWatcher::ContentCount() const {
    const Value &fallback = Services::Config()->Get<DynamicStorefrontConfig>()->FallbackConfigObject;
    // A fallback that isn't a list counts as having no entries.
    return fallback.IsList() ? int32_t(fallback.AsList().Count()) : 0;
}

}
