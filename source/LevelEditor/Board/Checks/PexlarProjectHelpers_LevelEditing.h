#pragma once

#include "LevelEditor/Board/Checks/HouseRules.h"

#include "Foundation/Format.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Map/Island/IslandLayoutDefinitions.h"
#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Effects/TargetRule.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Mechanics/Movers/ConveyorBelt.h"
#include "MatchGame/Mechanics/Movers/RotateBreaker.h"

#include <map>
#include <set>

namespace Hostside {
class Label;
}

namespace LevelEditor {

class BoardInspectorController;
struct GridCellInfo;

// Names without duplicates, in the order in which they were added.
class NameSet {
public:
    bool Add(const std::string &name) {
        const bool isNew = !Contains(name);
        if (isNew)
            names.push_back(name);
        return isNew;
    }
    bool Contains(std::string_view name) const { return std::ranges::find(names, name) != names.end(); }
    void Clear() { names.clear(); }
    auto begin() const { return names.begin(); }
    auto end() const { return names.end(); }

private:
    std::vector<std::string> names;
};

// Tools for level designers: they check levels, and find their search labels and suitable pets. The checks change
// nothing, and report to PexlarProjectHelpers::VALIDATOR_RESULTS. HouseRules holds the values that they expect.
class PexlarProjectHelpers_LevelEditing {
public:
    template <typename Factory>
    using DefinitionOf = MatchGame::BlockModelFactoryDefinitionOf<Factory>;
    using VariantSet = std::set<int32_t>;
    using InfoType = Norvex::InfoType;

    static constexpr std::string_view DEFAULT_COLOR_TABLE = "DefaultColorTable";
    // The indices of a piece's variants that stand for any colour and for a random one.
    static constexpr int32_t ANY_VARIANT_IDX = 6;
    static constexpr int32_t RANDOM_VARIANT_IDX = 7;
    static constexpr std::array<int32_t, 2> OTHER_VARIANTS{ANY_VARIANT_IDX, RANDOM_VARIANT_IDX};
    static constexpr std::array<int32_t, 3> CORE_COLORS{0, 4, 5};
    static constexpr float MIN_GOAL_SPAWN_PCT = 0.15f;
    static const std::string &BLOCK_TYPE_NAME() { return HouseRules::Current().names.piece; }

    // Reports the message if the condition is false. Returns true in that case.
    static bool AssertValidator(bool condition, const std::string &message, InfoType infoType = InfoType::Normal);

    // Runs the check for the asset's class. False if there is none.
    static bool ValidateAsset(const DataAsset &asset, const std::string &parentAssetName);

    // --- Levels ---
    static void ValidateLevelDef(const Tarrowby::LevelDefinition &level);
    // Checks the episode and all its levels.
    static void ValidateEpisodeHeaderDef(const Tarrowby::EpisodeHeaderDefinition &episode);

    // --- Boards ---
    static void ValidateBoardStateDef(const MatchGame::BoardStateDefinition &state, const std::string &parentAssetName);
    // With isRareColorDue, reports a problem unless the dynamic weights make at least one colour rare.
    static void ValidateColorFactoryTunings(const MatchGame::BlockModelFactory *colorFactory,
                                            const MatchGame::BlockGoalSet &goals, const std::string &context,
                                            bool isRareColorDue = true);
    struct RareColors {
        std::vector<int32_t> dynamic;
        std::vector<int32_t> base;
    };
    // Finds the rare colours, whose share of all weights is at most minSpawnRate: one list for the dynamic weights, and
    // one for the base weights.
    static RareColors CheckBoardDynamicColorWeights(const MatchGame::BlockModelFactory *colorFactory,
                                                    const std::string &qualifiedAssetName, float minSpawnRate,
                                                    bool isRareColorDue = true);
    static void DoPerBlockTypeValidation(MatchGame::BoardModel &board, const MatchGame::BoardStateDefinition &state,
                                         const std::string &qualifiedAssetName);
    static void CheckBoardPortalPairing(const MatchGame::BoardModel &board, const std::string &qualifiedAssetName);
    // Cells that hold all blocks of one of the sets.
    static std::vector<Vector2Int> ValidateBlockOverlaps(const MatchGame::BoardModel &board,
                                                         const std::vector<std::set<std::string>> &invalidBlockSets);

