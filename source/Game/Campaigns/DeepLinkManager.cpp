/*
 * Resolves the key of a deep link to a link object and lets that object open its feature. The
 * installer passes the configured list of mappings to the manager's constructor, which builds a
 * lookup table from it. A request finds the object by key, asks whether it is valid for the data,
 * and hands it the callback. One kind of object begins the popup flow of an active event, the
 * other requests the store through an event.
 */
#include "Game/Campaigns/DeepLinkManager.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/StoreEvents.h"
#include "Game/LiveEvents/IEventUIFlows.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

DeepLinkManager::DeepLinkManager(const Config &config) {
    // Because emplace doesn't overwrite, the first mapping wins if a key is listed twice.
    for (const DeepLinkMapping &mapping : config.deepLinkMappingList)
        deepLinkKeyMappingDict.emplace(mapping.deepLinkKey, mapping.deepLinkObject);
}

// Validity is asked anew on each call, as an event can begin or end in between. An unknown key, a
// mapping without an object and a link that isn't valid all give null. The map's transparent
// comparison lets a string_view be looked up without making a string.
AbstractDeepLinkObject *DeepLinkManager::TryGetDeepLinkObject(std::string_view key, const Dictionary &data) const {
    const auto found = deepLinkKeyMappingDict.find(key);
    AbstractDeepLinkObject *link = found == deepLinkKeyMappingDict.end() ? nullptr : found->second.Get();
    return link && link->IsValid(data) ? link : nullptr;
}

bool DeepLinkManager::TryApplyDeepLink(std::string_view key, const Dictionary &data, Action callback) {
    AbstractDeepLinkObject *link = TryGetDeepLinkObject(key, data);
    // The callback is moved only once a valid link is found. Otherwise it is dropped uncalled and
    // the result is false.
    return link && link->TryApplyDeepLink(data, std::move(callback));
}

// To the popups of the first active event of a class.
class EventDeepLinkObject final : public AbstractDeepLinkObject {
public:
    bool IsValid(const Dictionary &) const override { return ValidEvent() != nullptr; }
    bool TryApplyDeepLink(const Dictionary &, Action callback) override {
        // The event is looked up again rather than kept from IsValid, as it may have ended since.
        // Without an active event, or if it has no popup flow, the result is false and the
        // callback isn't called.
        IEventModel *event = ValidEvent();
        auto *flow = event ? event->GetComponent<IDefaultPopupFlow>() : nullptr;
        if (flow)
            flow->Begin(std::move(callback), "deeplink");
        return flow != nullptr;
    }
    static void Describe(TypeDescription<EventDeepLinkObject> type) {
        type.Base<AbstractDeepLinkObject>().Field<&EventDeepLinkObject::eventTypeName>("eventTypeName");
    }

private:
    // Gives null if there is no event manager, or if eventTypeName names no known type. Among
    // several active events, the order of GetEventsByType decides.
    IEventModel *ValidEvent() const {
        const ServiceRef<IEventModelManager> events;
        const Type *type = Type::Find(eventTypeName);
        if (events && type)
            for (IEventModel *event : events->GetEventsByType(*type))
                if (event->IsActive())
                    return event;
        return nullptr;
    }

    std::string eventTypeName;
};

// To the shop, or one section of it.
class StoreDeepLinkObject final : public AbstractDeepLinkObject {
public:
    bool IsValid(const Dictionary &) const override { return true; }
    bool TryApplyDeepLink(const Dictionary &, Action callback) override {
        RequestStoreOpen request;
        request.Type = Store::Type::MAIN;
        request.EntryPoint = Store::StoreEntryPoints::COINS;
        request.TargetSectionId = section;
        // The callback travels with the request, so it is up to the receiver of the event to call
        // it. The link itself reports success as soon as the request is sent.
        request.CompleteActions = {std::move(callback)};
        Services::Event()->Dispatch(request);
        return true;
    }
    static void Describe(TypeDescription<StoreDeepLinkObject> type) {
        type.Base<AbstractDeepLinkObject>().Field<&StoreDeepLinkObject::section>("section");
    }

private:
    std::string section;
};

class DeepLinkManagerInstaller final : public AbstractServiceInstaller<IDeepLinkManager, DeepLinkManager> {
public:
    static void Describe(TypeDescription<DeepLinkManagerInstaller> type) {
        type.Base<AbstractServiceInstaller<IDeepLinkManager, DeepLinkManager>>()
            .Field<&DeepLinkManagerInstaller::deepLinkMappingList>("deepLinkMappingList");
    }

private:
    // The configuration is registered under the interface, and its type has to be the one that
    // DeepLinkManager::Describe names in its constructor and its attribute.
    void SetConfigurationObject() override {
        Services().SetServiceConfigurationObject<IDeepLinkManager>(
            std::make_shared<DeepLinkManager::Config>(DeepLinkManager::Config{deepLinkMappingList}));
    }

    std::vector<DeepLinkManager::DeepLinkMapping> deepLinkMappingList;
};

void AbstractDeepLinkObject::Describe(TypeDescription<AbstractDeepLinkObject> type) {
    type.Base<DataAsset>().Abstract();
}
void DeepLinkManager::DeepLinkMapping::Describe(TypeDescription<DeepLinkMapping> type) {
    type.Field<&DeepLinkMapping::deepLinkKey>("deepLinkKey").Field<&DeepLinkMapping::deepLinkObject>("deepLinkObject");
}
void DeepLinkManager::Describe(TypeDescription<DeepLinkManager> type) {
    type.Interface<IDeepLinkManager>().Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(AbstractDeepLinkObject, "Tarrowby.AbstractDeepLinkObject")
DESCRIBED_TYPE(DeepLinkManager, "Tarrowby.DeepLinkManager")
DESCRIBED_TYPE(EventDeepLinkObject, "Tarrowby.EventDeepLinkObject")
DESCRIBED_TYPE(StoreDeepLinkObject, "Tarrowby.StoreDeepLinkObject")
DESCRIBED_TYPE(DeepLinkManagerInstaller, "Tarrowby.DeepLinkManagerInstaller")

}
