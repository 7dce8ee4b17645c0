#pragma once

#include "Hostside/Animation/AnimatedMember.h"

#include <deque>
#include <vector>

namespace Hostside {

// Sets an object and what is below it into the poses of clips. What a clip moves is looked up when the clip is first
// used; from then on nothing is searched or allocated.
class ClipRig {
public:
    // A pose is built up from below: each clip lies over those before it with its weight, and over what was there where
    // they move nothing.
    void Begin() { ++pose; }
    // The previous weight is that in the last pose: from 0 on, a clip fades in over what is there at that moment.
    void Apply(SceneObject &object, const AnimationClip &clip, float time, float weight = 1, float previousWeight = 0);
    // Adds how far the clip has moved from its start, to what lies below it or to what was there at first.
    void Add(SceneObject &object, const AnimationClip &clip, float time, float weight = 1);

    // Looks everything up again, as after the object has got other children.
    void Clear();

private:
    struct Moved {
        AnimatedMember member;
        Numbers initial;
        // What a clip that fades in lies over.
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

// Makes the calls of a clip on the object's components that lie after one time of playing and up to the other. Loops
// count on; of several rounds at once only the first and the last one call.
void MakeCalls(const SceneObject &object, const AnimationClip &clip, double after, double upTo, ClipWrap wrap);

}

using namespace Hostside;
