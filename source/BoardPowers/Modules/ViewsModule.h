#pragma once

#include "BoardPowers/Modules/PowerModule.h"

#include "Engine/UI/Views/View.h"

namespace Norvex {
class DooberConfig;
}

namespace BoardPowers {

// Whether the live configuration says so about what flies.
bool IsDooberSet(bool Norvex::DooberConfig::*setting);

struct ViewEntry {
    Ref<PowerViewId> id;
    Ref<Norvex::View> view;
    static void Describe(TypeDescription<ViewEntry> type);
};

class ViewsModuleDefinition final : public PowerModuleDefinition {
public:
    std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> Create() override;
    // Blind play shows nothing.
    bool CanAttach(const IActionablePower &, bool blindMode) const override { return !blindMode; }
    // The new ones, where there are any and the live configuration wants them for the key.
    const std::vector<ViewEntry> &GetViewPrototypes() const;
    static void Describe(TypeDescription<ViewsModuleDefinition> type);

    std::string key;
    std::vector<ViewEntry> viewPrototypes;
    // For copies, where the live configuration wants the old look.
    std::vector<ViewEntry> legacyViewPrototypes;
    std::vector<ViewEntry> newViewPrototypes;
};

// What a power shows: one view for each id, and copies that nobody keeps.
class ViewsModule final : public PowerModule {
public:
    // Two views of one id throw a DuplicateKeyError.
    explicit ViewsModule(const ViewsModuleDefinition &definition);

    // The one that is there, or a new one, whose events reach the power. None, and an error in the log, where the power
    // has no such view.
    Norvex::View *CreateView(const PowerViewId &viewId, bool destroyOnHide);
    // A further one, which belongs to the caller. None without a word.
    Norvex::View *CreateViewInstance(const PowerViewId &viewId, bool discardOnHidden) const;
    void DestroyView(const PowerViewId &viewId);
    // By its name.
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
