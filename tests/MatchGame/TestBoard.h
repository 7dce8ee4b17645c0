#pragma once

#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Effects/DefaultBreakActionDefinition.h"
#include "MatchGame/Mechanics/Matching/MatchShapes.h"
#include "MatchGame/Mechanics/MechanicList.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Text.h"

#include <functional>
#include <map>

namespace MatchGame {

// A board made from rows of letters, for tests and benchmarks. The colours are R, G, B, Y, P and O, a dot is an empty
// cell, and rows go from the top down, so the last one is row 0:
//
//     TestBoard test;
//     test.DefineBlock('W', "Wall", {{Properties::Key::Breakable, 1}});
//     test.AddMechanic<Populate>("Populate").delayPerSpawn = 100;
//     test.SpawnFrom("GYR");
//     test.Start({"R.B",
//                 "GWG"});
//     test.simulator->Resolve("Test");
//     EXPECT_EQ(test.Rows(), "RGB\n"
//                            "GWG");
//
// All definitions can be changed until Start, which creates the board and its simulator, and sets the gravity of the
// tiles.
class TestBoard {
public:
    using Key = Properties::Key;
    static constexpr std::string_view Colors = "RGBYPO";

    TestBoard()
        : rules(Make<BoardDefinition>("Rules")), level(Make<BoardStateDefinition>("Level")),
          piece(Make<BlockDefinition>("Piece")), breakAction(Make<DefaultBreakActionDefinition>("Break")),
          colors(Make<BlockModelFactoryDefinitionOf<RandomBlockModelFactory>>("Colors")) {
        rules.propertiesDefinition = &Make<PropertiesDefinition>("Properties");
        rules.variablesDefinition = &Make<VariablesDefinition>("Variables");
        SetVariable(Variables::Key::AllowSwapWithNoBlock, 0);
        level.boardDefinition = &rules;
        level.initialMoveCount = 20;
        level.colorFactory = &colors;

        for (char letter : Colors) {
            const auto index = static_cast<int32_t>(piece.variants.size());
            VariantDefinition &color = Make<VariantDefinition>(std::string("Color") + letter);
            color.hasColor = true;
            color.index = index;
            color.data.push_back({.hp = 1});
            piece.variants.push_back(&color);
            AddToLegend(letter, piece, index);
            if (index < 5)
                colors.prototype.blocks.push_back({.block = DataOf(piece, index)});
        }
        AddKind(piece, {{Key::Movable, 1},
                        {Key::Matchable, 1},
                        {Key::Breakable, 1},
                        {Key::Shuffleable, 1},
                        {Key::BreakScore, 10}});
    }

    // --- Definitions ---

    // Creates an asset for as long as this board exists.
    template <std::derived_from<DataAsset> T>
    T &Make(std::string name) {
        Owned<T> asset = CreateAsset<T>(std::move(name));
        T &result = *asset;
        assets.emplace_back(asset.release());
        return result;
    }
    // A kind of block without a colour. Each layer has one hit point.
    BlockDefinition &DefineBlock(char letter, const std::string &name,
                                 std::initializer_list<std::pair<Key, int32_t>> properties = {}, int layers = 1) {
        BlockDefinition &block = Make<BlockDefinition>(name);
        VariantDefinition &variant = Make<VariantDefinition>(name + "Layers");
        variant.index = 0;
        variant.data.assign(layers, {.hp = 1});
        block.variants.push_back(&variant);
        AddToLegend(letter, block, 0).variants[0].hp = layers;
        AddKind(block, properties);
        return block;
    }
    // A special block that exists in all colours. In the rows for Start, `letter` is the block in the first colour. In
    // Rows(), it is the block in any colour.
    BlockDefinition &DefineSpecial(char letter, const std::string &name,
                                   std::initializer_list<std::pair<Key, int32_t>> properties = {}) {
        BlockDefinition &block = Make<BlockDefinition>(name);
        block.variants = piece.variants;
        AddToLegend(letter, block, 0);
        AddKind(block, {{Key::Movable, 1}, {Key::Breakable, 1}});
        for (const auto &[key, value] : properties)
            SetProperty(block, key, value);
        return block;
    }
    ModifierDefinition &DefineModifier(const std::string &name, int layers = 1) {
        ModifierDefinition &modifier = Make<ModifierDefinition>(name);
        VariantDefinition &variant = Make<VariantDefinition>(name + "Layers");
        variant.data.assign(layers, {.hp = 1});
        modifier.variant = &variant;
        rules.modifierDefinitions.push_back(&modifier);
        return modifier;
    }
    BoardDepthId &DefineDepth(int32_t depth) {
        BoardDepthId &id = Make<BoardDepthId>("Depth" + std::to_string(depth));
        id.depth = depth;
        return id;
    }
    void SetProperty(BlockDefinition &block, Key key, int32_t value) {
        PropertyOf(key).blocks.push_back({&block, value});
    }
    void SetProperty(ModifierDefinition &modifier, Key key, int32_t value) {
        PropertyOf(key).modifiers.push_back({&modifier, value});
    }
    void SetProperty(VariantDefinition &variant, Key key, int32_t value) {
        PropertyOf(key).variants.push_back({&variant, value});
    }
    Property &PropertyOf(Key key) {
        std::vector<Property> &list = rules.propertiesDefinition->properties;
        const auto found =
            std::find_if(list.begin(), list.end(), [&](const Property &property) { return property.key == key; });
        return found != list.end() ? *found : list.emplace_back(Property{.key = key});
    }
    void SetVariable(Variables::Key key, int32_t value) {
        rules.variablesDefinition->variables.push_back({.key = key, .value = value});
    }

