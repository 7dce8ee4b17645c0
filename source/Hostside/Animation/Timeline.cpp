/*
 * Describes the fields of the timeline types, works out when a timeline ends and plays animation
 * clips in it. A director gets a playable from CreatePlayable(), which then poses the object and
 * makes the clip's method calls frame by frame. Signals are sorted on loading, and Duration()
 * relies on that.
 */
#include "Hostside/Animation/Timeline.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/TimelineDirector.h"

#include <algorithm>

namespace Hostside {

void TimelineClip::Describe(TypeDescription<TimelineClip> type) {
    type.Abstract().Fields<&TimelineClip::start, &TimelineClip::duration>();
}

void TimelineTrack::Describe(TypeDescription<TimelineTrack> type) {
    type.Fields<&TimelineTrack::name>().Field<&TimelineTrack::isMuted>("muted").Fields<&TimelineTrack::clips>();
}

void TimelineSignal::Describe(TypeDescription<TimelineSignal> type) {
    type.Field<&TimelineSignal::time>("at").Field<&TimelineSignal::name>("signal");
}

void Timeline::Describe(TypeDescription<Timeline> type) {
    type.Base<DataAsset>().Fields<&Timeline::duration, &Timeline::tracks, &Timeline::signals>();
}
DESCRIBED_TYPE(Timeline, "Hostside.Timeline")

void Timeline::OnLoaded() { std::ranges::stable_sort(signals, {}, &TimelineSignal::time); }

// A clip that starts at 0.5 and takes 2 seconds, with a signal at 1, gives 2.5. Muted tracks don't
// count, and a given duration wins even if clips reach beyond it.
float Timeline::Duration() const {
    float end = signals.empty() ? 0 : signals.back().time;
    for (const auto &track : tracks) {
        for (size_t i = 0; !track->IsMuted() && i < track->Clips().size(); ++i)
            end = std::max(end, track->Clips()[i]->Start() + track->Clips()[i]->Duration());
    }
    return duration > 0 ? duration : end;
}

// --- Animation clips ---

namespace {

// Keeps its own rig, so that the tracks are looked up once and not in every frame.
class AnimationPlayable final : public TimelineBehaviour {
public:
    AnimationPlayable(AnimationClip *clip, SceneObject *object) : clip(clip), object(object) {}

    void ProcessFrame(const TimelineFrame &frame) override {
        if (!clip || !object)
            return;
        rig.Begin();
        rig.Apply(*object, *clip, clip->TimeWithin(frame.time, clip->Wrap()));
        // The exchange stores the new time before any call is made, and the next frame goes on
        // from there.
        MakeCalls(*object, *clip, std::exchange(calledUpTo, frame.time), frame.time, clip->Wrap());
    }
    // Back at -1, the clip makes its calls at time 0 again when it is next entered.
    void OnBehaviourPause(const TimelineFrame &) override { calledUpTo = -1; }

private:
    const Ref<AnimationClip> clip;
    const Ref<SceneObject> object;
    ClipRig rig;
    double calledUpTo = -1;
};

}

void AnimationTimelineClip::Describe(TypeDescription<AnimationTimelineClip> type) {
    type.Base<TimelineClip>().Fields<&AnimationTimelineClip::clip, &AnimationTimelineClip::target>();
}
DESCRIBED_TYPE(AnimationTimelineClip, "Hostside.AnimationTimelineClip")

float AnimationTimelineClip::Duration() const {
    const float given = TimelineClip::Duration();
    return given > 0 || !clip ? given : clip->Length();
}

// The target is resolved once, here. If that yields no object, ProcessFrame() does nothing.
std::unique_ptr<TimelineBehaviour> AnimationTimelineClip::CreatePlayable(TimelineDirector &graph, SceneObject &) const {
    return std::make_unique<AnimationPlayable>(clip.Get(), graph.Resolve<SceneObject>(target));
}

}
