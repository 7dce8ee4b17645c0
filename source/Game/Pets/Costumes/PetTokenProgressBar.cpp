/*
 * Gives the bar the two sprites of the quest's variant and stretches its fill to the quest's
 * progress. Progress is read once in each Setup, so a later change needs another call.
 */
#include "Game/Pets/Costumes/PetTokenProgressBar.h"

#include "Game/Pets/Costumes/IPetsTokenSubQuestModel.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/RectTransform.h"

namespace Tarrowby {

void PetTokenProgressBar::Setup(const IPetsTokenSubQuestModel &quest) {
    // Without a matching variant, no new sprites are loaded.
    for (const SpriteVariant &look : spriteVariants) {
        if (look.Variant.VariantName != quest.Variant())
            continue;
        tokenSprite.Load(tokenImage.Get(), look.TokenSprite);
        fillSprite.Load(fillImage.Get(), look.FillSprite);
    }
    auto &fill = dynamic_cast<RectTransform &>(*fillImage->GetTransform());
    // With a minValue of 0.1, progress 0.02 gives 0.1 and progress 0.6 stays 0.6. The height is
    // kept.
    fill.SetAnchorMax({std::max(minValue, quest.Progress()), fill.AnchorMax().y});
}

void PetTokenProgressBar::SpriteVariant::Describe(TypeDescription<SpriteVariant> type) {
    type.Fields<&SpriteVariant::Variant, &SpriteVariant::TokenSprite, &SpriteVariant::FillSprite>();
}
void PetTokenProgressBar::Describe(TypeDescription<PetTokenProgressBar> type) {
    using Self = PetTokenProgressBar;
    type.Base<Component>().Fields<&Self::tokenImage, &Self::fillImage, &Self::minValue, &Self::spriteVariants>();
}
DESCRIBED_TYPE(PetTokenProgressBar, "Tarrowby.PetTokenProgressBar")

}
