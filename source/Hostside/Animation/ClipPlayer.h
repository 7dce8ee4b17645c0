#pragma once

#include "Hostside/Animation/AnimationLoop.h"
#include "Hostside/Animation/ClipRig.h"
#include "Hostside/Scene/Component.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

// The numbers must not change, since they are stored in files.
enum class ClipBlend { Blend = 0, Additive = 1 };

// A clip in a ClipPlayer, with how it plays there.
class ClipState final : public Target {
public:
    const std::string &Name() const { return name; }
    AnimationClip *Clip() const { return clip.Get(); }
    float Length() const { return clip ? clip->Length() : 0; }

    // Whether the clip plays now.
    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled) { isEnabled = enabled; }
    // The time in seconds, which keeps rising in a loop. SetTime leaves out the clip's method calls that it jumps over.
    float Time() const { return float(time); }
    void SetTime(float seconds) { time = calledUpTo = seconds; }
    float NormalizedTime() const { return Length() > 0 ? float(time / Length()) : 1; }
    void SetNormalizedTime(float part) { SetTime(part * Length()); }

    // Below 0 the clip plays backwards.
    float Speed() const { return speed; }
    void SetSpeed(float newSpeed) { speed = newSpeed; }
    float Weight() const { return weight; }
    void SetWeight(float newWeight) { weight = targetWeight = newWeight; }
    // With Default, the clip's own setting applies, or if it has none, that of the ClipPlayer.
    ClipWrap Wrap() const { return wrap; }
    void SetWrap(ClipWrap newWrap) { wrap = newWrap; }
    ClipBlend Blend() const { return blend; }
    void SetBlend(ClipBlend newBlend) { blend = newBlend; }

private:
    friend class ClipPlayer;

    std::string name;
    Ref<AnimationClip> clip;
    bool isEnabled = false;
    double time = 0;
    double calledUpTo = 0;
    float speed = 1;
    float weight = 1;
    ClipWrap wrap = ClipWrap::Default;
    ClipBlend blend = ClipBlend::Blend;

    // The weight that the clip is fading to, and its change per second.
    float targetWeight = 1;
    float fadeSpeed = 0;
    float shownWeight = 0;
    // The seconds until another clip, which is fading in, covers this one. Then this one stops.
    float endsIn = Math::Infinity;
    // The frame in which the clip was started, or -1. No time passes for the clip in that frame.
    int startFrame = -1;
};

// Plays clips by name on its object, without a state machine. A clip that starts later lies over those that play
// already.
class ClipPlayer final : public Component, public Animated {
public:
    // The clip that plays when no other is named; it is also one of the player's clips.
    AnimationClip *DefaultClip() const { return defaultClip.Get(); }
    void SetDefaultClip(AnimationClip *clip) { defaultClip = clip; }
    // Whether the default clip plays whenever the component is enabled.
    bool PlaysAutomatically() const { return playsAutomatically; }
    void SetPlaysAutomatically(bool plays) { playsAutomatically = plays; }
    ClipWrap Wrap() const { return wrap; }
    void SetWrap(ClipWrap newWrap) { wrap = newWrap; }

    // Replaces a clip that has this name already.
    ClipState *AddClip(AnimationClip *clip, std::string_view name = {});
    void RemoveClip(std::string_view name);
    AnimationClip *GetClip(std::string_view name) const;
    // Null if there is no clip of this name.
    ClipState *State(std::string_view name) const;
    std::vector<ClipState *> States() const;

    // Plays the clip from its beginning, unless it plays already; all others stop. Returns false if there is no such
    // clip.
    bool Play();
    bool Play(std::string_view name);
    // Fades the clip in over all others, which stop at the end of the fade.
    bool CrossFade(std::string_view name, float seconds = 0.3f);
    // Fades the clip to this weight; the other clips keep playing.
    bool Blend(std::string_view name, float targetWeight = 1, float seconds = 0.3f);
    // Plays the clip as soon as everything that plays now has ended.
    bool PlayQueued(std::string_view name) { return CrossFadeQueued(name, 0); }
    // Fades the clip in over the end of the clips that are playing, so that the fade ends together with them.
    bool CrossFadeQueued(std::string_view name, float seconds = 0.3f);

    // Stopped clips leave the object in its pose.
    void Stop();
    void Stop(std::string_view name);
    // Sets clips back to their beginning. Clips that are playing continue from there.
    void Rewind();
    void Rewind(std::string_view name);
    // Gives the object the pose of the clips that are enabled now, without waiting for the frame.
    void Sample();
    bool IsPlaying() const;
    bool IsPlaying(std::string_view name) const;

    static void Describe(TypeDescription<ClipPlayer> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct Queued {
        std::string name;
        float fade;
    };

    void Animate(float deltaTime) override;
    void Advance(ClipState &state, float deltaTime) const;
    bool HasEnded(const ClipState &state) const;
    void Pose();
    void StartQueued();

    // Enables the clip and puts it over all others.
    ClipState *Start(std::string_view name);
    static void StopState(ClipState &state);
    ClipWrap WrapOf(const ClipState &state) const;
    void AddOwnClips() const;

    Ref<AnimationClip> defaultClip;
    std::vector<Ref<AnimationClip>> clips;
    bool playsAutomatically = true;
    ClipWrap wrap = ClipWrap::Default;

    // In the order in which they were last started. `clips` and defaultClip are added at the first use.
    mutable std::vector<std::shared_ptr<ClipState>> states;
    mutable bool hasOwnClips = false;
    std::vector<Queued> queue;
    ClipRig rig;
};

}

using namespace Hostside;
