#pragma once

#include "Engine/Haptics/Haptics.h"
#include "Foundation/Asset.h"

namespace Norvex {

class VibrationDefinition;

// Lets the player feel the game, where the device can and the player wants to.
class VibrationService {
public:
    enum class FallbackVibration : int32_t { None, Pop, Peek, Nope, Vibrate };

    // Later changes of the configuration don't reach it.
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

// Tells an editor that a field names a pattern file.
struct OnlyVibrationFiles {};

// How a moment of the game feels.
//
//     { "type": "VibrationDefinition", "VibrationFile": "bomb.ahap", "Fallback": "Peek", "IgnoreHapticConfig": true }
class VibrationDefinition final : public DataAsset {
public:
    std::string VibrationFile;
    Norvex::HapticId HapticId;
    VibrationService::FallbackVibration Fallback = VibrationService::FallbackVibration::None;
    // Where the pattern isn't played, the fallback is. Otherwise nothing is.
    bool IgnoreHapticConfig = false;
    // Where the pattern would be played, nothing is.
    bool VibrationFileAsEmpty = false;

    void Vibrate() const;
    void VibrateUIInteraction() const;
    // For designers' calls that only have to name the asset, so that its pattern is loaded in time.
    void StoreSelf() const {}

    static void Describe(TypeDescription<VibrationDefinition> type);

protected:
    void OnEnabled() override;
};

}
