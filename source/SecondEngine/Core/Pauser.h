#pragma once

#include "Hostside/Scene/SceneObject.h"
#include "SecondEngine/Core/MutexSet.h"

#include <vector>

namespace PuzzleGame {

class BoardSimulator;

// Hides scene objects as long as anybody wants them hidden. An object that was already hidden stays hidden.
class Pauser final : public Component {
public:
    using Objects = std::vector<Ref<SceneObject>>;

    void Pause(SceneObject &paused, Locker pauser);
    void UnPause(SceneObject &paused, Locker pauser);
    void PauseAll(const Objects &objects, Locker pauser);
    void UnPauseAll(const Objects &objects, Locker pauser);
    // For events in content files, which pass the `pauser` as a component.
    void PauseAllFor(const Objects &objects, const Ref<Component> &pauser) { PauseAll(objects, pauser.Get()); }
    void UnPauseAllFor(const Objects &objects, const Ref<Component> &pauser) { UnPauseAll(objects, pauser.Get()); }
    // Pauses the objects, and unpauses them after this many milliseconds of simulated time.
    void PauseTimed(SceneObject &paused, Locker pauser, int32_t milliseconds);
    void PauseAllTimed(const Objects &objects, Locker pauser, int32_t milliseconds);

    static void Describe(TypeDescription<Pauser> type);

private:
    struct Paused {
        Ref<SceneObject> object;
        std::vector<Locker> pausers;
    };

    Ref<BoardSimulator> simulator;
    std::vector<Paused> pausedToPausers;
};

}
