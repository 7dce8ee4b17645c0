#pragma once

#include "BoardPowers/Modules/PowerModule.h"

#include "Engine/UI/Views/View.h"

namespace Norvex {
class DooberConfig;
}

namespace BoardPowers {

// Reads a setting for flying pieces from the live configuration.
bool IsDooberSet(bool Norvex::DooberConfig::*setting);

struct ViewEntry {
    Ref<PowerViewId> id;
    Ref<Norvex::View> view;
    static void Describe(TypeDescription<ViewEntry> type);
};

class ViewsModuleDefinition final : public PowerModuleDefinition {
public:
    std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> Create() override;
    // False on boards without views.
    bool CanAttach(const IActionablePower &, bool blindMode) const override { return !blindMode; }
    // Returns newViewPrototypes if there are any and the live configuration has enabled them, or else viewPrototypes.
    const std::vector<ViewEntry> &GetViewPrototypes() const;
    static void Describe(TypeDescription<ViewsModuleDefinition> type);

    std::string key;
    std::vector<ViewEntry> viewPrototypes;
    // CreateViewInstance prefers legacyViewPrototypes while the live configuration has legacyPetDooberEnable switched
    // on.
    std::vector<ViewEntry> legacyViewPrototypes;
    std::vector<ViewEntry> newViewPrototypes;
};

// Creates and keeps the views of a power, one for each id.
class ViewsModule final : public PowerModule {
public:
    // Throws a DuplicateKeyError if two views have the same id.
    explicit ViewsModule(const ViewsModuleDefinition &definition);

    // Returns the existing view, or creates one and listens to its events. Logs an error and returns null if the power
    // has no such view.
    Norvex::View *CreateView(const PowerViewId &viewId, bool destroyOnHide);
    // Creates an additional view for the caller. Returns null, without an error, if the power has no such view.
    Norvex::View *CreateViewInstance(const PowerViewId &viewId, bool discardOnHidden) const;
    void DestroyView(const PowerViewId &viewId);
    // Finds the view by the id's name.
    Norvex::View *GetActiveView(const PowerViewId &viewId) const;
    const std::vector<ViewEntry> &ActiveViews() const { return activeViews; }
    void DiscardActiveViews();

    void Detach() override { DiscardActiveViews(); }

private:
    static const ViewEntry *Find(const std::vector<ViewEntry> &entries, const PowerViewId &viewId);

    const ViewsModuleDefinition &definition;
    const std::vector<ViewEntry> &viewPrototypes;
    std::vector<ViewEntry> activeViews;
};

}
