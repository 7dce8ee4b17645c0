/*
 * Slides a transform to a point over several updates. Move records the start and subscribes Step,
 * which advances the share of time that has passed and places the transform, until it arrives,
 * unsubscribes and calls back.
 */
#include "MatchGame/Presentation/Motion/Mover.h"

#include "Foundation/Describe.h"

namespace MatchGame {

Mover &Mover::operator=(const Mover &prototype) {
    xOffsetCurve = prototype.xOffsetCurve;
    yOffsetCurve = prototype.yOffsetCurve;
    timeScaleCurve = prototype.timeScaleCurve;
    return *this;
}

void Mover::Move(const Component &component, const Vector2 &to, float seconds, Norvex::IUpdater &frames,
                 Action whenArrived) {
    // Must run while updater still holds the old one, or its subscription would remain.
    Stop();
    transform = component.GetTransform();
    origin = transform->LocalPosition();
    destination = to;
    duration = seconds;
    normalizedTime = 0;
    onComplete = std::move(whenArrived);
    updater = &frames;
    updater->Subscribe(Delegate(this, &Mover::Step));
}

void Mover::Step(float deltaTime) {
    // A duration of 0 or less would break the division; such a slide arrives with its first
    // update.
    if (duration > 0)
        normalizedTime += deltaTime / duration;
    if (duration <= 0 || normalizedTime > 1) {
        Place(destination);
        Stop();
        // Comes last, as the callback may destroy this object.
        return std::exchange(onComplete, {})();
    }
    const float timeScale = timeScaleCurve.IsEmpty() ? 1 : timeScaleCurve.Evaluate(normalizedTime);
    // Halfway through the time, a time scale of 0.5 gives 0.25 of the way. The offset curves are
    // read at this scaled time too.
    const float time = std::clamp(normalizedTime * timeScale, 0.0f, 1.0f);
    const Vector2 offset(xOffsetCurve.Evaluate(time), yOffsetCurve.Evaluate(time));
    Place(origin.XY() + (destination - origin.XY()) * time + offset);
}

void Mover::Place(const Vector2 &position) const {
    if (transform)
        transform->SetLocalPosition({position, origin.z});
}

void Mover::Stop() {
    if (updater)
        std::exchange(updater, nullptr)->Unsubscribe(Delegate(this, &Mover::Step));
}

void Mover::Describe(TypeDescription<Mover> type) {
    type.Fields<&Mover::xOffsetCurve, &Mover::yOffsetCurve, &Mover::timeScaleCurve>();
}

}
