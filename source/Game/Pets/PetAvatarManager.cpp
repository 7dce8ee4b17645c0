/*
 * Builds the service that keeps the pets out of modules: a fixed set first, then those that
 * designers list in the definition. It answers which pets are available by asking the availability
 * module, and keeps the switch for costumes, whose changes it sends out as an event. The installer
 * hands the designers' definition to the service, which takes it in its constructor.
 */
#include "Game/Pets/PetAvatarManager.h"

#include "Game/Events/PetEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Pets/PetLevelSuggestionModule.h"
#include "Game/Pets/PetModules.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// Copies the list of avatars, including any empty entries, which AvatarDefinitions filters out
// later.
PetAvatarManager::PetAvatarManager(const PetAvatarManagerDefinition &definition)
    : avatars(definition.avatars.begin(), definition.avatars.end()) {
    AttachModule(std::make_shared<SelectionModule>());
    AttachModule(std::make_shared<AvatarStorageModule>());
    AttachModule(std::make_shared<PetLevelSuggestionModule>());
    AttachModule(std::make_shared<PetAvailabilityModule>());
    AttachModule(std::make_shared<NewPetModelModule>());
    const auto unlocks = std::make_shared<PetUnlockModule>(definition.nextUnlockMapView);
    AttachModule(unlocks);
    // Registers the same object under its interface as well, so that code which knows just
    // IPetUnlockModule can find it.
    AttachModuleAsAdditionalSubtype<IPetUnlockModule>(unlocks);
    // Comes after the fixed modules, so that CanAttach is asked when those are already in place.
    AttachDesignedModules(definition);

    // Forced, so that the event goes out once at the start even if the switch keeps its initial
    // value. The modules are attached by then.
    UpdateEnableCostumesConfig(true);
    Services::Event()->AddEventHandler<MapReady>(this, &PetAvatarManager::OnMapReady);
}

PetAvatarManager::~PetAvatarManager() { EndLife(); }

void PetAvatarManager::AttachDesignedModules(const PetAvatarManagerDefinition &definition) {
    for (const Ref<AvatarModuleDefinition> &module : definition.modules) {
        // The try stands inside the loop, so that a module that throws is logged and the ones
        // after it are still attached.
        try {
            if (!module || !module->CanAttach(*this, false))
                continue;
            const std::shared_ptr<IAvatarModule> made = module->Create();
            AttachModule(made);
            // Designers decide whether there is a wardrobe, so the made module is asked for the
            // interface. Without one, a lookup by IWardrobeModule has nothing to find.
            if (dynamic_cast<IWardrobeModule *>(made.get()))
                AttachModuleAsAdditionalSubtype<IWardrobeModule>(made);
        } catch (...) {
            Norvex::CaughtExceptionLogger::Error<PetAvatarManager>();
        }
    }
}

// Filters a copy at each call, so a change in availability shows at once and the designers' order
// is kept. Without an availability module, every entry that isn't null counts as available.
std::vector<Ref<AvatarDefinition>> PetAvatarManager::AvatarDefinitions() const {
    const auto *available = GetModule<AvailabilityModule>();
    std::vector<Ref<AvatarDefinition>> all = avatars;
    std::erase_if(all, [&](const Ref<AvatarDefinition> &avatar) {
        return !avatar || (available && !available->IsAvatarAvailable(*avatar));
    });
    return all;
}

void PetAvatarManager::UpdateEnableCostumesConfig(bool forceConfigChangeEvent) {
    const auto service = Services::Config();
    const auto *config = service ? service->Get<PetsConfig>() : nullptr;
    // A missing service or config counts as switched off.
    const bool enabled = config && config->EnableCostumes;
    // The new value is stored before the event is sent, so handlers that ask the manager read the
    // new state. Going from off to on sends the event, while staying on sends it only when forced.
    const bool hasChanged = std::exchange(enableCostumes, enabled) != enabled;
    if (hasChanged || forceConfigChangeEvent)
        Services::Event()->Dispatch<PetEnableCostumeConfigChangedEvent>();
}

void PetAvatarManagerDefinition::Describe(TypeDescription<PetAvatarManagerDefinition> type) {
    using Self = PetAvatarManagerDefinition;
    type.Fields<&Self::avatars, &Self::nextUnlockMapView, &Self::modules>();
}
void PetAvatarManager::Describe(TypeDescription<PetAvatarManager> type) {
    // The constructor's parameter and the configuration attribute name the same definition type
    // and have to change together.
    type.Interface<IPetAvatarManager>()
        .Interface<IAvatarManager>()
        .Constructor<const PetAvatarManagerDefinition &>()
        .Mark(Norvex::ServiceConfigurationAttribute::Of<PetAvatarManagerDefinition>());
}
void PetAvatarManagerInstaller::SetConfigurationObject() {
    // Filed under the interface, not the class, to match the type by which the installer offers
    // the service.
    Services().SetServiceConfigurationObject<IPetAvatarManager>(avatarManager.Get());
}
void PetAvatarManagerInstaller::Describe(TypeDescription<PetAvatarManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<IPetAvatarManager, PetAvatarManager>>()
        .Fields<&PetAvatarManagerInstaller::avatarManager>();
}
// Described because designers name the service by this interface.
DESCRIBED_TYPE(IPetAvatarManager, "Tarrowby.IPetAvatarManager")
DESCRIBED_TYPE(PetAvatarManagerDefinition, "Tarrowby.PetAvatarManagerDefinition")
DESCRIBED_TYPE(PetAvatarManager, "Tarrowby.PetAvatarManager")
DESCRIBED_TYPE(PetAvatarManagerInstaller, "Tarrowby.PetAvatarManagerInstaller")

}
