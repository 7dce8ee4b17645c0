/*
 * Shows one airship in a slot, with its texts, a button and one of three states: owned, for sale
 * in the vault, or locked. SetupForAirship clears the slot, stores the definition, fills in the
 * texts and then asks the airship service for the model, which comes through a callback. The
 * button stays disabled until that model has come. While the airship is for sale, the slot listens
 * for the end of the vault, and a tick each second renews the time left.
 */
#include "Game/Airships/SelectableAirshipContainer.h"

#include "Game/Airships/AirshipTexts.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultHelper.h"
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static void ShowText(const Ref<Label> &label, const std::string &text) {
    if (label)
        label->SetText(text);
}

void SelectableAirshipContainer::SetupForAirship(const Ref<WendalAirshipDefinition> &definition,
                                                 const ClickHandler &handler) {
    // Has to come before the two assignments, because it also resets the handler and the
    // definition.
    CleanupAirship();
    airshipClickHandler = handler;
    airshipDefinition = definition;
    // Sets isAirshipSelectable, which OnAirshipInstantiated reads, so it runs before the model is
    // requested.
    SetupView();
    if (definition)
        ServiceRef<IAirshipService>()->InstantiateAirship(
            definition->AirshipKey(), Delegate(this, &SelectableAirshipContainer::OnAirshipInstantiated),
            *airshipContainer);
}

void SelectableAirshipContainer::OnAirshipInstantiated(const std::string &key, SceneObject &view) {
    // The container shows another airship by now, so this model is dropped.
    if (!airshipDefinition || airshipDefinition->AirshipKey() != key)
        return Destroy(&view);
    // From here on the slot is responsible for the model, and CleanupAirship destroys it.
    airshipObject = &view;
    view.GetTransform()->SetLocalPosition({});
    // Only a model with a RectTransform can take the container's size; another keeps its own.
    if (auto *rect = dynamic_cast<RectTransform *>(view.GetTransform()))
        rect->SetSize({airshipContainer->Width(), airshipContainer->Height()});
    selectButton->SetInteractable(isAirshipSelectable);
}

// Works out the state and texts again but keeps the model. If there is no definition, SetupView
// empties the slot, and the button ends up disabled.
void SelectableAirshipContainer::RefreshView() {
    SetupView();
    selectButton->SetInteractable(isAirshipSelectable && airshipObject);
}

void SelectableAirshipContainer::CleanupAirship() {
    FollowVault(false);
    // The field is null before Destroy runs, so the old model can't be reached through it any
    // more.
    if (airshipObject)
        Destroy(std::exchange(airshipObject, nullptr).Get());
    airshipDefinition = nullptr;
    airshipClickHandler = {};
    ShowState(false, false, false, false);
    selectButton->SetInteractable(false);
    for (const Ref<Label> &label : {titleText, flavorText, airshipCostText})
        ShowText(label, "");
}

void SelectableAirshipContainer::OnAirshipClicked() {
    // A model is only kept while there is a definition, so the handler gets a definition that
    // isn't null.
    if (airshipObject)
        airshipClickHandler(airshipDefinition.Get());
}

// --- States ---

void SelectableAirshipContainer::SetupView() {
    if (!airshipDefinition)
        return CleanupAirship();
    titleText->SetText(ShownAirships::NameOf(*airshipDefinition));
    const std::string &key = airshipDefinition->AirshipKey();
    const bool isOwned = ServiceRef<IAirshipService>()->DoesUserOwnAirship(key);
    // Ownership comes before the sale: an airship that the player has is shown as owned even while
    // the vault offers it.
    const bool isForSale = !isOwned && ShownAirships::VaultKey() == key;
    // Called for each of the states, so that a refresh after the purchase stops listening and
    // hides the timer.
    FollowVault(isForSale);
    if (isOwned)
        SetupOwned();
    else if (isForSale)
        SetupForSale();
    else
        SetupLocked();
}

void SelectableAirshipContainer::SetupForSale() {
    ShowText(flavorText, Services::Translation()->Translate("airship_sale_limited_time_offer"));
    airshipCostText->SetText(ShownAirships::PriceInVault());
    ShowState(false, true, false, true);
}