    // Adds a mechanic to the end of the turn. DefineMechanic only creates one, without adding it.
    template <typename M>
    typename M::Settings &AddMechanic(const std::string &name) {
        MechanicDefinitionOf<M> &definition = DefineMechanic<M>(name);
        rules.mechanics.push_back(&definition);
        return definition.prototype;
    }
    template <typename M>
    MechanicDefinitionOf<M> &DefineMechanic(const std::string &name) {
        return Make<MechanicDefinitionOf<M>>(name);
    }
    template <typename L = MechanicList>
    MechanicListDefinitionOf<L> &AddList(const std::string &name, std::initializer_list<MechanicDefinition *> members) {
        auto &list = Make<MechanicListDefinitionOf<L>>(name);
        list.definitions.assign(members.begin(), members.end());
        rules.mechanics.push_back(&list);
        return list;
    }
    // A mechanic that a test defines as a function.
    using Rule = std::function<bool(Simulator &simulator, Queue &queue)>;
    MechanicDefinition &DefineRule(const std::string &name, Rule apply) {
        auto &definition = DefineMechanic<PlainRule>(name);
        definition.prototype.apply = std::move(apply);
        return definition;
    }
    MechanicDefinition &AddRule(const std::string &name, Rule apply) {
        MechanicDefinition &rule = DefineRule(name, std::move(apply));
        rules.mechanics.push_back(&rule);
        return rule;
    }
    template <typename I>
    void AddInput(std::initializer_list<MechanicDefinition *> subscribers = {}) {
        auto &definition = Make<InputDefinitionOf<I>>(std::string(Type::Of<I>().Name()));
        definition.subscribers.assign(subscribers.begin(), subscribers.end());
        rules.inputDefinitions.push_back(&definition);
    }

    // A shape drawn as rows from the top down, anchored at its lower left cell.
    static Shape ShapeOf(std::vector<std::string> rows, BlockDefinition *special = nullptr) {
        Shape shape{.spawnBlockDefinition = special};
        shape.shapeModel.name = Join("/", rows);
        for (int y = 0; y < static_cast<int>(rows.size()); y++) {
            const std::string &row = rows[rows.size() - 1 - y];
            for (int x = 0; x < static_cast<int>(row.size()); x++) {
                if (row[x] != '.')
                    shape.shapeModel.roots.push_back({.position = {x, y}});
            }
        }
        return shape;
    }
    // Defines the shapes that match: by default, lines of three.
    MatchShapesDefinition &DefineShapes(std::vector<Shape> shapes = {ShapeOf({"xxx"}), ShapeOf({"x", "x", "x"})}) {
        auto &definition = Make<MatchShapesDefinition>("Shapes");
        definition.shapes = std::move(shapes);
        return definition;
    }

    // Makes every cell of the top row a spawner. Together the spawners bring these pieces, in this order.
    void SpawnFrom(std::string_view letters, bool repeat = false) {
        auto &sequence = Make<BlockModelFactoryDefinitionOf<SequenceBlockModelFactory>>("Sequence");
        sequence.prototype.repeat = repeat;
        for (char letter : letters)
            sequence.prototype.blocks.push_back(Legend(letter));
        spawner = &sequence;
    }
    // Like SpawnFrom, but with random colours.
    void SpawnColors() { spawner = &colors; }
    // Adds a goal that counts the letter's blocks.
    BlockGoal &AddGoal(char letter, int32_t count) {
        BlockDetector &detector = Make<BlockDetector>(std::string("Goal") + letter);
        const StoredBlock &block = Legend(letter);
        detector.blocks.push_back(
            {.definition = block.blockDefinition, .variantIndex = block.variants[0].variantIndex});
        detector.dooberPrototype = AnyView();
        level.blockGoalSet.Goals().emplace_back(&detector, count);
        return level.blockGoalSet.Goals().back();
    }
    // A view that is never used, for definitions that do nothing without one.
    Ref<Norvex::View> AnyView() { return {reinterpret_cast<Norvex::View *>(&rules), rules}; }

