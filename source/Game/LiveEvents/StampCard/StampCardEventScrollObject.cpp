/*
 * Draws one spot of the stamp card's list. SetupWithData sets the whole look from an item: sprite,
 * number and trails. After a new stamp, the panel changes the live view step by step instead:
 * MarkCompleted on the stamped spot, MarkPreviousCompleted on the next one, and later TurnCurrent,
 * so these must end in the same look that SetupWithData would give.
 */
#include "Game/LiveEvents/StampCard/StampCardEventScrollObject.h"

#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void StampCardSpotNumber::Mark(Label &label, Material *currentSlotFontMaterial, bool isCurrent) {
    if (currentSlotFontMaterial) {
        // Remembered on the first call, before any swap. Taken later, it could be the material of
        // the current spot, and the number would never get its usual look back.
        if (!usualMaterial)
            usualMaterial = label.SharedMaterial();
        label.SetSharedMaterial(isCurrent ? currentSlotFontMaterial : usualMaterial.Get());
    }
    label.SetColor(isCurrent ? currentSlotColor : Color::White);
}

void StampCardEventScrollObject::OnCreated() {
    ScrollObjectV2::OnCreated();
    // Saved before SetTrail or the Mark methods paint the trail white, as this is the colour for
    // the way still ahead.
    trailColor = trail->Color();
}

void StampCardEventScrollObject::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    const auto *data = dynamic_cast<const StampCardEventScrollObjectData *>(item.get());
    if (!data)
        return;
    ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
    slotIndex = itemIndex + 1;
    // Must be set before SetSpotSprite, which chooses between stars and circles by it.
    reward = data->Reward;
    minorRewardFlow->Host()->SetActive(false);
    SetSpotSprite(data->Completed ? SLOT_STAMPED : data->Current ? SLOT_ON : SLOT_OFF);
    SetUpText(*data);
    SetTrail(*data);
}

void StampCardEventScrollObject::SetSpotSprite(SlotStatus status) {
    const auto &sprites = reward ? starSprites : circleSprites;
    // Both lists need a sprite for each of the three statuses, as at() throws for a missing one.
    stampSpot->SetSprite(sprites.at(size_t(status)).Get());
}

void StampCardEventScrollObject::SetUpText(const StampCardEventScrollObjectData &data) {
    slotIndexText->SetText(ToText(slotIndex));
    slotIndexText->Host()->SetActive(!data.Completed);
    number.Mark(*slotIndexText, currentSlotFontMaterial.Get(), data.Current);
}

void StampCardEventScrollObject::SetTrail(const StampCardEventScrollObjectData &data) {
    // The trail ahead is white once this spot is stamped, the left one as soon as the spot is
    // reached. With 2 wins, spot 3 is current: its left trail is white, and its trail to spot 4
    // keeps the usual colour.
    const Color ahead = data.Completed ? Color::White : trailColor;
    trail->SetColor(ahead);
    lastTrail->SetColor(ahead);
    trailLeft->SetColor(data.Completed || data.Current ? Color::White : trailColor);
    trail->Host()->SetActive(!data.IsLast);
    trailLeft->Host()->SetActive(!data.IsFirst);
    lastTrail->Host()->SetActive(data.IsLast);
}

void StampCardEventScrollObject::TurnCurrent() {
    // Leaves the left trail alone, which MarkPreviousCompleted has already painted.
    SetSpotSprite(SLOT_ON);
    number.Mark(*slotIndexText, currentSlotFontMaterial.Get(), true);
}

void StampCardEventScrollObject::MarkPreviousCompleted() { trailLeft->SetColor(Color::White); }

void StampCardEventScrollObject::MarkCompleted() {
    slotIndexText->Host()->SetActive(false);
    trail->SetColor(Color::White);
    lastTrail->SetColor(Color::White);
    SetSpotSprite(SLOT_STAMPED);
}

void StampCardEventScrollObject::TryPlayMinorRewardAnimation() {
    if (!reward)
        return;
    minorRewardFlow->Host()->SetActive(true);
    minorRewardFlow->ResetImmediate();
    minorRewardFlow->UpdateViewData(*reward);
    minorRewardFlow->Display();
    minorRewardFlow->PlayRewardAnimation({});
}

void StampCardEventScrollObject::Describe(TypeDescription<StampCardEventScrollObject> type) {
    using Self = StampCardEventScrollObject;
    type.Base<ScrollObjectV2>()
        .Fields<&Self::circleSprites, &Self::starSprites, &Self::slotIndexText, &Self::trail, &Self::trailLeft,
                &Self::lastTrail, &Self::stampSpot, &Self::minorRewardFlow, &Self::currentSlotFontMaterial>();
}
DESCRIBED_TYPE(StampCardEventScrollObject, "Tarrowby.StampCardEventScrollObject")

}
