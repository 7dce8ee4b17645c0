/*
 * Runs the popups that introduce a pet on the map and in a level. Setup checks or finds the pet,
 * or fills in the text, before Display shows anything. The popup in a level has the longest path:
 * ShowPower hides the power's view beside the board, TweenPowerView flies the popup's own view
 * there, and OnArrival restores the hidden view and moves the tutorial on. Its flag isToArrive
 * makes sure that this happens once for each pet displayed, however the popup ends.
 */
#include "Game/Pets/Popups/PetFtuePopups.h"

#include "Game/Pets/PetModules.h"
#include "Game/Powers/IPowerManagerService.h"

#include "BoardPowers/IPowerManager.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/PowerEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Controls/FillImages.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Engine/UI/Views/View.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

bool HasPet(const Ref<DataAsset> &avatar) {
    if (avatar)
        return true;
    Services::GetLogger<AbstractPopup>().Error("AvatarDefinition is null!");
    return false;
}

// Null both for an empty reference and for an asset that isn't a PetDefinition.
static PetDefinition *PetOf(const Ref<DataAsset> &avatar) { return dynamic_cast<PetDefinition *>(avatar.Get()); }

// AvatarName is a key for translation, not the text that the player reads.
static std::string NameOf(const AvatarDefinition &pet) { return Services::Translation()->Translate(pet.AvatarName); }

// --- On the map ---

bool PetsNewPetMapFtuePopup::Setup() {
    petDefinition = PetOf(Config().AvatarDefinition);
    const ServiceRef<IPetAvatarManager> pets;
    const auto *unlocks = pets ? pets->GetModule<PetUnlockModule>() : nullptr;
    // The configured pet takes precedence. The last unlocked one stands in if the configuration
    // has no asset or one of another type.
    if (!petDefinition && unlocks)
        petDefinition = unlocks->LastUnlockedPet;
    return HasPet(petDefinition);
}

void PetsNewPetMapFtuePopup::Display() {
    BasePopup::Display();
    // Relies on Setup having found a pet, since the definition is used here without a check.
    pet.Show(*petDefinition, m_PetRenderer.Get());
    const std::string name = NameOf(*petDefinition);
    m_BlurbTextElement->SetText(Services::Translation()->Translate(BLURB_TEXT_KEY, name));
    m_ButtonTextElement->SetText(Services::Translation()->Translate(BUTTON_TEXT_KEY, name));
}

void PetsNewPetMapFtuePopup::Close() {
    static constexpr NameHash JUMP = "jump";
    // Jumps only while the popup is open and not yet hiding, so a second call to Close during the
    // hiding doesn't start another jump.
    if (pet.View() && IsOpen() && !Hiding())
        pet.View()->SetTrigger(JUMP);
    BasePopup::Close();
}

void PetsNewPetMapFtuePopup::OnHideComplete() {
    // The pet is cleared only after the popup has hidden, so that its jump can be seen while the
    // popup closes.
    pet.Clear();
    BasePopup::OnHideComplete();
}

bool PetMapFtuePopup::Setup() { return HasPet(Config().AvatarDefinition); }

// --- In a level ---

void PetBoardFtuePopup::OnCreated() {
    BasePopup::OnCreated();
    // Remembers the resting place before any flight. Each flight starts from it, and OnArrival
    // puts the view back there for the next display.
    initialTweenerPos = powerViewTweener->GetTransform()->Position();
}

void PetBoardFtuePopup::OnDestroyed() {
    // Also clears the pet if the popup is destroyed before it has finished hiding.
    ForgetPet();
    BasePopup::OnDestroyed();
}

bool PetBoardFtuePopup::Setup() { return HasPet(Config().Avatar); }

void PetBoardFtuePopup::Display() {
    BasePopup::Display();
    PetDefinition *wanted = PetOf(Config().Avatar);
    // A repeated call for the pet already shown changes nothing. In particular it doesn't set
    // isToArrive again, which would let the tutorial advance a second time.
    if (wanted && currentAvatarDefinition == wanted && pet.IsShown())
        return;
    ForgetPet();
    currentAvatarDefinition = wanted;
    // Set even when there is no usable pet, so that the tutorial still goes on when the popup has
    // hidden.
    isToArrive = true;
    if (!wanted)
        return;
    pet.Show(*wanted, petRenderer.Get());
    objectiveIcon->SetSprite(wanted->uiObjectiveThumbNail.Get());
    ShowPower();
}

void PetBoardFtuePopup::ShowPower() {
    const ServiceRef<IPowerManagerService> service;
    const BoardPowers::IPowerManager *powers = service ? service->Manager() : nullptr;
    if (!powers)
        return;
    // Only the first active power of the pet's group is used. If none matches, petPowerMainView
    // isn't set here, and the bar keeps its fill.
    for (const BoardPowers::IActionablePower *power : powers->ActivePowers()) {
        if (!power->IsGroup(*petPowerGroupId))
            continue;
        if (const auto *charging = power->Modules().GetModule<BoardPowers::ChargingModule>())
            progressBar->SetFillAmount(charging->Progress());
        // The view may be null, in which case TweenPowerView skips the flight and goes straight to
        // OnArrival.
        petPowerMainView = power->GetActiveView(*petPowerMainViewId);
        petViewCanvasGroup->SetAlpha(1);
        // The power's view beside the board is hidden, because the popup shows one of its own.
        if (petPowerMainView)
            petPowerMainView->Hide();
        return;
    }
}

