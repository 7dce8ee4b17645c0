#pragma once

#include "Engine/UI/Motion/Tween.h"
#include "Engine/UI/Views/View.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Animation/TimelineDirector.h"

#include <vector>

namespace Norvex {

// A view that flies. OnShown is called when it has arrived. A FireworkView then calls OnHidden once its effects have
// ended.
class TweenView : public View {
public:
    struct Flight {
        // In the space of the tween: relative to the view's parent, or in world space.
        Vector3 origin;
        Vector3 destination;
        // In seconds; 0 and less stand for the duration of the tween.
        float duration = -1;
        // Added to the duration, in seconds.
        float durationAdjustment = 0;
        // The tween to use; null for the view's own. If it is already running, it goes on, and now moves this view.
        std::shared_ptr<Tween> tweenOverride;
        // Whether the effects along the way, such as trails, stay hidden. Only a FireworkView has any.
        bool disableDoobers = false;
        TweenEvents events;
        // Whether the owner of tweenOverride steps the tween, not this view.
        bool isUpdatedExternally = false;
    };

    using View::Show;
    void Show(const Flight &flight);
    virtual void ForceComplete();
    // Discards the view, and calls the callbacks that wait for its arrival.
    void Discard() override;

    bool LocalSpace() const { return Prototype().localSpace; }
    virtual const Tween &Prototype() const = 0;
    // Null before the first flight.
    const std::shared_ptr<Tween> &CurrentTween() const { return currentTween; }

    static void Describe(TypeDescription<TweenView> type);

protected:
    virtual void OnDeparture(const Flight &flight) {}
    virtual void OnArrival() { OnShown().Invoke(); }
    void OnUpdate() override;

private:
    // The part that flies, while the view itself stays at the origin. If null, the whole view flies.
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

// Rotates an object that is drawn pointing down, so that it points to a destination.
class OrienterComponent final : public Component {
public:
    // The destination is relative to the parent, or in world space.
    void SetDestination(const Vector3 &newDestination, bool isLocal);
    static void Describe(TypeDescription<OrienterComponent> type);

private:
    void OnUpdate() override;

    Ref<Transform> orientToDest;
    std::optional<Vector2> destination;
    bool localSpace = false;
};

// A flying view with effects along the way, such as trails and sparkles.
class FireworkView final : public TweenView {
public:
    const Tween &Prototype() const override { return tween; }
    // Completes the flight and ends its effects, some of which last until this call.
    void ForceComplete() override;
    static void Describe(TypeDescription<FireworkView> type);

protected:
    void OnStart() override;
    void OnDeparture(const Flight &flight) override;
    void OnArrival() override;

private:
    // An effect that is visible during a part of the flight, between two times from 0 to 1.
    struct ViewEvent {
        Ref<View> view;
        float normalizedStart = 0;
        float normalizedEnd = 1;
        // Whether the effect lasts until ForceComplete is called.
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
    // Clip players that play automatically only once, not each time the view is shown.
    std::vector<Ref<ClipPlayer>> preventAutoPlayAgain;
    // The number of running parts: the flight itself, and its effects.
    int activePartCount = 0;
};

// Starts copies of a firework that fly to targets. Called by designers' event lists.
class FireworkSpawner final : public Component {
public:
    void SpawnFirework(SceneObject *target) { CloneFirework(*target->GetTransform()); }
    // Starts a firework with effects that last until CompleteSingleEventDrivenFirework ends them.
    void SpawnEventDrivenFirework(SceneObject *target) {
        eventDrivenClones.push_back(&CloneFirework(*target->GetTransform()));
    }
    // Completes the oldest firework that SpawnEventDrivenFirework has started.
    void CompleteSingleEventDrivenFirework();
    void CompleteAllEventDrivenFireworks();
    TweenView &CloneFirework(const Transform &target);

    static void Describe(TypeDescription<FireworkSpawner> type);

private:
    Ref<Transform> start;
    Ref<TweenView> fireworkView;
    std::vector<Ref<TweenView>> eventDrivenClones;
};

// A view that plays a timeline during its flight.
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
    // Start and end of the flight if Show is called without a Flight.
    Vector3 origin{-5, -5};
    Vector3 destination{5, 5};
    Ref<TimelineDirector> director;
    float playableTimeScale = 1;
};

}
