/*
 * Runs bursts of tweens and spreads out their departures and arrivals. The Activate overloads here
 * end up in Plan, which lists the tween and may lengthen its delay and duration, before the flight
 * starts. OnUpdate then steps the listed tweens and drops those that have ended, and
 * tweensComplete is invoked when the list becomes empty. Callbacks may change the list at any
 * step, so the loops are written to allow for that.
 */
#include "Engine/UI/Motion/Tweener.h"

#include "Engine/UI/Motion/TweenViews.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Norvex {

namespace {
// The most tweens that are timed to arrive one by one; further ones keep their own duration. Whenever a tween arrives,
// the count starts again at 0.
constexpr int MaxPlannedArrivals = 5;
}

void Tweener::Activate(const std::shared_ptr<Tween> &tween, Component &subject, const Vector3 &origin,
                       const Vector3 &destination, TweenEvents events) {
    // Plan has to come first: the tween reads its delay and duration as soon as it is activated,
    // and with both at 0 it ends within that call.
    Plan(tween, *subject.GetTransform(), origin, destination);
    tween->Activate(*subject.GetTransform(), origin, destination, std::move(events));
}

std::shared_ptr<Tween> Tweener::Activate(const Tween &prototype, Component &subject, const Vector3 &origin,
                                         const Vector3 &destination, TweenEvents events) {
    // Plan changes the delay and the duration, so it must work on a copy and leave the prototype
    // as it is.
    const std::shared_ptr<Tween> tween = prototype.Clone();
    Activate(tween, subject, origin, destination, std::move(events));
    return tween;
}

std::shared_ptr<Tween> Tweener::Activate(const Tween &prototype, Component &subject, const Vector3 &destination,
                                         TweenEvents events) {
    return Activate(prototype, subject, prototype.PlaceOf(*subject.GetTransform()), destination, std::move(events));
}

std::shared_ptr<Tween> Tweener::Activate(Component &subject, const Vector3 &origin, const Vector3 &destination,
                                         TweenEvents events) {
    const Tween *prototype = TweenPrototype();
    return prototype ? Activate(*prototype, subject, origin, destination, std::move(events)) : nullptr;
}

std::shared_ptr<Tween> Tweener::Activate(Component &subject, const Vector3 &destination, TweenEvents events) {
    const Tween *prototype = TweenPrototype();
    return prototype ? Activate(*prototype, subject, destination, std::move(events)) : nullptr;
}

std::shared_ptr<Tween> Tweener::Activate(TweenView &view, const Vector3 &destination, TweenEvents events) {
    const Vector3 origin = view.Prototype().PlaceOf(*view.GetTransform());
    // Cloned here rather than in Show, so that Plan can set the times before the flight starts.
    // Show gets no duration and therefore keeps the planned one. OnUpdate steps the tween, so the
    // view must not.
    const std::shared_ptr<Tween> tween = view.Prototype().Clone();
    Plan(tween, *view.GetTransform(), origin, destination);
    view.Show({.origin = origin,
               .destination = destination,
               .tweenOverride = tween,
               .events = std::move(events),
               .isUpdatedExternally = true});
    return tween;
}

void Tweener::Plan(const std::shared_ptr<Tween> &tween, const Transform &subject, const Vector3 &origin,
                   const Vector3 &destination) {
    activeTweens.push_back(tween);
    tween->orientation = orientation;
    const float now = FrameTime::SinceStart();
    // With an interval of 0.1, three tweens without delay that are added at time 10 start at 10,
    // 10.1 and 10.2. A longer delay of the tween's own is kept, and moves later departures back as
    // well.
    if (nextDepartureTime > now + tween->startDelay)
        tween->startDelay = nextDepartureTime - now;
    nextDepartureTime = now + tween->startDelay + minimumDepartureInterval;
    // Must precede the planning of the arrival, which needs the final duration. At scale 1, a
    // duration of 0.5 and a distance of 4 give 2 seconds.
    if (fixedSpeed)
        tween->duration *= Math::Distance(origin, destination) * subject.LossyScale().x;
    if (arrivalDelayCount < MaxPlannedArrivals) {
        ++arrivalDelayCount;
        // Flights are only ever lengthened. With an interval of 0.1, two tweens of 0.5 seconds
        // that both start at time 10 arrive at 10.5 and 10.6, the second one having been stretched
        // to 0.6 seconds.
        if (nextArrivalTime > now + tween->startDelay + tween->duration)
            tween->duration = nextArrivalTime - now - tween->startDelay;
        nextArrivalTime = now + tween->startDelay + tween->duration + minimumArrivalInterval;
    }
}

void Tweener::OnUpdate() {
    // Goes backwards, so that removing the current tween doesn't shift those still to be stepped.
    for (size_t i = activeTweens.size(); i-- > 0;) {
        // Callbacks may have ended other tweens.
        if (i >= activeTweens.size())
            continue;
        // A copy of the pointer, because a callback during Step may remove the tween from the
        // list.
        const std::shared_ptr<Tween> tween = activeTweens[i];
        // Refreshed in each frame, so a change of orientation also reaches flights that are under
        // way.
        tween->orientation = orientation;
        tween->Step(FrameTime::Delta());
        // Erased by value, since callbacks may have moved it to another index. If it is no longer
        // listed, CompleteAll or KillAll has removed it and has dealt with tweensComplete itself.
        if (tween->IsActive() || std::erase(activeTweens, tween) == 0)
            continue;
        arrivalDelayCount = 0;
        // A callback may have started a new flight, which keeps the burst going.
        if (activeTweens.empty())
            tweensComplete.Invoke();
    }
}

void Tweener::CompleteAll() {
    // The newest tween is completed first. Each leaves the list before its callbacks run, and
    // tweens that those callbacks add are completed in the same loop.
    while (!activeTweens.empty()) {
        const std::shared_ptr<Tween> tween = std::move(activeTweens.back());
        activeTweens.pop_back();
        tween->ForceComplete();
    }
    // Also invoked if no tween was running.
    tweensComplete.Invoke();
}

void Tweener::KillAll() {
    for (const std::shared_ptr<Tween> &tween : std::exchange(activeTweens, {}))
        tween->Stop();
    // Drops the waiting callbacks, so that the end of a later burst doesn't call them.
    tweensComplete.Clear();
}

void Tweener::Describe(TypeDescription<Tweener> type) {
    type.Base<Component>()
        .Methods<&Tweener::CompleteAll, &Tweener::KillAll>()
        .Fields<&Tweener::minimumDepartureInterval, &Tweener::minimumArrivalInterval, &Tweener::fixedSpeed>();
}

void WorldSpaceTweener::Describe(TypeDescription<WorldSpaceTweener> type) { type.Base<PlaneTweener>(); }

DESCRIBED_TYPE(Tweener, "Norvex.Tweener")
DESCRIBED_TYPE(PlaneTweener, "Norvex.PlaneTweener")
DESCRIBED_TYPE(OrientedPlaneTweener, "Norvex.OrientedPlaneTweener")
DESCRIBED_TYPE(PoseTweener, "Norvex.PoseTweener")
DESCRIBED_TYPE(CurveTweener, "Norvex.CurveTweener")
DESCRIBED_TYPE(WorldSpaceTweener, "Norvex.WorldSpaceTweener")

}
