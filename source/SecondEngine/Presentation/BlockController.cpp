/*
 * Keeps a view in step with its block and prepares it for reuse. Initialize subscribes to the
 * block's events. A change of position merely records a destination, which UpdatePosition
 * approaches frame by frame, while messages play clips. A break waits for its duration and then
 * raises onRelease, whose listener has to take the view back. OnCreateFunc must run before the
 * view is first used, because OnActionOnGet restores the pose that it records. The prototypes at
 * the top choose which view a block gets.
 */
#include "SecondEngine/Presentation/BlockController.h"

#include "Engine/UI/Motion/AnimationExtensions.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Transform.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void BlockController::Clip::Describe(TypeDescription<Clip> type) { type.Fields<&Clip::animationClip, &Clip::onPlay>(); }
void BlockController::Describe(TypeDescription<BlockController> type) {
    type.Base<Component>()
        .Fields<&BlockController::view, &BlockController::sprite, &BlockController::blockViewComponents,
                &BlockController::animation, &BlockController::enableUpdatePosition,
                &BlockController::enableInitializedPosition, &BlockController::execute, &BlockController::clipMap,
                &BlockController::animationBlendDuration>()
        .Mark(Handlers<&BlockController::Release>());
}
DESCRIBED_TYPE(BlockController, "PuzzleGame.BlockController")
void ContainerBlockController::Describe(TypeDescription<ContainerBlockController> type) {
    type.Base<BlockController>().Fields<&ContainerBlockController::contentView>();
}
DESCRIBED_TYPE(ContainerBlockController, "PuzzleGame.ContainerBlockController")
void BlockPrototype::Describe(TypeDescription<BlockPrototype> type) {
    type.Base<DataAsset>().Abstract().Fields<&BlockPrototype::blockDefinition>();
}
DESCRIBED_TYPE(BlockPrototype, "PuzzleGame.BlockPrototype")
void SingleBlockPrototype::Describe(TypeDescription<SingleBlockPrototype> type) {
    // The field's name is given explicitly, because "template" is a C++ keyword and can't be the
    // name of a member.
    type.Base<BlockPrototype>().Field<&SingleBlockPrototype::prototype>("template");
}
DESCRIBED_TYPE(SingleBlockPrototype, "PuzzleGame.SingleBlockPrototype")
void TraitBlockPrototype::Describe(TypeDescription<TraitBlockPrototype> type) {
    type.Base<BlockPrototype>().Fields<&TraitBlockPrototype::traitIndexer, &TraitBlockPrototype::blockControllers>();
}
DESCRIBED_TYPE(TraitBlockPrototype, "PuzzleGame.TraitBlockPrototype")

Ref<BlockController> TraitBlockPrototype::GetBlockController(const Block &block) const {
    // The trait's value is the index itself. With three controllers, 0 to 2 choose one, while -1
    // or 3 logs an error and gives null, so the block gets no view.
    const int32_t index = block.GetTraitValue(traitIndexer);
    if (index >= 0 && index < std::ssize(blockControllers))
        return blockControllers[size_t(index)];
    Console::Error(
        Format("No valid Block Controller could be created from Block {0} index {1}!", ToText(block), index));
    return nullptr;
}

// --- Reuse for another block ---

void BlockController::Initialize(const PuzzleGame::Block &shownBlock, float newSmoothTime) {
    // The view must have forgotten its former block by now, or that block's events would still
    // reach it.
    block = shownBlock;
    smoothTime = newSmoothTime;
    velocity = {};
    // Called directly to fill nextPosition, so the view starts in its place and doesn't glide
    // there from where its last block ended.
    SamplePosition(block);
    GetTransform()->SetLocalPosition(nextPosition);
    block.OnPositionChanged().Add(Delegate(this, &BlockController::SamplePosition));
    block.OnParameter().Add(Delegate(this, &BlockController::Execute));
    block.OnBreak().Add(Delegate(this, &BlockController::DelayBreak));
    for (const Ref<BlockViewComponent> &component : blockViewComponents)
        component->InitialSetup(block);
}

// Removes exactly the handlers that Initialize added; the two lists must stay in step. Otherwise a
// view in the pool would still react to its old block. A view without a block has nothing to
// remove.
void BlockController::Forget() {
    if (!block)
        return;
    block.OnPositionChanged().Remove(Delegate(this, &BlockController::SamplePosition));
    block.OnParameter().Remove(Delegate(this, &BlockController::Execute));
    block.OnBreak().Remove(Delegate(this, &BlockController::DelayBreak));
    block = nullptr;
}

