#pragma once

#include "Foundation/ProcessState.h"

#include <cstdint>

namespace MatchGame {
class AbstractLevelDefinition;
class IBoardController;
}

// The developers' tools that the level's screen uses.
namespace Tarrowby {

// A component that plays the open level by itself.
class ILevelPlayerLite {
public:
    enum class EControllerState : int32_t { Exit = 500 };

    virtual ~ILevelPlayerLite() = default;
    // Returns false if it is playing already, or if the board is still moving.
    virtual bool Play(MatchGame::IBoardController &board, const MatchGame::AbstractLevelDefinition &level) = 0;
    virtual void Stop(EControllerState state) = 0;
    // Whether it has stopped playing, or never began.
    virtual bool IsGameOver() const = 0;
};

// Tells whether levels play themselves. This service is bound only if the game has a component that plays levels.
class ILevelPlayerLiteConfig {
public:
    virtual ~ILevelPlayerLiteConfig() = default;
    virtual bool AutoStart() const = 0;
};

// Shows over the board, as a text, how the level is tuned.
class IBoardTuningOverlay {
public:
    virtual ~IBoardTuningOverlay() = default;

    // Whether the overlay is on; not saved. A change takes effect when the tools are closed or the next level starts.
    static bool &ENABLED() {
        static constinit ProcessWide<bool> isOn;
        return isOn.Get();
    }
};

}
