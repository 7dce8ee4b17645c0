/*
 * Moves objects over several frames and raises events by time or by choice. A RoutineTween is
 * started by Initialize() and advanced by Step(), which RunAndWait() calls once a frame; the curve
 * variant only changes the position that each step computes. The Tween in the Reference namespace
 * has no routine: its owner polls Update() until it returns false. The sequencer keeps the indices
 * of events still to come in a queue.
 */
#include "SecondEngine/Presentation/Tweens.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void Sequencer::Event::Describe(TypeDescription<Event> type) { type.Fields<&Event::time, &Event::event>(); }
void Sequencer::Describe(TypeDescription<Sequencer> type) {
    type.Base<Component>().Fields<&Sequencer::loop, &Sequencer::events>().Mark(Handlers<&Sequencer::Reset>());
}
DESCRIBED_TYPE(Sequencer, "PuzzleGame.Sequencer")
void Selector::Selection::Describe(TypeDescription<Selection> type) {
    type.Fields<&Selection::name, &Selection::select, &Selection::unSelect>();
}
void Selector::Describe(TypeDescription<Selector> type) { type.Fields<&Selector::selections>(); }
void Showcase::Describe(TypeDescription<Showcase> type) {
    type.Base<Component>().Fields<&Showcase::prototypes, &Showcase::instantiated>().Mark(Handlers<&Showcase::Next>());
}
DESCRIBED_TYPE(Showcase, "PuzzleGame.Showcase")

// --- Moves ---

void RoutineTween::Initialize(Transform &moved, float seconds, const Vector3 &newDestination) {
    transform = &moved;
    duration = seconds;
    elapsedTime = 0;
    origin = moved.LocalPosition();
    destination = newDestination;
    isDone = false;
    // Ends a RunAndWait() that still waits for the former move. Initialize() must therefore come
    // before the RunAndWait() that belongs to it.
    ++moves;
}

void RoutineTween::Reset() {
    transform = nullptr;
    duration = elapsedTime = 0;
    origin = destination = {};
    isDone = false;
    ++moves;
}

Vector3 RoutineTween::StepPosition(const Vector3 &from, const Vector3 &to, float part) const {
    return from + (to - from) * Math::Clamp01(part);
}

bool RoutineTween::Step() {
    if (isDone || !transform)
        return false;
    elapsedTime += FrameTime::Delta();
    // Decided before the division below, so a duration of 0 arrives in the first step and is never
    // a divisor. With a duration of 0.5, an elapsed time of 0.2 gives the part 0.4.
    isDone = duration <= elapsedTime;
    transform->SetLocalPosition(StepPosition(origin, destination, isDone ? 1 : elapsedTime / duration));
    onStep.Raise();
    return !isDone;
}

Routine RoutineTween::RunAndWait() {
    const uint32_t move = moves;
    // The count is compared before Step() is called; otherwise an outdated routine would advance
    // the new move a second time in the same frame.
    while (move == moves && Step())
        co_await NextFrame();
}

void RoutineCurveTween::Reset() {
    RoutineTween::Reset();
    xOffsetCurve = yOffsetCurve = zOffsetCurve = {};
}

Vector3 RoutineCurveTween::StepPosition(const Vector3 &from, const Vector3 &to, float part) const {
    // A curve without keys adds nothing. Offsets also count at part 1, so a curve must end at 0
    // for the object to stop exactly at its destination.
    const auto offset = [part](const AnimationCurve &curve) { return curve.Keys().empty() ? 0 : curve.Evaluate(part); };
    return RoutineTween::StepPosition(from, to, part) +
           Vector3(offset(xOffsetCurve), offset(yOffsetCurve), offset(zOffsetCurve));
}

// --- Sequences and selections ---

void Sequencer::Reset() {
    elapsedTime = 0;
    queue.Clear();
    for (size_t i = 0; i < events.size(); ++i)
        queue.Push(i);
}

void Sequencer::OnUpdate() {
    // The count is taken first, because events that aren't due go back into the queue and would be
    // popped again without end.
    for (size_t count = queue.Count(); count > 0; --count) {
        const size_t next = queue.Pop();
        if (float(events[next].time) <= elapsedTime)
            events[next].event.Invoke();
        else
            queue.Push(next);
    }
    // Time advances after the check, so events at time 0 are called in the first update.
    if (!queue.IsEmpty())
        elapsedTime += FrameTime::Delta();
    else if (loop)
        Reset();
    else
        SetEnabled(false);
}

void Selector::Select(int32_t index) {
    if (index < 0 || index >= std::ssize(selections))
        return;
    // Choosing the current index again raises both its `unSelect` and its `select` events.
    if (selectionId)
        selections[size_t(*selectionId)].unSelect.Invoke();
    selectionId = index;
    selections[size_t(index)].select.Invoke();
}

void Selector::Increment() {
    const int32_t next = selectionId ? *selectionId + 1 : 0;
    selectionId = next < std::ssize(selections) ? next : 0;
}

void Showcase::Next() {
    if (instance)
        Destroy(instance);
    if (prototypes.empty())
        return;
    // The index starts at -1, so three prototypes are shown in the order 0, 1, 2, 0.
    index = (index + 1) % int32_t(prototypes.size());
    instance = Instantiate(prototypes[size_t(index)].Get());
    instantiated.Invoke(instance->Name());
}

}

namespace PuzzleGame::Reference {

void Tween::Initialize(Transform &moved, float seconds, const Vector3 &newDestination, std::optional<Vector3> from,
                       Action completed) {
    // `elapsedTime` isn't touched here: call Reset() before the tween is used for another move.
    transform = &moved;
    duration = seconds;
    destination = newDestination;
    origin = from ? *from : moved.Position();
    onComplete = std::move(completed);
    initialized = true;
}

bool Tween::Update() {
    // True means "not finished", so an owner that drops finished tweens keeps one that hasn't been
    // started.
    if (!initialized)
        return true;
    if (transform)
        transform->SetPosition(origin +
                               (destination - origin) * (duration > 0 ? Math::Clamp01(elapsedTime / duration) : 1));
    // The owner must stop calling or Reset() after false, since another call would come here again
    // and repeat the callback.
    if (duration < elapsedTime) {
        onComplete.TryCall();
        return false;
    }
    elapsedTime += FrameTime::Delta();
    return true;
}

void Tween::Reset() {
    elapsedTime = 0;
    initialized = false;
}

}
