#pragma once

#include "Hostside/Animation/AnimatedMember.h"

#include <deque>
#include <vector>

namespace Hostside {

// Sets an object and its descendants into the poses of clips. What a clip moves is looked up when the clip is first
// used; from then on nothing is searched or allocated.
class ClipRig {
public:
    // Begins a new pose. Each Apply() then blends its clip by weight over those applied before it.
    void Begin() { ++pose; }
    // The previous weight is the clip's weight in the last pose: if it was 0, the clip fades in over the values that
    // the members have at that moment.
    void Apply(SceneObject &object, const AnimationClip &clip, float time, float weight = 1, float previousWeight = 0);
    // Adds the clip's change since its start to the pose so far, or to the initial values of members that the pose
    // doesn't move.
    void Add(SceneObject &object, const AnimationClip &clip, float time, float weight = 1);

    // Forgets what was looked up: call it after the object has got other children, for example.
    void Clear();

private:
    struct Moved {
        AnimatedMember member;
        Numbers initial;
        // The member's value before a clip is blended in.
        Numbers below;
        uint32_t pose = 0;
    };
    struct Bound {
        const ClipTrack *track;
        size_t member;
    };
    struct BoundClip {
        Ref<const AnimationClip> clip;
        std::vector<Bound> tracks;
    };

    const std::vector<Bound> &Bind(SceneObject &object, const AnimationClip &clip);
    size_t IndexOf(const AnimatedMember &member);

    std::vector<Moved> members;
    std::deque<BoundClip> clips;
    uint32_t pose = 0;
    uint32_t clearings = 0;
};

// Makes the clip's calls that are due later than `after`, up to `upTo`, on the object's components. The times keep
// rising in a loop; if several rounds pass at once, only the first and the last one make their calls.
void MakeCalls(const SceneObject &object, const AnimationClip &clip, double after, double upTo, ClipWrap wrap);

}

using namespace Hostside;
