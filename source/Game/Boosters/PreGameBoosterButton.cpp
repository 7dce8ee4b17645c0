/*
 * Lets the player choose how many of one booster to take into a level, and shows whether it is
 * owned, unlimited for a time, suggested or locked. Setup binds the button to a booster and calls
 * Refresh, which derives everything from the level, the wallet and the stored selection. Clicks,
 * purchases and refreshes all end in SetToggleState, which updates the controls and stores the
 * choice. The number on display includes the unlimited booster, while SelectedBoosters holds only
 * the owned ones. A ticker keeps the time left up to date and refreshes the button when that time
 * is over.
 */
#include "Game/Boosters/PreGameBoosterButton.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/SpriteDictionaries.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/User.h"
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/UI/Tutorials/TutorialComponents.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

namespace {

constexpr std::string_view clickCdPrefix = "PreLevel_Ui_Booster_";
constexpr std::pair<std::string_view, std::string_view> boosterClickCdOverrides[] = {
    {"RainbowCakeBooster", "RainbowCake"},
    {"PlusFiveMovesBooster", "PlusFiveMoves"},
    {"BombBreakerBooster", "BombBreaker"},
};

// Gives null when there is no user, so callers must check the result before they use it.
const IBooster *BoosterInWallet(std::string_view name) {
    const ServiceRef<User> user;
    return user ? user->GetComponent<Inventory>()->Boosters()[name] : nullptr;
}

}

void PreGameBoosterButton::OnCreated() {
    boosterButton = GetComponent<Button>();
    boosterButtonStateController = GetComponent<ButtonStateController>();
    // Kept so that Refresh can put the button back into its original pose, whatever has scaled or
    // turned it since.
    originalScale = GetTransform()->LocalScale();
    originalRotation = GetTransform()->LocalRotation();
    Services::Event()->AddEventHandler<PurchaseBoosterFromPopup>(this,
                                                                 &PreGameBoosterButton::OnPurchaseBoosterFromPopup);
}

// --- Setup and refresh ---

void PreGameBoosterButton::Setup(const std::string &pgbBoosterName, const BoosterSpriteDictionary &spriteDictionary,
                                 int32_t maxUses, bool willPlayShowAnimation) {
    Host()->SetActive(true);
    boosterName = pgbBoosterName;
    maximumMultiUseBooster = maxUses;
    if (const BoosterSpritePair *picture = spriteDictionary.TryGetValue(boosterName))
        boosterImage->SetSprite(picture->Sprite());
    // Both ribbons are hidden because Refresh later touches only the one that suits the new
    // booster; the other could still be showing from the previous one.
    for (const Ref<SceneObject> &ribbon : {unlimitedTimeRibbonObjTop, unlimitedTimeRibbonObjBottom})
        ribbon->SetActive(false);
    for (const Ref<Image> &tag : {saleTagImageTop, saleTagImageBottom}) {
        if (tag)
            tag->SetEnabled(false);
    }
    tutorialComponent->SetSubId(boosterName);
    // Must come before Refresh, which reads the stored count and would otherwise take up an old
    // selection. An unlimited booster is still selected by Refresh: 0 owned plus 1 unlimited gives
    // 1.
    StoreSelection(0);
    Refresh();
    if (willPlayShowAnimation)
        suggestAnimator->SetTrigger("Hide");
}

void PreGameBoosterButton::Disable() {
    Host()->SetActive(false);
    tutorialComponent->SetSubId("Inactive");
}

void PreGameBoosterButton::PlayShowAnimation() const { suggestAnimator->SetTrigger("Show"); }

void PreGameBoosterButton::Refresh() {
    GetTransform()->SetLocalScale(originalScale);
    GetTransform()->SetLocalRotation(originalRotation);
    saleTag.Follow(SaleTagImage(), boosterName);
    if (IsBoosterLocked())
        return SetStateAsLocked();
    ShowLock(false);
    const IBooster *booster = BoosterInWallet(boosterName);
    // Must come before the banner and the selection, because both depend on seenUnlimited, which
    // is set here. If the time runs out right at this point, HandleOnSecond calls Refresh again
    // and the flag becomes false, so the lines below read the flag and not the earlier answer.
    RunTimer(booster && booster->IsTimeModifierActive());
    UnlimitedBoosterTimerBanner().SetActive(seenUnlimited);
    // With 2 owned boosters chosen, 1 unlimited and a maximum of 3, this selects 3. With a maximum
    // of 2 it selects 2, and the stored count drops to 1.
    SetToggleState(std::min(ChosenOfOwned() + GetUnlimitedBoosterQuantity(), maximumMultiUseBooster));
}

// Leaves the count in SelectedBoosters alone, so a later Refresh can restore the selection from
// it.
void PreGameBoosterButton::ResetUiState() {
    shouldSuggest = false;
    selectedTotal = 0;
    ShowLock(false);
}

void PreGameBoosterButton::Cleanup() {
    RunTimer(false);
    ShowLock(false);
}

