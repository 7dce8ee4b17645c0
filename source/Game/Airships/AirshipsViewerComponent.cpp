/*
 * Fills the grid of airships on the profile page and handles the clicks on them. Bind() hides all
 * entries and then shows, creates and orders those that are valid now, so entries are kept and
 * reused by key. It runs again when the vault's event changes or an airship is added. A click
 * swaps the ship if the airship is owned, and opens the vault's popup if it is for sale. After a
 * change of selection, both the former and the new entry must be refreshed.
 */
#include "Game/Airships/AirshipsViewerComponent.h"

#include "Game/Airships/AirshipTexts.h"
#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultGemModel.h"
#include "Game/Map/Objects/IslandAirship.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Transform.h"

#include <ranges>

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

void AirshipsViewerComponent::OnCreated() {
    AbstractBindableComponent::OnCreated();
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::GemModelsUpdatedEvent>(this, &AirshipsViewerComponent::ConditionalBind);
    events->AddEventHandler<NewAirshipAddedEvent>(this, &AirshipsViewerComponent::HandleNewAirshipAdded);
}

// --- The grid ---

std::set<std::string> AirshipsViewerComponent::GetValidAirshipKeys() {
    // Being a set, it holds an airship once even if it is both owned and part of a challenge.
    std::set<std::string> keys = ShownAirships::InChallenges();
    const std::vector<std::string> owned = ServiceRef<IAirshipService>()->UserAirshipKeys();
    keys.insert(owned.begin(), owned.end());
    keys.emplace(ShownAirships::MYSTERY_AIRSHIP_KEY);
    if (const std::string forSale = ShownAirships::VaultKey(); !forSale.empty())
        keys.insert(forSale);
    return keys;
}

void AirshipsViewerComponent::Bind() {
    // Hiding comes first, so an entry whose airship is no longer valid stays hidden.
    HideAllAirships();
    const std::set<std::string> valid = GetValidAirshipKeys();
    const std::string vaultKey = ShownAirships::VaultKey();
    const ServiceRef<IAirshipService> airships;
    const std::string current = airships->UserAirshipKey();
    currentlySelectedAirship = nullptr;
    int index = 0;
    // Reversed, so later definitions come first. With A, B, C and D, where B isn't valid and C is
    // for sale, D gets index 0 and A gets 1. Then C is moved to the front: C, D, A.
    for (const Ref<WendalAirshipDefinition> &definition : airships->AirshipDefinitions() | std::views::reverse) {
        const std::string &key = definition->AirshipKey();
        if (!valid.contains(key))
            continue;
        SelectableAirshipContainer &entry = GetOrCreateAirship(definition);
        SetAirshipSiblingIndex(entry, key, vaultKey, index);
        if (key == current)
            currentlySelectedAirship = &entry;
    }
    // Done after the loop, because giving another entry index 0 would push this one back.
    if (const SelectableAirshipContainer *forSale = vaultKey.empty() ? nullptr : FindEntry(vaultKey))
        forSale->GetTransform()->SetSiblingIndex(0);
}

SelectableAirshipContainer &
AirshipsViewerComponent::GetOrCreateAirship(const Ref<WendalAirshipDefinition> &definition) {
    // For a new key this inserts an empty reference, which is filled below. The returned entry
    // belongs to the map.
    Ref<SelectableAirshipContainer> &entry = allAirshipObjects[definition->AirshipKey()];
    if (entry) {
        // A reused entry is only made visible. It is neither set up again nor refreshed here.
        entry->Host()->SetActive(true);
    } else {
        entry = Instantiate(airshipContainerTemplate, airshipsContainer.Get());
        entry->SetupForAirship(definition, Delegate(this, &AirshipsViewerComponent::OnAirshipClicked));
    }
    return *entry;
}

void AirshipsViewerComponent::SetAirshipSiblingIndex(const SelectableAirshipContainer &entry, std::string_view key,
                                                     std::string_view vaultKey, int &index) {
    if (key != vaultKey)
        entry.GetTransform()->SetSiblingIndex(index++);
}

// Entries are hidden and not destroyed, so the map only grows.
void AirshipsViewerComponent::HideAllAirships() {
    for (const auto &[key, entry] : allAirshipObjects)
        entry->Host()->SetActive(false);
}

void AirshipsViewerComponent::RefreshViews() {
    for (const auto &[key, entry] : allAirshipObjects)
        entry->RefreshView();
}

