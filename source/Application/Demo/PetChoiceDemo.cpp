/*
 * Sets up pets and a level for the widgets of pet selection, and shows the pet that is selected.
 * SamplePets binds a pet manager in the service container once the app is initialized.
 * PetChoiceDemo asks the container for that manager in each update and refreshes its widget when
 * the selection changes, so the two components share no direct reference.
 */
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Pets/PetAvatarManager.h"
#include "Game/Pets/PetLevelSuggestionModule.h"
#include "Game/Pets/PetModules.h"
#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Pets/PetSelectionBinder.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Screens/CanvasFactories.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using Norvex::Services;

// Lets all pets come along into a level, whichever the player has.
class SamplePets final : public Component {
public:
    static void Describe(TypeDescription<SamplePets> type) {
        type.Base<Component>().Fields<&SamplePets::definition, &SamplePets::level>();
    }

private:
    void OnCreated() override {
        Norvex::RootProjectContext::OnAppInitialized().Add(Delegate(this, &SamplePets::Provide));
    }
    void Provide() {
        const auto pets = std::make_shared<PetAvatarManager>(*definition);
        // The unlock module is removed under both its class and its interface, before the manager
        // is bound, so that whoever gets the manager finds it without that restriction.
        pets->RemoveModule<PetUnlockModule>();
        pets->RemoveModule<IPetUnlockModule>();
        Services::Container().BindInstance<IPetAvatarManager>(pets);
        const ServiceRef<ILevelDataPayload> payload;
        payload->SetCurrentLevel(1);
        payload->SetLevelDefinition(level);
    }

    Ref<PetAvatarManagerDefinition> definition;
    Ref<LevelDefinition> level;
};

// Shows the widgets with which players choose a pet.
class PetChoiceDemo final : public Component {
public:
    // Opens the popup in which the chosen pet is still in its box.
    void Meet() {
        // Uses the pet that OnUpdate stored last, so a selection has to have been seen before.
        const auto config = std::make_shared<PetMapFtuePopupConfig>(chosen);
        config->type = popup->Type();
        config->usePooling = false;
        Services::Popup()->DisplayImmediate(config);
    }

    static void Describe(TypeDescription<PetChoiceDemo> type) {
        type.Base<Component>()
            .Fields<&PetChoiceDemo::companion, &PetChoiceDemo::companionName, &PetChoiceDemo::popup>()
            .Methods<&PetChoiceDemo::Meet>();
    }

private:
    // Stays hidden until OnUpdate finds a first selection.
    void OnCreated() override { companion->ShowPet(false); }
    // Compares the first selected pet with the one on show and does the rest only when they
    // differ. An empty selection changes nothing: the last pet stays visible.
    void OnUpdate() override {
        const ServiceRef<IPetAvatarManager> pets;
        const std::vector<Ref<AvatarDefinition>> &selected = pets->GetModule<SelectionModule>()->Selected();
        if (selected.empty() || selected.front() == chosen)
            return;
        // Stored first, since the lines below read it and the next update compares against it.
        chosen = selected.front();
        companion->SetupPet(*chosen);
        // The companion's widget doesn't fill in the label with the pet's name.
        companionName->SetText(Services::Translation()->Translate(chosen->AvatarName));
        // The suggestion is kept by name, so names are compared. This is worked out at a change of
        // pet, not in every update.
        companion->SetBadgeActive(pets->GetModule<PetLevelSuggestionModule>()->MostRecentSuggested == chosen->Name());
        companion->ShowPet(true);
    }

    Ref<PetSelectorOption> companion;
    Ref<Label> companionName;
    Ref<Norvex::PopupDefinition> popup;
    Ref<AvatarDefinition> chosen;
};

}

DESCRIBED_TYPE(SamplePets, "Tarrowby.SamplePets")
DESCRIBED_TYPE(PetChoiceDemo, "Tarrowby.PetChoiceDemo")

}