void PetBoardFtuePopup::TweenPowerView() {
    if (!petPowerMainView)
        return OnArrival();
    powerViewTweener->Activate(*powerViewTweener, initialTweenerPos, petPowerMainView->GetTransform()->Position(),
                               {.onComplete = Action(this, [this] { OnArrival(); })});
}

void PetBoardFtuePopup::OnArrival() {
    // Several paths lead here: the end of the flight, a missing view, and OnHideComplete. The
    // first one clears the flag and does the work, and later ones return. So when Close below
    // leads to OnHideComplete, the next tutorial step isn't sent again.
    if (!std::exchange(isToArrive, false))
        return;
    // Swaps the popup's own view for the one beside the board, which reverses what ShowPower did.
    petViewCanvasGroup->SetAlpha(0);
    if (petPowerMainView)
        petPowerMainView->Show();
    petPowerMainView = nullptr;
    powerViewTweener->GetTransform()->SetPosition(initialTweenerPos);
    Services::Event()->Dispatch<NextTutorialStep>();
    // When OnHideComplete has led here the popup has already hidden, so it must not be closed
    // again.
    if (IsOpen() && !Hiding())
        Close();
}

void PetBoardFtuePopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    // If the popup closes before the pet has flown to its place, the tutorial goes on from here.
    OnArrival();
    // Comes after OnArrival and resets currentAvatarDefinition, so that the next Display sets
    // everything up anew, even for the same pet.
    ForgetPet();
}

void PetBoardFtuePopup::ForgetPet() {
    pet.Clear();
    currentAvatarDefinition = nullptr;
}

bool PetChargedFtuePopup::Setup() {
    // Any AvatarDefinition will do here, not just a PetDefinition, because only the name is
    // needed.
    const auto *avatar = dynamic_cast<AvatarDefinition *>(Config().Avatar.Get());
    if (text && !stringKey.empty() && avatar)
        text->SetText(Services::Translation()->Translate(stringKey, NameOf(*avatar)));
    // The popup opens even if the text couldn't be filled in. The label then keeps the text it
    // has.
    return true;
}

void PetChargedFtuePopup::BindComponents() {
    // The subscription lasts from BindComponents to UnbindComponents, so a power used outside that
    // time doesn't call Close.
    handlers.Add<BoardPowers::PowerActivatedEvent>(this, &PetChargedFtuePopup::OnPowerActivated);
    BasePopup::BindComponents();
}

void PetChargedFtuePopup::UnbindComponents() {
    handlers.Remove();
    BasePopup::UnbindComponents();
}

// --- Descriptions ---

void PetsNewPetMapFtuePopup::Describe(TypeDescription<PetsNewPetMapFtuePopup> type) {
    type.Base<BasePopup<PetMapFtuePopupConfig>>()
        .Fields<&PetsNewPetMapFtuePopup::m_BlurbTextElement, &PetsNewPetMapFtuePopup::m_ButtonTextElement,
                &PetsNewPetMapFtuePopup::m_PetRenderer>();
}
void PetMapFtuePopup::Describe(TypeDescription<PetMapFtuePopup> type) { type.Base<BasePopup<PetMapFtuePopupConfig>>(); }
void PetBoardFtuePopup::Describe(TypeDescription<PetBoardFtuePopup> type) {
    using Self = PetBoardFtuePopup;
    type.Base<BasePopup<PetBoardFtuePopupConfig>>()
        .Fields<&Self::petViewCanvasGroup, &Self::petRenderer, &Self::progressBar, &Self::objectiveIcon,
                &Self::powerViewTweener, &Self::petPowerMainViewId, &Self::petPowerGroupId>()
        .Methods<&Self::TweenPowerView>();
}
void PetChargedFtuePopup::Describe(TypeDescription<PetChargedFtuePopup> type) {
    type.Base<BasePopup<PetChargedFtuePopupConfig>>()
        .Fields<&PetChargedFtuePopup::text, &PetChargedFtuePopup::stringKey>();
}
DESCRIBED_TYPE(PetsNewPetMapFtuePopup, "Tarrowby.PetsNewPetMapFtuePopup")
DESCRIBED_TYPE(PetMapFtuePopup, "Tarrowby.PetMapFtuePopup")
DESCRIBED_TYPE(PetBoardFtuePopup, "Tarrowby.PetBoardFtuePopup")
DESCRIBED_TYPE(PetChargedFtuePopup, "Tarrowby.PetChargedFtuePopup")

}
