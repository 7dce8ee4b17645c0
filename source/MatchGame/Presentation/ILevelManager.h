#pragma once

#include "Foundation/Signal.h"

#include <optional>
#include <span>
#include <vector>

namespace Hostside {
class SceneObject;
}

namespace MatchGame {

class AbstractLevelDefinition;
class BlockGoalSet;
class IBoardController;
class Simulator;

enum class LevelState : int32_t { UNLOADED, PLAYING, WON, LOST };
// Which engine plays the level: ORIGINAL is `MatchGame`, NEW_ENGINE is `SecondEngine`.
enum class LevelType : int32_t { ORIGINAL, NEW_ENGINE };

// Handlers that are called after every turn, with whether the goals are met. If the last handler returns true, the win
// is held back until a later turn.
class MoveCompleteHook {
public:
    using Handler = Delegate<bool(bool hasWon)>;

    void Add(const Handler &handler) { handlers.push_back(handler); }
    void Remove(const Handler &handler) { std::erase(handlers, handler); }
    bool operator()(bool hasWon) const {
        bool isHeld = false;
        for (const Handler &handler : std::vector(handlers))
            isHeld = handler.IsLive() ? handler(hasWon) : isHeld;
        return isHeld;
    }

private:
    std::vector<Handler> handlers;
};

// The service that plays one level at a time, as everything around the board sees it.
class ILevelManager : public Target {
public:
    // The parent of everything that belongs to the level.
    virtual Hostside::SceneObject *LevelRoot() const = 0;
    // Null between levels.
    virtual IBoardController *GetBoardController() const = 0;
    virtual LevelState LevelStatus() const = 0;
    // The chosen level while its board exists; otherwise null.
    virtual const AbstractLevelDefinition *LoadedLevel() const { return nullptr; }
    // The chosen level, until the player leaves it; otherwise null. While there is one, the configuration can't change
    // the levels.
    virtual const AbstractLevelDefinition *GetLevelDefinition() const { return nullptr; }
    // The level that the map holds ready for the player, if any.
    virtual const AbstractLevelDefinition *UpcomingLevel() const { return nullptr; }
    bool AnyLevelsCached() const { return GetLevelDefinition() || UpcomingLevel(); }
    virtual LevelType GetLevelType() const { return LevelType::ORIGINAL; }
    // The sum of all goals when the level began.
    virtual int32_t GameStartGoalCount() const { return 0; }
    // How much of the goal with this index is done, in percent; nullopt if there was nothing to do. Tools pass goals, a
    // board and a level of their own. By default, those that are being played are used.
    virtual std::optional<float> GoalRatio(int32_t index, const BlockGoalSet *goals = nullptr,
                                           const Simulator *simulator = nullptr,
                                           const AbstractLevelDefinition *level = nullptr) const {
        return {};
    }
    // Loads the chosen level, and calls onComplete when its board is ready.
    virtual void LoadLevel(const Action &onComplete) = 0;

    // Returns a part of the level besides its board, such as its moves or its score, by its class.
    template <typename T>
    T *GetModule() const {
        for (Target *module : Modules()) {
            if (T *found = dynamic_cast<T *>(module))
                return found;
        }
        return nullptr;
    }

    MoveCompleteHook OnMoveComplete;
    // How often the board had to be shuffled because no move was left.
    int32_t NumNoMoveShuffle = 0;

protected:
    virtual std::span<Target *const> Modules() const { return {}; }
};

}
