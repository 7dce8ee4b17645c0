/*
 * Plays a set of named clips on one host, blending them by weight. Play, CrossFade and Blend only
 * mark states as running or stopped and set their weights and order; the pose follows in Animate
 * or Sample. Animate advances the running states, poses them, makes the calls of their clips,
 * stops those that have ended and then starts a queued clip if nothing holds it back. The states
 * for the player's own clips are created on first use, which State takes care of.
 */
#include "Hostside/Animation/ClipPlayer.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

#include <algorithm>

namespace Hostside {

DESCRIBED_ENUM(ClipBlend, "Hostside.ClipBlend", {"Blend", ClipBlend::Blend}, {"Additive", ClipBlend::Additive})

void ClipPlayer::Describe(TypeDescription<ClipPlayer> type) {
    type.Base<Component>()
        .Field<&ClipPlayer::defaultClip>("clip")
        .Fields<&ClipPlayer::clips, &ClipPlayer::playsAutomatically, &ClipPlayer::wrap>()
        .Method<static_cast<bool (ClipPlayer::*)()>(&ClipPlayer::Play)>("Play");
}
DESCRIBED_TYPE(ClipPlayer, "Hostside.ClipPlayer")

void ClipPlayer::OnEnabled() {
    AnimationLoop::Current().Add(*this);
    // Disabling leaves the states as they are, so a clip that was playing goes on here rather than
    // starting over.
    if (playsAutomatically && !IsPlaying())
        Play();
}

void ClipPlayer::OnDisabled() { AnimationLoop::Current().Remove(*this); }

// --- Clips ---

void ClipPlayer::AddOwnClips() const {
    // The flag is set before any clip is added, because AddClip comes back here through RemoveClip
    // and State, and would otherwise never finish.
    if (std::exchange(hasOwnClips, true))
        return;
    auto &self = const_cast<ClipPlayer &>(*this);
    for (const Ref<AnimationClip> &clip : clips)
        self.AddClip(clip.Get());
    if (defaultClip && !State(defaultClip->Name()))
        self.AddClip(defaultClip.Get());
}

ClipState *ClipPlayer::State(std::string_view name) const {
    AddOwnClips();
    const auto found = std::ranges::find(states, name, &ClipState::Name);
    return found == states.end() ? nullptr : found->get();
}

std::vector<ClipState *> ClipPlayer::States() const {
    AddOwnClips();
    std::vector<ClipState *> all;
    std::ranges::transform(states, std::back_inserter(all), &std::shared_ptr<ClipState>::get);
    return all;
}

ClipState *ClipPlayer::AddClip(AnimationClip *clip, std::string_view name) {
    if (!clip)
        return nullptr;
    const std::string_view ownName = name.empty() ? std::string_view(clip->Name()) : name;
    RemoveClip(ownName);
    const auto state = std::make_shared<ClipState>();
    state->name = ownName;
    state->clip = clip;
    states.push_back(state);
    return state.get();
}

void ClipPlayer::RemoveClip(std::string_view name) {
    if (const ClipState *state = State(name))
        std::erase_if(states, [state](const std::shared_ptr<ClipState> &other) { return other.get() == state; });
}

AnimationClip *ClipPlayer::GetClip(std::string_view name) const {
    const ClipState *state = State(name);
    return state ? state->Clip() : nullptr;
}

ClipWrap ClipPlayer::WrapOf(const ClipState &state) const {
    for (const ClipWrap choice : {state.wrap, state.clip ? state.clip->Wrap() : ClipWrap::Default, wrap}) {
        if (choice != ClipWrap::Default)
            return choice;
    }
    return ClipWrap::Once;
}

// --- Playing ---

ClipState *ClipPlayer::Start(std::string_view name) {
    ClipState *state = State(name);
    if (!state)
        return nullptr;
    // Cancels the end that an earlier CrossFade to another clip may have set.
    state->endsIn = Math::Infinity;
    if (std::exchange(state->isEnabled, true))
        return state;
    state->startFrame = FrameTime::FrameCount();
    // Lies just below the start time, so that calls at exactly that time fall into the first range
    // passed to MakeCalls.
    state->calledUpTo = std::nextafter(state->time, -1);
    state->shownWeight = 0;
    const auto place = std::ranges::find(states, state, &std::shared_ptr<ClipState>::get);
    // Moves the state to the end, so that Pose applies it after those already running. Pointers to
    // states stay valid, as only the shared pointers move.
    std::rotate(place, place + 1, states.end());
    return state;
}

void ClipPlayer::StopState(ClipState &state) {
    state.isEnabled = false;
    state.SetTime(0);
}

bool ClipPlayer::Play() { return defaultClip && Play(defaultClip->Name()); }

bool ClipPlayer::Play(std::string_view name) {
    ClipState *state = Start(name);
    if (!state)
        return false;
    state->SetWeight(1);
    for (const std::shared_ptr<ClipState> &other : states) {
        if (other.get() != state && other->isEnabled)
            StopState(*other);
    }
    return true;
}

bool ClipPlayer::CrossFade(std::string_view name, float seconds) {
    if (seconds <= 0 || !IsPlaying())
        return Play(name);
    if (!Blend(name, 1, seconds))
        return false;
    for (const std::shared_ptr<ClipState> &other : states) {
        // The others keep their weights and are stopped when the fade is over. An earlier end
        // stays: with 0.1 seconds left, a fade of 0.3 keeps 0.1.
        if (other->name != name)
            other->endsIn = std::min(other->endsIn, seconds);
    }
    return true;
}

bool ClipPlayer::Blend(std::string_view name, float targetWeight, float seconds) {
    // This must be asked before Start, which marks the state as running.
    const bool wasPlaying = IsPlaying(name);
    ClipState *state = Start(name);
    if (!state)
        return false;
    if (seconds <= 0)
        state->weight = targetWeight;
    else if (!wasPlaying)
        state->weight = 0;
    state->targetWeight = targetWeight;
    // A state at weight 0.25 that should reach 1 in 0.5 seconds gets a speed of 1.5 per second.
    state->fadeSpeed = seconds > 0 ? std::abs(targetWeight - state->weight) / seconds : 0;
    return true;
}

bool ClipPlayer::CrossFadeQueued(std::string_view name, float seconds) {
    if (!State(name))
        return false;
    queue.push_back({std::string(name), seconds});
    if (!IsPlaying())
        StartQueued();
    return true;
}

void ClipPlayer::StartQueued() {
    if (queue.empty())
        return;
    // Whether the next clip has to wait for this one: if this one loops, or has more time left than the fade to the
    // next clip takes.
    const auto holdsBack = [&](const std::shared_ptr<ClipState> &state) {
        // Clip time becomes seconds: 0.5 left at speed 2 takes 0.25, so a next clip with a fade of
        // 0.3 may start. The lower limit avoids a division by zero and makes a clip with zero or
        // negative speed hold the queue back while it is well short of its end.
        const double left = (state->Length() - state->time) / std::max(1e-6f, state->speed);
        return state->isEnabled && (AnimationClip::Loops(WrapOf(*state)) || left > queue.front().fade + closeEnough);
    };
    if (std::ranges::any_of(states, holdsBack))
        return;
    const Queued next = queue.front();
    queue.erase(queue.begin());
    CrossFade(next.name, next.fade);
}

void ClipPlayer::Stop() {
    queue.clear();
    for (const std::shared_ptr<ClipState> &state : states)
        StopState(*state);
}

void ClipPlayer::Stop(std::string_view name) {
    if (ClipState *state = State(name))
        StopState(*state);
}

void ClipPlayer::Rewind() {
    for (const std::shared_ptr<ClipState> &state : states)
        state->SetTime(0);
}

void ClipPlayer::Rewind(std::string_view name) {
    if (ClipState *state = State(name))
        state->SetTime(0);
}

bool ClipPlayer::IsPlaying() const {
    return std::ranges::any_of(states, [](const std::shared_ptr<ClipState> &state) { return state->isEnabled; });
}

bool ClipPlayer::IsPlaying(std::string_view name) const {
    const ClipState *state = State(name);
    return state && state->isEnabled;
}

// --- Frames ---

void ClipPlayer::Animate(float deltaTime) {
    if (!IsPlaying())
        return;
    for (const std::shared_ptr<ClipState> &state : states) {
        // A clip started in this frame is first shown at its start, without the frame's time.
        if (state->isEnabled)
            Advance(*state, state->startFrame == FrameTime::FrameCount() ? 0 : deltaTime);
    }
    Pose();
    // By index, since calls may start, stop, add and remove clips.
    for (size_t i = 0; i < states.size(); ++i) {
        // The copy keeps the state alive if a call removes its clip.
        const std::shared_ptr<ClipState> state = states[i];
        if (!state->isEnabled)
            continue;
        // Asked before and after the calls: a call may have started the clip anew, and it must
        // then not be stopped.
        const bool hasEnded = HasEnded(*state);
        if (state->clip)
            MakeCalls(*Host(), *state->clip, std::exchange(state->calledUpTo, state->time), state->time,
                      WrapOf(*state));
        if (hasEnded && HasEnded(*state))
            StopState(*state);
    }
    // Comes last, so that a clip whose predecessor has just ended can start in the same frame.
    StartQueued();
}

void ClipPlayer::Advance(ClipState &state, float deltaTime) const {
    state.weight = Math::MoveTowards(state.weight, state.targetWeight, state.fadeSpeed * deltaTime);
    state.endsIn -= deltaTime;
    state.time += double(deltaTime) * state.speed;
    // A clip that doesn't loop stands still at its end.
    if (!AnimationClip::Loops(WrapOf(state)))
        state.time = std::clamp(state.time, 0.0, double(state.Length()));
    // A clip that is close enough to its end to count as ended goes on to the very end, so that the calls there are
    // made, too.
    if (WrapOf(state) == ClipWrap::Once && state.speed > 0 && state.time >= state.Length() - closeEnough)
        state.time = state.Length();
}

bool ClipPlayer::HasEnded(const ClipState &state) const {
    // Both are needed, as a clip that begins to fade in has weight 0 too, but a target above 0.
    const bool isFadedOut = state.targetWeight <= 0 && state.weight <= 0;
    if (!state.clip || isFadedOut || state.endsIn <= closeEnough)
        return true;
    if (WrapOf(state) != ClipWrap::Once)
        return false;
    // Played backwards, a clip ends at 0. At speed 0 it never ends here.
    return state.speed < 0 ? state.time <= closeEnough : state.speed > 0 && state.time >= state.Length() - closeEnough;
}

void ClipPlayer::Sample() {
    // Pose reads the states directly, so they must exist by now. No time passes and no calls are
    // made.
    AddOwnClips();
    Pose();
}

void ClipPlayer::Pose() {
    rig.Begin();
    for (size_t i = 0; i < states.size(); ++i) {
        const std::shared_ptr<ClipState> state = states[i];
        if (!state->isEnabled || !state->clip)
            continue;
        const float time = state->clip->TimeWithin(state->time, WrapOf(*state));
        // Apply gets both the weight of the last pose and the new one; Start sets the former to 0
        // for a fresh start.
        const float shownWeight = std::exchange(state->shownWeight, state->weight);
        if (state->blend == ClipBlend::Additive)
            rig.Add(*Host(), *state->clip, time, state->weight);
        else
            rig.Apply(*Host(), *state->clip, time, state->weight, shownWeight);
    }
}

}
