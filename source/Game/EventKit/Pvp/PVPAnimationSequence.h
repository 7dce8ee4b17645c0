#pragma once

#include "Game/EventKit/Pvp/PVPComponents.h"

#include <map>

namespace Tarrowby {

// Plays the animations of a popup's components when the popup has opened: those of the highest priority first, and
// those of one priority together. For a component that doesn't call back, it waits no longer than ten seconds.
class PVPAnimationSequence final : public Target {
public:
    // Calls back after the last animations, or at once if there are none.
    void Play(const PVPComponentDriver &driver, Action onComplete);
    void Stop() { sequence.Stop(); }
    bool IsPlaying() const { return !sequence.IsOver(); }

private:
    using Group = std::vector<Ref<IPVPAnimatingComponent>>;

    Routine PlayGroups(std::map<int32_t, Group, std::greater<>> groups, Action onComplete);
    Routine PlayGroup(Group group);

    Routine sequence;
};

}
