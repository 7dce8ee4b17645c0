#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Engine/UI/Motion/Tween.h"

#include <vector>

namespace Norvex {

class TweenView;

// Lets things fly. Those of a burst leave and land one by one, as far as designers want it.
//
//     tweener->Activate(*piece, counter->Position(), {.onComplete = Delegate(this, &Counter::OnArrived)});
//
// What comes back is the flight, of which everything may still be changed; only its callbacks tell of its end. When the
// tweener is switched off, all flights end at once.
class Tweener : public Component {
public:
    // For how the screen is held.
    ScreenOrientation orientation = ScreenOrientation::Portrait;
    // The last flight has ended.
    OneShotAction<> tweensComplete;

    // With this tween, which nobody else uses.
    void Activate(const std::shared_ptr<Tween> &tween, Component &subject, const Vector3 &origin,
                  const Vector3 &destination, TweenEvents events = {});
    // With a copy of the tween. Without an origin it starts where it stands.
    std::shared_ptr<Tween> Activate(const Tween &prototype, Component &subject, const Vector3 &origin,
                                    const Vector3 &destination, TweenEvents events = {});
    std::shared_ptr<Tween> Activate(const Tween &prototype, Component &subject, const Vector3 &destination,
                                    TweenEvents events = {});
    // With the tweener's own; none comes back from one that has none.
    std::shared_ptr<Tween> Activate(Component &subject, const Vector3 &origin, const Vector3 &destination,
                                    TweenEvents events = {});
    std::shared_ptr<Tween> Activate(Component &subject, const Vector3 &destination, TweenEvents events = {});
    // With the view's own.
    std::shared_ptr<Tween> Activate(TweenView &view, const Vector3 &destination, TweenEvents events = {});
    // Takes over a flight that is under way, as it is.
    void Activate(std::shared_ptr<Tween> tween) { activeTweens.push_back(std::move(tween)); }

    bool IsFlying() const { return !activeTweens.empty(); }
    // Everything arrives now.
    void CompleteAll();
    // Everything stays where it is, without a word.
    void KillAll();

    virtual const Tween *TweenPrototype() const { return nullptr; }

    static void Describe(TypeDescription<Tweener> type);

protected:
    void OnDisabled() override { CompleteAll(); }

private:
    void OnUpdate() override;
    // Lets it leave and land in its turn.
    void Plan(const std::shared_ptr<Tween> &tween, const Transform &subject, const Vector3 &origin,
              const Vector3 &destination);

    // Seconds between two that leave, and two that land.
    float minimumDepartureInterval = 0;
    float minimumArrivalInterval = 0;
    // The durations are those for a distance of 1.
    bool fixedSpeed = false;

    std::vector<std::shared_ptr<Tween>> activeTweens;
    float nextDepartureTime = 0;
    float nextArrivalTime = 0;
    // How many landings have been planned since the last one.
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

// Its origins and destinations are places in the world.
class WorldSpaceTweener final : public PlaneTweener {
public:
    WorldSpaceTweener() { tweenPrototype.localSpace = false; }
    static void Describe(TypeDescription<WorldSpaceTweener> type);
};

}
