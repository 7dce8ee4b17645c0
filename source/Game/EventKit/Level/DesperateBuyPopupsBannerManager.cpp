/*
 * Gathers the banners that compete for the popup's slot, depending on the popup's state.
 * SetupPopupStateOfBanner stores the state before it refreshes the layout, because the overrides
 * here read it to decide whether to bind, which models to add and what to tell the banner. An
 * event's banner comes from its supplier components or, if it has none, from its banner config.
 */
#include "Game/EventKit/Level/DesperateBuyPopupsBannerManager.h"

#include "Game/EventKit/Level/DesperateBuyPopupsBanner.h"
#include "Game/EventKit/Level/IEventBannerComponentsConfig.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Priority.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void DesperateBuyPopupsBannerManager::SetupPopupStateOfBanner(DesperateBuyPopupState state) {
    SetPopupState(state);
    RefreshObjectLayout(false, false, true);
}

// Goes by the state at the time of the call, so a new state has to be set before.
void DesperateBuyPopupsBannerManager::Bind() {
    if (popupState != DesperateBuyPopupState::LossAversion)
        ModelBindableObjectManager::Bind();
}

void DesperateBuyPopupsBannerManager::Unbind() {
    if (popupState != DesperateBuyPopupState::LossAversion)
        ModelBindableObjectManager::Unbind();
}

void DesperateBuyPopupsBannerManager::AddActiveModels(BindableModels &models) {
    if (popupState == DesperateBuyPopupState::OutOfMoves || popupState == DesperateBuyPopupState::AreYouSure)
        ModelBindableObjectManager::AddActiveModels(models);
}

void DesperateBuyPopupsBannerManager::AddActiveEventModels(BindableModels &models) {
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    // Without an event manager the loop runs over an empty list.
    for (Norvex::IEventModel *model : events ? events->AllEvents() : Norvex::IEventModelManager::Events()) {
        const WeakReference banner = model && !model->Id().empty() ? BannerOf(*model) : WeakReference();
        if (banner.IsEmpty())
            continue;
        const auto *ranked = dynamic_cast<const Norvex::IPriority *>(model);
        // An event that has no priority of its own ranks as 0. The model is passed as null if it
        // isn't a Target.
        models.push_back({model->Id(), ranked ? ranked->Priority() : 0, dynamic_cast<Target *>(model), banner});
    }
}

// The first supplier that answers wins, even with an empty reference, which then means no banner.
// With suppliers A and B, where A returns nullopt and B a template, the result is B's.
WeakReference DesperateBuyPopupsBannerManager::BannerOf(const Norvex::IEventModel &model) const {
    bool hasSupplier = false;
    for (const Owned<DataAsset> &component : model.Components()) {
        auto *supplier = dynamic_cast<IModelBindableObjectSupplier *>(component.get());
        hasSupplier |= supplier != nullptr;
        if (const auto banner = supplier ? supplier->TryGetModelBindableObjectWeakRef(*this) : std::nullopt)
            return *banner;
    }
    // Suppliers that all decline have the last word: the config is asked only for events without
    // any supplier, so it can't bring back a banner that they hold back.
    if (hasSupplier)
        return {};
    const auto *config = model.GetComponent<IEventBannerComponentsConfig>();
    return config ? config->GetBannerWeakRefForContext(ParentPopupContext::DesperateBuyPopups) : WeakReference();
}

void DesperateBuyPopupsBannerManager::BindCustomContextToObject(BindableObject &object) {
    // A banner without this interface isn't told the state and is otherwise used as it is.
    if (auto *banner = dynamic_cast<IDesperateBuyPopupStateBinder *>(&object))
        banner->BindPopupState(popupState);
}

void DesperateBuyPopupsBannerManager::Describe(TypeDescription<DesperateBuyPopupsBannerManager> type) {
    type.Base<ModelBindableObjectManager>();
}
DESCRIBED_TYPE(DesperateBuyPopupsBannerManager, "Tarrowby.DesperateBuyPopupsBannerManager")

}
