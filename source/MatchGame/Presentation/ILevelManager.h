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

// How the level that is loaded stands.
enum class LevelState : int32_t { UNLOADED, PLAYING, WON, LOST };
// Which engine plays it: the second one plays prototypes.
enum class LevelType : int32_t { ORIGINAL, NEW_ENGINE };

// Asked after every turn, with whether the goals are met. True holds the win back until a later turn; the answer of
// whoever came last counts.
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
    // Below it stands everything that belongs to the level.
    virtual Hostside::SceneObject *LevelRoot() const = 0;
    // None between levels.
    virtual IBoardController *GetBoardController() const = 0;
    virtual LevelState LevelStatus() const = 0;
    // The level that is loaded, if any.
    virtual const AbstractLevelDefinition *LoadedLevel() const { return nullptr; }
    // The one that has been chosen, if any: changes to the levels wait until the player leaves it.
    virtual const AbstractLevelDefinition *GetLevelDefinition() const { return nullptr; }
    // The one that the map holds ready for the player, if any.
    virtual const AbstractLevelDefinition *UpcomingLevel() const { return nullptr; }
    bool AnyLevelsCached() const { return GetLevelDefinition() || UpcomingLevel(); }
    virtual LevelType GetLevelType() const { return LevelType::ORIGINAL; }
    // Of all goals together, when the level began.
    virtual int32_t GameStartGoalCount() const { return 0; }
    // The part of the goal with that index that is done, in percent; none where there was nothing to do. Tools name
    // goals, a board and a level of their own; else they are those that are played.
    virtual std::optional<float> GoalRatio(int32_t index, const BlockGoalSet *goals = nullptr,
                                           const Simulator *simulator = nullptr,
                                           const AbstractLevelDefinition *level = nullptr) const {
        return {};
    }
    // The callback comes when the board is there.
    virtual void LoadLevel(const Action &onComplete) = 0;

    // What the level has besides its board, such as its moves and its score, by its class.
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
