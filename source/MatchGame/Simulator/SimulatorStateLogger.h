#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace MatchGame {

class Input;
class Mechanic;

// What a simulator is doing right now: the turn, its inputs, and the mechanics and observers that are running. Commands
// keep copies, so that an error report can say what was running when a command was made.
class SimulatorStateLogger {
public:
    // An event that is being raised, and the mechanic that is called for it; null for subscribers from outside.
    struct Event {
        const Mechanic *observer;
        const char *name;
    };

    std::string Owner;
    std::string Context;
    std::string InputState;
    int32_t InitialMoveCount = 0;
    int32_t CurrentMoveCount = 0;

    void PushMechanic(const Mechanic &mechanic) { mechanics.push_back(&mechanic); }
    void PopMechanic() { mechanics.pop_back(); }

    // Called when an event is raised. SetObserver names each observer before it is called, with null for subscribers
    // from outside.
    void PushEventStack(const char *name) { events.push_back({nullptr, name}); }
    void SetObserver(const Mechanic *observer) { events.back().observer = observer; }
    void PopEventStack() { events.pop_back(); }

    void ClearStacks() { mechanics.clear(), events.clear(); }
    // Stores the states of all inputs that have a value.
    void SetInputState(const std::vector<std::unique_ptr<Input>> &inputs);
    void SetMoveCounts(int32_t initialMoveCount, int32_t currentMoveCount) {
        InitialMoveCount = initialMoveCount;
        CurrentMoveCount = currentMoveCount;
    }

    void GetSnapshot(SimulatorStateLogger &snapshot, std::string owner) const;
    std::string BuildReport() const;

private:
    // The running mechanics. The innermost one is last here, but first in a snapshot. The same holds for the events.
    std::vector<const Mechanic *> mechanics;
    std::vector<Event> events;
};

}
