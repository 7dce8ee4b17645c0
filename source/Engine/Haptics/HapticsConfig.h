#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Norvex {

struct HapticsConfig final : IFromObject {
    // Whether patterns are played, not only plain buzzes.
    bool advancedHaptics = false;
    // Whether buttons and the like vibrate, too.
    bool uiHaptics = false;

    void FromObject(const Value &value) override {
        ConfigReader(value).Read("advancedHaptics", advancedHaptics).Read("uiHaptics", uiHaptics);
    }
};

class IHapticsConfigProvider {
public:
    virtual ~IHapticsConfigProvider() = default;
    // Returns null if the configuration says nothing about vibrations.
    virtual std::shared_ptr<const HapticsConfig> GetHapticsConfig() const = 0;
    // Whether the phone vibrates for players who have not chosen.
    virtual bool VibrationDefaultValue() const = 0;
};

}