    // --- Factories and mechanics ---
    static void ValidateRandomBMF(const DefinitionOf<MatchGame::RandomBlockModelFactory> &factory,
                                  const std::string &parentAssetName);
    static void ValidateIntervalBMF(const DefinitionOf<MatchGame::IntervalBlockModelFactory> &factory,
                                    const std::string &parentAssetName);
    static void ValidateSpawnerBMF(const DefinitionOf<MatchGame::SpawnerBlockModelFactory> &factory,
                                   const std::string &parentAssetName);
    static void ValidateBMFList(const DefinitionOf<MatchGame::BlockModelFactoryList> &factory,
                                const std::string &parentAssetName);
    static void ValidateSequenceBMF(const DefinitionOf<MatchGame::SequenceBlockModelFactory> &factory,
                                    const std::string &parentAssetName);
    static void ValidateObjectiveBMF(const DefinitionOf<MatchGame::ObjectiveBlockModelFactory> &factory,
                                     const std::string &parentAssetName);
    static void ValidateSimpleBMF(const DefinitionOf<MatchGame::SimpleBlockModelFactory> &factory,
                                  const std::string &parentAssetName);
    static void ValidateConveyorBeltDef(const MatchGame::ConveyorBeltConfigDefinition &config,
                                        const std::string &parentAssetName);
    static void ValidateFactoriesDef(const MatchGame::FactoriesConfigDefinition &config,
                                     const std::string &parentAssetName);
    // Reports goals that are listed twice, as only the first entry would ever match.
    static void ValidateGoalContainerDef(const MatchGame::GoalContainerConfigDefinition &config,
                                         const std::string &parentAssetName);
    static void ValidateRotateBreakerDef(const MatchGame::RotateBreakerConfigDefinition &config,
                                         const std::string &parentAssetName);
    // Reports what is wrong with the factory. If it is the board's colour table, returns the colours whose weight is at
    // least 1, otherwise an empty set.
    static VariantSet ValidateRandomBMFPrototype(const MatchGame::RandomBlockModelFactory::Settings &factory,
                                                 const std::string &qualifiedAssetName, bool checkZeroCount);
    static void ValidateIntervalBMFPrototype(const MatchGame::IntervalBlockModelFactory::Settings &factory,
                                             const std::string &qualifiedAssetName, bool checkZeroCount);

    // --- Search labels: "goal=Crate$" ---
    static void SetLevelSearchLabels(const Tarrowby::LevelDefinition &level);
    // Adds the names of the board's blocks. Plain pieces are left out, as search labels name their colours instead.
    static void GetBoardBlocks(const MatchGame::BoardModel *board, NameSet &boardBlocks, bool includeModifiers);
    static void GetSpawnerBlocks(const Tarrowby::LevelDefinition &level, NameSet &spawnerBlocks,
                                 VariantSet &usedColorVariants);
    static void SetLevelEpisodeTags(const Tarrowby::LevelDefinition &level, std::vector<std::string> &labels);

    // The pets that the level feeds, in the order in which its card offers them. Empty if there are no pets yet in a
    // level of this number, nullopt if the project has no list of pets.
    static std::optional<Tarrowby::SuggestedPet> RankPets(const Tarrowby::LevelDefinition &level);

    // --- Called before a level is saved; the returned texts are shown to the designer ---
    static std::string SetSuggestedPets(Tarrowby::LevelDefinition &level);
    static MatchGame::IBoardRankable::BlockerSet GetBlockerCounts(const Tarrowby::LevelDefinition &level);
    static std::string SetEditorVersion(Tarrowby::LevelDefinition &level);
    // Does nothing and returns an empty text, so colours keep the weights that they were given.
    static std::string UpdateColorRatios(Tarrowby::LevelDefinition *level,
                                         const DefinitionOf<MatchGame::RandomBlockModelFactory> &factory);

    // --- Goals ---
    // How many blocks of each goal are on the board, by the name of the goal's detector. Without a board the start
    // position of the state is counted. Goals whose detector has no block are left out; of two goals with the same
    // detector the first counts.
    using GoalCounts = std::map<std::string, int32_t>;
    static GoalCounts GetBoardGoalCounts(const MatchGame::BoardStateDefinition &state,
                                         const MatchGame::BoardModel *board = nullptr, std::string_view context = {});
    // Sets the count of each goal with collectAll to that of GetBoardGoalCounts. Returns whether any count has changed.
    static bool UpdateGoalCounts(MatchGame::BoardStateDefinition &state, const MatchGame::BoardModel *board = nullptr);

    // --- Hooks of the board editor ---
    using Editor = Ref<BoardInspectorController>;
    using Cell = std::shared_ptr<GridCellInfo>;
    using Data = std::shared_ptr<MatchGame::BlockData>;
    // Gives the level what the block needs: the dependentConfigs and dependentAssets of its BlockDefInfo.
    static void OnAddBlockToBoard(Editor boardController, Cell cellInfo);
    static void OnRemoveBlockToBoard(Editor boardController, Cell cellInfo) {}
    // Called before playing and saving.
    static void OnSyncBoardDefinitions(Editor boardController);
    static void CustomBoardPostLoad(Editor boardController, bool setDirty);
    // If the asset's file has exactly one board, that board's list of configurations is updated.
    static void OnConfigAddedDeleted(Ref<DataAsset> asset, bool isAdded);
    static void OnGoalDefinitionAddedDeleted(Ref<DataAsset> asset, bool isAdded) {}
    static void OnGoalDefinitionPreDelete(Ref<DataAsset> asset) {}
    // Write texts onto the buttons of variants.
    static void DoVariantOverlayCollectible(Ref<Label> textComp, Data blockData);
    static void DoVariantOverlayChocoRabbit(Ref<Label> textComp, Data blockData);
    // Marks the first block of a path as its origin. blockType is a DirectionToVariantMaps::BlockType.
    static void BlockPaintSetOriginFirstBlock(int32_t blockType, Cell cellInfo, Ref<MatchGame::VariantDefinition> vd);

    // Whether a level with this block gets the search label "blck=NAME$". Plain pieces have no such label; only their
    // colours are counted.
    static bool IsValidBlockName(const std::string &blockName);
    // Returns nullopt if the block has no variants, or if its colour is "any" or random.
    static std::optional<int32_t> ColorOf(const MatchGame::BlockData &block);
    static bool IsAnyColor(const MatchGame::BlockModel &block);

    static void Describe(TypeDescription<PexlarProjectHelpers_LevelEditing> type);
};

}
