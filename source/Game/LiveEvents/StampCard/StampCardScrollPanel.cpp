/*
 * Runs the panel that shows a stamp card: hearts, a list of spots, the grand prize beside the
 * list, and the time left. Activate draws the card from the model, in its look before the newest
 * stamp if that stamp is still to be animated. The stamp's animation then leads to
 * OnMarkSlotCompleted, which marks the spot, claims its reward and turns on the next spot after a
 * delay. A lost last heart or an expired timer leads to CheckIfEndCurrentStampGame. Stop makes up
 * for a claim or an end check that an interrupted animation still owed.
 */
#include "Game/LiveEvents/StampCard/StampCardScrollPanel.h"

#include "Game/Events/ListEvents.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemConstants.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"
#include "Game/LiveEvents/StampCard/StampCardEventPopups.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Engine/Haptics/VibrationService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using Names = StampCardEventGemConstants;

// --- The screen on which the card is shown ---

void StampCardPanelBindableManager::BindCustomContextToObject(BindableObject &object) {
    // The panel needs its location, since the stamp is animated only in the win celebration and
    // the losing animation is played only before a level.
    if (auto *binder = dynamic_cast<IBindableObjectLocationBinder *>(&object))
        binder->BindLocation(Location());
}

// --- The frame of the list ---

float StampCardContainerResizer::GetOffsets(int32_t childCount) const {
    // The list leaves out the grand prize, so one child means a card of two slots. The default
    // serves four children or more.
    switch (childCount) {
    case 1:
        return TwoSlotsOffsets;
    case 2:
        return ThreeSlotsOffsets;
    case 3:
        return FourSlotsOffSets;
    default:
        return FiveSloatsOffsets;
    }
}

void StampCardContainerResizer::UpdateSize(int32_t childCount) const {
    // A card with nothing but the grand prize has no list to frame.
    if (childCount == 0)
        return;
    RectTransform &frame = *outerContainer;
    // With both anchors at the middle, the width of the size delta is the frame's full width. The
    // vertical values are kept.
    frame.SetAnchorMin({0.5f, frame.AnchorMin().y});
    frame.SetAnchorMax({0.5f, frame.AnchorMax().y});
    frame.SetPivot({0.5f, frame.Pivot().y});
    // If elementWidth is 100 and maxVisibleItems is 4, a list of 6 spots gets 4 * 100 plus
    // FiveSloatsOffsets, and the rest is reached by scrolling.
    frame.SetSizeDelta(
        {elementWidth * float(std::min(childCount, maxVisibleItems)) + GetOffsets(childCount), frame.SizeDelta().y});
    frame.SetAnchoredPosition({0, frame.AnchoredPosition().y});
}

// --- The panel ---

void StampCardScrollPanel::OnCreated() {
    AbstractModelBindableObject::OnCreated();
    timerColor = timerBg->Color();
}

void StampCardScrollPanel::Activate() {
    if (!Model)
        return AbstractModelBindableObject::Activate();
    // One less than the number of spots, because the grand prize has its own image outside the
    // list.
    resizer->UpdateSize(Model->StampSpotCount() - 1);
    AbstractModelBindableObject::Activate();
    // This and the next three calls draw the card. Those that show spots read
    // CanPlayStampAnimation, so they must run before TryPlayStampAnimation clears it.
    UpdateLives();
    RefreshTasksPanel();
    UpdateGrandPriceSlotSprite();
    SetupTextField();
    // Comes before UpdateTimeRemaining, which leaves the ticker again if the time is already up.
    SecondTicker::Follow({this, &StampCardScrollPanel::UpdateTimeRemaining});
    // Resets the colour, since the panel may show another card than the last time.
    timerBg->SetColor(timerColor);
    // Comes after the colour is reset, as it may paint the background red at once.
    UpdateTimeRemaining();
    if (bindableLocation == BindableObjectLocation::PRE_LEVEL_STAMP_CARD)
        infoButton->Host()->SetActive(true);
    TryPlayStampAnimation();
    TellThatItShows();
    handlers.Add<LastScrollObjectStatusEvent>(this, &StampCardScrollPanel::OnLastScrollObjectStatus);
    Model->ShouldShowProgress = false;
}

void StampCardScrollPanel::Deactivate() {
    AbstractModelBindableObject::Deactivate();
    Stop();
}
void StampCardScrollPanel::OnDestroyed() { Stop(); }

