/*
 * Fills the banner at the start of a level and then lets the base class drop it down. The running
 * race is looked up anew at each step and never stored, so the theme callback copes with a race
 * that has ended meanwhile. The plain doughnut is set first, and the season's picture is bound
 * over it.
 */
#include "Game/LiveEvents/DadavUvori/DadavUvoriInLevelBannerBinder.h"

#include "Game/LiveEvents/DadavUvori/IDadavUvoriQuestModel.h"
#include "Game/Themes/EventThemeData.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Returns the doughnut race or duel that is running. Both share this banner, and never run at the same time.
static IDadavUvoriQuestModel *RunningStreakRace() {
    // Without the service there is no race, so callers must expect null.
    const Norvex::ServiceRef<Norvex::IQuestModelManager> quests;
    return quests ? quests->GetFirstActiveQuest<IDadavUvoriQuestModel>() : nullptr;
}

void DadavUvoriInLevelBannerBinder::Animate(const Action &onAnimComplete) {
    // Picture and text must be in place before the base class starts to move the banner. Without a
    // race the picture stays as it was, but the text is still set.
    SetupImage();
    SetupText();
    DropDownInGameBannerBinder::Animate(onAnimComplete);
}

void DadavUvoriInLevelBannerBinder::SetupImage() {
    IDadavUvoriQuestModel *model = RunningStreakRace();
    if (!model)
        return;
    donutImage->SetSprite(dadavUvoriSharedAssets->CurrentDonutSprite(*model));
    model->BindThemeData(Delegate(this, &DadavUvoriInLevelBannerBinder::BindThemeData));
}

void DadavUvoriInLevelBannerBinder::BindThemeData(DadavUvoriThemeData *themeData) {
    if (const IDadavUvoriQuestModel *model = RunningStreakRace(); model && themeData)
        donutThemedImage.UpdateDefaultAndBind(model->GetDataFromTaskIndex(themeData->donutSprites).Get(), false);
}

void DadavUvoriInLevelBannerBinder::SetupText() const {
    if (bannerText)
        bannerText->SetText(Norvex::Services::Translation()->Translate(bannerTextKey));
}

void DadavUvoriInLevelBannerBinder::Describe(TypeDescription<DadavUvoriInLevelBannerBinder> type) {
    type.Base<DropDownInGameBannerBinder>()
        .Fields<&DadavUvoriInLevelBannerBinder::donutImage, &DadavUvoriInLevelBannerBinder::dadavUvoriSharedAssets,
                &DadavUvoriInLevelBannerBinder::bannerText, &DadavUvoriInLevelBannerBinder::donutThemedImage>();
}
DESCRIBED_TYPE(DadavUvoriInLevelBannerBinder, "Tarrowby.UI.Components.DadavUvoriInLevelBannerBinder")

}
