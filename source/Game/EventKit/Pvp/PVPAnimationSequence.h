#pragma once

#include "Game/EventKit/Pvp/PVPComponents.h"

#include <map>

namespace Tarrowby {

// What the parts of a popup play when it has opened: those of the highest priority first, those of one priority
// together. A part that doesn't call back is waited for no longer than ten seconds.
class PVPAnimationSequence final : public Target {
public:
    // The call comes after the last group; within this one where no part has anything to play.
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
