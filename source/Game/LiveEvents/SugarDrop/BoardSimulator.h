#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Physics/Collider2D.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/Transform.h"

#include <optional>
#include <span>
#include <vector>

namespace Hostside {
class Body2D;
class Scene;
}

namespace Tarrowby {

class DropSet;

namespace Pegfall {

// The board of pegs. A disk hovers from one drop position to the next until it is released, and then falls into one of
// the slots below. DropDiskTo chooses the slot, by a push that is known to lead there (DropSet). The board has a
// physics world of its own, so nothing else can disturb a fall.
class BoardSimulator final : public Component {
public:
    enum class State : int32_t { Reset, Move, Drop, Over };
    class PrizeSlot;

    // Seconds that the disk spends at each drop position. A new value counts from the next Play().
    float MoveInterval = 0.7f;

    Signal<BoardSimulator> onGameStart;
    // Raised when the disk is released, with its drop position.
    Signal<BoardSimulator, int32_t> onDropDisk;
    // Raised with the slot that was hit, or with -1 if the disk got stuck. A stuck disk may still get loose and hit a
    // slot.
    Signal<BoardSimulator, int32_t> onGameOver;

    // Stops the disk at the first position.
    void Reset();
    // Lets the disk hover from position to position, beginning at startSlot. It can be released only while it hovers.
    void Play();

    // Releases the disk from its position or from the given one, with a random push.
    void DropDisk() { DropDisk(currentDropIndex); }
    void DropDiskFrom(int32_t dropPosition) { DropDisk(dropPosition); }
    void DropDisk(int32_t dropPosition, std::optional<float> xVelocity = {});
    // Releases the disk with a push that leads to this slot, or to the mirrored one, which has the same prize.
    void DropDiskTo(int32_t prizeSlot);

    // Puts the first prize on the first slot, and so on.
    void PlacePrizes(std::span<SceneObject *const> prizes);

    DropSet *GetDropSet() const { return dropSet.Get(); }
    int32_t PrizeCount() const { return int32_t(prizeColliders.size()); }
    int32_t DropCount() const { return int32_t(dropOrigins.size()); }
    Transform *DiskTransform() const;
    State CurrentState() const { return currentState; }
    // A random push to the left or the right.
    Vector2 RandomVelocity() const;
    const Vector2 &LastDropVelocity() const { return lastDropVelocity; }
    void SetLastDropVelocity(const Vector2 &velocity) { lastDropVelocity = velocity; }
    // The duration of the current or the last fall, in seconds.
    float FallTime() const;

    static void Describe(TypeDescription<BoardSimulator> type);

protected:
    void OnCreated() override;
    // Restarts the hovering, or the watch for a stuck disk. Both end when the object is deactivated.
    void OnEnabled() override;
    void OnDestroyed() override;

private:
    void OnFixedStep() override;

    Routine Hover();
    Routine CheckIfStuck();
    void PlaceDisk(int32_t dropPosition);
    void OnPrizeHit(int32_t slot);
    void TellGameOver(int32_t slot);

    Ref<Body2D> disk;
    int32_t startSlot = 3;
    float maxDropDuration = 10;
    float velocityMin = 0.1f;
    float velocityMax = 0.5f;
    std::vector<Ref<Transform>> dropOrigins;
    std::vector<Ref<Collider2D>> prizeColliders;
    Ref<DropSet> dropSet;
    EventList gameStartCalls, dropDiskCalls, gameOverCalls;

    State currentState = State::Reset;
    std::vector<Ref<PrizeSlot>> prizeSlots;
    int32_t currentDropIndex = 0;
    Vector2 lastDropVelocity;
    Ref<Scene> scene;
    // Physics steps since the release.
    int32_t fallSteps = 0;
};

// Tells the board when something falls through the slot's collider.
class BoardSimulator::PrizeSlot final : public Component, public IContactListener {
public:
    int32_t index = 0;
    Delegate<void(int32_t index)> onTrigger;

    SceneObject *Prize() const { return prize.Get(); }
    // Moves the prize to this slot.
    void SetPrize(SceneObject *newPrize);
    // Forgets the prize, which stays where it is.
    void Reset() { prize = nullptr; }

    void OnTriggerEnter(Collider2D &) override { onTrigger(index); }

private:
    Ref<SceneObject> prize;
};

}
}
