/*
 * Moves a disk through hovering, falling and landing on a board of pegs, in a scene whose physics
 * it steps itself. Play() resets the board and starts Hover(), DropDisk() turns the hovering into
 * a fall, and a slot's trigger or the timeout in CheckIfStuck() reports the end through
 * TellGameOver(). The current state gates these steps: a release counts only in Move, a hit only
 * in Drop. The step count of a fall gives its duration and also marks the moment for a fresh
 * physics world.
 */
#include "Game/LiveEvents/SugarDrop/BoardSimulator.h"

#include "Game/LiveEvents/SugarDrop/DropSet.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Physics/Body2D.h"
#include "Hostside/Physics/PhysicsWorld.h"
#include "Hostside/Scene/Stage.h"

#include <cmath>

namespace Tarrowby::Pegfall {

using namespace Norvex;

void BoardSimulator::OnCreated() {
    scene = Stage::Current().CreateScene("BoardSimulator");
    PhysicsWorld::CreateFor(*scene);
    GetTransform()->SetParent(nullptr);
    GetTransform()->SetLocalScale(Vector3::One);
    Stage::Current().MoveToScene(Host(), scene.Get());
    // No slots exist yet, so this only places the disk and sets the state. It needs at least one
    // drop origin.
    Reset();
    for (const Ref<Collider2D> &collider : prizeColliders) {
        collider->SetTrigger(true);
        auto *slot = collider->AddComponent<PrizeSlot>();
        // The order of the colliders numbers the slots: the first reports 0, the second 1.
        slot->index = int32_t(prizeSlots.size());
        slot->onTrigger = Delegate(this, &BoardSimulator::OnPrizeHit);
        prizeSlots.push_back(slot);
    }
}

void BoardSimulator::OnEnabled() {
    // Keeps a second routine from running beside the first. Hovering goes on from
    // currentDropIndex, while the watch for a stuck disk counts its full time again.
    StopAllRoutines();
    if (currentState == State::Move)
        StartRoutine(Hover());
    else if (currentState == State::Drop)
        StartRoutine(CheckIfStuck());
}

void BoardSimulator::OnDestroyed() {
    if (scene)
        Stage::Current().UnloadScene(scene.Get());
}

void BoardSimulator::OnFixedStep() {
    // Each fall begins in a new physics world. A used one remembers earlier positions, which could let the fall end
    // differently.
    if (currentState == State::Drop && fallSteps == 0)
        PhysicsWorld::CreateFor(*scene);
    // Counted before the step, so a contact reported during the first step sees 1 and is accepted
    // by OnPrizeHit().
    if (currentState == State::Drop)
        ++fallSteps;
    PhysicsWorld::Of(scene.Get()).Step(FrameTime::FixedDelta());
}

Transform *BoardSimulator::DiskTransform() const { return disk->GetTransform(); }

// With a fixed step of 0.02 seconds, 50 steps give 50 / (1 / 0.02) = 1 second.
float BoardSimulator::FallTime() const { return float(fallSteps) / (1 / FrameTime::FixedDelta()); }

// --- Hovering ---

void BoardSimulator::Reset() {
    StopAllRoutines();
    currentDropIndex = startSlot;
    for (const Ref<PrizeSlot> &slot : prizeSlots)
        slot->Reset();
    disk->SetSimulated(false);
    // The disk rests at position 0 although currentDropIndex is already startSlot. The first pass
    // of Hover() moves it there.
    PlaceDisk(0);
    currentState = State::Reset;
}

void BoardSimulator::Play() {
    Reset();
    StartRoutine(Hover());
    onGameStart.Raise();
    gameStartCalls.Invoke();
}

Routine BoardSimulator::Hover() {
    const Wait interval = WaitForSeconds(MoveInterval);
    currentState = State::Move;
    while (currentState == State::Move) {
        PlaceDisk(currentDropIndex);
        co_await interval;
        // Advances only after the wait, so the index names the place where the disk is seen, and a
        // release starts from there. With 7 positions, 6 is followed by (6 + 1) % 7 = 0.
        currentDropIndex = (currentDropIndex + 1) % DropCount();
    }
}

void BoardSimulator::PlaceDisk(int32_t dropPosition) {
    // A position outside the list makes at() throw.
    DiskTransform()->SetPosition(dropOrigins.at(size_t(dropPosition))->Position());
}

void BoardSimulator::PlacePrizes(std::span<SceneObject *const> prizes) {
    // Surplus prizes are ignored, and surplus slots keep what they had: 5 prizes on 7 slots leave
    // slots 5 and 6 alone.
    for (size_t i = 0; i < std::min(prizes.size(), prizeSlots.size()); ++i)
        prizeSlots[i]->SetPrize(prizes[i]);
}

void BoardSimulator::PrizeSlot::SetPrize(SceneObject *newPrize) {
    prize = newPrize;
    if (!prize)
        return;
    prize->GetTransform()->SetPosition(GetTransform()->Position());
    prize->GetTransform()->SetRotation(GetTransform()->Rotation());
}

// --- Falling ---

void BoardSimulator::DropDisk(int32_t dropPosition, std::optional<float> xVelocity) {
    if (currentState != State::Move)
        return;
    currentState = State::Drop;
    // Zero makes OnFixedStep() build a new physics world, and makes OnPrizeHit() ignore contacts
    // until the first step.
    fallSteps = 0;
    // Ends the hovering. It has to come before the watch is started, or it would stop that, too.
    StopAllRoutines();
    StartRoutine(CheckIfStuck());
    currentDropIndex = dropPosition;
    lastDropVelocity = {xVelocity ? *xVelocity : RandomVelocity().x, 0};
    PlaceDisk(dropPosition);
    // Rotation and spin from the last fall are cleared, since they could change the course of a
    // recorded push.
    DiskTransform()->SetEulerAngles({});
    disk->SetSimulated(true);
    disk->SetAngularVelocity(0);
    disk->SetVelocity(lastDropVelocity);
    onDropDisk.Raise(dropPosition);
    dropDiskCalls.Invoke(dropPosition);
}

void BoardSimulator::DropDiskTo(int32_t prizeSlot) {
    const auto drop = dropSet ? dropSet->GetDrop(currentDropIndex, prizeSlot) : std::nullopt;
    // Without a drop set or a fitting fall the push is random, and the slot is left to chance.
    DropDisk(currentDropIndex, drop ? std::optional(drop->initialXVelocity) : std::nullopt);
}

Vector2 BoardSimulator::RandomVelocity() const {
    const float speed = SharedRandom().NextFloat(velocityMin, velocityMax);
    // With limits of 0.1 and 0.5 the push lies between -0.5 and -0.1 or between 0.1 and 0.5, so
    // the disk does not fall straight down.
    return {SharedRandom().NextFloat() < 0.5f ? speed : -speed, 0};
}

void BoardSimulator::OnPrizeHit(int32_t slot) {
    // Contacts that are reported before the first step of a fall still belong to the last fall.
    if (currentState != State::Drop || fallSteps == 0)
        return;
    // Set before the listeners run, since one of them may call Play() at once, as DropSet does.
    // Further hits of this fall are ignored.
    currentState = State::Over;
    TellGameOver(slot);
}

Routine BoardSimulator::CheckIfStuck() {
    co_await WaitForSeconds(maxDropDuration);
    // A hit does not stop this routine, so the state has to be checked after the wait. It stays
    // Drop here, which lets a later hit still count.
    if (currentState != State::Drop)
        co_return;
    Services::GetLogger<BoardSimulator>().Error("Pegfall disk got stuck");
    TellGameOver(-1);
}

void BoardSimulator::TellGameOver(int32_t slot) {
    onGameOver.Raise(slot);
    gameOverCalls.Invoke(slot);
}

DESCRIBED_ENUM(BoardSimulator::State, "Pegfall.BoardSimulator.State", {"Reset", BoardSimulator::State::Reset},
               {"Move", BoardSimulator::State::Move}, {"Drop", BoardSimulator::State::Drop},
               {"Over", BoardSimulator::State::Over})

void BoardSimulator::Describe(TypeDescription<BoardSimulator> type) {
    using Self = BoardSimulator;
    // The event lists are described under the names of the signals, which are not described
    // themselves.
    type.Base<Component>()
        .Fields<&Self::disk, &Self::startSlot, &Self::MoveInterval, &Self::maxDropDuration, &Self::velocityMin,
                &Self::velocityMax, &Self::dropOrigins, &Self::prizeColliders, &Self::dropSet>()
        .Field<&Self::gameStartCalls>("onGameStart")
        .Field<&Self::dropDiskCalls>("onDropDisk")
        .Field<&Self::gameOverCalls>("onGameOver")
        .Methods<&Self::Reset, &Self::Play, &Self::DropDiskFrom, &Self::DropDiskTo>();
}
DESCRIBED_TYPE(BoardSimulator, "Pegfall.BoardSimulator")

}
