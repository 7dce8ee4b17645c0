#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Animation/ClipRig.h"

#include <memory>
#include <string>
#include <vector>

namespace Hostside {

class TimelineDirector;

// A clip's state in one frame of a timeline.
struct TimelineFrame {
    // Within the clip, in seconds.
    double time = 0;
    double duration = 0;
    float deltaTime = 0;
};

// The work of a timeline's clip while a director plays it.
class TimelineBehaviour {
public:
    virtual ~TimelineBehaviour() = default;

    // Called in every frame within the clip, and once at its end.
    virtual void ProcessFrame(const TimelineFrame &frame) {}
    // Called when the time has left the clip, or the director has stopped within it.
    virtual void OnBehaviourPause(const TimelineFrame &frame) {}
    // Called when the director has stopped.
    virtual void OnGraphStop() {}
};

// A part of a track, with a start and a duration. Modules add kinds of their own.
class TimelineClip {
public:
    virtual ~TimelineClip() = default;
    virtual std::unique_ptr<TimelineBehaviour> CreatePlayable(TimelineDirector &graph, SceneObject &owner) const = 0;

    float Start() const { return start; }
    virtual float Duration() const { return duration; }

    static void Describe(TypeDescription<TimelineClip> type);

private:
    float start = 0;
    float duration = 0;
};

// Plays an animation clip on an object: { "type": "AnimationTimelineClip", "start": 1, "clip": "stars/Fall",
// "target": "Stars" }. Without a duration it takes as long as the clip.
class AnimationTimelineClip final : public TimelineClip {
public:
    std::unique_ptr<TimelineBehaviour> CreatePlayable(TimelineDirector &graph, SceneObject &owner) const override;
    float Duration() const override;

    static void Describe(TypeDescription<AnimationTimelineClip> type);

private:
    Ref<AnimationClip> clip;
    // A name that the director resolves; empty for the director's own object.
    std::string target;
};

class TimelineTrack {
public:
    virtual ~TimelineTrack() = default;

    const std::vector<std::shared_ptr<const TimelineClip>> &Clips() const { return clips; }
    bool IsMuted() const { return isMuted; }

    static void Describe(TypeDescription<TimelineTrack> type);

private:
    std::string name;
    bool isMuted = false;
    std::vector<std::shared_ptr<const TimelineClip>> clips;
};

// A signal that the SignalReceivers on the director's object get at this time.
struct TimelineSignal {
    float time = 0;
    std::string name;

    static void Describe(TypeDescription<TimelineSignal> type);
};

// Tracks of clips that play at the same time. A TimelineDirector plays them:
//
//     {
//         "type": "Timeline",
//         "tracks": [{ "clips": [{ "type": "AnimationTimelineClip", "start": 0.5, "clip": "stars/Fall" }] }],
//         "signals": [{ "at": 1, "signal": "Landed" }]
//     }
class Timeline final : public DataAsset {
public:
    // In seconds. Unless it is given, the timeline ends with its last clip or signal.
    float Duration() const;
    const std::vector<std::shared_ptr<const TimelineTrack>> &Tracks() const { return tracks; }
    // In the order of time.
    const std::vector<TimelineSignal> &Signals() const { return signals; }

    static void Describe(TypeDescription<Timeline> type);

protected:
    void OnLoaded() override;

private:
    float duration = 0;
    std::vector<std::shared_ptr<const TimelineTrack>> tracks;
    std::vector<TimelineSignal> signals;
};

}

using namespace Hostside;