void BlockController::OnCreateFunc() {
    // Remembered before anyone calls SetEnableUpdatePosition, so that OnActionOnGet can undo such
    // a change.
    followsBlock = enableUpdatePosition;
    if (view)
        RememberRest(*view->GetTransform());
}

void BlockController::RememberRest(Transform &part) {
    // Goes through the whole tree under the view, parents before children. Objects attached later
    // aren't recorded, so ResetView leaves them alone.
    restingPose.push_back({&part, part.LocalPosition(), part.LocalRotation(), part.LocalScale()});
    for (Transform *child : part.Children())
        RememberRest(*child);
}

void BlockController::OnActionOnGet() {
    // The pose is restored while the host is still inactive, so the last state of the former block
    // doesn't show.
    ResetView();
    enableUpdatePosition = followsBlock;
    Host()->SetActive(true);
}

void BlockController::OnActionOnRelease() {
    Forget();
    if (animation)
        animation->Stop();
    Host()->SetActive(false);
}

void BlockController::ResetView() {
    for (const Rest &rest : restingPose) {
        // A part may have been destroyed since its pose was recorded.
        if (!rest.part)
            continue;
        rest.part->SetLocalPosition(rest.position);
        rest.part->SetLocalRotation(rest.rotation);
        rest.part->SetLocalScale(rest.scale);
    }
}

// --- Following the block ---

void BlockController::SamplePosition(const PuzzleGame::Block &shownBlock) {
    nextPosition = shownBlock.Position().ToVector3();
    positionChanged = true;
}

void BlockController::UpdatePosition() {
    // enableInitializedPosition lets one update through even when the view doesn't follow its
    // block, and is then used up.
    if (!positionChanged || !IsActiveAndEnabled() || !(enableUpdatePosition || enableInitializedPosition))
        return;
    enableInitializedPosition = false;
    Transform &place = *GetTransform();
    const Vector3 from = place.LocalPosition();
    // Smoothing comes ever closer without quite arriving, so the last bit is a jump. The limit is
    // a squared distance: 0.03 away gives 0.0009 and jumps, while 0.04 gives 0.0016 and goes on.
    // The velocity is cleared so that the next movement starts from rest.
    if (smoothTime == 0 || (nextPosition - from).SqrMagnitude() < sqrMinDistance) {
        place.SetLocalPosition(nextPosition);
        velocity = {};
        positionChanged = false;
        return;
    }
    const float delta = FrameTime::Delta();
    // Each axis is smoothed by itself and keeps its velocity for the next frame. positionChanged
    // stays true until the view has arrived.
    place.SetLocalPosition({Math::SmoothDamp(from.x, nextPosition.x, velocity.x, smoothTime, delta),
                            Math::SmoothDamp(from.y, nextPosition.y, velocity.y, smoothTime, delta),
                            Math::SmoothDamp(from.z, nextPosition.z, velocity.z, smoothTime, delta)});
}

Vector3Int BlockController::ViewCell() const {
    const Vector3 &place = GetTransform()->LocalPosition();
    // The conversion drops the fraction, so an x of 2.7 lies in cell 2.
    return {int32_t(place.x), int32_t(place.y), int32_t(place.z)};
}

// --- Animations and breaking ---

void BlockController::Execute(const Ref<Trait> &trait, const BlockParameter &value) {
    // A message without a value skips this event but can still play a clip below.
    if (value.HasValue())
        execute.Invoke(trait, value);
    const auto found = clipMap.find(trait);
    if (found == clipMap.end())
        return;
    const Clip &clip = found->second;
    if (clip.animationClip && animation)
        Norvex::AnimationExtensions::Blend(*animation, *clip.animationClip, ClipWrap::Once, 1, 1,
                                           animationBlendDuration);
    // Raised even if there is no clip or no player, so an entry in clipMap may consist of onPlay
    // alone.
    clip.onPlay.Invoke();
}

void BlockController::DelayBreak(const PuzzleGame::Block &, Fix64 duration) {
    // The view stays for the duration of the break, although its block is already breaking.
    StartRoutine(BreakRoutine(duration.ToFloat()));
}

Routine BlockController::BreakRoutine(float seconds) {
    co_await WaitForSeconds(seconds);
    Release();
}

// --- Parts of the view ---

void BlockController::ScaleChildren(float scale) {
    // The view's own scale isn't touched. ResetView later gives the children that were there at
    // creation their recorded scale back.
    for (Transform *child : view->GetTransform()->Children())
        child->SetLocalScale(Vector3::One * scale);
}

void BlockController::AttachView(SceneObject &object) { object.GetTransform()->SetParent(view->GetTransform(), false); }

}
