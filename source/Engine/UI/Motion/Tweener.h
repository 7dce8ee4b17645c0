#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Engine/UI/Motion/Tween.h"

#include <vector>

namespace Norvex {

class TweenView;

// Moves things across the screen with tweens. The tweens of a burst can start and arrive one by one, at intervals that
// designers set.
//
//     tweener->Activate(*piece, counter->Position(), {.onComplete = Delegate(this, &Counter::OnArrived)});
//
// Activate returns the running tween, whose values may still be changed. Only its callbacks report its end. When the
// tweener is disabled, all tweens end at once.
class Tweener : public Component {
public:
    // The screen orientation, for tweens that differ by it.
    ScreenOrientation orientation = ScreenOrientation::Portrait;
    // Called when the last running tween has ended.
    OneShotAction<> tweensComplete;

    // Starts this tween itself instead of a copy, so no other code may use it.
    void Activate(const std::shared_ptr<Tween> &tween, Component &subject, const Vector3 &origin,
                  const Vector3 &destination, TweenEvents events = {});
    // Uses a copy of the prototype. The overload without an origin starts where the subject is.
    std::shared_ptr<Tween> Activate(const Tween &prototype, Component &subject, const Vector3 &origin,
                                    const Vector3 &destination, TweenEvents events = {});
    std::shared_ptr<Tween> Activate(const Tween &prototype, Component &subject, const Vector3 &destination,
                                    TweenEvents events = {});
    // Uses the tweener's own tween. Returns null if it has none.
    std::shared_ptr<Tween> Activate(Component &subject, const Vector3 &origin, const Vector3 &destination,
                                    TweenEvents events = {});
    std::shared_ptr<Tween> Activate(Component &subject, const Vector3 &destination, TweenEvents events = {});
    // Uses the view's own tween.
    std::shared_ptr<Tween> Activate(TweenView &view, const Vector3 &destination, TweenEvents events = {});
    // Takes over a tween that is already running, unchanged.
    void Activate(std::shared_ptr<Tween> tween) { activeTweens.push_back(std::move(tween)); }

    bool IsFlying() const { return !activeTweens.empty(); }
    // Completes all tweens at once, with their callbacks.
    void CompleteAll();
    // Stops all tweens where they are, without callbacks.
    void KillAll();

    virtual const Tween *TweenPrototype() const { return nullptr; }

    static void Describe(TypeDescription<Tweener> type);

protected:
    void OnDisabled() override { CompleteAll(); }

private:
    void OnUpdate() override;
    // Adds the tween to activeTweens. May delay its start and its arrival, so that tweens don't all start or arrive at
    // once.
    void Plan(const std::shared_ptr<Tween> &tween, const Transform &subject, const Vector3 &origin,
              const Vector3 &destination);

    // Seconds between two departures, and between two arrivals.
    float minimumDepartureInterval = 0;
    float minimumArrivalInterval = 0;
    // Whether durations are for a distance of 1, and grow with the distance.
    bool fixedSpeed = false;

    std::vector<std::shared_ptr<Tween>> activeTweens;
    float nextDepartureTime = 0;
    float nextArrivalTime = 0;
    // The number of tweens that have been timed to arrive one by one. Back to 0 whenever a tween arrives.
    int arrivalDelayCount = 0;
};

template <typename T>
class TweenerOf : public Tweener {
public:
    T tweenPrototype;

    const Tween *TweenPrototype() const override { return &tweenPrototype; }
    static void Describe(TypeDescription<TweenerOf> type) {
        type.template Base<Tweener>().template Field<&TweenerOf::tweenPrototype>("tweenPrototype");
    }
};
using PlaneTweener = TweenerOf<PlaneTween>;
using OrientedPlaneTweener = TweenerOf<OrientedPlaneTween>;
using PoseTweener = TweenerOf<PoseTween>;
using CurveTweener = TweenerOf<CurveTween>;

// A tweener whose origins and destinations are world positions.
class WorldSpaceTweener final : public PlaneTweener {
public:
    WorldSpaceTweener() { tweenPrototype.localSpace = false; }
    static void Describe(TypeDescription<WorldSpaceTweener> type);
};

}
