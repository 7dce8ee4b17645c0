#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// The segmentation values that a developer has overridden, if he wants them to outlast the start.
class Segmentation final : public StateComponent {
public:
    Segmentation() : StateComponent("segmentation") {}
    // Applies the sticky overrides of the new state.
    void UpdateStateDictionary(const Dictionary &state) override;

    STORED_KEY(StickyOverridesEnabled, "stickyOverridesEnabled", bool, false, LeaveMissing);
    // The stored overrides, keyed by the variable's id. Without any, returns an empty dictionary that is not in the
    // tree.
    Dictionary DebugOverrides() const;
    void SetDebugOverrides(const Dictionary &overrides) const { Set("debugOverrides", overrides); }
};

}
