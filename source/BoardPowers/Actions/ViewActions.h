#pragma once

#include "BoardPowers/Actions/PowerAction.h"

#include "Engine/Services/EventBroker.h"
#include "Engine/Utilities/Validators.h"
#include "MatchGame/Board/BlockDefinition.h"

namespace Norvex {
class AnimatorViewParameter;
class View;
}

// Actions that show a power: its character, its meter, what flies and flashes. They change nothing on the board. Where
// a view or anything else is missing, as in blind play, they do nothing and complete; so they do as soon as they are
// done, unless they say that they wait.
namespace BoardPowers {

// The layer on which things are shown that belong to no other.
inline constexpr int32_t VIEW_DEPTH = 4;

struct ViewActionDefinition : PowerActionDefinition {
    Ref<PowerViewId> viewId;
    static void Describe(TypeDescription<ViewActionDefinition> type);
};
class ViewAction : public PowerAction {
public:
    explicit ViewAction(const ViewActionDefinition &definition) : PowerAction(definition), viewId(definition.viewId) {}

protected:
    // Each may be none.
    Norvex::View *ActiveView(const Ref<PowerViewId> &id) const;
    Norvex::View *ActiveView() const { return ActiveView(viewId); }
    Norvex::EventBroker *ViewBroker() const;
    // Where the power aims at.
    Vector2Int CurrentKey() const;
    // For a view that tells of its end.
    Action Completion() {
        return Action(this, [this] { Complete(); });
    }

    const Ref<PowerViewId> viewId;
};

// Making and ending

// One view for each id: where it is there already, that is shown.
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

// A further one, which nobody keeps: it ends when it is hidden.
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

// Showing and hiding

struct ShowViewActionDefinition final : ViewActionDefinition {
    // Until it has been hidden.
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

// Waits until somebody has hidden it.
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

// Events

// Raises an event on the view.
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
    // With somebody's scene object as its value.
    void SendWith(const Norvex::View *other) const;
};

// With the view of the block on the current cell.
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

// With another view of the power.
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

// Waits until the view raises it.
struct WaitViewEventActionDefinition final : ViewActionDefinition {
    Ref<Norvex::EventDefinition> eventName;
    // It counts only while the player may use the power.
    bool onlyWhenInputIsValid = false;
    // A further condition.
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

// On the board

// Flies from one of the power's views to the current cell, and is gone.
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
    // Whether it is on its way.
    bool Fire();
};

// Has the block on the current cell play something, without waiting for it.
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