void StampCardScrollPanel::Stop() {
    SecondTicker::Leave({this, &StampCardScrollPanel::UpdateTimeRemaining});
    scrolling.Stop();
    turningOn.Stop();
    if (slots)
        slots->Container().Cleanup(false, true);
    handlers.Remove();
    // Still set if the panel goes away before the stamp has landed. The reward is then claimed
    // here, unseen. Since the value is taken out, a second Stop, as from OnDestroyed after
    // Deactivate, claims nothing.
    if (std::exchange(stampingSlot, {}) && Model)
        ClaimStampedSpot(false);
    // Makes the end check for a breaking heart that hasn't led to one.
    if (std::exchange(terminationAnimationEventSkipped, false) && Model)
        Model->CheckIfEndCurrentStampCardGame();
}

void StampCardScrollPanel::TellThatItShows() const {
    AppItemShowedEvent event;
    event.itemID = Name();
    event.category = NameOf(bindableLocation) + "_Banner";
    event.state = NameOf(Model->GemUserEvent()->State);
    Services::Event()->Dispatch(event);
}

void StampCardScrollPanel::OnLastScrollObjectStatus(const LastScrollObjectStatusEvent &event) {
    // The shadow hints at more spots while the last one is out of view.
    shadowImage->Host()->SetActive(!event.IsVisible);
}

void StampCardScrollPanel::ShowInfoScreen() {
    if (!Model)
        return;
    const auto config = std::make_shared<StampCardEventInfoPopupConfig>();
    config->ID = Model->Id();
    Services::Popup()->DisplayImmediate(config);
}

// --- Contents of the card ---

void StampCardScrollPanel::UpdateLives() {
    // Hearts below this index are whole and the rest are broken. With 3 hearts and 1 left, heart 0
    // is whole, heart 1 is the one just lost, and heart 2 was already broken. The lower limit of 0
    // keeps the index valid.
    const int32_t heartsLeft = std::max(Model->CurrentHeartsLeft(), 0);
    // A card can't show more hearts than the panel has views for.
    const int32_t count = std::min(Model->HeartCount(), int32_t(hearts.size()));
    for (int32_t i = 0; i < int32_t(hearts.size()); ++i) {
        StampCardEventLife &heart = *hearts[size_t(i)];
        heart.Host()->SetActive(i < count);
        if (i >= count)
            continue;
        // The flag is taken only when the loop reaches the heart just lost, so the other hearts
        // don't use it up, and the break plays once.
        if (i != heartsLeft || !std::exchange(Model->CanPlayHeartBreakingAnimation, false)) {
            heart.PlayIdleAnimation(i >= heartsLeft);
            continue;
        }
        // Set for whichever heart breaks, so that Stop can still make the end check.
        terminationAnimationEventSkipped = true;
        // Heart 0 breaks when no heart is left, so only its clip reports back to end the game.
        heart.PlayBreakingAnimation(
            i == 0 ? Delegate<void(bool)>(this, &StampCardScrollPanel::CheckIfEndCurrentStampGame) : nullptr);
    }
}

void StampCardScrollPanel::RefreshTasksPanel() {
    const int32_t wins = Model->CurrentWinCount();
    const int32_t spots = Model->StampSpotCount();
    // Until the stamp has landed, the spot that it stamps still counts as the current one.
    const bool isStamping = Model->CanPlayStampAnimation;
    // With 5 spots and 2 wins, spot 3 is current. If the second stamp is still to be animated, it
    // is spot 2, and only spot 1 is completed.
    const int32_t current = wins + (isStamping ? 0 : 1);
    std::vector<ListItem> items;
    // Stops before the last spot, which is the grand prize. A card of 5 spots gives 4 items.
    for (int32_t spot = 1; spot < spots; ++spot) {
        const auto item = std::make_shared<StampCardEventScrollObjectData>(
            spot % 2 == 0 ? ScrollObjectTypeEnum::StampCardSlotUpper : ScrollObjectTypeEnum::StampCardSlotLower);
        item->Index = spot;
        if (const RewardModel *reward = Model->GetReward(spot))
            item->Reward = *reward;
        item->Completed = isStamping ? spot < wins : spot <= wins;
        item->Current = spot == current;
        item->IsLast = spot + 1 == spots;
        item->IsFirst = spot == 1;
        items.push_back(item);
    }
    // Read before the items are moved away.
    const bool isEmpty = items.empty();
    slots->Update(std::move(items));
    // List positions count from 0, so current - 2 is the spot before the current one, which stays
    // in view. For current 3 of 5 spots this is position 1, or spot 2. The upper limit is the last
    // item, and is not negative because a filled list means at least 2 spots.
    if (!isEmpty)
        slots->Controller().SnapToIndex(slots->Container(), std::clamp(current - 2, 0, spots - 2), true, true);
}

void StampCardScrollPanel::SetGrandPriceSprite(size_t index) {
    grandPriceImage->SetSprite(grandPriceSprite.at(index).Get());
}