void SelectableAirshipContainer::SetupLocked() {
    // With -1 no challenge gives the airship, so its own flavor text is shown instead of a hint at
    // the challenge.
    if (airshipDefinition->ChallengeIndex() == -1) {
        ShowText(flavorText, ShownAirships::FlavorOf(*airshipDefinition));
    } else if (flavorText) {
        // The challenge's title is put into another sentence, so the punctuation at its end is removed.
        flavorText->SetText(Services::Translation()->Translate("quest_available_title"));
        // The last character may take several bytes in UTF-8, as the full-width "！" takes three.
        // In UTF-32 it is one element, so pop_back removes it whole.
        std::u32string title = ToUtf32(flavorText->Text());
        if (!title.empty())
            title.pop_back();
        flavorText->SetText(Services::Translation()->Translate("unlock_description", ToUtf8(title)));
    }
    ShowState(false, false, true, false);
}

void SelectableAirshipContainer::SetupOwned() {
    ShowText(flavorText, ShownAirships::DescriptionOf(*airshipDefinition));
    const bool isCurrent = ServiceRef<IAirshipService>()->UserAirshipKey() == airshipDefinition->AirshipKey();
    // The current airship gets the indicator and can't be selected again; another owned one can.
    ShowState(isCurrent, false, false, !isCurrent);
}

// Only records whether the airship can be selected. The callers set the button, since that also
// depends on the model.
void SelectableAirshipContainer::ShowState(bool isCurrent, bool isNew, bool isLocked, bool canBeSelected) {
    selectedAirshipIndicatorObject->SetActive(isCurrent);
    newAirshipIndicator->SetActive(isNew);
    lockedStateScrim->SetActive(isLocked);
    isAirshipSelectable = canBeSelected;
}

// --- The sale ---

void SelectableAirshipContainer::FollowVault(bool follows) {
    auto *vault = Services::Container().ResolveOpt<IAirshipVaultHelper>();
    if (!vault)
        return;
    const Action ended(this, &SelectableAirshipContainer::AirshipVaultEnded);
    // Removing before adding keeps a single subscription, however often SetupView runs.
    vault->AirshipVaultEnded.Remove(ended);
    if (follows)
        vault->AirshipVaultEnded.Add(ended);
    if (vaultTimerText)
        vaultTimerText->Host()->SetActive(follows);
    // Fills the timer at once instead of showing its old text until the next tick.
    OnSecond();
}

// Turns the offer into a locked airship. SetupLocked needs a definition, and there is one: only a
// slot with an airship for sale listens, and CleanupAirship stops listening before it drops the
// definition.
void SelectableAirshipContainer::AirshipVaultEnded() {
    FollowVault(false);
    SetupLocked();
    selectButton->SetInteractable(false);
}

void SelectableAirshipContainer::OnEnabled() {
    Norvex::SecondTicker::Follow({this, &SelectableAirshipContainer::OnSecond});
}
void SelectableAirshipContainer::OnDisabled() {
    Norvex::SecondTicker::Leave({this, &SelectableAirshipContainer::OnSecond});
}

void SelectableAirshipContainer::OnSecond() {
    const auto *vault = Services::Container().ResolveOpt<IAirshipVaultHelper>();
    // FollowVault switches the label on and off, so its activity also tells whether a sale is
    // being followed.
    if (vault && vaultTimerText && vaultTimerText->Host()->IsActiveInHierarchy())
        vaultTimerText->SetText(Norvex::TimeFormat::SecondsToHumanReadable(vault->TimeLeft()));
}

void SelectableAirshipContainer::Describe(TypeDescription<SelectableAirshipContainer> type) {
    using Self = SelectableAirshipContainer;
    type.Base<Component>()
        .Fields<&Self::titleText, &Self::flavorText, &Self::vaultTimerText, &Self::newAirshipIndicator,
                &Self::airshipCostText, &Self::selectButton, &Self::selectedAirshipIndicatorObject,
                &Self::lockedStateScrim, &Self::airshipContainer>()
        .Methods<&Self::OnAirshipClicked>();
}
DESCRIBED_TYPE(SelectableAirshipContainer, "Tarrowby.SelectableAirshipContainer")

}
