/*
 * Resolves links in two steps: a type id leads to a key, and the key to the object that opens the
 * feature. The constructor fills both tables from the mappings that the installer passes on, and
 * they don't change afterwards. Links by key or by number end in the same check and call.
 * CheckDeepLink feeds the number of the opening notification into that path, and keeps it for
 * another try while it can't be followed.
 */
#include "Game/DeepLinks/DeepLinkManager.h"

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Notifications/INotificationService.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

// If a key or a number occurs twice, the first mapping wins, since emplace doesn't overwrite. A
// mapping with the number 0 can be reached by its key only.
DeepLinkManager::DeepLinkManager(const Config &config) {
    for (const DeepLinkMapping &mapping : config.deepLinkMappingList) {
        deepLinkKeyMappingDict.emplace(mapping.deepLinkKey, mapping.deepLinkObject);
        if (mapping.deepLinkTypeId != 0)
            deepLinkTypeMappingDict.emplace(mapping.deepLinkTypeId, mapping.deepLinkKey);
    }
}

AbstractDeepLinkObject *DeepLinkManager::TryGetDeepLinkObject(std::string_view key, const Dictionary &data) const {
    const auto found = deepLinkKeyMappingDict.find(key);
    // A known key may still have no object, which counts as unknown.
    AbstractDeepLinkObject *link = found == deepLinkKeyMappingDict.end() ? nullptr : found->second.Get();
    return link && link->IsValid(data) ? link : nullptr;
}

bool DeepLinkManager::TryApplyDeepLink(std::string_view key, const Dictionary &data, Action callback) {
    AbstractDeepLinkObject *link = TryGetDeepLinkObject(key, data);
    return link && link->TryApplyDeepLink(data, std::move(callback));
}

bool DeepLinkManager::TryApplyDeepLink(int32_t typeId, const Dictionary &data, Action callback) {
    const auto key = deepLinkTypeMappingDict.find(typeId);
    return key != deepLinkTypeMappingDict.end() && TryApplyDeepLink(key->second, data, std::move(callback));
}

// The type id in the last notification that has opened the app.
static std::optional<int32_t> OpenedTypeId() {
    // Without the service, or without an opening notification, there is no id. Of several
    // notifications the last one counts.
    const ServiceRef<INotificationService> notifications;
    const auto opening =
        notifications ? notifications->GetOpeningNotifications() : INotificationService::OpeningNotifications();
    return opening.empty() ? std::nullopt : Lenient<int32_t>(opening.back()->UserInfo, "type");
}

// The notification is read on the first call only. Later calls work with what is left in
// openedTypeId, so a link that was followed or forgotten doesn't come back.
void DeepLinkManager::CheckDeepLink(Action callback) {
    if (!std::exchange(launchedFromNotificationChecked, true)) {
        openedTypeId = OpenedTypeId();
        // Subscribes only if there is something to forget.
        if (openedTypeId)
            Services::Event()->OnNextDispatch<EnteringLevel>(this, &DeepLinkManager::ForgetOpenedLink);
    }
    // Forgets the link first, since the feature that it opens may ask for the link again.
    const std::optional<int32_t> typeId = std::exchange(openedTypeId, std::nullopt);
    // The callback is copied, not moved, because it is still needed below if the link can't be
    // followed.
    if (typeId && TryApplyDeepLink(*typeId, nullptr, callback))
        return;
    // Puts the id back for the next call. Without an id this changes nothing.
    openedTypeId = typeId;
    callback();
}

class DeepLinkManagerInstaller final : public AbstractServiceInstaller<IDeepLinkManager, DeepLinkManager> {
public:
    static void Describe(TypeDescription<DeepLinkManagerInstaller> type) {
        type.Base<AbstractServiceInstaller<IDeepLinkManager, DeepLinkManager>>()
            .Fields<&DeepLinkManagerInstaller::deepLinkMappingList>();
    }

private:
    // The manager gets its own copy of the list, wrapped in the Config that its constructor takes.
    void SetConfigurationObject() override {
        Services().SetServiceConfigurationObject<IDeepLinkManager>(
            std::make_shared<DeepLinkManager::Config>(DeepLinkManager::Config{deepLinkMappingList}));
    }

    std::vector<DeepLinkManager::DeepLinkMapping> deepLinkMappingList;
};

void DeepLinkManager::DeepLinkMapping::Describe(TypeDescription<DeepLinkMapping> type) {
    type.Fields<&DeepLinkMapping::deepLinkKey, &DeepLinkMapping::deepLinkTypeId, &DeepLinkMapping::deepLinkObject>();
}
void DeepLinkManager::Describe(TypeDescription<DeepLinkManager> type) {
    type.Interface<IDeepLinkManager>().Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(DeepLinkManager, "Tarrowby.DeepLinkManager")
DESCRIBED_TYPE(DeepLinkManagerInstaller, "Tarrowby.DeepLinkManagerInstaller")

}
