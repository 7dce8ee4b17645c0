/*
 * Builds the labels by which levels can be searched, such as "diff=3$", and sets them on the
 * level's asset. SetLevelSearchLabels runs a LevelLabels object, whose steps read the level's
 * values, board, configurations, goals and factories. The steps that meet block names also put
 * them in one shared set, from which the "blck" labels are made near the end. For the spawners,
 * the factories that the level can reach are gathered first, and their blocks are read afterwards.
 */
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"

#include "Foundation/AddOnce.h"
#include "Foundation/Text.h"
#include "Game/Levels/Movers/Climber.h"
#include "Game/Levels/Movers/Collectible.h"
#include "LevelEditor/Board/Checks/BoardContents.h"
#include "LevelEditor/Board/Checks/LevelNames.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/SubAssets.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Levels/AbstractsConfig.h"

namespace LevelEditor {

using namespace MatchGame;
using Editing = PexlarProjectHelpers_LevelEditing;

// Returns the factories in the level's file, the shared factories that its board uses, and all factories from which
// these take blocks.
static std::vector<const BlockModelFactoryDefinition *> FactoriesOfLevel(const Tarrowby::LevelDefinition &level,
                                                                         const BoardModel *board) {
    std::vector<const BlockModelFactoryDefinition *> factories;
    // Ignoring null lets tiles without a spawner be passed in. Ignoring known factories also ends
    // the last loop when two factories take blocks from each other.
    const auto add = [&](const BlockModelFactoryDefinition *factory) {
        if (factory && !Includes(factories, factory))
            factories.push_back(factory);
    };
    for (const auto &[name, factory] : PexlarUtils::GetSubAssetMap<BlockModelFactoryDefinition>(&level))
        add(factory.Get());
    if (board) {
        add(board->ColorFactoryDefinition());
        for (const TileModel &tile : board->Tiles())
            add(tile.spawnerFactory);
        if (const auto *const config = board->TryGetDefinitionOfType<FactoriesConfigDefinition>()) {
            for (const Ref<BlockModelFactoryDefinition> &factory : config->factories)
                add(factory.Get());
        }
    }
    // The list grows while it is walked, so that factories found on the way are searched too: if A
    // uses B and B uses C, all three end up in it. An index is needed because push_back can
    // invalidate iterators.
    for (size_t i = 0; i < factories.size(); ++i)
        std::ranges::for_each(FactoriesOf(*factories[i]), add);
    return factories;
}

void Editing::GetBoardBlocks(const BoardModel *board, NameSet &boardBlocks, bool includeModifiers) {
    if (!board)
        return;
    board->ForEachBlock([&](const BlockModel &block) {
        if (IsValidBlockName(block.name.Text()))
            boardBlocks.Add(block.name.Text());
        if (!includeModifiers)
            return;
        // Modifiers are added without the name test that blocks have to pass.
        for (const ModifierVariant &modifier : block.modifiers)
            boardBlocks.Add(modifier.name.Text());
    });
}

static void AddSpawnerBlocks(const std::vector<const BlockModelFactoryDefinition *> &factories, NameSet &spawnerBlocks,
                             Editing::VariantSet &usedColorVariants) {
    for (const BlockModelFactoryDefinition *factory : factories) {
        for (const auto &[block, weight] : BlocksOf(*factory, true)) {
            // A weight of 0 or less, a disabled block or a missing definition keeps out the whole
            // entry, its colour and modifiers included.
            if (weight <= 0 || !block->enabled || !block->blockDefinition)
                continue;
            const std::string &name = block->blockDefinition->Name();
            // A block whose name gets no label adds its colour instead; if it has no definite
            // colour, it adds neither.
            if (Editing::IsValidBlockName(name))
                spawnerBlocks.Add(name);
            else if (const std::optional<int32_t> color = Editing::ColorOf(*block))
                usedColorVariants.insert(*color);
            for (const ModifierData &modifier : block->modifiers) {
                if (modifier.modifierDefinition)
                    spawnerBlocks.Add(modifier.modifierDefinition->Name());
            }
        }
    }
}

void Editing::GetSpawnerBlocks(const Tarrowby::LevelDefinition &level, NameSet &spawnerBlocks,
                               VariantSet &usedColorVariants) {
    // The temporary board lives until the end of the statement, so it still exists while
    // AddSpawnerBlocks reads the factories found through it.
    AddSpawnerBlocks(FactoriesOfLevel(level, TryCreateWholeBoard(level.ActiveBoardState()).get()), spawnerBlocks,
                     usedColorVariants);
}

void Editing::SetLevelEpisodeTags(const Tarrowby::LevelDefinition &level, std::vector<std::string> &labels) {
    if (!Contains(PexlarAssetDatabase::GetAssetPath(&level), HouseRules::Current().paths.levels))
        return;
    const LevelContainerInfo container = LevelNames::GetLevelContainer(&level, false);
    // Levels of a BiscaneWalk and names of unknown form get no episode label.
    if (container.HasData() && !container.isBiscaneWalk)
        labels.push_back("epid=" + container.containerName + "$");
}

// --- Labels for asset types ---

// The configuration's label; empty if it has none.
static std::string KindOfConfig(const DataAsset &config) {
    const std::pair<const Type *, std::string_view> kinds[] = {
        {&Type::Of<ConveyorBeltConfigDefinition>(), "conveyorbelt"},
        {&Type::Of<FactoriesConfigDefinition>(), "factory"},
        {&Type::Of<Tarrowby::ClimberConfigDefinition>(), "climb"},
        {&Type::Of<Tarrowby::CollectibleConfigDefinition>(), "collect"},
        {&Type::Of<RotateBreakerConfigDefinition>(), "rotatebreaker"},
        {&Type::Of<GoalContainerConfigDefinition>(), "goal"},
        {&Type::Of<AbstractsConfig>(), "abstracts"}};
    // The first entry that fits wins, so a class derived from another listed one would have to
    // stand before it.
    for (const auto &[type, kind] : kinds) {
        if (Type::OfObject(config).DerivesFrom(*type))
            return std::string(kind);
    }
    return {};
}

static std::string KindOfFactory(const BlockModelFactoryDefinition &factory) {
    // A list with fewer than two factories gets no label, as AddOnce drops an empty kind.
    if (const auto *const list = dynamic_cast<const Editing::DefinitionOf<BlockModelFactoryList> *>(&factory))
        return list->prototype.factories.size() >= 2 ? "list" : "";
    if (dynamic_cast<const Editing::DefinitionOf<IntervalBlockModelFactory> *>(&factory))
        return "interval";
    if (dynamic_cast<const Editing::DefinitionOf<SequenceBlockModelFactory> *>(&factory))
        return "sequence";
    if (dynamic_cast<const Editing::DefinitionOf<ObjectiveBlockModelFactory> *>(&factory))
        return "objective";
    return dynamic_cast<const Editing::DefinitionOf<SimpleBlockModelFactory> *>(&factory) ? "single" : "";
}

// --- All labels of a level ---

namespace {

class LevelLabels {
public:
    explicit LevelLabels(const Tarrowby::LevelDefinition &level)
        : level(level), state(level.ActiveBoardState()), board(TryCreateWholeBoard(level.ActiveBoardState())) {}

