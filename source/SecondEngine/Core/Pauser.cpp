/*
 * Keeps an object inactive as long as its list of pausers isn't empty. The first pause deactivates
 * the object and makes an entry, later pausers join that entry, and the unpause that empties it
 * activates the object again. The timed calls pause at once and leave the unpausing to the board's
 * scheduler.
 */
#include "SecondEngine/Core/Pauser.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

void Pauser::Describe(TypeDescription<Pauser> type) {
    type.Base<Component>().Fields<&Pauser::simulator>().Mark(Handlers<&Pauser::PauseAllFor, &Pauser::UnPauseAllFor>());
}
DESCRIBED_TYPE(Pauser, "PuzzleGame.Pauser")

void Pauser::Pause(SceneObject &paused, Locker pauser) {
    const auto found =
        std::ranges::find(pausedToPausers, &paused, [](const Paused &entry) { return entry.object.Get(); });
    if (found != pausedToPausers.end()) {
        // A pauser is listed once however often it pauses, so one UnPause by it undoes all of its
        // pauses.
        if (std::ranges::count(found->pausers, pauser) == 0)
            found->pausers.push_back(pauser);
        return;
    }
    // An inactive object without an entry was hidden by something else. It gets no entry, so a
    // later UnPause finds nothing and leaves it hidden.
    if (!paused.IsActiveSelf())
        return;
    pausedToPausers.push_back({&paused, {pauser}});
    paused.SetActive(false);
}

void Pauser::UnPause(SceneObject &paused, Locker pauser) {
    const auto found =
        std::ranges::find(pausedToPausers, &paused, [](const Paused &entry) { return entry.object.Get(); });
    // With pausers {A, B}, the call for A leaves {B} and returns here; the call for B empties the
    // list and goes on.
    if (found == pausedToPausers.end() || std::erase(found->pausers, pauser) == 0 || !found->pausers.empty())
        return;
    pausedToPausers.erase(found);
    paused.SetActive(true);
}

void Pauser::PauseAll(const Objects &objects, Locker pauser) {
    for (const Ref<SceneObject> &object : objects) {
        if (object)
            Pause(*object, pauser);
    }
}

void Pauser::UnPauseAll(const Objects &objects, Locker pauser) {
    for (const Ref<SceneObject> &object : objects) {
        if (object)
            UnPause(*object, pauser);
    }
}

void Pauser::PauseTimed(SceneObject &paused, Locker pauser, int32_t milliseconds) {
    PauseAllTimed({&paused}, pauser, milliseconds);
}

void Pauser::PauseAllTimed(const Objects &objects, Locker pauser, int32_t milliseconds) {
    PauseAll(objects, pauser);
    // The lambda holds its own copies, as the caller's list may be gone when it runs.
    const auto end = [this, objects, pauser] { UnPauseAll(objects, pauser); };
    simulator->Scheduler().WaitAndInvoke(MsToSec(milliseconds), {this, end});
}

}
