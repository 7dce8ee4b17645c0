/*
 * Switches the look of a reward row between its states by changing sprites, materials and the
 * visibility of its parts. Reset gives the base look, on which SetState and SetGrandPrize build.
 * The methods are const because they change the objects that the fields refer to, not the fields
 * themselves.
 */
#include "Game/EventKit/Popups/RewardTrackerRowLook.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

static constexpr std::string_view GRAND_PRIZE_KEY = "reward_track_grand_prize";

// Shows or hides a part and skips a null one, so rows can do without it. A component is switched
// through its host object; if constexpr compiles only the branch that fits T.
template <typename T>
static void Switch(const Ref<T> &part, bool on) {
    if (!part)
        return;
    if constexpr (std::is_same_v<T, SceneObject>)
        part->SetActive(on);
    else
        part->Host()->SetActive(on);
}

// Undoes what each state and the grand prize may have changed, so a reused row starts clean. The
// number itself stays until SetNumber.
void RewardTrackerRowLook::Reset() const {
    pipImage->SetSprite(unearnedPipSprite.Get());
    numberText->SetSharedMaterial(unearnedTextMaterial.Get());
    Switch(checkmark, false);
    Switch(locked, false);
    for (const Ref<SceneObject> &effect : VfxObjects)
        Switch(effect, false);
    SetGrandPrize(false);
}

void RewardTrackerRowLook::SetNumber(int32_t number) const { numberText->SetText(ToText(number)); }

// Only adds to the look and takes nothing back: going from Current to Earned without Reset would
// leave the effects on. Current and Unearned keep the pip and the text material that Reset has
// set.
void RewardTrackerRowLook::SetState(RewardTrackerItemState state) const {
    switch (state) {
    case RewardTrackerItemState::Current:
        for (const Ref<SceneObject> &effect : VfxObjects)
            Switch(effect, true);
        break;
    case RewardTrackerItemState::Earned:
        pipImage->SetSprite(earnedPipSprite.Get());
        numberText->SetSharedMaterial(earnedTextMaterial.Get());
        Switch(checkmark, true);
        break;
    case RewardTrackerItemState::Unearned:
        Switch(locked, true);
        break;
    }
}

// The white backing and the grand prize parts exclude each other. The text is translated even when
// it is being hidden.
void RewardTrackerRowLook::SetGrandPrize(bool is) const {
    Switch(whiteBacking, !is);
    Switch(grandPriceBacking, is);
    Switch(grandPriceBanner, is);
    Switch(grandPriceText, is);
    if (grandPriceText)
        grandPriceText->SetText(Norvex::Services::Translation()->Translate(GRAND_PRIZE_KEY));
}

void RewardTrackerRowLook::Describe(TypeDescription<RewardTrackerRowLook> type) {
    using Self = RewardTrackerRowLook;
    type.Fields<&Self::pipImage, &Self::earnedPipSprite, &Self::unearnedPipSprite, &Self::numberText,
                &Self::earnedTextMaterial, &Self::unearnedTextMaterial, &Self::checkmark, &Self::locked,
                &Self::VfxObjects, &Self::whiteBacking, &Self::grandPriceBacking, &Self::grandPriceBanner,
                &Self::grandPriceText>();
}
DESCRIBED_ENUM(RewardTrackerItemState, "Tarrowby.RewardTrackerItemState", {"Current", RewardTrackerItemState::Current},
               {"Earned", RewardTrackerItemState::Earned}, {"Unearned", RewardTrackerItemState::Unearned})

}
