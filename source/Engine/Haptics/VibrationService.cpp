/*
 * Decides whether the phone vibrates and how, and leaves the playing to Haptics. Patterns are
 * loaded ahead of their use: a VibrationDefinition loads its file when it is enabled and keeps the
 * id, and the service loads the one for the UI when it is constructed. A definition's Vibrate
 * hands itself to the service's Play, which chooses between the pattern, a plain buzz and silence.
 */
#include "Engine/Haptics/VibrationService.h"

#include "Engine/Haptics/HapticsConfig.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"

namespace Norvex {

VibrationService::VibrationService()
    : hasVibration(VibrationSupported()), uiInteractionHapticId(Haptics::PreloadAhapFile("ui_interaction.ahap")) {
    // Without a provider or its configuration both switches stay false, so patterns are silent
    // until EnableAdvancedHaptics is called.
    const auto *provider = Services::Config() ? Services::Config()->Get<IHapticsConfigProvider>() : nullptr;
    if (const auto config = provider ? provider->GetHapticsConfig() : nullptr) {
        shouldPlayAhap = config->advancedHaptics;
        shouldPlayUIHaptics = config->uiHaptics;
    }
}

bool VibrationService::VibrationOn() const {
    // Support is fixed at construction, but the player's setting is asked for at each call, so a
    // change counts at once.
    return hasVibration && Services::Sound() && Services::Sound()->VibrationOn();
}

void VibrationService::Play(const VibrationDefinition *definition) const {
    if (!definition || !VibrationOn())
        return;
    // A pattern that failed to load has the id None and is treated like one that is switched off.
    // With Fallback Peek it then buzzes for 100 ms if IgnoreHapticConfig is set, and not at all
    // otherwise. VibrationFileAsEmpty is tested inside this branch, so a muted pattern doesn't
    // fall through to the Fallback.
    if (shouldPlayAhap && definition->HapticId != HapticId::None) {
        if (!definition->VibrationFileAsEmpty)
            Haptics::PlayPreloadedAhapFile(definition->HapticId);
    } else if (definition->IgnoreHapticConfig)
        PlayFallbackVibration(definition->Fallback);
}

void VibrationService::PlayUIInteractionVibration() const {
    if (VibrationOn() && shouldPlayAhap && shouldPlayUIHaptics && uiInteractionHapticId != HapticId::None)
        Haptics::PlayPreloadedAhapFile(uiInteractionHapticId);
}

void VibrationService::PlayFallbackVibration(FallbackVibration kind) const {
    // VibratePop and its siblings come here without passing through Play, so the setting must be
    // checked here too.
    switch (VibrationOn() ? kind : FallbackVibration::None) {
    case FallbackVibration::None:
        return;
    case FallbackVibration::Pop:
        return Haptics::FallbackVibratePop();
    case FallbackVibration::Peek:
        return Haptics::FallbackVibratePeek();
    case FallbackVibration::Nope:
        return Haptics::FallbackVibrateNope();
    case FallbackVibration::Vibrate:
        return Haptics::FallbackVibrate();
    }
}

void VibrationDefinition::OnEnabled() {
    // An id that is already there is kept, so enabling the asset again doesn't load the file
    // twice. The member HapticId hides the type's name, hence the Norvex:: in front.
    if (!VibrationFile.empty() && HapticId == Norvex::HapticId::None)
        HapticId = Haptics::PreloadAhapFile(VibrationFile);
}

void VibrationDefinition::Vibrate() const {
    if (const ServiceRef<VibrationService> service; service)
        service->Play(this);
}

void VibrationDefinition::VibrateUIInteraction() const {
    if (const ServiceRef<VibrationService> service; service)
        service->PlayUIInteractionVibration();
}

// --- Descriptions ---

DESCRIBED_ENUM(VibrationService::FallbackVibration, "Norvex.VibrationService.FallbackVibration",
               {"None", VibrationService::FallbackVibration::None}, {"Pop", VibrationService::FallbackVibration::Pop},
               {"Peek", VibrationService::FallbackVibration::Peek}, {"Nope", VibrationService::FallbackVibration::Nope},
               {"Vibrate", VibrationService::FallbackVibration::Vibrate})
void VibrationService::Describe(TypeDescription<VibrationService>) {}
void VibrationDefinition::Describe(TypeDescription<VibrationDefinition> type) {
    type.Base<DataAsset>()
        .Field<&VibrationDefinition::VibrationFile>("VibrationFile", OnlyVibrationFiles())
        .Fields<&VibrationDefinition::Fallback, &VibrationDefinition::IgnoreHapticConfig,
                &VibrationDefinition::VibrationFileAsEmpty>()
        .Methods<&VibrationDefinition::Vibrate, &VibrationDefinition::VibrateUIInteraction,
                 &VibrationDefinition::StoreSelf>();
}
DESCRIBED_TYPE(VibrationService, "Norvex.VibrationService")
DESCRIBED_TYPE(VibrationDefinition, "Norvex.VibrationDefinition")

}
