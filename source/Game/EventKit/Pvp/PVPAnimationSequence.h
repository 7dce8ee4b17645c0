#pragma once

#include "Game/EventKit/Pvp/PVPComponents.h"

#include <map>

namespace Tarrowby {

// Plays the animations of an open popup's components: the highest priority first, equal priorities together. Waits at
// most ten seconds for a component to call back.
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
