#pragma once

#include "Foundation/Geometry.h"
#include "Game/Configuration/SmartPlayerReinforcementConfig.h"

#include <array>
#include <map>

namespace MatchGame {
class BlockModel;
class BoardController;
class BreakBlock;
class Cascade;
class CreateBlock;
class IBoardController;
struct InputStateChangeEvent;
class MadeCombo;
}

namespace Tarrowby {

// Praises clever play, such as combined specials and long cascades, with a few words over the board. The configuration
// says what is praised, how and how often; any further praise is dropped.
class AbstractSmartPlayerReinforcementService : public Target {
public:
    static constexpr int32_t NUM_TIERS = 4;

protected:
    AbstractSmartPlayerReinforcementService();

    virtual std::vector<MatchGame::BoardController *> WatchedBoards(MatchGame::IBoardController &level) const = 0;
    virtual bool MayCountAsObjective(const MatchGame::BlockModel &block) const { return true; }

    static const SmartPlayerReinforcementConfig &Config();
    // Shows the praise if it is allowed now. Without a cell, it is shown in the middle.
    void Praise(SmartActionType type, const std::optional<Vector2Int> &cell = {});

private:
    using SmartAction = SmartPlayerReinforcementConfig::SmartAction;

    void OnLevelLoad();
    void OnUnloadLevel();
    void OnInputStateChanged(MatchGame::InputStateChangeEvent &event);

    void OnCreateBlock(MatchGame::CreateBlock &command);
    void OnBreakBlock(MatchGame::BreakBlock &command);
    void ObjectivesCollected(const MatchGame::BlockModel &block);
    void OnMadeCombo(MatchGame::MadeCombo &command);
    void OnUseBooster() { Praise(SmartActionType::UseIGB); }
    void OnCascade(MatchGame::Cascade &command);

    // Null if the action may not be praised now.
    const SmartAction *CanDoAction(SmartActionType type) const;
    bool IsRainbow(MatchGame::NameId block) const;
    void DisplayAction(const SmartAction &action, const std::optional<Vector2Int> &cell);
    bool HasRoom() const { return effectsOnScreen < Config().maxSimultaneous; }
    // Stops at 0, since an effect of the last level may end in this one, which hasn't counted it.
    void AfterEffect() { effectsOnScreen = std::max(effectsOnScreen - 1, 0); }

    // The actions that can be praised, as they were configured at the start.
    std::map<SmartActionType, SmartAction> smartActions;
    // Null from the end of a level on.
    MatchGame::IBoardController *boardController = nullptr;
    std::array<int32_t, NUM_TIERS> tierMessagesThisTurn{};
    int32_t objectivesThisTurn = 0;
    int32_t collectionTrigger = 0;
    int32_t effectsOnScreen = 0;
};

// For levels of one board.
class WendalSmartPlayerReinforcementService final : public AbstractSmartPlayerReinforcementService {
public:
    static void Describe(TypeDescription<WendalSmartPlayerReinforcementService> type);

protected:
    std::vector<MatchGame::BoardController *> WatchedBoards(MatchGame::IBoardController &level) const override;
};

// For levels of any number of boards.
class SmartPlayerReinforcementService final : public AbstractSmartPlayerReinforcementService {
public:
    void OnAirship() { Praise(SmartActionType::UseAirship); }

    static void Describe(TypeDescription<SmartPlayerReinforcementService> type);

protected:
    std::vector<MatchGame::BoardController *> WatchedBoards(MatchGame::IBoardController &level) const override;
    // Blocks of hiderDefinition count only with an Origin field, so that a thing hidden under several of them counts
    // once.
    bool MayCountAsObjective(const MatchGame::BlockModel &block) const override;
};

}
