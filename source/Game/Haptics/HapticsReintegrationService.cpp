/*
 * Turns vibration on for a player who has it off and follows the matching tutorial until it is
 * done. The constructor's Reset waits for a PlayLevel event, Launch handles it once, and
 * Initialize decides from two completion marks kept with the user what is left to do.
 * ActivateTutorial then listens for three events, each of which can end the tutorial through
 * CompleteHapticsReintegration.
 */
#include "Game/Haptics/HapticsReintegrationService.h"

#include "Game/Events/HudEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Text/TextWidgets.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;
using Reintegration = HapticsReintegrationService;

static Norvex::ITutorials &Marks() { return Norvex::ServiceRef<BaseUser>()->Tutorials(); }

static void Mark(std::string_view key) {
    Marks().MarkCompleted(std::string(key));
    Norvex::ServiceRef<BaseUser>()->ApplyChanges();
}

bool Reintegration::CheckIsPending() const {
    return !Marks().HasCompleted(std::string(HAPTICS_REINTEGRATION_ELIGIBILITY_CHECK_KEY));
}
bool Reintegration::TutorialIsPending() const {
    return !Marks().HasCompleted(std::string(HAPTICS_REINTEGRATION_TUTORIAL_KEY));
}
void Reintegration::CompleteCheck() { Mark(HAPTICS_REINTEGRATION_ELIGIBILITY_CHECK_KEY); }
void Reintegration::CompleteTutorial() { Mark(HAPTICS_REINTEGRATION_TUTORIAL_KEY); }

bool Reintegration::VibrationIsSupported() const {
    return Norvex::ServiceRef<Norvex::VibrationService>()->VibrationSupported();
}

void Reintegration::Reset() {
    if (VibrationIsSupported())
        Services::Event()->AddEventHandler<PlayLevel>(this, &Reintegration::Launch);
}

void Reintegration::Launch() {
    Initialize();
    Services::Event()->RemoveEventHandler<PlayLevel>(this, &Reintegration::Launch);
}

// A player who has vibration on at the first check needs no tutorial, so it is marked as completed
// unseen. CompleteCheck comes last because the first condition reads that mark. Once the check is
// done, a tutorial left pending is taken up again even if vibration is on, as ActivateTutorial has
// switched it on itself.
void Reintegration::Initialize() {
    if (CheckIsPending() && Services::Sound()->Settings().VibrationOn())
        CompleteTutorial();
    if (TutorialIsPending())
        ActivateTutorial();
    CompleteCheck();
}

void Reintegration::ActivateTutorial() {
    Services::Sound()->Settings().SetVibrationOn(true);
    handlers.Add<Norvex::AppConfigEvent>(this, &Reintegration::OnAppConfig);
    handlers.Add<Norvex::PopupClosedEvent>(this, &Reintegration::OnPopupClosed);
    handlers.Add<LevelHudClosedEvent>(this, &Reintegration::CompleteHapticsReintegration);
}

void Reintegration::OnAppConfig(Norvex::AppConfigEvent &event) {
    if (event.configID == "vibration")
        CompleteHapticsReintegration();
}

void Reintegration::OnPopupClosed(Norvex::PopupClosedEvent &event) {
    if (event.PopupConfig && event.PopupConfig->type == CanvasViewType::SETTINGS)
        CompleteHapticsReintegration();
}

void Reintegration::CompleteHapticsReintegration() {
    // The mark is set before the event goes out, so a listener that asks TutorialIsActive gets
    // false. Removing the handlers keeps a later visit to the settings from sending the event
    // again.
    CompleteTutorial();
    handlers.Remove();
    Services::Event()->Dispatch<HapticsReintegrationCompletedEvent>();
}

void Reintegration::Describe(TypeDescription<Reintegration>) {}
DESCRIBED_TYPE(Reintegration, "Tarrowby.HapticsReintegrationService")

}
