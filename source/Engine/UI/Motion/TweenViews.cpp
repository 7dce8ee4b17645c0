/*
 * Sends views on flights and cleans up after them. Show picks a tween, places the view, calls
 * OnDeparture and then starts the tween, whose onComplete leads back to OnArrival. A firework
 * counts its flight and its effects as parts and invokes OnHidden when the count reaches 0; the
 * spawner ties that to Discard, so its clones remove themselves. A tween is stepped either by its
 * view in OnUpdate or by an external owner, not by both.
 */
#include "Engine/UI/Motion/TweenViews.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

namespace Norvex {

void TweenView::Show(const Flight &flight) {
    const std::shared_ptr<Tween> tween = flight.tweenOverride ? flight.tweenOverride : Prototype().Clone();
    const bool isOnItsWay = tween->IsActive();
    // A running tween keeps its timing. Otherwise the adjustment is added after the choice of
    // duration: 1 second with an adjustment of -0.25 gives 0.75, and with -2 it gives 0, not a
    // negative time.
    if (!isOnItsWay && flight.duration > 0)
        tween->duration = flight.duration;
    if (!isOnItsWay)
        tween->duration = std::max(tween->duration + flight.durationAdjustment, 0.0f);
    // Must be set before OnDeparture, which reads CurrentTween(), and before Activate, which may
    // already complete the flight within the call.
    currentTween = tween;
    isUpdatedExternally = flight.isUpdatedExternally;
    Host()->SetActive(true);
    if (tween->localSpace)
        GetTransform()->SetLocalPosition(flight.origin);
    else
        GetTransform()->SetPosition(flight.origin);
    OnDeparture(flight);

    TweenEvents events = flight.events;
    // The view handles its arrival first, then the caller is told. The caller's callback also runs
    // if the view reference has become null by then.
    events.onComplete = [view = Ref<TweenView>(this), onComplete = flight.events.onComplete] {
        if (view)
            view->OnArrival();
        onComplete();
    };
    // Only the subject and the callbacks are replaced here. The tween keeps its own origin,
    // destination and progress, and moves the whole view even if there is a tweenTarget.
    if (isOnItsWay) {
        tween->subject = GetTransform();
        tween->events = std::move(events);
    } else if (!tweenTarget) {
        tween->Activate(*GetTransform(), flight.origin, flight.destination, std::move(events));
    } else {
        // In local space the view already stands at the origin, so its part flies from zero: a
        // flight from (2, 1) to (5, 1) becomes one from (0, 0) to (3, 0). World positions stay as
        // they are.
        const Vector3 start = tween->localSpace ? flight.origin : Vector3::Zero;
        tween->Activate(*tweenTarget, flight.origin - start, flight.destination - start, std::move(events));
    }
}

void TweenView::ForceComplete() {
    // The local pointer keeps the tween alive if a callback starts another flight and so replaces
    // currentTween. OnUpdate does the same.
    if (const std::shared_ptr<Tween> tween = currentTween)
        tween->ForceComplete();
}

void TweenView::Discard() {
    OnShown().Invoke();
    View::Discard();
}

void TweenView::OnUpdate() {
    View::OnUpdate();
    const std::shared_ptr<Tween> tween = currentTween;
    // If the owner steps the tween, a second step here would make the flight run at double speed.
    if (tween && !isUpdatedExternally)
        tween->Step(FrameTime::Delta());
}

void TweenView::Describe(TypeDescription<TweenView> type) { type.Base<View>().Fields<&TweenView::tweenTarget>(); }
DESCRIBED_TYPE(TweenView, "Norvex.TweenView")

void OrientedPlaneTweenView::Describe(TypeDescription<OrientedPlaneTweenView> type) {
    type.Base<TweenView>().Fields<&OrientedPlaneTweenView::tween>();
}
DESCRIBED_TYPE(OrientedPlaneTweenView, "Norvex.OrientedPlaneTweenView")

void OrienterComponent::SetDestination(const Vector3 &newDestination, bool isLocal) {
    destination = newDestination.XY();
    localSpace = isLocal;
}

void OrienterComponent::OnUpdate() {
    // Does nothing until SetDestination has been called.
    if (!destination || !orientToDest)
        return;
    const Vector3 here = localSpace ? GetTransform()->LocalPosition() : GetTransform()->Position();
    const Vector2 way = *destination - here.XY();
    // The angle is measured from straight down, so a way of (0, -1) gives 0 degrees and (1, 0) a
    // quarter turn. At the destination there is no direction, and the last rotation stays.
    if (way != Vector2::Zero)
        orientToDest->SetLocalEulerAngles({0, 0, Math::SignedAngle(Vector2::Down, way)});
}

void OrienterComponent::Describe(TypeDescription<OrienterComponent> type) {
    type.Base<Component>().Fields<&OrienterComponent::orientToDest>();
}
DESCRIBED_TYPE(OrienterComponent, "Norvex.OrienterComponent")

void FireworkView::OnStart() {
    for (const Ref<ClipPlayer> &player : preventAutoPlayAgain) {
        if (player)
            player->SetPlaysAutomatically(false);
    }
}

void FireworkView::OnDeparture(const Flight &flight) {
    if (orienter)
        orienter->SetDestination(flight.destination, CurrentTween()->localSpace);
    // The 1 stands for the flight itself, and OnArrival takes it off again. With two effects that
    // have a view, the count starts at 3. Entries without a view are over from the beginning and
    // aren't counted.
    activePartCount = 1;
    for (size_t i = 0; i < viewEvents.size(); i++) {
        ViewEvent &event = viewEvents[i];
        event.isOver = !event.view;
        if (event.isOver)
            continue;
        ++activePartCount;
        event.view->Host()->SetActive(false);
        // The times come from the tween, not from the flight, whose duration may be -1 and whose
        // tween may have been given a delay. Effects that stay hidden run through the same
        // routine, so that they are counted down, too.
        StartRoutine(Play(i, CurrentTween()->startDelay, CurrentTween()->duration, !flight.disableDoobers));
    }
}

Routine FireworkView::Play(size_t index, float delay, float duration, bool isSeen) {
    // This reference is held across the waits, so viewEvents must not be resized while a routine
    // runs.
    ViewEvent &event = viewEvents[index];
    // With a delay of 0.5, a duration of 2 and an effect from 0.25 to 0.75, the effect starts
    // after 1 second and ends 1 second later.
    const float start = delay + event.normalizedStart * duration;
    if (start > 0)
        co_await WaitForSeconds(start);
    if (isSeen && event.view)
        event.view->Show();
    // The part stays in the count, so OnHidden waits until ForceComplete ends it.
    if (event.eventBased)
        co_return;
    co_await WaitForSeconds((event.normalizedEnd - event.normalizedStart) * duration);
    End(event);
}

void FireworkView::End(ViewEvent &event) {
    // Both Play and ForceComplete can get here for the same effect, but it may be counted down
    // only once per flight.
    if (std::exchange(event.isOver, true))
        return;
    // The part counts as ended when its view has finished hiding. If the view is gone, it is
    // counted at once, or the count would not reach 0.
    if (event.view)
        event.view->Hide(Delegate(this, &FireworkView::OnPartEnded));
    else
        OnPartEnded();
}

void FireworkView::OnArrival() {
    TweenView::OnArrival();
    OnPartEnded();
}

void FireworkView::OnPartEnded() {
    if (--activePartCount == 0)
        OnHidden().Invoke();
}

void FireworkView::ForceComplete() {
    // Stopped first, so that no waiting routine shows an effect that has been ended below.
    StopAllRoutines();
    TweenView::ForceComplete();
    for (ViewEvent &event : viewEvents)
        End(event);
}

void FireworkView::ViewEvent::Describe(TypeDescription<ViewEvent> type) {
    type.Fields<&ViewEvent::view, &ViewEvent::normalizedStart, &ViewEvent::normalizedEnd, &ViewEvent::eventBased>();
}

void FireworkView::Describe(TypeDescription<FireworkView> type) {
    using Self = FireworkView;
    type.Base<TweenView>().Fields<&Self::tween, &Self::viewEvents, &Self::orienter, &Self::preventAutoPlayAgain>();
}
DESCRIBED_TYPE(FireworkView, "Norvex.FireworkView")

TweenView &FireworkSpawner::CloneFirework(const Transform &target) {
    TweenView *firework = Instantiate(fireworkView);
    TweenView::Flight flight{.origin = start->Position(), .destination = target.Position()};
    // In local space the clone becomes a child of the start and flies from its zero point. With an
    // unrotated, unscaled start at (2, 0), a target at (5, 1) becomes (3, 1).
    if (firework->LocalSpace()) {
        firework->GetTransform()->SetParent(start.Get());
        flight.origin = Vector3::Zero;
        flight.destination = start->InverseTransformPoint(flight.destination);
    }
    // Set before Show, because a flight without delay, duration and effects can end within that
    // call.
    firework->OnHidden().Set(Delegate(firework, &TweenView::Discard));
    firework->Show(flight);
    return *firework;
}

void FireworkSpawner::CompleteSingleEventDrivenFirework() {
    if (eventDrivenClones.empty())
        return;
    // Taken off the list before it is completed, so callbacks find the list up to date. An entry
    // that has become null uses up the call without completing anything.
    const Ref<TweenView> oldest = eventDrivenClones.front();
    eventDrivenClones.erase(eventDrivenClones.begin());
    if (oldest)
        oldest->ForceComplete();
}

void FireworkSpawner::CompleteAllEventDrivenFireworks() {
    while (!eventDrivenClones.empty())
        CompleteSingleEventDrivenFirework();
}

void FireworkSpawner::Describe(TypeDescription<FireworkSpawner> type) {
    type.Base<Component>()
        .Fields<&FireworkSpawner::start, &FireworkSpawner::fireworkView>()
        .Methods<&FireworkSpawner::SpawnFirework, &FireworkSpawner::SpawnEventDrivenFirework,
                 &FireworkSpawner::CompleteSingleEventDrivenFirework,
                 &FireworkSpawner::CompleteAllEventDrivenFireworks>();
}
DESCRIBED_TYPE(FireworkSpawner, "Norvex.FireworkSpawner")

void TweenPlayableView::OnDeparture(const Flight &flight) {
    if (!director)
        return;
    // In manual mode the timeline advances only through OnUpdate, which can then apply
    // playableTimeScale.
    director->SetUpdateMode(TimelineUpdate::Manual);
    director->SetTime(0);
}

void TweenPlayableView::OnUpdate() {
    TweenView::OnUpdate();
    if (!director || !CurrentTween())
        return;
    // The timeline has its own clock: at a scale of 2, a frame of 0.02 seconds advances it by
    // 0.04, whatever the tween's duration is. It also advances when an external owner steps the
    // tween.
    director->SetTime(director->Time() + FrameTime::Delta() * playableTimeScale);
    director->Evaluate();
}

void TweenPlayableView::ForceComplete() {
    TweenView::ForceComplete();
    if (director)
        director->Stop();
}

void TweenPlayableView::Describe(TypeDescription<TweenPlayableView> type) {
    type.Base<TweenView>()
        .Fields<&TweenPlayableView::tween, &TweenPlayableView::origin, &TweenPlayableView::destination,
                &TweenPlayableView::director, &TweenPlayableView::playableTimeScale>();
}
DESCRIBED_TYPE(TweenPlayableView, "Norvex.TweenPlayableView")

}
