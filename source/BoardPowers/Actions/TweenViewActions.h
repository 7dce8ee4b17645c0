#pragma once

#include "BoardPowers/Actions/ViewActions.h"

#include "Engine/UI/Motion/Tween.h"

// Actions that move one of the power's views, and complete when it has arrived.
namespace BoardPowers {

// Events that turn the view to the left or right before it moves.
struct TweenViewOrientationData {
    Ref<Norvex::EventDefinition> orientLeftEvent;
    Ref<Norvex::EventDefinition> orientRightEvent;
    bool orientToMoveDirection = false;
    static void Describe(TypeDescription<TweenViewOrientationData> type);
};

struct TweenViewActionDefinition : ViewActionDefinition {
    // By default, the view is moved at once.
    TweenViewActionDefinition() { tween.duration = 0; }

    Norvex::PlaneTween tween;
    // Added to the destination's world position.
    Vector3 offset;
    TweenViewOrientationData orientation;

    static void Describe(TypeDescription<TweenViewActionDefinition> type);
};
class TweenViewAction : public PowerActionOf<TweenViewActionDefinition, ViewAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
    void Stop() override;
    // A position in the world.
    virtual Vector3 GetDestination(const Norvex::View &view) const = 0;

private:
    void Orient(bool toTheLeft) const;
    void Step(float deltaTime);

    std::shared_ptr<Norvex::Tween> flight;
};

// Moves the view to the cell that the power aims at.
struct TweenToGridKeyActionDefinition final : TweenViewActionDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<TweenToGridKeyActionDefinition> type);
};
class TweenToGridKeyAction final : public TweenViewAction {
public:
    using TweenViewAction::TweenViewAction;

protected:
    Vector3 GetDestination(const Norvex::View &view) const override;
};

// Moves the view to a position on the screen, in parts of its width and height. A 0 keeps the position on that axis.
struct TweenToScreenLocationActionDefinition final : TweenViewActionDefinition {
    float widthScalar = 0.5f;
    float heightScalar = 0.5f;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<TweenToScreenLocationActionDefinition> type);
};
class TweenToScreenLocationAction final : public PowerActionOf<TweenToScreenLocationActionDefinition, TweenViewAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    Vector3 GetDestination(const Norvex::View &view) const override;
};

// Moves the view to another view of the power, or only by the offset if the other view isn't shown.
struct TweenToViewActionDefinition final : TweenViewActionDefinition {
    Ref<PowerViewId> destinationViewId;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<TweenToViewActionDefinition> type);
};
class TweenToViewAction final : public PowerActionOf<TweenToViewActionDefinition, TweenViewAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    Vector3 GetDestination(const Norvex::View &view) const override;
};

}
