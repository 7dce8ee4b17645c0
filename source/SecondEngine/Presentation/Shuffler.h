#pragma once

#include "SecondEngine/Core/Pauser.h"
#include "SecondEngine/Presentation/BoardController.h"

#include "Foundation/Curve.h"

namespace PuzzleGame {

// Shows a shuffle: all blocks gather in one place, and then fly to their new cells.
class Shuffler final : public Component {
public:
    // The blocks fly for `duration` milliseconds in all. The clips before and between the flights take further time.
    void Shuffle(int32_t duration) { StartRoutine(Animate(float(duration) / 1000)); }

    static void Describe(TypeDescription<Shuffler> type);

private:
    struct Flight {
        Ref<BlockController> controller;
        Vector3 origin, terminus;
    };

    Routine Animate(float seconds);
    Routine FlyAll(std::vector<Flight> flights, float seconds);

    Ref<Reference::BoardController> boardController;
    // Blocks without this trait stay where they are.
    Ref<Trait> shufflable;
    Ref<Pauser> pauser;
    // Objects that the pauser hides during the shuffle.
    Pauser::Objects toPause;
    AnimationCurve yCurve;
    Ref<ClipPlayer> animation;
    Ref<AnimationClip> preClip, midClip, postClip;
};

}
