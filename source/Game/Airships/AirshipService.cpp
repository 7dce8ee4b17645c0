/*
 * Connects the airship factory, the player's record of unlocked airships and the airship on the
 * current island. Questions about definitions and models go to the factory, ownership is kept as
 * counts in the player's record, and a swap goes straight to the island's airship. These are
 * separate: adding an airship doesn't put it on the map, and swapping doesn't check that the
 * player owns it. The installer binds the factory that the service looks up when it is
 * constructed.
 */
#include "Game/Airships/AirshipService.h"

#include "Game/Events/MapEvents.h"
#include "Game/Map/Island/IslandDefault.h"
#include "Game/Map/Objects/IslandAirship.h"
#include "Game/Map/Worlds/IIslandManager.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using Norvex::ServiceRef;

AirshipService::AirshipService()
    : AirshipFactory(
          dynamic_cast<WendalAirshipFactory *>(ServiceRef<IAirshipFactory<WendalAirshipDefinition>>().Get())) {}

void AirshipService::InstantiateAirship(const std::string &airshipKey, Instantiated callback, Transform &parent) {
    AirshipFactory->InstantiateAirship(airshipKey, std::move(callback), parent);
}

bool AirshipService::IsAirshipKeyValid(const std::string &airshipKey) const {
    return AirshipFactory->HasAirshipDefinition(airshipKey);
}
std::vector<std::string> AirshipService::AllAirshipKeys() const { return AirshipFactory->AllAirshipKeys(); }
const std::vector<Ref<WendalAirshipDefinition>> &AirshipService::AirshipDefinitions() const {
    return AirshipFactory->AllAirshipDefinitions();
}

// --- The player's airships ---

bool AirshipService::CheckKey(const std::string &airshipKey) const {
    // Asks for the exact key, so the default airship doesn't make an unknown key valid.
    const bool isValid = IsAirshipKeyValid(airshipKey);
    if (!isValid)
        Console::Warning("Airship key " + airshipKey + " is not a valid key.");
    return isValid;
}

void AirshipService::AddAirshipToUser(const std::string &airshipKey) {
    if (!CheckKey(airshipKey))
        return;
    // Sets the count to 1 instead of adding to it, so a second grant of the same airship changes
    // nothing in the count. The event is sent all the same.
    UnlockedOnes().SetCount(airshipKey, 1);
    Norvex::Services::Event()->Dispatch<NewAirshipAddedEvent>();
}

void AirshipService::RemoveAirshipFromUser(const std::string &airshipKey) {
    // The key must still be in the factory's dictionary. Otherwise there is a warning and the
    // record keeps its entry.
    if (CheckKey(airshipKey))
        UnlockedOnes().RemoveKey(airshipKey);
}

bool AirshipService::DoesUserOwnAirship(const std::string &airshipKey) const {
    // An empty key counts as owned. Otherwise a missing entry is read as 0, which means not owned.
    return airshipKey.empty() || UnlockedOnes().TryGetValue(airshipKey).value_or(0) != 0;
}

// --- The airship on the map ---

Tarrowby::IslandAirship *AirshipService::IslandAirship() const {
    const ServiceRef<IIslandManager> islands;
    // Ends in the error below if there is no island manager, no current island, or an island of
    // another class.
    if (const auto *island = islands ? dynamic_cast<IslandDefault *>(islands->CurrentIsland()) : nullptr)
        return island->Airship();
    Console::Error("Island is null, cannot find airship to change!");
    return nullptr;
}

void AirshipService::SwapShip(const std::string &airshipKey) {
    // Without a suitable island the swap is dropped, and IslandAirship has already logged the
    // error. The player's chosen key is not changed here.
    if (auto *airship = IslandAirship())
        airship->SwapShip(airshipKey);
}

// --- Descriptions ---

void AirshipServiceInstaller::InstallBindings() {
    AbstractServiceInstaller::InstallBindings();
    Services().BindFromMethod<IAirshipFactory<WendalAirshipDefinition>>([factory = airshipFactory](const Type &) {
        // The dictionary is filled before the factory is handed out, as every lookup would fail on
        // an empty one. If the method runs again, Initialize simply builds it anew.
        factory->Initialize();
        return Norvex::ServiceObject(factory.Get());
    });
}

void AirshipDefinitionBase::Describe(TypeDescription<AirshipDefinitionBase> type) {
    using Self = AirshipDefinitionBase;
    // Lists the fields that the base gives to every airship definition. The derived type below
    // adds its own to them.
    type.Base<DataAsset>()
        .Fields<&Self::m_AirshipKey, &Self::m_AirshipTemplateWeakReference,
                &Self::m_AirshipTemplateWeakReferenceTiers>();
}
void WendalAirshipDefinition::Describe(TypeDescription<WendalAirshipDefinition> type) {
    type.Base<AirshipDefinitionBase>()
        .Fields<&WendalAirshipDefinition::m_ChallengeIndex, &WendalAirshipDefinition::m_FlavorTextKey>();
}
void WendalAirshipFactory::Describe(TypeDescription<WendalAirshipFactory> type) {
    type.Base<AirshipFactory<WendalAirshipDefinition>>();
}
void AirshipService::Describe(TypeDescription<AirshipService> type) {
    type.Interface<IAirshipService>().Constructor<>();
}
void AirshipServiceInstaller::Describe(TypeDescription<AirshipServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<IAirshipService, AirshipService>>()
        .Fields<&AirshipServiceInstaller::airshipFactory>();
}
DESCRIBED_TYPE(AirshipDefinitionBase, "Tarrowby.AirshipDefinitionBase")
DESCRIBED_TYPE(WendalAirshipDefinition, "Tarrowby.WendalAirshipDefinition")
DESCRIBED_TYPE(WendalAirshipFactory, "Tarrowby.WendalAirshipFactory")
DESCRIBED_TYPE(AirshipService, "Tarrowby.AirshipService")
DESCRIBED_TYPE(AirshipServiceInstaller, "Tarrowby.AirshipServiceInstaller")

}
