/*
 * Implements the actions through which a power creates, shows, hides, animates and signals its
 * views. Start looks up what it needs in the power's modules and the board communicator, and
 * completes at once if a needed part is missing, so that the power doesn't wait for something that
 * can't happen. The waiting actions instead hand Completion or a handler to the view or its
 * broker, and complete when that is called. ViewAction supplies the lookups that the others share,
 * and SendViewEvent is the step that the event actions replace.
 */
#include "BoardPowers/Actions/ViewActions.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/Modules/GridKeysModule.h"
#include "BoardPowers/Modules/ViewsModule.h"

#include "Engine/UI/Motion/TweenViews.h"
#include "Foundation/Describe.h"
#include "MatchGame/Presentation/Views/BlockView.h"

namespace BoardPowers {

using Norvex::TweenView;
using Norvex::View;

// Null covers three cases: no module for views, an unset id, or no active view with that id.
View *ViewAction::ActiveView(const Ref<PowerViewId> &id) const {
    const auto *views = GetPowerModule<ViewsModule>();
    return views && id ? views->GetActiveView(*id) : nullptr;
}

Norvex::EventBroker *ViewAction::ViewBroker() const {
    const View *view = ActiveView();
    return view ? view->GetComponent<Norvex::EventBroker>() : nullptr;
}

// A power without the module gets a default key, so the result alone doesn't tell whether the
// power has a cell.
Vector2Int ViewAction::CurrentKey() const {
    const auto *keys = GetPowerModule<GridKeysModule>();
    return keys ? keys->GetCurrent() : Vector2Int();
}

// Returns the view of the block on the power's current cell; null if there is none.
static MatchGame::BlockView *CurrentBlockView(const GridKeysModule *keys, const IPowersBoardCommunicator *board,
                                              int32_t depth) {
    // Each lookup depends on the one before, so a block that isn't null also proves that board
    // isn't null.
    const MatchGame::BoardModel *model = keys && board ? board->BoardModel() : nullptr;
    const MatchGame::BlockModel *block =
        model ? model->TryGetBlockModel(Vector3Int(keys->GetCurrent(), depth)) : nullptr;
    // The view is found by the block's own key, not by the cell that was searched.
    return block ? board->GetBlockView(block->key) : nullptr;
}

// --- Creation and removal ---

void CreateViewAction::Start() {
    // The board is required even if the view won't be parented to it; without one, no view is
    // created.
    auto *views = GetPowerModule<ViewsModule>();
    Hostside::Transform *board =
        views && viewId && BoardCommunicator() ? BoardCommunicator()->GetBoardViewTransform() : nullptr;
    if (!board)
        return Complete();
    // With show off the view is still created, but it stays unshown until another action such as
    // ShowViewAction shows it.
    View *view = views->CreateView(*viewId, definition.destroyOnHide);
    if (definition.show) {
        auto *charging = GetPowerModule<ChargingModule>();
        // The charge is updated after the view exists and before Show, so the view doesn't first
        // appear in an outdated state.
        if (charging && charging->HasView(viewId.Get()))
            charging->UpdateViews();
        if (view && definition.parentToBoard)
            view->GetTransform()->SetParent(board, false);
        if (view)
            view->Show();
    }
    Complete();
}

void CreateViewInstanceAction::Start() {
    const auto *views = GetPowerModule<ViewsModule>();
    // Unlike CreateViewAction, this creates nothing if show is off.
    View *view = definition.show && views && viewId ? views->CreateViewInstance(*viewId, true) : nullptr;
    const IPowersBoardCommunicator *communicator = view ? BoardCommunicator() : nullptr;
    Hostside::Transform *board = communicator ? communicator->GetBoardViewTransform() : nullptr;
    if (board) {
        if (definition.parentToBoard)
            view->GetTransform()->SetParent(board, false);
        // Comes after SetParent because the position is local to the board.
        if (definition.moveToGridKey)
            view->SetLocalPosition(communicator->GetLocalPositionFromBoardView(CurrentKey(), VIEW_DEPTH));
        view->Show();
    } else if (view) {
        // The instance was created before the board was looked up, so it is discarded here rather
        // than left behind unshown.
        view->Discard();
    }
    Complete();
}

void DestroyViewAction::Start() {
    auto *views = GetPowerModule<ViewsModule>();
    // Completes in either case, as a missing module or id leaves nothing to destroy.
    if (views && viewId)
        views->DestroyView(*viewId);
    Complete();
}

// --- Showing and hiding ---

void ShowViewAction::Start() {
    View *view = ActiveView();
    // The handler is set before Show, so that a view hidden again right away still completes the
    // action.
    if (view && definition.waitForComplete)
        view->OnHidden().Set(Completion());
    if (view)
        view->Show();
    // A missing view completes the action even if it should wait, since no hiding would ever
    // follow.
    if (!view || !definition.waitForComplete)
        Complete();
}

void HideViewAction::Start() {
    View *view = ActiveView();
    // Here the view completes the action through the callback; otherwise the action completes
    // without regard to how long hiding takes.
    if (view && definition.waitForComplete)
        return view->Hide(Completion());
    if (view)
        view->Hide();
    Complete();
}

void WaitViewHideAction::Start() {
    // A view that isn't active counts as already hidden.
    if (View *view = ActiveView())
        view->OnHidden().Set(Completion());
    else
        Complete();
}

// --- Events ---

void SendViewEventAction::Start() {
    // Derived actions replace only this call and keep the completion after it.
    // FireworkToGridKeyAction replaces Start as well, because it may have to wait.
    SendViewEvent();
    Complete();
}

void SendViewEventAction::SendViewEvent() {
    Norvex::EventBroker *broker = ViewBroker();
    if (broker && definition.eventName)
        broker->HandleEvent(*definition.eventName);
}

// Raises nothing if the other view is missing, so handlers don't get the event without its object.
void SendViewEventAction::SendWith(const View *other) const {
    Norvex::EventBroker *broker = other ? ViewBroker() : nullptr;
    if (broker && definition.eventName)
        broker->HandleEvent(*definition.eventName, ToValue(other->Host()));
}

// The depth only selects the block to send; the event itself is raised on the view with this
// action's viewId. Without a depthId, layer 4 is searched.
void SendBlockViewEventAction::SendViewEvent() {
    SendWith(CurrentBlockView(GetPowerModule<GridKeysModule>(), BoardCommunicator(), Depth()));
}

void SendSceneObjectEventAction::SendViewEvent() { SendWith(ActiveView(definition.viewObjectId)); }

void WaitViewEventAction::Start() {
    // A repeated Start while waiting must not add a second handler.
    if (active)
        return;
    // The broker is remembered so that Stop removes the handler from this same one, even if the
    // view is no longer active by then.
    active = ViewBroker();
    if (!active)
        return Complete();
    // Without a name for the event, the action waits for ever. Completing here instead could lead to an endless loop.
    if (definition.eventName)
        active->AddHandler(*definition.eventName, Delegate(this, &WaitViewEventAction::OnViewEvent));
}

// An event is refused only if the definition and the board both ask for valid input and the game
// state says that it isn't valid. If the board or the state module is missing, the event is
// accepted.
bool WaitViewEventAction::IsRefused() const {
    const IPowersBoardCommunicator *board = BoardCommunicator();
    if (!definition.onlyWhenInputIsValid || !board || !board->OnlyWhenInputIsValid())
        return false;
    const auto *state = GetManagerModule<GameStateModule>();
    return state && !state->IsInputValid(&Power());
}

// An event that doesn't count is dropped while the handler stays registered, so a later event can
// still complete the action. The conditions are tested when the event arrives, not when the wait
// starts.
void WaitViewEventAction::OnViewEvent(const Value &) {
    if (!IsRefused() && (!definition.validator || definition.validator->IsValid()))
        Complete();
}

void WaitViewEventAction::Stop() {
    // Clearing active first makes a second Stop harmless and lets a later Start wait again. The
    // delegate must name the same object and method as in Start to match the handler added there.
    if (const Ref<Norvex::EventBroker> broker = std::exchange(active, {}); broker && definition.eventName)
        broker->RemoveHandler(*definition.eventName, Delegate(this, &WaitViewEventAction::OnViewEvent));
}

// --- Effects on the board ---

void FireworkToGridKeyAction::Start() {
    // If a firework was launched and the action waits, completion is left to the landing callback
    // in Fire.
    if (!Fire() || !definition.wait)
        Complete();
}

bool FireworkToGridKeyAction::Fire() {
    const View *originView = ActiveView(definition.originViewId);
    IPowersBoardCommunicator *communicator = BoardCommunicator();
    const Hostside::Transform *board = originView && communicator ? communicator->GetBoardViewTransform() : nullptr;
    // The module needs no check, as originView could only be found through it. Passing false
    // leaves the removal to the landing callback.
    View *created = board && viewId ? GetPowerModule<ViewsModule>()->CreateViewInstance(*viewId, false) : nullptr;
    auto *firework = dynamic_cast<TweenView *>(created);
    // Only a TweenView can be given an origin and a destination, so an instance of another kind is
    // discarded at once.
    if (!firework) {
        if (created)
            created->Discard();
        return false;
    }
    communicator->PlaceView(*firework, {}, {}, 0, true);
    // The shift is made in world space before the conversion: a view at (3, 2, 0) gives the start
    // (3, 2, -1), which is then made local to the board.
    const Vector3 origin = board->InverseTransformPoint(originView->GetTransform()->Position() + Vector3(0, 0, -1));
    // The target lies one layer number beyond the chosen depth, so depth 4 gives 5.
    const Vector3 destination =
        communicator->GetLocalPositionFromBoardView(CurrentKey(), MatchGame::DepthOf(definition.depthId) + 1);
    // Only a FireworkView hides itself when it arrives; other views must be hidden.
    if (!dynamic_cast<Norvex::FireworkView *>(firework))
        firework->OnShown().Set(Action(firework, [firework] { firework->Hide(); }));
    // The action may have been destroyed, stopped or started again during the flight. Comparing
    // activations keeps a firework launched in the first one from completing the second. The
    // firework is discarded in every case.
    const auto land = [action = Ref<FireworkToGridKeyAction>(this), firework, flight = Activation()] {
        if (action && action->definition.wait && action->IsActive() && action->Activation() == flight)
            action->Complete();
        firework->Discard();
    };
    // Set before Show, so that even a very short flight can't end without the landing callback.
    firework->OnHidden().Set(Action(firework, land));
    firework->Show({.origin = origin, .destination = destination, .duration = definition.fireworkDuration});
    // Reached only after a launch, so a failed attempt raises no event.
    SendViewEvent();
    return true;
}

void AnimateBlockViewAction::Start() {
    // The depth is passed on without the extra layer that a firework's destination gets, because
    // the block itself is wanted here.
    MatchGame::BlockView *view = definition.animation
                                     ? CurrentBlockView(GetPowerModule<GridKeysModule>(), BoardCommunicator(),
                                                        MatchGame::DepthOf(definition.depthId))
                                     : nullptr;
    if (view)
        view->TriggerAnimation(definition.animation.Get());
    Complete();
}

// --- Descriptions ---

void ViewActionDefinition::Describe(TypeDescription<ViewActionDefinition> type) {
    // Derived definitions reach viewId through their Base call, so each lists only the fields it
    // adds.
    type.Base<PowerActionDefinition>().Fields<&ViewActionDefinition::viewId>();
}

std::unique_ptr<IPowerAction> CreateViewActionDefinition::CreatePowerAction() const {
    // Every call makes a separate action, so running state such as a remembered broker isn't
    // shared between powers.
    return std::make_unique<CreateViewAction>(*this);
}
void CreateViewActionDefinition::Describe(TypeDescription<CreateViewActionDefinition> type) {
    using Self = CreateViewActionDefinition;
    type.Base<ViewActionDefinition>().Fields<&Self::show, &Self::parentToBoard, &Self::destroyOnHide>();
}
DESCRIBED_TYPE(CreateViewActionDefinition, "BoardPowers.CreateViewActionDefinition")

std::unique_ptr<IPowerAction> CreateViewInstanceActionDefinition::CreatePowerAction() const {
    return std::make_unique<CreateViewInstanceAction>(*this);
}
void CreateViewInstanceActionDefinition::Describe(TypeDescription<CreateViewInstanceActionDefinition> type) {
    // The base is the definition for creating views, so show and parentToBoard can be set for
    // instances too.
    type.Base<CreateViewActionDefinition>().Fields<&CreateViewInstanceActionDefinition::moveToGridKey>();
}
DESCRIBED_TYPE(CreateViewInstanceActionDefinition, "BoardPowers.CreateViewInstanceActionDefinition")

std::unique_ptr<IPowerAction> DestroyViewActionDefinition::CreatePowerAction() const {
    return std::make_unique<DestroyViewAction>(*this);
}
void DestroyViewActionDefinition::Describe(TypeDescription<DestroyViewActionDefinition> type) {
    type.Base<ViewActionDefinition>();
}
DESCRIBED_TYPE(DestroyViewActionDefinition, "BoardPowers.DestroyViewActionDefinition")

std::unique_ptr<IPowerAction> ShowViewActionDefinition::CreatePowerAction() const {
    return std::make_unique<ShowViewAction>(*this);
}
void ShowViewActionDefinition::Describe(TypeDescription<ShowViewActionDefinition> type) {
    type.Base<ViewActionDefinition>().Fields<&ShowViewActionDefinition::waitForComplete>();
}
DESCRIBED_TYPE(ShowViewActionDefinition, "BoardPowers.ShowViewActionDefinition")

std::unique_ptr<IPowerAction> HideViewActionDefinition::CreatePowerAction() const {
    return std::make_unique<HideViewAction>(*this);
}
void HideViewActionDefinition::Describe(TypeDescription<HideViewActionDefinition> type) {
    type.Base<ViewActionDefinition>().Fields<&HideViewActionDefinition::waitForComplete>();
}
DESCRIBED_TYPE(HideViewActionDefinition, "BoardPowers.HideViewActionDefinition")

std::unique_ptr<IPowerAction> WaitViewHideActionDefinition::CreatePowerAction() const {
    return std::make_unique<WaitViewHideAction>(*this);
}
void WaitViewHideActionDefinition::Describe(TypeDescription<WaitViewHideActionDefinition> type) {
    type.Base<ViewActionDefinition>();
}
DESCRIBED_TYPE(WaitViewHideActionDefinition, "BoardPowers.WaitViewHideActionDefinition")

std::unique_ptr<IPowerAction> SendViewEventActionDefinition::CreatePowerAction() const {
    return std::make_unique<SendViewEventAction>(*this);
}
void SendViewEventActionDefinition::Describe(TypeDescription<SendViewEventActionDefinition> type) {
    type.Base<ViewActionDefinition>().Fields<&SendViewEventActionDefinition::eventName>();
}
DESCRIBED_TYPE(SendViewEventActionDefinition, "BoardPowers.SendViewEventActionDefinition")

std::unique_ptr<IPowerAction> SendBlockViewEventActionDefinition::CreatePowerAction() const {
    return std::make_unique<SendBlockViewEventAction>(*this);
}
void SendBlockViewEventActionDefinition::Describe(TypeDescription<SendBlockViewEventActionDefinition> type) {
    // The event comes from the base definition; depthId only selects the block sent with it.
    type.Base<SendViewEventActionDefinition>().Fields<&SendBlockViewEventActionDefinition::depthId>();
}
DESCRIBED_TYPE(SendBlockViewEventActionDefinition, "BoardPowers.SendBlockViewEventActionDefinition")

std::unique_ptr<IPowerAction> SendViewSceneObjectEventActionDefinition::CreatePowerAction() const {
    return std::make_unique<SendSceneObjectEventAction>(*this);
}
void SendViewSceneObjectEventActionDefinition::Describe(
    TypeDescription<SendViewSceneObjectEventActionDefinition> type) {
    type.Base<SendViewEventActionDefinition>().Fields<&SendViewSceneObjectEventActionDefinition::viewObjectId>();
}
DESCRIBED_TYPE(SendViewSceneObjectEventActionDefinition, "BoardPowers.SendViewSceneObjectEventActionDefinition")

std::unique_ptr<IPowerAction> WaitViewEventActionDefinition::CreatePowerAction() const {
    return std::make_unique<WaitViewEventAction>(*this);
}
void WaitViewEventActionDefinition::Describe(TypeDescription<WaitViewEventActionDefinition> type) {
    using Self = WaitViewEventActionDefinition;
    type.Base<ViewActionDefinition>().Fields<&Self::eventName, &Self::onlyWhenInputIsValid, &Self::validator>();
}
DESCRIBED_TYPE(WaitViewEventActionDefinition, "BoardPowers.WaitViewEventActionDefinition")

std::unique_ptr<IPowerAction> FireworkToGridKeyActionDefinition::CreatePowerAction() const {
    return std::make_unique<FireworkToGridKeyAction>(*this);
}
void FireworkToGridKeyActionDefinition::Describe(TypeDescription<FireworkToGridKeyActionDefinition> type) {
    type.Base<SendViewEventActionDefinition>()
        .Fields<&FireworkToGridKeyActionDefinition::originViewId, &FireworkToGridKeyActionDefinition::fireworkDuration,
                &FireworkToGridKeyActionDefinition::depthId, &FireworkToGridKeyActionDefinition::wait>();
}
DESCRIBED_TYPE(FireworkToGridKeyActionDefinition, "BoardPowers.FireworkToGridKeyActionDefinition")

std::unique_ptr<IPowerAction> AnimateBlockViewActionDefinition::CreatePowerAction() const {
    return std::make_unique<AnimateBlockViewAction>(*this);
}
void AnimateBlockViewActionDefinition::Describe(TypeDescription<AnimateBlockViewActionDefinition> type) {
    // Built directly on PowerActionDefinition, as the block's view is found through the current
    // cell and needs no viewId.
    type.Base<PowerActionDefinition>()
        .Fields<&AnimateBlockViewActionDefinition::animation, &AnimateBlockViewActionDefinition::depthId>();
}
DESCRIBED_TYPE(AnimateBlockViewActionDefinition, "BoardPowers.AnimateBlockViewActionDefinition")

}
