#pragma once

#include "Hostside/Animation/AnimationLoop.h"
#include "Hostside/Animation/ClipRig.h"
#include "Hostside/Scene/Component.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

// The numbers stand in files.
enum class ClipBlend { Blend = 0, Additive = 1 };

// A clip in a ClipPlayer, with how it plays there.
class ClipState final : public Target {
public:
    const std::string &Name() const { return name; }
    AnimationClip *Clip() const { return clip.Get(); }
    float Length() const { return clip ? clip->Length() : 0; }

    // Whether it plays now.
    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled) { isEnabled = enabled; }
    // In seconds; loops count on. Setting it makes no calls.
    float Time() const { return float(time); }
    void SetTime(float seconds) { time = calledUpTo = seconds; }
    float NormalizedTime() const { return Length() > 0 ? float(time / Length()) : 1; }
    void SetNormalizedTime(float part) { SetTime(part * Length()); }

    // Below 0 it plays backwards.
    float Speed() const { return speed; }
    void SetSpeed(float newSpeed) { speed = newSpeed; }
    float Weight() const { return weight; }
    void SetWeight(float newWeight) { weight = targetWeight = newWeight; }
    // Default means that of the clip, then that of the player.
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

    // Where the weight goes, and how much a second.
    float targetWeight = 1;
    float fadeSpeed = 0;
    float shownWeight = 0;
    // When one that fades in has covered it.
    float endsIn = Math::Infinity;
    // Its time begins in the frame in which it was started.
    int startFrame = -1;
};

// Plays clips by name on its object, without a state machine. What starts later lies over what plays already.
class ClipPlayer final : public Component, public Animated {
public:
    // The clip that plays when no other is named; it belongs to the clips.
    AnimationClip *DefaultClip() const { return defaultClip.Get(); }
    void SetDefaultClip(AnimationClip *clip) { defaultClip = clip; }
    // Whenever the component is enabled.
    bool PlaysAutomatically() const { return playsAutomatically; }
    void SetPlaysAutomatically(bool plays) { playsAutomatically = plays; }
    ClipWrap Wrap() const { return wrap; }
    void SetWrap(ClipWrap newWrap) { wrap = newWrap; }

    // In place of one that has this name already.
    ClipState *AddClip(AnimationClip *clip, std::string_view name = {});
    void RemoveClip(std::string_view name);
    AnimationClip *GetClip(std::string_view name) const;
    // None where there is no clip of this name.
    ClipState *State(std::string_view name) const;
    std::vector<ClipState *> States() const;

    // From its beginning, unless it plays already; all others stop. False where there is no such clip.
    bool Play();
    bool Play(std::string_view name);
    // Fades it in over all others, which stop at the end of the fade.
    bool CrossFade(std::string_view name, float seconds = 0.3f);
    // Brings it to the weight, beside the others.
    bool Blend(std::string_view name, float targetWeight = 1, float seconds = 0.3f);
    // As soon as everything that plays now has ended.
    bool PlayQueued(std::string_view name) { return CrossFadeQueued(name, 0); }
    // So early that the fade is over with the end of what plays now.
    bool CrossFadeQueued(std::string_view name, float seconds = 0.3f);

    // The pose stays.
    void Stop();
    void Stop(std::string_view name);
    // Back to the beginning; what plays goes on from there.
    void Rewind();
    void Rewind(std::string_view name);
    // Takes the pose of what is enabled now, without waiting for the frame.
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

    // Enables it over all others.
    ClipState *Start(std::string_view name);
    static void StopState(ClipState &state);
    ClipWrap WrapOf(const ClipState &state) const;
    void AddOwnClips() const;

    Ref<AnimationClip> defaultClip;
    std::vector<Ref<AnimationClip>> clips;
    bool playsAutomatically = true;
    ClipWrap wrap = ClipWrap::Default;

    // The one that was started last comes last. They are made from the fields at the first use.
    mutable std::vector<std::shared_ptr<ClipState>> states;
    mutable bool hasOwnClips = false;
    std::vector<Queued> queue;
    ClipRig rig;
};

}

using namespace Hostside;
