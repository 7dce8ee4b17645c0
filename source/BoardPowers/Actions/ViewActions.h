#pragma once

#include "BoardPowers/Actions/PowerAction.h"

#include "Engine/Services/EventBroker.h"
#include "Engine/Utilities/Validators.h"
#include "MatchGame/Board/BlockDefinition.h"

namespace Norvex {
class AnimatorViewParameter;
class View;
}

// Actions that display a power: its character, its charge, and effects. They never change the board. In simulated
// games, which have no views, they do nothing and complete at once.
namespace BoardPowers {

// The layer of the board in which views are placed by default.
inline constexpr int32_t VIEW_DEPTH = 4;

struct ViewActionDefinition : PowerActionDefinition {
    Ref<PowerViewId> viewId;
    static void Describe(TypeDescription<ViewActionDefinition> type);
};
class ViewAction : public PowerAction {
public:
    explicit ViewAction(const ViewActionDefinition &definition) : PowerAction(definition), viewId(definition.viewId) {}

protected:
    // Returns null if the view isn't shown.
    Norvex::View *ActiveView(const Ref<PowerViewId> &id) const;
    Norvex::View *ActiveView() const { return ActiveView(viewId); }
    Norvex::EventBroker *ViewBroker() const;
    // The cell that the power aims at.
    Vector2Int CurrentKey() const;
    Action Completion() {
        return Action(this, [this] { Complete(); });
    }

    const Ref<PowerViewId> viewId;
};

// --- Creation and removal ---

// Creates the view with this id, or shows the existing one.
struct CreateViewActionDefinition : ViewActionDefinition {
    bool show = true;
    bool parentToBoard = true;
    bool destroyOnHide = false;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<CreateViewActionDefinition> type);
};
class CreateViewAction final : public PowerActionOf<CreateViewActionDefinition, ViewAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

// Creates an additional view with this id, which is destroyed when hidden.
struct CreateViewInstanceActionDefinition final : CreateViewActionDefinition {
    bool moveToGridKey = false;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<CreateViewInstanceActionDefinition> type);
};
class CreateViewInstanceAction final : public PowerActionOf<CreateViewInstanceActionDefinition, ViewAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

struct DestroyViewActionDefinition final : ViewActionDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<DestroyViewActionDefinition> type);
};
class DestroyViewAction final : public ViewAction {
public:
    using ViewAction::ViewAction;

protected:
    void Start() override;
};

// --- Showing and hiding ---

struct ShowViewActionDefinition final : ViewActionDefinition {
    // Whether to wait until the view has been hidden again.
    bool waitForComplete = false;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<ShowViewActionDefinition> type);
};
class ShowViewAction final : public PowerActionOf<ShowViewActionDefinition, ViewAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

struct HideViewActionDefinition final : ViewActionDefinition {
    bool waitForComplete = false;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<HideViewActionDefinition> type);
};
class HideViewAction final : public PowerActionOf<HideViewActionDefinition, ViewAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

// Waits until the view has been hidden.
struct WaitViewHideActionDefinition final : ViewActionDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<WaitViewHideActionDefinition> type);
};
class WaitViewHideAction final : public ViewAction {
public:
    using ViewAction::ViewAction;

protected:
    void Start() override;
};

// --- Events ---

struct SendViewEventActionDefinition : ViewActionDefinition {
    Ref<Norvex::EventDefinition> eventName;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<SendViewEventActionDefinition> type);
};
class SendViewEventAction : public PowerActionOf<SendViewEventActionDefinition, ViewAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
    virtual void SendViewEvent();
    // Raises the event with another view's scene object as its value.
    void SendWith(const Norvex::View *other) const;
};

// Raises an event on the view, with the block view of the current cell as its value.
struct SendBlockViewEventActionDefinition final : SendViewEventActionDefinition {
    Ref<MatchGame::BoardDepthId> depthId;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<SendBlockViewEventActionDefinition> type);
};
class SendBlockViewEventAction final : public PowerActionOf<SendBlockViewEventActionDefinition, SendViewEventAction> {
public:
    using PowerActionOf::PowerActionOf;

    int32_t Depth() const { return definition.depthId ? definition.depthId->depth : VIEW_DEPTH; }

protected:
    void SendViewEvent() override;
};

// Raises an event on the view, with another view of the power as its value.
struct SendViewSceneObjectEventActionDefinition final : SendViewEventActionDefinition {
    Ref<PowerViewId> viewObjectId;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<SendViewSceneObjectEventActionDefinition> type);
};
class SendSceneObjectEventAction final
    : public PowerActionOf<SendViewSceneObjectEventActionDefinition, SendViewEventAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void SendViewEvent() override;
};

// Waits until the view raises an event.
struct WaitViewEventActionDefinition final : ViewActionDefinition {
    Ref<Norvex::EventDefinition> eventName;
    // Whether the event is ignored while the player can't use the power.
    bool onlyWhenInputIsValid = false;
    // If set, the event only counts while this condition holds.
    Ref<Norvex::AssetValidator> validator;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<WaitViewEventActionDefinition> type);
};
class WaitViewEventAction final : public PowerActionOf<WaitViewEventActionDefinition, ViewAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
    void Stop() override;

private:
    void OnViewEvent(const Value &value);
    bool IsRefused() const;

    Ref<Norvex::EventBroker> active;
};

// --- Effects on the board ---

// Lets a view fly from one of the power's views to the current cell, and destroys it there.
struct FireworkToGridKeyActionDefinition final : SendViewEventActionDefinition {
    Ref<PowerViewId> originViewId;
    // In seconds.
    float fireworkDuration = 1;
    Ref<MatchGame::BoardDepthId> depthId;
    bool wait = true;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<FireworkToGridKeyActionDefinition> type);
};
class FireworkToGridKeyAction final : public PowerActionOf<FireworkToGridKeyActionDefinition, SendViewEventAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;

private:
    // Lets the firework fly. Returns false if there is no view that can fly, no view to start from, or no board.
    bool Fire();
};

// Starts an animation of the block on the current cell, without waiting for it.
struct AnimateBlockViewActionDefinition final : PowerActionDefinition {
    Ref<Norvex::AnimatorViewParameter> animation;
    Ref<MatchGame::BoardDepthId> depthId;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<AnimateBlockViewActionDefinition> type);
};
class AnimateBlockViewAction final : public PowerActionOf<AnimateBlockViewActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

}
