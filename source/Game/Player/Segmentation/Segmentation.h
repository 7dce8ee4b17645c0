#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// The segmentation values that a developer has overridden, if they are to stay after a restart.
class Segmentation final : public StateComponent {
public:
    Segmentation() : StateComponent("segmentation") {}
    // Also applies the state's DebugOverrides, if its StickyOverridesEnabled is true.
    void UpdateStateDictionary(const Dictionary &state) override;

    STORED_KEY(StickyOverridesEnabled, "stickyOverridesEnabled", bool, false, LeaveMissing);
    // The stored overrides, keyed by the variable's id. If there are none, returns a new dictionary, which is only
    // stored by SetDebugOverrides.
    Dictionary DebugOverrides() const;
    void SetDebugOverrides(const Dictionary &overrides) const { Set("debugOverrides", overrides); }
};

}