// --- Owned and unlimited boosters ---

int32_t PreGameBoosterButton::GetBoosterQuantity() const {
    const IBooster *booster = BoosterInWallet(boosterName);
    return booster ? booster->Quantity() : 0;
}

// An unlimited booster counts as one, however long it lasts. It must be active now and also have
// been seen by RunTimer, so one that starts between two refreshes doesn't change the count until
// the next Refresh.
int32_t PreGameBoosterButton::GetUnlimitedBoosterQuantity() const {
    const IBooster *booster = BoosterInWallet(boosterName);
    return seenUnlimited && booster && booster->IsTimeModifierActive() ? 1 : 0;
}

SceneObject &PreGameBoosterButton::UnlimitedBoosterTimerBanner() const {
    return IsMultiUse() ? *unlimitedTimeRibbonObjTop : *unlimitedTimeRibbonObjBottom;
}

void PreGameBoosterButton::RunTimer(bool runs) {
    seenUnlimited = runs;
    Norvex::SecondTicker::Follow({this, &PreGameBoosterButton::HandleOnSecond}, runs);
    // Fills in the time at once; otherwise the label would keep its old text until the next tick.
    if (runs)
        HandleOnSecond();
}

void PreGameBoosterButton::HandleOnSecond() {
    const IBooster *booster = BoosterInWallet(boosterName);
    // Once the time is over, Refresh stops the ticker, hides the banner and takes the unlimited
    // booster out of the selection: 1 unlimited and 1 owned, shown as 2, become 1.
    if (!booster || !booster->IsTimeModifierActive())
        return Refresh();
    // The time left is in seconds and the formatter takes milliseconds: 90 becomes 90000.
    UnlimitedBoosterTimeLeftText().SetText(
        Norvex::TimeFormat::MillisecondsToStandardizedHumanReadable(booster->ModifierTimeLeft() * 1000));
}

// --- Choosing ---

void PreGameBoosterButton::OnClicked() {
    const int32_t total = GetBoosterTotalQuantity();
    const int32_t unlimited = GetUnlimitedBoosterQuantity();
    if (total < 1) {
        RequestStoreOpen event;
        event.EntryPoint = boosterName;
        Services::Event()->Dispatch(event);
    } else if (unlimited < maximumMultiUseBooster) {
        const int32_t next = selectedTotal + 1;
        // Past the limit, the selection wraps round to the unlimited count, which can't be
        // deselected. With a total of 2, a maximum of 3 and nothing unlimited, clicks give 1, 2,
        // 0; with a total of 3 that includes 1 unlimited, they give 2, 3, 1.
        SetToggleState(next > std::min(total, maximumMultiUseBooster) ? unlimited : next);
    } else {
        // The unlimited booster alone fills the maximum, so there is nothing left to switch.
        maxTextAnimation->Play();
    }
    PreGameBoosterSelected selected;
    selected.BoosterId = boosterName;
    Services::Event()->Dispatch(selected);
}

void PreGameBoosterButton::OnPurchaseBoosterFromPopup(PurchaseBoosterFromPopup &event) {
    // Every button receives the event, so each has to compare the name.
    if (event.BoosterName == boosterName)
        SetToggleState(1);
}

void PreGameBoosterButton::SetToggleState(int32_t numSelected) {
    selectedTotal = numSelected;
    const bool isSelected = numSelected > 0;
    const int32_t owned = GetBoosterQuantity();
    backgroundImage->SetSprite((isSelected ? selectedSprite : defaultSprite).Get());
    // Exactly one of four marks is on: the plus for none owned, the item count for some owned,
    // and, once selected, either the bar with the number or the check mark.
    plusObj->SetActive(!isSelected && owned < 1);
    itemCount->SetActive(!isSelected && owned > 0);
    itemCountText->SetText(std::to_string(owned));
    multiuseBar->SetActive(isSelected && IsMultiUse());
    multiUseNumber->SetText(std::to_string(numSelected));
    checkMark->SetActive(isSelected && !IsMultiUse());
    Suggest(shouldSuggest && !isSelected);
    // Stores only the owned part: 3 selected with 1 unlimited stores 2. Refresh adds the unlimited
    // one again, so storing 3 would count it twice. The result can't be negative, as a selection
    // is at least 1 and the unlimited count at most 1.
    StoreSelection(isSelected ? numSelected - GetUnlimitedBoosterQuantity() : 0);
}

int32_t PreGameBoosterButton::ChosenOfOwned() const {
    const ServiceRef<User> user;
    return user ? user->GetComponent<SelectedBoosters>()->GetCount(boosterName) : 0;
}

void PreGameBoosterButton::StoreSelection(int32_t count) const {
    if (const ServiceRef<User> user; user)
        user->GetComponent<SelectedBoosters>()->SetCount(boosterName, count);
}

// --- The suggestion ---

