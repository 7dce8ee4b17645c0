#pragma once

#include "Engine/UI/Motion/Tween.h"
#include "Engine/UI/Views/View.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Animation/TimelineDirector.h"

#include <vector>

namespace Norvex {

// A view that flies. It is shown when it has arrived, and hidden when nothing is left of it on the way.
class TweenView : public View {
public:
    struct Flight {
        // In the space of the tween: relative to the view's parent, or in the world.
        Vector3 origin;
        Vector3 destination;
        // In seconds; 0 or less leaves it to the tween.
        float duration = -1;
        // Added to that.
        float durationAdjustment = 0;
        // In place of its own tween. One that is on its way already goes on from there.
        std::shared_ptr<Tween> tweenOverride;
        // Without what it leaves behind.
        bool disableDoobers = false;
        TweenEvents events;
        // Whoever gave the tween steps it.
        bool isUpdatedExternally = false;
    };

    using View::Show;
    void Show(const Flight &flight);
    // It arrives now.
    virtual void ForceComplete();
    // Whoever waits for its arrival is told.
    void Discard() override;

    bool LocalSpace() const { return Prototype().localSpace; }
    virtual const Tween &Prototype() const = 0;
    // None before the first flight.
    const std::shared_ptr<Tween> &CurrentTween() const { return currentTween; }

    static void Describe(TypeDescription<TweenView> type);

protected:
    virtual void OnDeparture(const Flight &flight) {}
    virtual void OnArrival() { OnShown().Invoke(); }
    void OnUpdate() override;

private:
    // The part that flies; the view stays at the origin then. None for the whole.
    Ref<Transform> tweenTarget;
    std::shared_ptr<Tween> currentTween;
    bool isUpdatedExternally = false;
};

class OrientedPlaneTweenView final : public TweenView {
public:
    const Tween &Prototype() const override { return tween; }
    static void Describe(TypeDescription<OrientedPlaneTweenView> type);

private:
    OrientedPlaneTween tween;
};

// Turns something that is drawn pointing down to a destination.
class OrienterComponent final : public Component {
public:
    // Relative to the parent, or in the world.
    void SetDestination(const Vector3 &newDestination, bool isLocal);
    static void Describe(TypeDescription<OrienterComponent> type);

private:
    void OnUpdate() override;

    Ref<Transform> orientToDest;
    std::optional<Vector2> destination;
    bool localSpace = false;
};

// Leaves trails and sparkles on its way.
class FireworkView final : public TweenView {
public:
    const Tween &Prototype() const override { return tween; }
    // Also ends what waits for this.
    void ForceComplete() override;
    static void Describe(TypeDescription<FireworkView> type);

protected:
    void OnStart() override;
    void OnDeparture(const Flight &flight) override;
    void OnArrival() override;

private:
    // An effect that is seen during a part of the flight, from 0 to 1.
    struct ViewEvent {
        Ref<View> view;
        float normalizedStart = 0;
        float normalizedEnd = 1;
        // Stays until the firework is completed by somebody.
        bool eventBased = false;
        bool isOver = true;
        static void Describe(TypeDescription<ViewEvent> type);
    };

    Routine Play(size_t index, float delay, float duration, bool isSeen);
    void End(ViewEvent &event);
    void OnPartEnded();

    PlaneTween tween;
    std::vector<ViewEvent> viewEvents;
    Ref<OrienterComponent> orienter;
    // Their clips play only once.
    std::vector<Ref<ClipPlayer>> preventAutoPlayAgain;
    // The flight itself, and its effects.
    int activePartCount = 0;
};

// Fires copies of a firework at targets, from calls that designers wire.
class FireworkSpawner final : public Component {
public:
    void SpawnFirework(SceneObject *target) { CloneFirework(*target->GetTransform()); }
    // Its effects stay until it is completed.
    void SpawnEventDrivenFirework(SceneObject *target) {
        eventDrivenClones.push_back(&CloneFirework(*target->GetTransform()));
    }
    // The oldest one.
    void CompleteSingleEventDrivenFirework();
    void CompleteAllEventDrivenFireworks();
    TweenView &CloneFirework(const Transform &target);

    static void Describe(TypeDescription<FireworkSpawner> type);

private:
    Ref<Transform> start;
    Ref<TweenView> fireworkView;
    std::vector<Ref<TweenView>> eventDrivenClones;
};

// Plays a timeline while it flies straight.
class TweenPlayableView final : public TweenView {
public:
    const Tween &Prototype() const override { return tween; }
    void ForceComplete() override;
    static void Describe(TypeDescription<TweenPlayableView> type);

protected:
    void DoShow() override { Show({.origin = origin, .destination = destination}); }
    void OnDeparture(const Flight &flight) override;
    void OnUpdate() override;

private:
    PlaneTween tween;
    // For those who only show it.
    Vector3 origin{-5, -5};
    Vector3 destination{5, 5};
    Ref<TimelineDirector> director;
    float playableTimeScale = 1;
};

}
