/*
 * Fills in two decorations for the level that is about to be played: one for its difficulty, one
 * for a notice about a piece. Both read their state from services in Bind and subscribe to
 * nothing, so a later change shows only when Bind runs again.
 */
#include "Game/Levels/LevelIcons.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Game/Achievements/IFtueModPieceGameplayModel.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void DifficultyIcon::Bind() {
    static constexpr std::string_view nameKeys[] = {"piggy_bank_info_hard", "piggy_bank_info_extreme", "title_ultra"};
    const int32_t indicator = Norvex::ServiceRef<ILevelDataPayload>()->DifficultyIndicator();
    if (useObjectForVisibility)
        difficultyIconImage->Host()->SetActive(indicator > 0);
    else
        difficultyIconImage->SetEnabled(indicator > 0);
    // The indicator counts from 1: with 1 the first sprite and key are used, with 3 the last. With
    // 0 the image has just been hidden. Above 3 it is shown, but sprite and text stay as they
    // were.
    if (indicator < 1 || indicator > std::ssize(nameKeys))
        return;
    difficultyIconImage->SetSprite(difficultyIconSprites[size_t(indicator - 1)].Get());
    levelDifficultyText = Norvex::Services::Translation()->Translate(nameKeys[indicator - 1]);
}

void BreakerUpdateIcon::Bind() {
    const auto *model = FindFirstAchievement<IFtueModPieceGameplayModel>();
    const bool isShown = model && model->CanShowPreLevelPopupDecorator();
    breakerUpdateIconImage->SetEnabled(isShown);
    breakerUpdateText->SetEnabled(isShown);
    // Without a model the label is hidden, so its old text may stay.
    if (model)
        breakerUpdateText->SetText(Norvex::Services::Translation()->Translate(breakerUpdateLocKey));
}

void DifficultyIcon::Describe(TypeDescription<DifficultyIcon> type) {
    type.Base<Norvex::AbstractBindableComponent>()
        .Fields<&DifficultyIcon::difficultyIconImage, &DifficultyIcon::difficultyIconSprites,
                &DifficultyIcon::useObjectForVisibility>();
}
void BreakerUpdateIcon::Describe(TypeDescription<BreakerUpdateIcon> type) {
    type.Base<Norvex::AbstractBindableComponent>()
        .Fields<&BreakerUpdateIcon::breakerUpdateIconImage, &BreakerUpdateIcon::breakerUpdateText,
                &BreakerUpdateIcon::breakerUpdateLocKey>();
}

DESCRIBED_TYPE(DifficultyIcon, "Tarrowby.DifficultyIcon")
DESCRIBED_TYPE(BreakerUpdateIcon, "Tarrowby.BreakerUpdateIcon")

}
