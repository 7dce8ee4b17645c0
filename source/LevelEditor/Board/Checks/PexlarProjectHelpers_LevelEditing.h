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

// Names in the order in which they came, each once.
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

// What the game does for those who make its levels: it tells what is wrong with one, by which words it can be found,
// and which pets help with it. The checks change nothing, and write what they find into the result of the current check
// (PexlarProjectHelpers::ValidateAsset). What they take for right stands in the HouseRules.
class PexlarProjectHelpers_LevelEditing {
public:
    template <typename Factory>
    using DefinitionOf = MatchGame::BlockModelFactoryDefinitionOf<Factory>;
    using VariantSet = std::set<int32_t>;
    using InfoType = Norvex::InfoType;

    static constexpr std::string_view DEFAULT_COLOR_TABLE = "DefaultColorTable";
    // Variants of a piece that are no colour: any, and one by chance.
    static constexpr int32_t ANY_VARIANT_IDX = 6;
    static constexpr int32_t RANDOM_VARIANT_IDX = 7;
    static constexpr std::array<int32_t, 2> OTHER_VARIANTS{ANY_VARIANT_IDX, RANDOM_VARIANT_IDX};
    static constexpr std::array<int32_t, 3> CORE_COLORS{0, 4, 5};
    static constexpr float MIN_GOAL_SPAWN_PCT = 0.15f;
    static const std::string &BLOCK_TYPE_NAME() { return HouseRules::Current().names.piece; }

    // True for a condition that fails, which is then a finding.
    static bool AssertValidator(bool condition, const std::string &message, InfoType infoType = InfoType::Normal);

    // By the check for its class. False where there is none.
    static bool ValidateAsset(const DataAsset &asset, const std::string &parentAssetName);

    // --- Levels ---
    static void ValidateLevelDef(const Tarrowby::LevelDefinition &level);
    // With all its levels.
    static void ValidateEpisodeHeaderDef(const Tarrowby::EpisodeHeaderDefinition &episode);

    // --- Boards ---
    static void ValidateBoardStateDef(const MatchGame::BoardStateDefinition &state, const std::string &parentAssetName);
    // A colour that the difficulty can thin out is due, except in the first levels.
    static void ValidateColorFactoryTunings(const MatchGame::BlockModelFactory *colorFactory,
                                            const MatchGame::BlockGoalSet &goals, const std::string &context,
                                            bool isRareColorDue = true);
    struct RareColors {
        std::vector<int32_t> dynamic;
        std::vector<int32_t> base;
    };
    // Colours that come no more often than that: with the dynamic weights, and with the usual ones.
    static RareColors CheckBoardDynamicColorWeights(const MatchGame::BlockModelFactory *colorFactory,
                                                    const std::string &qualifiedAssetName, float minSpawnRate,
                                                    bool isRareColorDue = true);
    static void DoPerBlockTypeValidation(MatchGame::BoardModel &board, const MatchGame::BoardStateDefinition &state,
                                         const std::string &qualifiedAssetName);
    static void CheckBoardPortalPairing(const MatchGame::BoardModel &board, const std::string &qualifiedAssetName);
    // The cells in which all blocks of a set stand.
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
    // Of two entries with one food only the first is ever fed.
    static void ValidateGoalContainerDef(const MatchGame::GoalContainerConfigDefinition &config,
                                         const std::string &parentAssetName);
    static void ValidateRotateBreakerDef(const MatchGame::RotateBreakerConfigDefinition &config,
                                         const std::string &parentAssetName);
    // The colours with weight, for a table of the board's colours.
    static VariantSet ValidateRandomBMFPrototype(const MatchGame::RandomBlockModelFactory::Settings &factory,
                                                 const std::string &qualifiedAssetName, bool checkZeroCount);
    static void ValidateIntervalBMFPrototype(const MatchGame::IntervalBlockModelFactory::Settings &factory,
                                             const std::string &qualifiedAssetName, bool checkZeroCount);

    // --- Search labels: "goal=Crate$" ---
    static void SetLevelSearchLabels(const Tarrowby::LevelDefinition &level);
    // These add names. Pieces are told by their colours, and never named.
    static void GetBoardBlocks(const MatchGame::BoardModel *board, NameSet &boardBlocks, bool includeModifiers);
    static void GetSpawnerBlocks(const Tarrowby::LevelDefinition &level, NameSet &spawnerBlocks,
                                 VariantSet &usedColorVariants);
    static void SetLevelEpisodeTags(const Tarrowby::LevelDefinition &level, std::vector<std::string> &labels);

    // --- Before a level is saved; they answer with a line for the designer ---
    static std::string SetSuggestedPets(Tarrowby::LevelDefinition &level);
    static MatchGame::IBoardRankable::BlockerSet GetBlockerCounts(const Tarrowby::LevelDefinition &level);
    static std::string SetEditorVersion(Tarrowby::LevelDefinition &level);
    // Colours keep the weights that they were given.
    static std::string UpdateColorRatios(Tarrowby::LevelDefinition *level,
                                         const DefinitionOf<MatchGame::RandomBlockModelFactory> &factory);

    // --- Goals ---
    // How much of what each goal asks for lies on the board, by the names of the detectors; without a board, on the
    // state's own. Goals whose detector has no block are left out, and of two with one detector the first counts.
    using GoalCounts = std::map<std::string, int32_t>;
    static GoalCounts GetBoardGoalCounts(const MatchGame::BoardStateDefinition &state,
                                         const MatchGame::BoardModel *board = nullptr, std::string_view context = {});
    // Goals that ask for all there is get that number. Whether any had another one.
    static bool UpdateGoalCounts(MatchGame::BoardStateDefinition &state, const MatchGame::BoardModel *board = nullptr);

    // --- Hooks of the board editor ---
    using Editor = Ref<BoardInspectorController>;
    using Cell = std::shared_ptr<GridCellInfo>;
    using Data = std::shared_ptr<MatchGame::BlockData>;
    // The level gets what the block can't do without: see dependentConfigs and dependentAssets of its entry.
    static void OnAddBlockToBoard(Editor boardController, Cell cellInfo);
    static void OnRemoveBlockToBoard(Editor boardController, Cell cellInfo) {}
    // Before playing and saving.
    static void OnSyncBoardDefinitions(Editor boardController);
    static void CustomBoardPostLoad(Editor boardController, bool setDirty);
    // The board of the asset's file, if it is the only one there, lists the configurations that the file has now.
    static void OnConfigAddedDeleted(Ref<DataAsset> asset, bool isAdded);
    static void OnGoalDefinitionAddedDeleted(Ref<DataAsset> asset, bool isAdded) {}
    static void OnGoalDefinitionPreDelete(Ref<DataAsset> asset) {}
    // Texts on the buttons of variants.
    static void DoVariantOverlayCollectible(Ref<Label> textComp, Data blockData);
    static void DoVariantOverlayChocoRabbit(Ref<Label> textComp, Data blockData);
    // Of a path only the first block is its origin. The type is that of DirectionToVariantMaps.
    static void BlockPaintSetOriginFirstBlock(int32_t blockType, Cell cellInfo, Ref<MatchGame::VariantDefinition> vd);

    // --- Names of what a level holds ---
    // Whether labels name the block: pieces are told by their colours.
    static bool IsValidBlockName(const std::string &blockName);
    // The colour of what is to be placed; none for any, for one by chance, and for what has none.
    static std::optional<int32_t> ColorOf(const MatchGame::BlockData &block);
    static bool IsAnyColor(const MatchGame::BlockModel &block);

    static void Describe(TypeDescription<PexlarProjectHelpers_LevelEditing> type);
};

}