    // The block that a letter stands for. Change it to place blocks with modifiers, data fields or contained blocks.
    StoredBlock &Legend(char letter) { return level.boardModel.blocks.at(std::string(1, letter)); }
    StoredBlock &AddToLegend(char letter, BlockDefinition &block, int32_t variantIndex) {
        StoredBlock &stored = level.boardModel.blocks[std::string(1, letter)];
        static_cast<BlockData &>(stored) = DataOf(block, variantIndex);
        return stored;
    }
    static BlockData DataOf(BlockDefinition &block, int32_t variantIndex) {
        BlockData data;
        data.blockDefinition = &block;
        data.variants.push_back({.variantIndex = variantIndex});
        return data;
    }
    // The tile that a letter in the rows of SetTiles stands for. With such rows, SpawnFrom and SpawnColors have no
    // effect.
    TileData &TileLegend(char letter) { return level.boardModel.tiles[std::string(1, letter)]; }
    void SetTiles(std::vector<std::string> rows) { level.boardModel.tileRows = std::move(rows); }

    // --- The board ---

    // rows is the board's first layer of blocks, furtherDepths has its other layers.
    void Start(std::vector<std::string> rows, int32_t seed = 1,
               std::vector<std::vector<std::string>> furtherDepths = {}) {
        if (spawner && level.boardModel.tileRows.empty()) {
            TileLegend('v').spawnerFactory = spawner;
            SetTiles({std::string(rows.front().size(), 'v')});
        }
        level.boardModel.layers.assign(1, std::move(rows));
        for (std::vector<std::string> &layer : furtherDepths)
            level.boardModel.layers.push_back(std::move(layer));
        init.seed = seed;
        simulator = level.CreateSimulator(init);
        for (TileModel &tile : Board().Tiles())
            tile.ResetTransientProperties();
    }
    BoardModel &Board() const { return simulator->Board(); }
    BlockModel *At(int x, int y, int depth = 0) const { return Board().GetBlockModel(Vector2Int(x, y), depth); }
    // Sets the swap input, which must have been added, and resolves a turn.
    bool Swap(const Vector2Int &first, const Vector2Int &second) {
        simulator->GetInput<SwapInput>()->SetValue({first, second});
        return simulator->Resolve("Swap");
    }
    // The current board in the format of Start. Blocks without a letter are question marks.
    std::string Rows(int depth = 0) const { return RowsOf(Board(), depth); }
    std::string RowsOf(const BoardModel &board, int depth = 0) const {
        std::string text;
        for (int y = board.Size().y - 1; y >= 0; y--) {
            for (int x = 0; x < board.Size().x; x++)
                text += LetterOf(board.GetBlockModel(Vector2Int(x, y), depth));
            text += y > 0 ? "\n" : "";
        }
        return text;
    }
    char LetterOf(const BlockModel *block) const {
        if (!block)
            return '.';
        char ofItsKind = '?';
        for (const auto &[letter, stored] : level.boardModel.blocks) {
            if (IdOf(stored.blockDefinition) != block->name)
                continue;
            ofItsKind = letter[0];
            if (stored.variants[0].variantIndex == block->VariantIndex())
                break;
        }
        return ofItsKind;
    }

private:
    struct PlainRuleSettings : MechanicSettings {
        Rule apply;
    };
    class PlainRule : public MechanicOf<PlainRuleSettings> {
    public:
        using MechanicOf::MechanicOf;
        bool Apply(Queue &queue) override { return settings.apply(*simulator, queue); }
    };

    void AddKind(BlockDefinition &block, std::initializer_list<std::pair<Key, int32_t>> properties) {
        block.breakAction = &breakAction;
        rules.blockDefinitions.push_back(&block);
        for (const auto &[key, value] : properties)
            SetProperty(block, key, value);
    }

    std::vector<Owned<DataAsset>> assets;
    Ref<BlockModelFactoryDefinition> spawner;

public:
    BoardDefinition &rules;
    BoardStateDefinition &level;
    BlockDefinition &piece;
    DefaultBreakActionDefinition &breakAction;
    BlockModelFactoryDefinitionOf<RandomBlockModelFactory> &colors;
    BoardInit init;
    std::unique_ptr<Simulator> simulator;
};

}