void StampCardScrollPanel::UpdateGrandPriceSlotSprite() {
    // The grand prize follows the same rule as the list: with 5 spots and 4 wins it is the current
    // spot, and with 5 wins it stays so until the stamp lands.
    const int32_t current = Model->CurrentWinCount() + (Model->CanPlayStampAnimation ? 0 : 1);
    SetGrandPriceSprite(current == Model->StampSpotCount() ? CURRENT_SLOT_SPRITE_INDEX : FUTURE_SLOT_SPRITE_INDEX);
}

void StampCardScrollPanel::SetupTextField() {
    const int32_t spots = Model->StampSpotCount();
    grandPrice->SetText(ToText(Model->GrandPrice()));
    // OnMarkSlotCompleted hides the number on a full card, so it must be shown again for the next
    // one.
    grandPriceSpotIndex->Host()->SetActive(true);
    grandPriceSpotIndex->SetText(ToText(spots));
    grandPriceNumber.Mark(*grandPriceSpotIndex, currentSlotFontMaterial.Get(),
                          Model->CurrentWinCount() == (Model->CanPlayStampAnimation ? spots : spots - 1));
}

StampCardEventScrollObject *StampCardScrollPanel::Slot(int32_t listPosition) const {
    // Takes a position from 0, not a spot number. The result is null if the list has no active
    // view there, so callers must check it.
    return dynamic_cast<StampCardEventScrollObject *>(slots->Container().GetActiveScrollObject(listPosition));
}

// --- The new stamp ---

void StampCardScrollPanel::TryPlayStampAnimation() {
    // The location is tested first, so a panel elsewhere leaves the flag for the win celebration.
    if (bindableLocation != BindableObjectLocation::WIN_CELEBRATION_STAMPCARD ||
        !std::exchange(Model->CanPlayStampAnimation, false))
        return;
    // The position of the newest stamp in the list: 3 wins give position 2, which is spot 3. It
    // stays set until the stamp lands or Stop runs.
    stampingSlot = Model->CurrentWinCount() - 1;
    MoveStampTo(*stampingSlot);
    animator->SetTrigger(Names::STAMP_TRIGGER);
}

void StampCardScrollPanel::MoveStampTo(int32_t listPosition) {
    // The position after the last list item stands for the grand prize: with 5 spots and 5 wins,
    // position 4 leads to its image.
    if (listPosition + 1 >= Model->StampSpotCount())
        return stampObjRec->SetPosition(grandPriceImage->GetTransform()->Position());
    const auto &container = slots->Container();
    // The offset to the middle of the spot, which differs for upper and lower spots.
    const Vector3 below(0, listPosition % 2 != 0 ? -80.f : -110.f, 0);
    stampObjRec->SetPosition(
        container.GetWorldPositionFor(container.GetLocalPositionForIndex(listPosition, true) + below));
}

void StampCardScrollPanel::OnMarkSlotCompleted() {
    // Taken out at once, so that Stop doesn't claim the same spot again.
    const std::optional<int32_t> stamped = std::exchange(stampingSlot, {});
    if (!Model || !stamped)
        return;
    if (Model->CurrentWinCount() >= Model->StampSpotCount()) {
        // The grand prize is paid later, on the way to the map.
        SetGrandPriceSprite(STAMPED_SLOT_SPRITE_INDEX);
        grandPriceSpotIndex->Host()->SetActive(false);
        return;
    }
    if (StampCardEventScrollObject *slot = Slot(*stamped))
        slot->MarkCompleted();
    // Null if the stamped spot was the last in the list.
    if (StampCardEventScrollObject *next = Slot(*stamped + 1))
        next->MarkPreviousCompleted();
    // Kept in turningOn, so that Stop can cancel it.
    turningOn = Services::Async()->AfterDelay(0.5f, Action(this, &StampCardScrollPanel::TurnOnCurrentSlot));
    ClaimStampedSpot(true);
}

// Pays the reward of the stamped spot. If the player doesn't see the spot, the usual reward flow shows the reward.
void StampCardScrollPanel::ClaimStampedSpot(bool isSeen) {
    // The number of wins is also the number of the newest stamped spot. A full card is left out,
    // as the grand prize isn't claimed here.
    const int32_t wins = Model->CurrentWinCount();
    if (wins >= Model->StampSpotCount() || !Model->GetReward(wins))
        return;
    Model->ClaimReward(wins, {this, [this, wins, isSeen] {
                                  // Looked up when the claim calls back, since the list's views
                                  // may have changed by then. Spot number wins is at position wins
                                  // - 1.
                                  StampCardEventScrollObject *const slot = isSeen ? Slot(wins - 1) : nullptr;
                                  if (!slot)
                                      return;
                                  slot->TryPlayMinorRewardAnimation();
                                  // The spot shows the reward itself, so it is taken off the usual
                                  // flow, which would show it a second time.
                                  if (const ServiceRef<IRewardFlowManager> rewards; rewards)
                                      rewards->RemoveRewards(*Model->RewardSource());
                              }});
}

