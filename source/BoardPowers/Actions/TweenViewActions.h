#pragma once

#include "BoardPowers/Actions/ViewActions.h"

#include "Engine/UI/Motion/Tween.h"

// Actions that move one of the power's views. They wait until it has arrived.
namespace BoardPowers {

// A view that is drawn looking one way turns before it leaves.
struct TweenViewOrientationData {
    Ref<Norvex::EventDefinition> orientLeftEvent;
    Ref<Norvex::EventDefinition> orientRightEvent;
    bool orientToMoveDirection = false;
    static void Describe(TypeDescription<TweenViewOrientationData> type);
};

struct TweenViewActionDefinition : ViewActionDefinition {
    // Without a duration the view is there at once.
    TweenViewActionDefinition() { tween.duration = 0; }

    Norvex::PlaneTween tween;
    // From the destination, in the world.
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
    // In the world.
    virtual Vector3 GetDestination(const Norvex::View &view) const = 0;

private:
    void Orient(bool toTheLeft) const;
    void Step(float deltaTime);

    std::shared_ptr<Norvex::Tween> flight;
};

// To the current cell.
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

// To a place on the screen, as parts of its width and height. With 0 that axis stays as it is.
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

// To another view of the power; where there is none, only by the offset.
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
