#include "Engine/UI/Motion/Directors.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Norvex {

// Returns the speed that fits the remaining time into this many seconds. It is below 1 if less time remains than that,
// and never infinite, even for 0 seconds.
static float SpeedToFit(float remaining, float seconds) {
    using Limits = std::numeric_limits<float>;
    return std::min(remaining / std::max(seconds, Limits::denorm_min()), Limits::max());
}

void PlayableDirectorController::OnCreated() {
    SignalReceiver::OnCreated();
    if (!playableDirector)
        playableDirector = GetComponent<TimelineDirector>();
    if (!playableDirector)
        return;
    // The timeline may have started before this component was created.
    playableDirector->SetPlaysOnAwake(false);
    playableDirector->Stop();
    playableDirector->OnPlayed.Add(Delegate(this, &PlayableDirectorController::OnDirectorPlayed));
    playableDirector->OnStopped.Add(Delegate(this, &PlayableDirectorController::OnDirectorStopped));
}

void PlayableDirectorController::OnDirectorPlayed(TimelineDirector *) {
    isPlaying = true;
    OnPlay.Invoke();
}

void PlayableDirectorController::OnDirectorStopped(TimelineDirector *) {
    isPlaying = false;
    OnStop.Invoke();
}

void PlayableDirectorController::SetTime(float seconds) {
    if (playableDirector)
        playableDirector->SetTime(seconds);
}

void PlayableDirectorController::Play() {
    SetActive(true);
    if (!playableDirector) {
        OnPlay.Invoke();
        OnStop.Invoke();
    } else if (!playableDirector->IsPlaying()) {
        playableDirector->Play();
    }
}

void PlayableDirectorController::Stop(float stopDuration) {
    if (!playableDirector || !playableDirector->IsPlaying())
        return OnStop.Invoke();
    if (const float speed = SpeedToFit(Duration() - Time(), stopDuration); speed > 1)
        SetSpeed(speed);
}

// --- Series ---

void SeriesDirector::Enqueue(IDirector &director) {
    director.SetActive(false);
    queuedDirectors.emplace_back(&director);
}

float SeriesDirector::Duration() const {
    float longest = 0;
    const auto measure = [&](const Ref<IDirector> &member) {
        longest = std::max(longest, member ? member->Duration() : 0);
    };
    std::ranges::for_each(queuedDirectors, measure);
    std::ranges::for_each(activeDirectors, measure);
    return std::max(0.0f, nextPlaytime - time) + playInterval * float(queuedDirectors.size()) + longest;
}

void SeriesDirector::Play() {
    nextPlaytime = time = 0;
    stopTimeScale = 1;
    SetActive(true);
    isPlaying = true;
    OnPlay.Invoke();
    if (maxDuration > 0)
        Stop(maxDuration);
}

void SeriesDirector::Stop(float stopDuration) {
    const float speed = SpeedToFit(Duration() - time, stopDuration);
    if (speed < 1)
        return;
    stopTimeScale = speed;
    for (const Ref<IDirector> &member : std::exchange(activeDirectors, {})) {
        if (member)
            member->Stop((member->Duration() - member->Time()) / stopTimeScale);
    }
}

void SeriesDirector::OnUpdate() {
    if (!isPlaying)
        return;
    time += FrameTime::Delta() * stopTimeScale;
    DropStoppedMembers();
    while (!queuedDirectors.empty() && time >= nextPlaytime)
        PlayNextMember();
    if (IsComplete()) {
        isPlaying = false;
        OnStop.Invoke();
    }
}

void SeriesDirector::DropStoppedMembers() {
    // A handler may call Stop, which clears the list.
    for (size_t i = activeDirectors.size(); i-- > 0 && i < activeDirectors.size();) {
        const Ref<IDirector> member = activeDirectors[i];
        if (member && member->IsPlaying())
            continue;
        activeDirectors.erase(activeDirectors.begin() + ptrdiff_t(i));
        if (member)
            OnMemberStopped.Raise(member.Get());
    }
}

void SeriesDirector::PlayNextMember() {
    const Ref<IDirector> member = queuedDirectors.front();
    queuedDirectors.pop_front();
    if (!member)
        return;
    nextPlaytime = time + playInterval;
    activeDirectors.push_back(member);
    member->SetActive(true);
    member->Play();
    OnPlayMember.Raise(member.Get());
    if (member)
        member->Stop(member->Duration() / stopTimeScale);
}

void PlayableDirectorController::Describe(TypeDescription<PlayableDirectorController> type) {
    type.Base<SignalReceiver>()
        .Interface<IDirector>()
        .Fields<&PlayableDirectorController::playableDirector>()
        .Methods<&PlayableDirectorController::Play, &PlayableDirectorController::Stop,
                 &PlayableDirectorController::SetSpeed>();
}
void SeriesDirector::Describe(TypeDescription<SeriesDirector> type) {
    type.Base<Component>()
        .Interface<IDirector>()
        .Fields<&SeriesDirector::playInterval, &SeriesDirector::maxDuration>()
        .Methods<&SeriesDirector::Play, &SeriesDirector::Stop>();
}

DESCRIBED_TYPE(PlayableDirectorController, "Norvex.PlayableDirectorController")
DESCRIBED_TYPE(SeriesDirector, "Norvex.SeriesDirector")

}
