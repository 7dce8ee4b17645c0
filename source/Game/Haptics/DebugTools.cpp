/*
 * Builds two debug pages for vibration. The first switches the settings of VibrationService and
 * plays the fallback vibrations directly; the second shows and changes whether the user has
 * completed the two tutorial keys of HapticsReintegrationService.
 */
#include "Game/Haptics/HapticsReintegrationService.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/User.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Haptics/VibrationService.h"

namespace Tarrowby {

using Norvex::VibrationService;

MENU_TOOL(HapticsWidget, "Haptics") {
    const auto settings = page.AddChildBox("Settings").First<VibrationService>();
    settings.Switch("Advanced Haptics", &VibrationService::AdvancedHaptics, &VibrationService::EnableAdvancedHaptics);
    settings.Switch("UI Interaction Haptics", &VibrationService::UIHaptics, &VibrationService::EnableUIHaptics);
    const auto fallbacks = page.AddChildBox("Fallbacks");
    fallbacks.Button("Vibrate", &Norvex::Haptics::FallbackVibrate);
    fallbacks.Button("Nope", &Norvex::Haptics::FallbackVibrateNope);
    fallbacks.Button("Peek", &Norvex::Haptics::FallbackVibratePeek);
    fallbacks.Button("Pop", &Norvex::Haptics::FallbackVibratePop);
}

CANVAS_TOOL(HapticsReintegrationDebugWidget) {
    using Service = HapticsReintegrationService;
    page.Title("Return of Vibration");
    const auto player = page.First<User>();
    // Adds a switch that reads and writes one tutorial key. Both callbacks keep their own
    // std::string, since they run after this function has returned and a string_view would not
    // keep the text alive.
    const auto add = [&player](std::string_view caption, std::string_view tutorial) {
        player.Switch(
            caption, [key = std::string(tutorial)](User &user) { return user.Tutorials().HasCompleted(key); },
            [key = std::string(tutorial)](User &user, bool is) {
                is ? user.Tutorials().MarkCompleted(key) : user.Tutorials().ResetCompletion(key);
                // Reset comes after the key has changed, so the service starts over from the new
                // state. Without the feature, the key is changed all the same.
                if (auto *const service = FindFeature<Service>())
                    service->Reset();
            });
    };
    add("Found eligible", Service::HAPTICS_REINTEGRATION_ELIGIBILITY_CHECK_KEY);
    add("Shown", Service::HAPTICS_REINTEGRATION_TUTORIAL_KEY);
}

}
