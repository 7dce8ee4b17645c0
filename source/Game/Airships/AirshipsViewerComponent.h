#pragma once

#include "Game/Airships/SelectableAirshipContainer.h"
#include "Game/Profile/IProfilePanels.h"

#include "Engine/UI/Binding/ComponentBinder.h"

#include <set>

namespace Norvex {
struct GemModelsUpdatedEvent;
}

namespace Tarrowby {

// The player's airships on the profile page. He chooses which one flies over the map, and finds there those that he can
// still get.
class AirshipsViewerComponent final : public Norvex::AbstractBindableComponent, public IAirshipsViewerComponent {
public:
    void Bind() override;
    void Unbind() override { HideAllAirships(); }
    void RefreshViews() override;

    static void Describe(TypeDescription<AirshipsViewerComponent> type);

protected:
    void OnCreated() override;

private:
    void ConditionalBind(Norvex::GemModelsUpdatedEvent &event);
    void HandleNewAirshipAdded();
    void HideAllAirships();
    static std::set<std::string> GetValidAirshipKeys();
    SelectableAirshipContainer &GetOrCreateAirship(const Ref<WendalAirshipDefinition> &definition);
    // Gives the entry the next index in the grid. The airship for sale gets none, since it is moved to the front
    // afterwards.
    static void SetAirshipSiblingIndex(const SelectableAirshipContainer &entry, std::string_view key,
                                       std::string_view vaultKey, int &index);
    SelectableAirshipContainer *FindEntry(std::string_view key) const;

    void OnAirshipClicked(const WendalAirshipDefinition *definition);
    void HandleOwnedAirshipSelection(SelectableAirshipContainer &entry, const std::string &key);
    void HandleVaultAirshipSelection(const WendalAirshipDefinition &definition, const std::string &key);
    void OnAirshipVaultPopupClosed(const WendalAirshipDefinition &definition);

    Ref<SelectableAirshipContainer> airshipContainerTemplate;
    Ref<Transform> airshipsContainer;

    Ref<SelectableAirshipContainer> currentlySelectedAirship;
    // The entries by the airships' keys, including those whose airship is no longer listed.
    std::map<std::string, Ref<SelectableAirshipContainer>, std::less<>> allAirshipObjects;
};

}