void StampCardScrollPanel::TurnOnCurrentSlot() {
    if (!Model)
        return;
    const int32_t wins = Model->CurrentWinCount();
    // With 5 spots and 4 wins the grand prize is next, which isn't in the list, so only its sprite
    // and number change.
    if (wins >= Model->StampSpotCount() - 1) {
        SetGrandPriceSprite(CURRENT_SLOT_SPRITE_INDEX);
        return SetupTextField();
    }
    // With 2 wins, position 2 is spot 3, the next to be stamped. The list scrolls to position 1,
    // the same place to which RefreshTasksPanel would snap.
    if (StampCardEventScrollObject *slot = Slot(wins))
        slot->TurnCurrent();
    scrolling.Stop();
    scrolling =
        StartRoutine(slots->Controller().ScrollToIndex(&slots->Container(), std::max(wins - 1, 0), true, true, 0.5f));
}

void StampCardScrollPanel::PlayPeekVibration() const {
    ServiceRef<VibrationService>()->Play(peekVibrationDefinition.Get());
}

// --- Time left and end ---

void StampCardScrollPanel::UpdateTimeRemaining() {
    // Without a model there is no time to show, so the panel stops following the ticker.
    if (!Model)
        return SecondTicker::Leave({this, &StampCardScrollPanel::UpdateTimeRemaining});
    const int64_t left = Model->TimeLeft();
    timeLeft->SetText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(left));
    if (left <= FIFTEEN_MINUTES)
        timerBg->SetColor(Color(1, 0, 0, 1));
    // CheckIfEndCurrentStampGame leaves the ticker, so the end isn't triggered again every second.
    if (left < 1)
        CheckIfEndCurrentStampGame(true);
}

void StampCardScrollPanel::CheckIfEndCurrentStampGame(bool isTimeUp) {
    // The check is being made now, so Stop needn't repeat it.
    terminationAnimationEventSkipped = false;
    SecondTicker::Leave({this, &StampCardScrollPanel::UpdateTimeRemaining});
    if (bindableLocation != BindableObjectLocation::PRE_LEVEL_STAMP_CARD || !Model)
        return;
    // The trigger depends on the model's number of spots, so it is chosen before the model is
    // asked to end the game.
    animator->SetTrigger(GetScrollAnimationTrigger(isTimeUp));
    Model->CheckIfEndCurrentStampCardGame();
}

std::string StampCardScrollPanel::GetScrollAnimationTrigger(bool isTimeUp) const {
    std::string trigger(isTimeUp ? Names::LOSE_TIME_UP_TRIGGER : Names::LOSE_TRIGGER);
    const int32_t spots = Model->StampSpotCount();
    // Small cards have their own animations, as their frames are narrower: 3 spots add "3Slots" to
    // the trigger, while 5 spots use it as it is. The animator needs a trigger for each of these
    // names.
    return spots >= 2 && spots <= 4 ? trigger + ToText(spots) + "Slots" : trigger;
}

// --- Descriptions ---

void StampCardPanelBindableManager::Describe(TypeDescription<StampCardPanelBindableManager> type) {
    type.Base<ModelBindableObjectManager>();
}
void StampCardContainerResizer::Describe(TypeDescription<StampCardContainerResizer> type) {
    using Self = StampCardContainerResizer;
    type.Base<Component>()
        .Fields<&Self::outerContainer, &Self::elementWidth, &Self::maxVisibleItems, &Self::TwoSlotsOffsets,
                &Self::ThreeSlotsOffsets, &Self::FourSlotsOffSets, &Self::FiveSloatsOffsets>();
}
void StampCardScrollPanel::Describe(TypeDescription<StampCardScrollPanel> type) {
    using Self = StampCardScrollPanel;
    type.Base<AbstractModelBindableObject<>>()
        .Fields<&Self::slots, &Self::hearts, &Self::grandPrice, &Self::grandPriceSpotIndex, &Self::grandPriceImage,
                &Self::grandPriceSprite, &Self::timeLeft, &Self::timerBg, &Self::animator, &Self::stampObjRec,
                &Self::infoButton, &Self::currentSlotFontMaterial, &Self::resizer, &Self::shadowImage,
                &Self::peekVibrationDefinition>()
        .Methods<&Self::ShowInfoScreen, &Self::OnMarkSlotCompleted, &Self::PlayPeekVibration>();
}
DESCRIBED_TYPE(StampCardPanelBindableManager, "Tarrowby.StampCardPanelBindableManager")
DESCRIBED_TYPE(StampCardContainerResizer, "Tarrowby.StampCardContainerResizer")
DESCRIBED_TYPE(StampCardScrollPanel, "Tarrowby.StampCardScrollPanel")

}
