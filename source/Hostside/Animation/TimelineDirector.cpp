/*
 * Moves a timeline's time on and hands it to the clips' behaviours and the signal receivers. Play
 * only marks the start; after that Animate advances `time` and calls Show, which builds the graph
 * on first use, updates the clips and sends the signals passed since `shownTime`. Reaching the
 * end, being disabled or getting another timeline all lead to Stop, which takes the graph apart.
 * Behaviours and receivers may call back into the director, so Show holds its own reference to the
 * graph and checks that it is still the current one.
 */
#include "Hostside/Animation/TimelineDirector.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>

namespace Hostside {

DESCRIBED_ENUM(TimelineUpdate, "Hostside.TimelineUpdate", {"GameTime", TimelineUpdate::GameTime},
               {"Manual", TimelineUpdate::Manual})

void SignalReceiver::Describe(TypeDescription<SignalReceiver> type) {
    type.Base<Component>().Fields<&SignalReceiver::signals>();
}
DESCRIBED_TYPE(SignalReceiver, "Hostside.SignalReceiver")

void SignalReceiver::OnSignal(const std::string &name) {
    if (const auto calls = signals.find(name); calls != signals.end())
        calls->second.Invoke();
}

void TimelineDirector::Describe(TypeDescription<TimelineDirector> type) {
    using Self = TimelineDirector;
    type.Base<Component>().Fields<&Self::timeline, &Self::bindings, &Self::playsOnAwake, &Self::updateMode>();
}
DESCRIBED_TYPE(TimelineDirector, "Hostside.TimelineDirector")

struct TimelineDirector::Playable {
    double start;
    double duration;
    std::unique_ptr<TimelineBehaviour> behaviour;
    bool isPlaying = false;
};

struct TimelineDirector::Graph {
    std::vector<Playable> playables;
};

TimelineDirector::TimelineDirector() = default;
TimelineDirector::~TimelineDirector() = default;

void TimelineDirector::OnEnabled() {
    AnimationLoop::Current().Add(*this);
    if (playsOnAwake && timeline)
        Play();
}

void TimelineDirector::OnDisabled() {
    AnimationLoop::Current().Remove(*this);
    Stop();
}

void TimelineDirector::SetTimeline(Hostside::Timeline *newTimeline) {
    // The graph holds behaviours made from the old timeline's clips, so it has to go first.
    Stop();
    timeline = newTimeline;
}

float TimelineDirector::Duration() const { return timeline ? timeline->Duration() : 0; }

Object *TimelineDirector::Find(std::string_view name) const {
    // A binding wins over the path, even if it holds null: the path is not tried then.
    if (const auto bound = bindings.find(std::string(name)); bound != bindings.end())
        return bound->second.Get();
    const Transform *found = name.empty() ? GetTransform() : GetTransform()->Find(name);
    return found ? found->Host() : nullptr;
}

// --- Playing ---

void TimelineDirector::Play() {
    if (std::exchange(isPlaying, true))
        return;
    startFrame = FrameTime::FrameCount();
    // Just below the current time, so that a signal at exactly this moment is still sent:
    // SendSignals leaves out moments up to and including `after`.
    shownTime = std::nextafter(time, -1);
    OnPlayed.Raise(this);
}

void TimelineDirector::Stop() {
    // Comes before the reset, since the clips' last frame is computed from `time`.
    EndGraph();
    time = shownTime = 0;
    rootSpeed = 1;
    if (std::exchange(isPlaying, false))
        OnStopped.Raise(this);
}

void TimelineDirector::Animate(float deltaTime) {
    if (!isPlaying || updateMode == TimelineUpdate::Manual)
        return;
    const float passed = startFrame == FrameTime::FrameCount() ? 0 : deltaTime * rootSpeed;
    time = std::min(time + passed, double(Duration()));
    Show(passed);
    // A callback within Show may have stopped the director already.
    if (isPlaying && time >= Duration() - closeEnough)
        Stop();
}

void TimelineDirector::Show(float deltaTime) {
    if (!graph)
        BuildGraph();
    const std::shared_ptr<Graph> shown = graph;
    const double before = std::exchange(shownTime, time);
    for (size_t i = 0; graph == shown && i < shown->playables.size(); ++i) {
        Playable &playable = shown->playables[i];
        const double end = playable.start + playable.duration;
        // The end is exclusive, so of two adjoining clips only the later one is inside. A clip
        // that one frame jumps over still gets its last moment: with start 1 and duration 2, going
        // from 0.5 to 3.5 processes clip time 2 and then pauses it.
        const bool isInside = time >= playable.start && time < end;
        const bool isPassed = before < playable.start && time >= end;
        if (!playable.isPlaying && !isInside && !isPassed)
            continue;
        // Set before the callbacks: if one of them calls Stop, EndGraph pauses a clip that is
        // inside, but leaves the pause of a finished one to the code below.
        playable.isPlaying = isInside;
        const double clipTime = std::clamp(time - playable.start, 0.0, playable.duration);
        const TimelineFrame frame{clipTime, playable.duration, deltaTime};
        Guarded([&] { playable.behaviour->ProcessFrame(frame); });
        if (!isInside)
            Guarded([&] { playable.behaviour->OnBehaviourPause(frame); });
    }
    // Evaluate() on a stopped director shows the clips but sends no signals.
    if (isPlaying && graph == shown)
        SendSignals(before, time);
}

void TimelineDirector::SendSignals(double after, double upTo) {
    const Ref<Hostside::Timeline> sender = timeline;
    for (size_t i = 0; sender && i < sender->Signals().size(); ++i) {
        const auto &[moment, name] = sender->Signals()[i];
        if (moment <= after || moment > upTo)
            continue;
        for (const Ref<SignalReceiver> receiver : GetComponents<SignalReceiver>()) {
            if (receiver)
                Guarded([&] { receiver->OnSignal(name); });
        }
    }
}

void TimelineDirector::BuildGraph() {
    graph = std::make_shared<Graph>();
    for (const auto &track : timeline ? timeline->Tracks() : std::vector<std::shared_ptr<const TimelineTrack>>()) {
        for (size_t i = 0; !track->IsMuted() && i < track->Clips().size(); ++i) {
            const TimelineClip &clip = *track->Clips()[i];
            graph->playables.push_back({clip.Start(), clip.Duration(), clip.CreatePlayable(*this, *Host())});
        }
    }
}

void TimelineDirector::EndGraph() {
    // Detached before the callbacks run, so that a Stop called by one of them finds no graph and
    // does not end it twice.
    const std::shared_ptr<Graph> ended = std::exchange(graph, nullptr);
    if (!ended)
        return;
    for (Playable &playable : ended->playables) {
        const double clipTime = std::clamp(time - playable.start, 0.0, playable.duration);
        if (std::exchange(playable.isPlaying, false))
            Guarded([&] { playable.behaviour->OnBehaviourPause({clipTime, playable.duration, 0}); });
        Guarded([&] { playable.behaviour->OnGraphStop(); });
    }
}

}