    // AddBoard, AddGoals and AddSpawners have to run before the "blck" loop, as they fill the set
    // that it reads. The labels are moved out at the end, so an object can make them only once.
    std::vector<std::string> Make() {
        Add("diff", ToText(level.modelPrototype.difficulty));
        Add("mode", level.modelPrototype.gameMode);
        AddBoard();
        AddConfigs();
        NameSet kinds;
        // Only factories in the level's own file count here, while AddSpawners also follows shared
        // ones.
        for (const auto &[name, factory] : PexlarUtils::GetSubAssetMap<BlockModelFactoryDefinition>(&level))
            AddOnce("bmft", KindOfFactory(*factory), kinds);
        AddGoals();
        AddSpawners();
        for (const std::string &name : blocks)
            Add("blck", name);
        Editing::SetLevelEpisodeTags(level, labels);
        return std::move(labels);
    }

private:
    // The closing "$" marks the end of the value, so that the text "diff=1$" is not part of
    // "diff=12$".
    void Add(std::string_view key, const std::string &value) { labels.push_back(std::string(key) + "=" + value + "$"); }
    void AddOnce(std::string_view key, const std::string &value, NameSet &known) {
        if (!value.empty() && known.Add(value))
            Add(key, value);
    }

    void AddBoard() {
        if (!board)
            return;
        NameSet names;
        Editing::GetBoardBlocks(board.get(), names, true);
        for (const std::string &name : names) {
            Add("bord", name);
            blocks.Add(name);
        }
        const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
        // One tile is enough, if its spawner is not a default one by the inspector's overlay
        // settings. Without an inspector configuration any spawner counts.
        const bool hasOwnSpawner = std::ranges::any_of(board->Tiles(), [&](const TileModel &tile) {
            return tile.spawnerFactory &&
                   !(config && config->overlaySettings.IsDefaultSpawner(tile.spawnerFactory->Name()));
        });
        if (hasOwnSpawner)
            Add("cspw", "t");
    }

