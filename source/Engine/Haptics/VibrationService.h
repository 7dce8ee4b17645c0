#pragma once

#include "Engine/Haptics/Haptics.h"
#include "Foundation/Asset.h"

namespace Norvex {

class VibrationDefinition;

// Vibrates the phone at moments of the game, if the device can and the player wants it.
class VibrationService {
public:
    enum class FallbackVibration : int32_t { None, Pop, Peek, Nope, Vibrate };

    // Reads the configuration once: later changes have no effect.
    VibrationService();

    bool VibrationSupported() const { return Haptics::SupportsHaptics(); }
    bool VibrationOn() const;
    bool AdvancedHaptics() const { return shouldPlayAhap; }
    void EnableAdvancedHaptics(bool enable) { shouldPlayAhap = enable; }
    bool UIHaptics() const { return shouldPlayUIHaptics; }
    void EnableUIHaptics(bool enable) { shouldPlayUIHaptics = enable; }

    void Play(const VibrationDefinition *definition) const;
    void PlayUIInteractionVibration() const;
    void PlayFallbackVibration(FallbackVibration kind) const;
    void Vibrate() const { PlayFallbackVibration(FallbackVibration::Vibrate); }
    void VibratePop() const { PlayFallbackVibration(FallbackVibration::Pop); }
    void VibratePeek() const { PlayFallbackVibration(FallbackVibration::Peek); }
    void VibrateNope() const { PlayFallbackVibration(FallbackVibration::Nope); }

    static void Describe(TypeDescription<VibrationService> type);

private:
    const bool hasVibration;
    const HapticId uiInteractionHapticId;
    bool shouldPlayAhap = false;
    bool shouldPlayUIHaptics = false;
};

// Marks a field as the name of a vibration pattern's file, for editors.
struct OnlyVibrationFiles {};

// The vibration for a moment of the game.
//
//     { "type": "VibrationDefinition", "VibrationFile": "bomb.ahap", "Fallback": "Peek", "IgnoreHapticConfig": true }
class VibrationDefinition final : public DataAsset {
public:
    std::string VibrationFile;
    Norvex::HapticId HapticId;
    VibrationService::FallbackVibration Fallback = VibrationService::FallbackVibration::None;
    // Whether the Fallback is played where the pattern can't be, such as when the configuration has switched patterns
    // off. If false, the phone doesn't vibrate then.
    bool IgnoreHapticConfig = false;
    // Whether the phone stays still instead of playing the pattern. The Fallback isn't affected.
    bool VibrationFileAsEmpty = false;

    void Vibrate() const;
    void VibrateUIInteraction() const;
    // Does nothing. Designers' files call it to name the asset, so that its pattern is loaded in time.
    void StoreSelf() const {}

    static void Describe(TypeDescription<VibrationDefinition> type);

protected:
    void OnEnabled() override;
};

}
