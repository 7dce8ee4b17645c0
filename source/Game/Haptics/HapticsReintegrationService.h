#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Foundation/Target.h"
#include "Foundation/Types.h"

namespace Norvex {
struct AppConfigEvent;
struct PopupClosedEvent;
}

namespace Tarrowby {

// Switches vibration on, once, for a player who has it off, when a level is started. The map then points at the
// settings until the player has been there.
class HapticsReintegrationService final : public Target {
public:
    static constexpr std::string_view HAPTICS_REINTEGRATION_ELIGIBILITY_CHECK_KEY =
        "haptics-reintegration-eligibility-check";
    static constexpr std::string_view HAPTICS_REINTEGRATION_TUTORIAL_KEY = "haptics-reintegration-tutorial";

    HapticsReintegrationService() { Reset(); }

    bool CheckIsPending() const;
    bool TutorialIsPending() const;
    bool VibrationIsSupported() const;
    bool TutorialIsActive() const { return !CheckIsPending() && TutorialIsPending() && VibrationIsSupported(); }
    void CompleteCheck();
    void CompleteTutorial();

    // Calls Launch when the player next starts a level, unless the device can't vibrate.
    void Reset();
    void Launch();
    void Initialize();
    void ActivateTutorial();
    void CompleteHapticsReintegration();

    static void Describe(TypeDescription<HapticsReintegrationService> type);

private:
    void OnAppConfig(Norvex::AppConfigEvent &event);
    void OnPopupClosed(Norvex::PopupClosedEvent &event);
    Norvex::BusHandlers handlers;
};

}
