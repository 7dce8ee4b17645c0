#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Animation/ClipRig.h"

#include <memory>
#include <string>
#include <vector>

namespace Hostside {

class TimelineDirector;

// Where a clip of a timeline stands in a frame.
struct TimelineFrame {
    // Within the clip, in seconds.
    double time = 0;
    double duration = 0;
    float deltaTime = 0;
};

// What a clip of a timeline does while a director plays it.
class TimelineBehaviour {
public:
    virtual ~TimelineBehaviour() = default;

    // In every frame within the clip, and once at its end.
    virtual void ProcessFrame(const TimelineFrame &frame) {}
    // The time has left the clip, or the director has stopped within it.
    virtual void OnBehaviourPause(const TimelineFrame &frame) {}
    // The director has stopped.
    virtual void OnGraphStop() {}
};

// A stretch of a track. Modules add kinds of their own.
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
    // A name that the director resolves; empty for its own object.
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

// Tells the director's SignalReceivers something at a moment.
struct TimelineSignal {
    float time = 0;
    std::string name;

    static void Describe(TypeDescription<TimelineSignal> type);
};

// Clips on tracks beside each other, which a TimelineDirector plays:
//
//     {
//         "type": "Timeline",
//         "tracks": [{ "name": "Stars", "clips": [{ "type": "AnimationTimelineClip", "start": 0.5, "clip": "stars/Fall"
//         }] }], "signals": [{ "at": 1, "signal": "Landed" }]
//     }
class Timeline final : public DataAsset {
public:
    // Up to the end of its last clip or signal, if no other is given.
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