    void AddConfigs() {
        // One set serves both loops, so a kind found in the level's file and again among the
        // state's definitions gives one label.
        NameSet kinds;
        for (const auto &[name, config] : PexlarUtils::GetSubAssetMap<ConfigDefinition>(&level))
            AddOnce("conf", KindOfConfig(*config), kinds);
        // Also adds the shared configurations, which are in other files.
        for (const Ref<DataAsset> &shared : state ? state->definitions : std::vector<Ref<DataAsset>>()) {
            if (shared)
                AddOnce("conf", KindOfConfig(*shared), kinds);
        }
    }

    void AddGoals() {
        if (!state)
            return;
        NameSet names;
        for (const BlockGoal &goal : state->blockGoalSet.Goals()) {
            if (!goal.blockDetector || goal.blockDetector->blocks.empty())
                continue;
            // Only the first block of a detector names the goal; further ones are left out of the
            // labels.
            const BlockDetector::Block &first = goal.blockDetector->blocks.front();
            if (first.definition) {
                AddOnce("goal", first.definition->Name(), names);
                // A plain piece can be a goal and gets its "goal" label, but no "blck" label.
                if (Editing::IsValidBlockName(first.definition->Name()))
                    blocks.Add(first.definition->Name());
            }
            if (first.modifier) {
                AddOnce("goal", first.modifier->Name(), names);
                blocks.Add(first.modifier->Name());
            }
        }
        // Counts the goals themselves, including those skipped above. Three goals without
        // modifiers, two of them for the same block, give two "goal" labels and "glst=3$".
        Add("glst", ToText(state->blockGoalSet.Goals().size()));
    }

    void AddSpawners() {
        NameSet names;
        Editing::VariantSet colors;
        AddSpawnerBlocks(FactoriesOfLevel(level, board.get()), names, colors);
        for (const std::string &name : names) {
            Add("spwn", name);
            blocks.Add(name);
        }
        // The number of different colours among the plain pieces that the factories give; 0 is
        // written as well.
        Add("clrw", ToText(colors.size()));
    }

    const Tarrowby::LevelDefinition &level;
    const Ref<BoardStateDefinition> state;
    const std::unique_ptr<BoardModel> board;
    std::vector<std::string> labels;
    // Blocks on the board, in goals and from spawners.
    NameSet blocks;
};

}

void Editing::SetLevelSearchLabels(const Tarrowby::LevelDefinition &level) {
    PexlarAssetDatabase::SetLabels(&level, LevelLabels(level).Make());
}

}