void AirshipsViewerComponent::ConditionalBind(Norvex::GemModelsUpdatedEvent &event) {
    const auto isVault = [](Norvex::IEventModel *model) { return dynamic_cast<IAirshipVaultGemModel *>(model); };
    // Updates of other events leave the grid as it is. One model of the vault among them is enough
    // to rebuild it.
    if (std::ranges::any_of(event.GemModelsUpdated, isVault))
        Bind();
}

void AirshipsViewerComponent::HandleNewAirshipAdded() {
    Bind();
    // Needed after Bind(), which doesn't refresh reused entries. A new airship's entry may have
    // existed already, for instance because it was for sale. Hidden ones are skipped.
    for (const auto &[key, entry] : allAirshipObjects) {
        if (entry->Host()->IsActiveInHierarchy())
            entry->RefreshView();
    }
}

// --- Choosing an airship ---

SelectableAirshipContainer *AirshipsViewerComponent::FindEntry(std::string_view key) const {
    // Also finds hidden entries, so callers that need a visible one must check that themselves.
    // The map's comparator allows a lookup without building a string.
    const auto found = allAirshipObjects.find(key);
    return found == allAirshipObjects.end() ? nullptr : found->second.Get();
}

void AirshipsViewerComponent::OnAirshipClicked(const WendalAirshipDefinition *definition) {
    SelectableAirshipContainer *entry = definition ? FindEntry(definition->AirshipKey()) : nullptr;
    if (!entry || !entry->Host()->IsActiveInHierarchy())
        return;
    const std::string &key = definition->AirshipKey();
    // Airships from challenges and the mysterious one also take the second path when not owned,
    // and end there unless they are for sale.
    if (ServiceRef<IAirshipService>()->DoesUserOwnAirship(key))
        HandleOwnedAirshipSelection(*entry, key);
    else
        HandleVaultAirshipSelection(*definition, key);
}

void AirshipsViewerComponent::HandleOwnedAirshipSelection(SelectableAirshipContainer &entry, const std::string &key) {
    const ServiceRef<IAirshipService> airships;
    // Read before the swap, since the key of the former airship is needed afterwards to refresh
    // its entry.
    const std::string previous = airships->UserAirshipKey();
    // Null if the airship is already in use or there is none on the map. The click has no effect
    // then.
    IslandAirship *onMap = key == previous ? nullptr : airships->IslandAirship();
    if (!onMap)
        return;
    onMap->SwapShip(key);
    if (SelectableAirshipContainer *former = FindEntry(previous))
        former->RefreshView();
    currentlySelectedAirship = &entry;
    entry.RefreshView();
}

void AirshipsViewerComponent::HandleVaultAirshipSelection(const WendalAirshipDefinition &definition,
                                                          const std::string &key) {
    if (ShownAirships::VaultKey() != key)
        return;
    const auto popup = std::make_shared<PlainEventPopupConfig<CanvasViewType::AIRSHIP_VAULT>>();
    // The definition is captured by reference and must therefore live until the popup has closed.
    popup->closeActions = {Action(this, [this, &definition] { OnAirshipVaultPopupClosed(definition); })};
    Services::Popup()->DisplayImmediate(popup);
}

// Runs however the popup was closed, so ownership tells whether the airship was bought. The entry
// is looked up anew by its key, and nothing changes if the airship isn't owned.
void AirshipsViewerComponent::OnAirshipVaultPopupClosed(const WendalAirshipDefinition &definition) {
    SelectableAirshipContainer *entry = FindEntry(definition.AirshipKey());
    if (!entry || !ServiceRef<IAirshipService>()->DoesUserOwnAirship(definition.AirshipKey()))
        return;
    // There is no former entry if the airship in use wasn't listed at the last Bind().
    if (const auto former = std::exchange(currentlySelectedAirship, entry))
        former->RefreshView();
    entry->RefreshView();
}

void AirshipsViewerComponent::Describe(TypeDescription<AirshipsViewerComponent> type) {
    type.Base<AbstractBindableComponent>()
        .Interface<IAirshipsViewerComponent>()
        .Fields<&AirshipsViewerComponent::airshipContainerTemplate, &AirshipsViewerComponent::airshipsContainer>();
}
DESCRIBED_TYPE(AirshipsViewerComponent, "Tarrowby.AirshipsViewerComponent")

}
