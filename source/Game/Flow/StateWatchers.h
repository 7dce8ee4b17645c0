/*
 * Each watcher holds a current and a previous value, which only its private event handlers change
 * and the getters expose. The events are merely declared here, as the handlers take them by
 * reference.
 */
#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <string>

namespace MatchGame {
struct InputStateChangeEvent;
}

// Services that remember where the game is and was, for analytics and crash reports.
namespace Tarrowby {

struct EnterGameControllerState;

class GameControllerStateWatcher final : public Target {
public:
    GameControllerStateWatcher();

    // The reference is to the member itself, so it shows the next state's name after the next
    // event. Copy it to keep the old one.
    const std::string &CurrentStateName() const { return currentStateName; }
    const std::string &PreviousStateName() const { return previousStateName; }

    static void Describe(TypeDescription<GameControllerStateWatcher> type);

private:
    void OnEnterState(EnterGameControllerState &event);

    // Empty until the first event; previousStateName stays so until the second. Spaces are kept
    // here and removed only for analytics.
    std::string currentStateName;
    std::string previousStateName;
};

// The last two changes of the board's InputState. Between levels, all values are 0.
class LevelInputStateWatcher final : public Target {
public:
    LevelInputStateWatcher();

    int32_t CurrentInputStateFrom() const { return current.from; }
    int32_t CurrentInputStateTo() const { return current.to; }
    int32_t PreviousInputStateFrom() const { return previous.from; }
    int32_t PreviousInputStateTo() const { return previous.to; }

    static void Describe(TypeDescription<LevelInputStateWatcher> type);

private:
    struct Change {
        int32_t from = 0;
        int32_t to = 0;
    };

    void OnInputStateChange(MatchGame::InputStateChangeEvent &event);
    // Clears both, so that a new level's first change isn't paired with one from the level before.
    void OnLevelUnloaded() { current = previous = {}; }

    Change current;
    Change previous;
};

}