void PreGameBoosterButton::TryToSuggest(const std::string &suggestedName) {
    // Remembered beyond this call, so that SetToggleState can resume the suggestion when the
    // player deselects the booster.
    shouldSuggest = suggestedName == boosterName;
    const bool beckons = shouldSuggest && selectedTotal < 1;
    Suggest(beckons);
    const auto *view = GetComponentInParent<Norvex::CanvasView>();
    // The event is dispatched only for a suggestion that is on an active button in a view being
    // shown; the animation is requested in any case.
    if (!beckons || !IsActive() || !view || !view->IsShowing())
        return;
    BoosterSuggested event;
    event.BoosterId = suggestedName;
    Services::Event()->Dispatch(event);
}

void PreGameBoosterButton::Suggest(bool suggest) {
    Services::Async()->OnNextFrame(Action(this, [this, suggest] {
        // Clears the opposite trigger first, so that one left over from an earlier call can't take
        // effect after this one.
        suggestAnimator->ResetTrigger(suggest ? "Negative" : "Affirmative");
        suggestAnimator->SetTrigger(suggest ? "Affirmative" : "Negative");
    }));
}

// --- The lock ---

bool PreGameBoosterButton::IsBoosterLocked() const {
    const ServiceRef<ILevelDataPayload> payload;
    if (const LevelDefinition *level = payload->GetLevelDefinition())
        return !level->IsBoosterAllowedInLevel(boosterName);
    // The message seems to break off because the log appends the stack trace.
    Services::GetLogger<PreGameBoosterButton>().Error(
        "LevelDataPayload LevelDefinition is null. CurrentLevel is {0}. Seems like reset might be called ",
        payload->CurrentLevel());
    // Without a level the booster counts as locked, so Refresh deselects it and disables the
    // button.
    return true;
}

// Asks the wallet and not the level. A booster that isn't found there counts as unlocked, also
// when there is no user.
bool PreGameBoosterButtonPetToken::IsBoosterLocked() const {
    if (const ServiceRef<User> user; !user) {
        Services::GetLogger<PreGameBoosterButtonPetToken>().Error("Inventory is null.");
    }
    const IBooster *booster = BoosterInWallet(boosterName);
    return booster && booster->IsLocked();
}

void PreGameBoosterButton::SetStateAsLocked() {
    // Deselects the booster: if it was chosen for another level, it would otherwise still be used and paid for.
    SetToggleState(0);
    // These lines must follow SetToggleState, which has just set the default background and
    // switched on the plus or the item count.
    backgroundImage->SetSprite(lockedSprite.Get());
    itemCount->SetActive(false);
    plusObj->SetActive(false);
    ShowLock(true);
}

void PreGameBoosterButton::ShowLock(bool isLocked) const {
    lockedIconImage->SetEnabled(isLocked);
    boosterImage->SetEnabled(!isLocked);
    // Both components are optional; OnCreated may have found neither on this object.
    if (boosterButton)
        boosterButton->SetInteractable(!isLocked);
    if (boosterButtonStateController)
        boosterButtonStateController->SetEnabled(!isLocked);
}

// A booster from the table gets its short name, so PlusFiveMovesBooster gives
// PreLevel_Ui_Booster_PlusFiveMoves. Any other keeps its full name after the prefix.
std::optional<std::string> PreGameBoosterButton::IdOverride() const {
    for (const auto &[name, trackingName] : boosterClickCdOverrides) {
        if (name == boosterName)
            return std::string(clickCdPrefix).append(trackingName);
    }
    return std::string(clickCdPrefix) + boosterName;
}

void PreGameBoosterButton::Describe(TypeDescription<PreGameBoosterButton> type) {
    using Self = PreGameBoosterButton;
    type.Base<Component>()
        .Fields<&Self::backgroundImage, &Self::defaultSprite, &Self::selectedSprite, &Self::lockedSprite,
                &Self::boosterImage, &Self::lockedIconImage, &Self::itemCount, &Self::itemCountText, &Self::plusObj,
                &Self::multiuseBar, &Self::multiUseNumber, &Self::checkMark, &Self::unlimitedTimeRibbonObjTop,
                &Self::unlimitedTimeRibbonObjBottom, &Self::timeLeftTextTop, &Self::timeLeftTextBottom,
                &Self::saleTagImageTop, &Self::saleTagImageBottom, &Self::suggestAnimator, &Self::maxTextAnimation,
                &Self::tutorialComponent>()
        .Methods<&Self::OnClicked>();
}
// Only the rule for the lock differs from the base class, so there are no further fields to
// describe.
void PreGameBoosterButtonPetToken::Describe(TypeDescription<PreGameBoosterButtonPetToken> type) {
    type.Base<PreGameBoosterButton>();
}
DESCRIBED_TYPE(PreGameBoosterButton, "Tarrowby.UI.Components.PreGameBoosterButton")
DESCRIBED_TYPE(PreGameBoosterButtonPetToken, "Tarrowby.UI.Components.PreGameBoosterButtonPetToken")

}
