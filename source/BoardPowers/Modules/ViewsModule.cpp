/*
 * Turns the view prototypes of a definition into live views for one power. CreateView keeps its
 * views in activeViews, at most one per id, and connects them to the power's EventsModule if there
 * is one. CreateViewInstance hands out copies that this module doesn't track. A tracked view
 * leaves the list through DestroyView or, all at once, through DiscardActiveViews, which Detach
 * calls. The module refers to lists inside its definition, so the definition must outlive it.
 */
#include "BoardPowers/Modules/ViewsModule.h"

#include "BoardPowers/Modules/EventsModule.h"

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/Configuration/MatchConfig.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Motion/NewPetAnimationConfig.h"
#include "Foundation/Describe.h"

namespace BoardPowers {

using Norvex::Services;
using Norvex::View;

// The caller picks the setting with a pointer to a member of DooberConfig. If the cache, the
// provider or the configuration is missing, the setting counts as off.
bool IsDooberSet(bool Norvex::DooberConfig::*setting) {
    const auto *roots = Services::Container().ResolveOpt<Norvex::ConfigRootCache>();
    const auto *provider = roots ? roots->TryGet<Norvex::IDooberConfigProvider>() : nullptr;
    const auto doobers = provider ? provider->GetDooberConfig() : nullptr;
    return doobers && (*doobers).*setting;
}

// Compares each entry only with those before it, so every pair is checked once.
static void RequireUnique(const std::vector<ViewEntry> &entries, const std::string &module) {
    for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
        if (std::any_of(entries.begin(), entry, [&](const ViewEntry &other) { return other.id == entry->id; }))
            throw DuplicateKeyError("There are two views of one id in " + module);
    }
}

// The choice between the new and the ordinary prototypes is made once, here: a later change of the
// live configuration doesn't affect this module. The legacy list is checked even while it is
// switched off, since CreateViewInstance may turn to it at any time.
ViewsModule::ViewsModule(const ViewsModuleDefinition &definition)
    : PowerModule(definition.Name()), definition(definition), viewPrototypes(definition.GetViewPrototypes()) {
    RequireUnique(viewPrototypes, Name());
    RequireUnique(definition.legacyViewPrototypes, Name());
}

// Compares ids by address. The result points into the vector, so it is invalid once entries are
// added or erased.
const ViewEntry *ViewsModule::Find(const std::vector<ViewEntry> &entries, const PowerViewId &viewId) {
    const auto found = std::ranges::find_if(entries, [&](const auto &entry) { return entry.id.Get() == &viewId; });
    return found == entries.end() ? nullptr : &*found;
}

View *ViewsModule::CreateView(const PowerViewId &viewId, bool destroyOnHide) {
    // For a view that exists already, destroyOnHide has no effect.
    if (const ViewEntry *active = Find(activeViews, viewId))
        return active->view.Get();
    const ViewEntry *prototype = Find(viewPrototypes, viewId);
    if (!prototype || !prototype->view) {
        Services::GetLogger<ViewsModule>().Error("{0} ViewsModule: {1}, has a viewId: {2} with a null View",
                                                 Power().Name(), Name(), viewId.Name());
        return nullptr;
    }
    View *view = Instantiate(prototype->view);
    // The callback holds its own reference to the id, as the viewId parameter may be gone by the
    // time the view is hidden.
    if (destroyOnHide)
        view->OnHidden().Set(Action(this, [this, id = prototype->id] { DestroyView(*id); }));
    if (auto *events = Power().Modules().GetModule<EventsModule>())
        events->RegisterView(*view);
    activeViews.push_back({prototype->id, view});
    return view;
}

View *ViewsModule::CreateViewInstance(const PowerViewId &viewId, bool discardOnHidden) const {
    const ViewEntry *prototype = Find(viewPrototypes, viewId);
    // Read anew for each instance. A legacy entry wins only if it has this id; otherwise the
    // ordinary prototype stays in use. A legacy entry without a view still wins, and the result is
    // then null.
    const bool isLegacy = IsDooberSet(&Norvex::DooberConfig::legacyPetDooberEnable);
    if (const ViewEntry *legacy = isLegacy ? Find(definition.legacyViewPrototypes, viewId) : nullptr)
        prototype = legacy;
    if (!prototype || !prototype->view)
        return nullptr;
    View *view = Instantiate(prototype->view);
    if (discardOnHidden)
        view->OnHidden().Set(Action(view, &View::Discard));
    return view;
}

void ViewsModule::DestroyView(const PowerViewId &viewId) {
    const ViewEntry *active = Find(activeViews, viewId);
    if (!active)
        return;
    // Keeps the view beyond the erasure, after which `active` no longer points to this entry. The
    // pointer difference is the index: 2 for the third entry.
    const Ref<View> view = active->view;
    activeViews.erase(activeViews.begin() + (active - activeViews.data()));
    if (!view)
        return;
    if (auto *events = Power().Modules().GetModule<EventsModule>())
        events->UnregisterView(*view);
    view->Dispose();
}

View *ViewsModule::GetActiveView(const PowerViewId &viewId) const {
    // Unlike Find, this accepts a different id object if it has the same name.
    const auto found =
        std::ranges::find_if(activeViews, [&](const auto &entry) { return entry.id->Name() == viewId.Name(); });
    return found == activeViews.end() ? nullptr : found->view.Get();
}

void ViewsModule::DiscardActiveViews() {
    // The list is emptied before the first view is discarded, so a DestroyView call made meanwhile
    // finds nothing and can't disturb the loop.
    for (const ViewEntry &entry : std::exchange(activeViews, {})) {
        if (entry.view)
            entry.view->Discard();
    }
}

void ViewEntry::Describe(TypeDescription<ViewEntry> type) { type.Fields<&ViewEntry::id, &ViewEntry::view>(); }

std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> ViewsModuleDefinition::Create() {
    return std::make_shared<ViewsModule>(*this);
}

const std::vector<ViewEntry> &ViewsModuleDefinition::GetViewPrototypes() const {
    // The live configuration is asked only if there are new prototypes to switch to.
    const bool isNew = !newViewPrototypes.empty() && Norvex::NewPetAnimationConfig::IsActive(key);
    return isNew ? newViewPrototypes : viewPrototypes;
}

void ViewsModuleDefinition::Describe(TypeDescription<ViewsModuleDefinition> type) {
    type.Base<PowerModuleDefinition>()
        .Fields<&ViewsModuleDefinition::key, &ViewsModuleDefinition::viewPrototypes,
                &ViewsModuleDefinition::legacyViewPrototypes, &ViewsModuleDefinition::newViewPrototypes>();
}
DESCRIBED_TYPE(ViewsModuleDefinition, "BoardPowers.ViewsModuleDefinition")

}
