#pragma once

#include "Foundation/ProcessState.h"

#include <cstdint>

namespace MatchGame {
class AbstractLevelDefinition;
class IBoardController;
}

// The developers' tools, as the level's screen works them.
namespace Tarrowby {

// A component that plays the open level by itself.
class ILevelPlayerLite {
public:
    enum class EControllerState : int32_t { Exit = 500 };

    virtual ~ILevelPlayerLite() = default;
    // False where it plays already, or the board is still moving.
    virtual bool Play(MatchGame::IBoardController &board, const MatchGame::AbstractLevelDefinition &level) = 0;
    virtual void Stop(EControllerState state) = 0;
    // It is not playing.
    virtual bool IsGameOver() const = 0;
};

// A service, where there is such a player.
class ILevelPlayerLiteConfig {
public:
    virtual ~ILevelPlayerLiteConfig() = default;
    virtual bool AutoStart() const = 0;
};

// Writes the board's tuning over it.
class IBoardTuningOverlay {
public:
    virtual ~IBoardTuningOverlay() = default;

    // Whether it does, until the program ends. It counts from the next level on, or as soon as the tools are closed.
    static bool &ENABLED() {
        static constinit ProcessWide<bool> isOn;
        return isOn.Get();
    }
};

}
