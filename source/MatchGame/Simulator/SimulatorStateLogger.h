#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace MatchGame {

class Input;
class Mechanic;

// What a simulator is doing right now: which turn, on which inputs, inside which mechanics and observers. Commands keep
// copies, so that a report can say where each was written.
class SimulatorStateLogger {
public:
    // An observer that is being called, or whoever subscribed from outside.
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

    // Its observers are then named one after the other; none stands for subscribers.
    void PushEventStack(const char *name) { events.push_back({nullptr, name}); }
    void SetObserver(const Mechanic *observer) { events.back().observer = observer; }
    void PopEventStack() { events.pop_back(); }

    void ClearStacks() { mechanics.clear(), events.clear(); }
    // The states of those that hold a value.
    void SetInputState(const std::vector<std::unique_ptr<Input>> &inputs);
    void SetMoveCounts(int32_t initialMoveCount, int32_t currentMoveCount) {
        InitialMoveCount = initialMoveCount;
        CurrentMoveCount = currentMoveCount;
    }

    void GetSnapshot(SimulatorStateLogger &snapshot, std::string owner) const;
    std::string BuildReport() const;

private:
    // Innermost last. A snapshot has them the other way round.
    std::vector<const Mechanic *> mechanics;
    std::vector<Event> events;
};

}
