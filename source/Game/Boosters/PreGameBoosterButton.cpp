#include "Game/Boosters/PreGameBoosterButton.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/User.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Tutorials/TutorialComponents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

void PreGameBoosterButton::Setup(const std::string &pgbBoosterName, Sprite *picture, int32_t maxUses) {
    boosterName = pgbBoosterName;
    maximumMultiUseBooster = maxUses;
    boosterImage->SetSprite(picture);
    Host()->SetActive(true);
    SetToggleState(0);
    if (const auto target = GetComponent<Norvex::AbstractTutorialComponent>())
        target->SetSubId(boosterName);

    const bool isLocked = IsBoosterLocked();
    boosterButton->SetInteractable(!isLocked);
    boosterImage->SetEnabled(!isLocked);
    lockedIcon->SetActive(isLocked);
    if (!isLocked)
        return;
    backgroundImage->SetSprite(lockedSprite.Get());
    itemCount->SetActive(false);
    plusObj->SetActive(false);
}

bool PreGameBoosterButton::IsBoosterLocked() const {
    const LevelDefinition *level = Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition();
    return !level || !level->IsBoosterAllowedInLevel(boosterName);
}

int32_t PreGameBoosterButton::GetBoosterQuantity() const {
    const User &user = *Norvex::ServiceRef<User>();
    const IBooster *booster = user.GetComponent<Inventory>()->Boosters()[boosterName];
    return booster ? booster->Quantity() : 0;
}

void PreGameBoosterButton::OnClicked() {
    const int32_t owned = GetBoosterQuantity();
    if (owned < 1) {
        RequestStoreOpen event;
        event.EntryPoint = boosterName;
        Services::Event()->Dispatch(event);
        onNoneLeft.Invoke();
    } else {
        const int32_t next = selectedTotal + 1;
        SetToggleState(next > std::min(owned, maximumMultiUseBooster) ? 0 : next);
    }
    PreGameBoosterSelected selected;
    selected.BoosterId = boosterName;
    Services::Event()->Dispatch(selected);
}

void PreGameBoosterButton::SetToggleState(int32_t numSelected) {
    selectedTotal = numSelected;
    const bool isSelected = numSelected > 0;
    const bool isMultiUse = maximumMultiUseBooster > 1;
    const int32_t owned = GetBoosterQuantity();
    backgroundImage->SetSprite((isSelected ? selectedSprite : defaultSprite).Get());
    plusObj->SetActive(!isSelected && owned < 1);
    itemCount->SetActive(!isSelected && owned > 0);
    itemCountText->SetText(std::to_string(owned));
    multiuseBar->SetActive(isSelected && isMultiUse);
    multiUseNumber->SetText(std::to_string(numSelected));
    checkMark->SetActive(isSelected && !isMultiUse);
    Norvex::ServiceRef<User>()->GetComponent<SelectedBoosters>()->SetCount(boosterName, numSelected);
}

void PreGameBoosterButton::Describe(TypeDescription<PreGameBoosterButton> type) {
    type.Base<Component>()
        .Field<&PreGameBoosterButton::boosterButton>("boosterButton")
        .Field<&PreGameBoosterButton::backgroundImage>("backgroundImage")
        .Field<&PreGameBoosterButton::defaultSprite>("defaultSprite")
        .Field<&PreGameBoosterButton::selectedSprite>("selectedSprite")
        .Field<&PreGameBoosterButton::lockedSprite>("lockedSprite")
        .Field<&PreGameBoosterButton::boosterImage>("boosterImage")
        .Field<&PreGameBoosterButton::lockedIcon>("lockedIcon")
        .Field<&PreGameBoosterButton::itemCount>("itemCount")
        .Field<&PreGameBoosterButton::itemCountText>("itemCountText")
        .Field<&PreGameBoosterButton::plusObj>("plusObj")
        .Field<&PreGameBoosterButton::multiuseBar>("multiuseBar")
        .Field<&PreGameBoosterButton::multiUseNumber>("multiUseNumber")
        .Field<&PreGameBoosterButton::checkMark>("checkMark")
        .Field<&PreGameBoosterButton::onNoneLeft>("onNoneLeft")
        .Method<&PreGameBoosterButton::OnClicked>("OnClicked");
}
DESCRIBED_TYPE(PreGameBoosterButton, "Tarrowby.UI.Components.PreGameBoosterButton")

}
