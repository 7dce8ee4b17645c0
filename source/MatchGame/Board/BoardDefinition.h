#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Board/ColorSet.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Simulator/TuningData.h"

namespace Foundation {
class AssetLoader;
}

namespace MatchGame {

class BlockGoalHitCounter;
class BoardController;
class BoardServices;
class InputDefinition;
class MechanicMap;
class Simulator;

// How often each colour appears on a board. The ratio "4.5" gives four colours the full weight, and a fifth half of it.
struct RuntimeColorInfo {
    bool enabled = true;
    std::string baseColorRatio = "4";
    std::string dcwColorRatio = "3.5";
    int32_t fractionalPrecision = 100;

    bool operator==(const RuntimeColorInfo &) const = default;
    std::string ToString() const;
    static void Describe(TypeDescription<RuntimeColorInfo> type);
};

// What a board is started with, beside its definitions.
struct BoardInit {
    int32_t boardIndex = 0;
    bool lastBoard = true;
    int32_t seed = 0;
    // By default, the board state's initialMoveCount.
    std::optional<int32_t> moveCount;
    std::vector<std::shared_ptr<TuningData>> tuningData;
    std::string gameMode;
    std::shared_ptr<BlockGoalSet> blockGoalSet;
    std::shared_ptr<QuestGoalSet> questGoalSet;
    std::shared_ptr<RuntimeColorInfo> runtimeColorInfo;
    bool levelManagerWillCreateNewEngine = false;
    // Whether the board definition is prepared for this configuration already. Threads that make boards at the same
    // time need this, as preparing writes to the definition, which they share.
    bool isPrepared = false;
    // Null for the current services.
    const BoardServices *services = nullptr;

    // Resets everything but levelManagerWillCreateNewEngine.
    void Clear();
};

// The rules of a board: its colours, the kinds of blocks it may hold, their properties, the mechanics in the order of
// a turn, and what its inputs and its presentation are made of.
class BoardDefinition : public NamedAsset {
public:
    Ref<ColorSet> colorSet;
    Ref<BoardDepthId> defaultBoardDepthId;
    Ref<VariablesDefinition> variablesDefinition;
    Ref<PropertiesDefinition> propertiesDefinition;
    std::vector<Ref<BlockDefinition>> blockDefinitions;
    std::vector<Ref<ModifierDefinition>> modifierDefinitions;
    Ref<BoardView> boardViewPrototype;
    std::vector<Ref<MechanicDefinition>> mechanics;
    // Mechanics that the simulator calls directly, each for a purpose of its own. They may be in the list of mechanics
    // as well.
    Ref<MechanicDefinition> finalizeMechanicDefinition;
    Ref<MechanicDefinition> finalizeVisualMechanicDefinition;
    Ref<MechanicDefinition> spawnOverrideMechanicDefinition;
    Ref<MechanicDefinition> spawnReplaceMechanicDefinition;
    Ref<MechanicDefinition> postProcessMechanicDefinition;
    // This mechanic must also be in the list of mechanics.
    Ref<MechanicDefinition> runtimeColorWeightMechanicDefinition;
    Ref<BlockGoalHitCounter> blockGoalHitCounter;
    std::vector<Ref<HandlerDefinition>> commandHandlerDefinitions;
    std::vector<Ref<InputDefinition>> inputDefinitions;
    Ref<TileBorderBuilder> tileBorderBuilder;
    std::vector<Ref<TileMetaDataId>> tileMetaDataIds;
    std::vector<Ref<BlockDetector>> blockDetectors;

    int32_t DefaultBoardDepth() const { return DepthOf(defaultBoardDepthId); }
    // Finds a definition by name; null when the board has none. Duplicate names throw a DuplicateKeyError when a board
    // is made.
    const BlockDefinition *FindBlock(NameId name) const { return blocks.Find(name); }
    const ModifierDefinition *FindModifier(NameId name) const { return modifiers.Find(name); }
    BlockDetector *FindDetector(NameId name) const { return detectors.Find(name); }

    // Indexes the lists by name, and applies the choices of the configuration. Called when a board is made.
    void Prepare(const BoardConfiguration &configuration);

    static void Describe(TypeDescription<BoardDefinition> type);

private:
    template <typename T>
    class Table {
    public:
        void Fill(const std::vector<Ref<T>> &list);
        T *Find(NameId name) const { return name.Number() < byName.size() ? byName[name.Number()] : nullptr; }

    private:
        std::vector<T *> byName;
    };

    Table<BlockDefinition> blocks;
    Table<ModifierDefinition> modifiers;
    Table<BlockDetector> detectors;
};

// One start position on a board: its blocks and tiles, moves, colours and goals.
class BoardStateDefinition : public NamedAsset {
public:
    int32_t initialMoveCount = 0;
    Ref<BoardDefinition> boardDefinition;
    StoredBoard boardModel;
    Ref<BlockModelFactoryDefinition> colorFactory;
    RuntimeColorInfo runtimeColorInfo;
    // Assets that configure the board's mechanics.
    std::vector<Ref<DataAsset>> definitions;
    BlockGoalSet blockGoalSet;

    std::unique_ptr<BoardModel> CreateBoardModel(int32_t seed, const BoardServices *services = nullptr,
                                                 bool isPrepared = false) const;
    // Creates a simulator with a board of its own. Moves and goals that init leaves out come from this definition.
    std::unique_ptr<Simulator> CreateSimulator(const BoardInit &init) const;
    std::shared_ptr<BlockGoalSet> CreateBlockGoalSet() const { return std::make_shared<BlockGoalSet>(blockGoalSet); }
    std::vector<Ref<Hostside::Sprite>> GetGoalIcons() const { return blockGoalSet.GetIcons(); }
    // Takes over the current state of a live board.
    void Gather(const BoardModel &board);
    bool Validate() const;
    // Reports mistakes in the start position, with file and line.
    void Check(AssetLoader &loader) const;

    static void Describe(TypeDescription<BoardStateDefinition> type);
};

}
