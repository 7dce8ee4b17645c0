#pragma once

#include "Hostside/Animation/Animator.h"

#include <string_view>

namespace Tarrowby {

// What the code and the game's flow (content/flow/Game.json) call each other's things. The flow may have more states
// and triggers than these.
struct GameControllerState {
    // Triggers. The answers that any state may wait for:
    static constexpr std::string_view AFFIRMATIVE = "Affirmative";
    static constexpr std::string_view NEGATIVE = "Negative";
    static constexpr std::string_view COMPLETED = "Completed";
    static constexpr std::string_view QUIT_GAME = "QuitGame";
    // The level's life:
    static constexpr std::string_view PLAY_LEVEL = "PlayLevel";
    static constexpr std::string_view WIN_LEVEL = "WinLevel";
    static constexpr std::string_view QUICK_WIN_LEVEL = "QuickWinLevel";
    static constexpr std::string_view LOSE_LEVEL = "LoseLevel";
    static constexpr std::string_view QUIT_LEVEL = "QuitLevel";
    static constexpr std::string_view SHOW_PGBS = "ShowPGBs";
    static constexpr std::string_view FINISHED_PGBS = "FinishedPGBs";

    // Switches.
    static constexpr std::string_view HANDLED_PGBS = "HandledPGBs";
    static constexpr std::string_view HAS_LEGAL_MOVE = "HasLegalMove";
    static constexpr std::string_view PAUSED = "Paused";

    // Numbers.
    static constexpr std::string_view HEARTS = "Hearts";

    // States.
    static constexpr std::string_view TITLE_SCREEN_STATE = "Title Screen";
    static constexpr std::string_view PLAY_GAME_STATE = "Play Game";
    static constexpr std::string_view SHOW_GAME_TUTORIALS_STATE = "Show Game Tutorials";
};

// The service that leads through the game: from the title to a level, through it and on.
class IGameController {
public:
    virtual ~IGameController() = default;
    // Its states are the steps of the game. Whoever has done what a state waits for sets a trigger.
    virtual Animator &StateAnimator() const = 0;
    virtual bool IsInState(std::string_view stateName) const = 0;
    // The player gives up. Only a level that is being played can be quit.
    virtual void QuitLevel() = 0;
};

}
