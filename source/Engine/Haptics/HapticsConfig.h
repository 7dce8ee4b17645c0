#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Norvex {

struct HapticsConfig final : IFromObject {
    // Patterns are played, not only plain buzzes.
    bool advancedHaptics = false;
    // Also for the interface.
    bool uiHaptics = false;

    void FromObject(const Value &value) override {
        ConfigReader(value).Read("advancedHaptics", advancedHaptics).Read("uiHaptics", uiHaptics);
    }
};

class IHapticsConfigProvider {
public:
    virtual ~IHapticsConfigProvider() = default;
    // None where the configuration says nothing.
    virtual std::shared_ptr<const HapticsConfig> GetHapticsConfig() const = 0;
    // Whether the phone vibrates for players who have not chosen.
    virtual bool VibrationDefaultValue() const = 0;
};

}
