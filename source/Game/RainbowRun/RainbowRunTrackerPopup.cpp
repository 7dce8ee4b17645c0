/*
 * Ends the run when the player closes the popup, and picks its texts from the first model of the
 * run that is found. BindComponents asks that model whether the record is beaten and plays the
 * particles, and UnbindComponents stops them.
 */
#include "Game/RainbowRun/RainbowRunTrackerPopup.h"

#include "Game/Achievements/AchievementValidators.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void RainbowRunTrackerPopup::BindComponents() {
    BasePopup::BindComponents();
    for (const Ref<ParticleSystem> &particles : particleSystems)
        particles->Play();
    const auto *model = FindFirstAchievement<IRainbowRunTrackerModel>();
    // Without a model the popup still opens, with the first texts and a score of 0.
    const bool isBest = model && model->NewHighScore();
    const auto texts = Norvex::Services::Translation();
    PopupHeaderText->SetText(texts->Translate(isBest ? WIN_HEADER : FIRST_HEADER));
    PopupBodyText->SetText(texts->Translate(isBest ? WIN_BODY : FIRST_BODY, model ? model->CurrentScore() : 0));
}

void RainbowRunTrackerPopup::UnbindComponents() {
    BasePopup::UnbindComponents();
    for (const Ref<ParticleSystem> &particles : particleSystems)
        particles->Stop();
}

void RainbowRunTrackerPopup::Close() {
    // A popup that isn't open or is already hiding doesn't end the run again. The check and OnEnd
    // come before the base class closes the popup.
    if (auto *model = FindFirstAchievement<IRainbowRunTrackerModel>(); model && IsOpen() && !Hiding())
        model->OnEnd();
    BasePopup::Close();
}

void RainbowRunTrackerPopup::Describe(TypeDescription<RainbowRunTrackerPopup> type) {
    using Self = RainbowRunTrackerPopup;
    type.Base<BasePopup>().Fields<&Self::PopupHeaderText, &Self::PopupBodyText, &Self::particleSystems>();
}
DESCRIBED_TYPE(RainbowRunTrackerPopupConfig, "Tarrowby.RainbowRunTrackerPopupConfig")
DESCRIBED_TYPE(RainbowRunTrackerPopup, "Tarrowby.RainbowRunTrackerPopup")

}
