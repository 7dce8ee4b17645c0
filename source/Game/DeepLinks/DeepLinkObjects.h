#pragma once

#include "Engine/UI/Screens/PopupWatch.h"
#include "Foundation/Asset.h"

namespace Norvex {
class AssetValidator;
class IEventModel;
}

namespace Tarrowby {

// The feature that a link's key leads to. The link's data may be null.
class AbstractDeepLinkObject : public DataAsset {
public:
    virtual bool IsValid(const Dictionary &data) const = 0;
    // Opens the feature, and calls back when the player returns from it. Returns false if it can't be opened.
    virtual bool TryApplyDeepLink(const Dictionary &data, Action callback) = 0;

    static void Describe(TypeDescription<AbstractDeepLinkObject> type);
};

// Leads to the popups of the first active event of a class.
class EventDeepLinkObject : public AbstractDeepLinkObject {
public:
    bool IsValid(const Dictionary &data) const override { return ValidEvent(data) != nullptr; }
    bool TryApplyDeepLink(const Dictionary &data, Action onComplete) override;

    static void Describe(TypeDescription<EventDeepLinkObject> type);

protected:
    virtual bool IsModelValid(const Norvex::IEventModel &eventModel, const Dictionary &data) const;

private:
    Norvex::IEventModel *ValidEvent(const Dictionary &data) const;

    const Type *eventTypeName = nullptr;
};

// Opens a popup with the defaults of its configuration class, if the link's validator passes.
class PopupDeepLinkObject final : public AbstractDeepLinkObject {
public:
    bool IsValid(const Dictionary &data) const override;
    bool TryApplyDeepLink(const Dictionary &data, Action callback) override;

    static void Describe(TypeDescription<PopupDeepLinkObject> type);

private:
    // The class of the configuration that the popup is opened with.
    const Type *popupConfig = nullptr;
    Ref<Norvex::AssetValidator> validator;
    Norvex::PopupWatch watch;
};

// Leads to the shop, or one section of it.
class StoreDeepLinkObject final : public AbstractDeepLinkObject {
public:
    bool IsValid(const Dictionary &) const override { return true; }
    bool TryApplyDeepLink(const Dictionary &data, Action callback) override;

    static void Describe(TypeDescription<StoreDeepLinkObject> type);

private:
    std::string section;
};

}
