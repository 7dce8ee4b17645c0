/*
 * Moves one of a power's views to a world position that a derived action works out, in one jump or
 * over time. Start adds the offset to the result of GetDestination and converts the sum to the
 * local space of the view's parent. For a timed move it keeps a clone of the defined tween in
 * flight and subscribes Step, which advances the clone until its completion callback completes the
 * action. Stop undoes the subscription, with flight telling it whether there is one.
 */
#include "BoardPowers/Actions/TweenViewActions.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/GridKeysModule.h"

#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Views/View.h"
#include "Foundation/Describe.h"

namespace BoardPowers {

using Norvex::View;

void TweenViewAction::Start() {
    View *view = ActiveView();
    auto *updates = GetManagerModule<UpdateModule>();
    if (!view || !updates)
        return Complete();
    Hostside::Transform &subject = *view->GetTransform();
    const Vector3 place = GetDestination(*view) + definition.offset;
    // Both the jump and the tween work with local positions, so the world position is converted
    // here; a view without a parent needs no conversion.
    const Vector3 target = subject.Parent() ? subject.Parent()->InverseTransformPoint(place) : place;
    // A jump completes before flight is set, so it raises no orientation event and leaves nothing
    // for Stop to undo.
    if (definition.tween.duration == 0) {
        view->SetLocalPosition(target);
        return Complete();
    }
    const Vector3 origin = subject.LocalPosition();
    // Compares local x positions: from 2 to -1 is a move to the left, while an equal x counts as a
    // move to the right.
    if (definition.orientation.orientToMoveDirection)
        Orient(origin.x > target.x);
    // The definition's tween stays a template, and each activation runs its own clone. The local
    // pointer keeps the clone alive through Activate, even if completion resets flight meanwhile.
    const std::shared_ptr<Norvex::Tween> newFlight = definition.tween.Clone();
    flight = newFlight;
    // Subscribed before Activate, so that if the tween completes at once, a call of Stop finds
    // both flight and the subscription in place.
    updates->Subscribe({this, &TweenViewAction::Step});
    newFlight->Activate(subject, origin, target, {.onComplete = Completion()});
}

// Raises nothing if the view has no broker or the event for this direction is unset.
void TweenViewAction::Orient(bool toTheLeft) const {
    const TweenViewOrientationData &orientation = definition.orientation;
    Norvex::EventBroker *broker = ViewBroker();
    if (const auto &event = toTheLeft ? orientation.orientLeftEvent : orientation.orientRightEvent; broker && event)
        broker->HandleEvent(*event);
}

void TweenViewAction::Step(float deltaTime) {
    // A copy, as the step may end this activation.
    if (const std::shared_ptr<Norvex::Tween> current = flight)
        current->Step(deltaTime);
}

void TweenViewAction::Stop() {
    // Without a flight there is no subscription, so the module isn't even looked up.
    auto *updates = flight ? GetManagerModule<UpdateModule>() : nullptr;
    if (updates)
        updates->Unsubscribe({this, &TweenViewAction::Step});
    flight.reset();
}

// Without the board or the module for keys the result is a default Vector3, to which Start still
// adds the offset. The module is checked here because CurrentKey alone would return a default
// cell.
Vector3 TweenToGridKeyAction::GetDestination(const View &) const {
    const IPowersBoardCommunicator *communicator = BoardCommunicator();
    const Hostside::Transform *board =
        communicator && TryGetPowerModule<GridKeysModule>() ? communicator->GetBoardViewTransform() : nullptr;
    return board ? board->TransformPoint(communicator->GetLocalPositionFromBoardView(CurrentKey(), VIEW_DEPTH))
                 : Vector3();
}

Vector3 TweenToScreenLocationAction::GetDestination(const View &view) const {
    Vector3 place = view.GetTransform()->Position();
    const Hostside::Camera *camera = Norvex::ICameraService::Main();
    if (!camera)
        return place;
    // On a screen of 1920 by 1080, scalars of 0.5 and 0 give the point (960, 0). Only x is then
    // taken from the converted point, so the view keeps its y, and its z in any case.
    const Vector2 screen(Vector2(Screen::Size()) * Vector2(definition.widthScalar, definition.heightScalar));
    const Vector3 target = camera->ScreenToWorldPoint(Vector3(screen.x, screen.y, 0));
    if (definition.widthScalar != 0)
        place.x = target.x;
    if (definition.heightScalar != 0)
        place.y = target.y;
    return place;
}

Vector3 TweenToViewAction::GetDestination(const View &view) const {
    // An unset id also gives null here, and the view then starts from its own position.
    const View *destination = ActiveView(definition.destinationViewId);
    return (destination ? *destination : view).GetTransform()->Position();
}

// --- Descriptions ---

void TweenViewOrientationData::Describe(TypeDescription<TweenViewOrientationData> type) {
    using Self = TweenViewOrientationData;
    type.Fields<&Self::orientLeftEvent, &Self::orientRightEvent, &Self::orientToMoveDirection>();
}

void TweenViewActionDefinition::Describe(TypeDescription<TweenViewActionDefinition> type) {
    using Self = TweenViewActionDefinition;
    // The derived definitions get these fields through their Base call and list only what they
    // add.
    type.Base<ViewActionDefinition>().Fields<&Self::tween, &Self::offset, &Self::orientation>();
}

std::unique_ptr<IPowerAction> TweenToGridKeyActionDefinition::CreatePowerAction() const {
    return std::make_unique<TweenToGridKeyAction>(*this);
}
void TweenToGridKeyActionDefinition::Describe(TypeDescription<TweenToGridKeyActionDefinition> type) {
    type.Base<TweenViewActionDefinition>();
}
DESCRIBED_TYPE(TweenToGridKeyActionDefinition, "BoardPowers.TweenToGridKeyActionDefinition")

std::unique_ptr<IPowerAction> TweenToScreenLocationActionDefinition::CreatePowerAction() const {
    return std::make_unique<TweenToScreenLocationAction>(*this);
}
void TweenToScreenLocationActionDefinition::Describe(TypeDescription<TweenToScreenLocationActionDefinition> type) {
    using Self = TweenToScreenLocationActionDefinition;
    type.Base<TweenViewActionDefinition>().Fields<&Self::widthScalar, &Self::heightScalar>();
}
DESCRIBED_TYPE(TweenToScreenLocationActionDefinition, "BoardPowers.TweenToScreenLocationActionDefinition")

std::unique_ptr<IPowerAction> TweenToViewActionDefinition::CreatePowerAction() const {
    return std::make_unique<TweenToViewAction>(*this);
}
void TweenToViewActionDefinition::Describe(TypeDescription<TweenToViewActionDefinition> type) {
    type.Base<TweenViewActionDefinition>().Fields<&TweenToViewActionDefinition::destinationViewId>();
}
DESCRIBED_TYPE(TweenToViewActionDefinition, "BoardPowers.TweenToViewActionDefinition")

}
