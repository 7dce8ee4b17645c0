#pragma once

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/SceneObject.h"
#include "SecondEngine/Core/BoardState.h"
#include "SecondEngine/Falling/PassThroughMechanic.h"
#include "SecondEngine/Falling/SettleMechanic.h"
#include "SecondEngine/Falling/SpawnMechanic.h"

#include <map>

namespace PuzzleGame {

// A board made from rows of letters, for tests and benchmarks. R, G, B, Y, P and O are pastries with the colours 0 to
// 5, a # is a wall, a dot an empty cell, and a blank no cell. The last row is the lowest, row 0:
//
//     TestBoard board;
//     board.AddFalling();
//     board.Add<MatchMechanic>();
//     board.Wire("BoardSimulator.onBlockArrived", {"MatchMechanic.Inspect"});
//     board.Load({"R.B",
//                 "G.G"});
//     board.Tick(100);
//     EXPECT_EQ(board.Rows(), ...);
//
// A rule's traits are filled in by the names of its fields: "color" and "colorTrait" both get `board.Trait("color")`. A
// rule finds the other rules that it needs by itself.
class TestBoard {
public:
    static constexpr std::string_view Colors = "RGBYPO";
    static constexpr Vector3Int Down{0, -1, 0};

    TestBoard() : simulator(*SceneObject::New("BoardSimulator")->AddComponent<BoardSimulator>()) {
        FillTraits(Instance::Of(simulator));
        components["BoardSimulator"] = &simulator;
        directions->primaryDirection = Down;
        directions->alternateDirections = {{-1, -1, 0}, {1, -1, 0}};
        for (size_t color = 0; color < Colors.size(); ++color)
            Define(Colors[color], pastry, {{"color", int32_t(color)}});
        pastry.traits.SetValue(&Trait("movable"), 1);
        pastry.traits.SetValue(&Trait("hitPoints"), 1);
        Define('#', "Wall");
        for (const char *size : {"width", "height", "depth"})
            Trait(size).SetDefaultValue(1);
        Trait("color").SetDefaultValue(-1);
    }

    // --- Definitions ---

    template <std::derived_from<DataAsset> T>
    T &Make(std::string name) {
        Owned<T> asset = CreateAsset<T>(std::move(name));
        T &result = *asset;
        assets.emplace_back(asset.release());
        return result;
    }
    PuzzleGame::Trait &Trait(std::string name) {
        if (name.size() > 5 && name.ends_with("Trait"))
            name.resize(name.size() - 5);
        if (name == "hp" || name == "hitPoint")
            name = "hitPoints";
        Ref<PuzzleGame::Trait> &trait = traits[name];
        if (!trait)
            trait = &Make<PuzzleGame::Trait>(name);
        return *trait;
    }
    using Values = std::vector<std::pair<std::string, int32_t>>;
    BlockDefinition &Define(char letter, const std::string &name, const Values &values = {}) {
        auto &definition = Make<BlockDefinition>(name);
        for (const auto &[trait, value] : values)
            definition.traits.SetValue(&Trait(trait), value);
        return Define(letter, definition, {});
    }
    // Defines another letter for a kind of blocks, with trait values of its own.
    BlockDefinition &Define(char letter, BlockDefinition &definition, const Values &values) {
        BoardState::Meaning &meaning = legend[std::string(1, letter)];
        meaning.block = &definition;
        for (const auto &[trait, value] : values)
            meaning.traits.SetValue(&Trait(trait), value);
        return definition;
    }

    // --- Rules, in the order in which they are added ---

    template <std::derived_from<SimulatedComponent> T>
    T &Add() {
        const std::string name(Type::Of<T>().Name());
        T &rule = *SceneObject::New(name)->AddComponent<T>();
        FillTraits(Instance::Of(rule));
        components[name] = &rule;
        simulator.AddSimulatedComponent(rule);
        return rule;
    }
    // Sets a field that only designers can reach.
    template <typename T>
    void Set(Component &rule, std::string_view field, const T &value) {
        const Place place = Instance::Of(rule).Find(field);
        if (!place || place.type->Info() != typeid(T))
            throw ArgumentError("There is no such field " + std::string(field));
        *static_cast<T *>(place.address) = value;
    }
    // Adds calls to an event, as designers do.
    void Wire(const std::string &event, const std::vector<std::string> &calls) {
        const List &list = wires.try_emplace(event).first->second;
        for (const std::string &call : calls)
            list.Add(Dictionary{{"target", call.substr(0, call.find('.'))}, {"call", call}});
        Context context{components};
        const size_t dot = event.find('.');
        const Place place = Instance::Of(*components.at(event.substr(0, dot))).Find(event.substr(dot + 1));
        if (!place)
            throw ArgumentError("There is no event " + event);
        place.type->Read(place.address, list, context);
    }
    // Adds gravity with spawners.
    void AddFalling() {
        Add<SettleMechanic>();
        Add<PassThroughMechanic>();
        Add<SpawnMechanic>();
        Wire("BoardSimulator.onCellBecameAvailable",
             {"SpawnMechanic.TrySpawn", "SettleMechanic.TrySettleTo", "PassThroughMechanic.OnCellBecameAvailable"});
        Wire("PassThroughMechanic.cellVacated", {"SpawnMechanic.TrySpawn", "SettleMechanic.TrySettleTo"});
        Wire("BoardSimulator.onBlockUnlocked", {"SettleMechanic.TrySettle"});
        Wire("SpawnMechanic.onSpawned", {"SettleMechanic.TrySettle"});
    }
    template <typename T>
    T &Get() {
        return *simulator.TryGetSimulatedComponent<T>();
    }
    // Fills every column from above with these kinds of blocks, each of them equally often.
    BlockFactory &SpawnFrom(std::string_view letters) {
        spawner = std::make_shared<BlockFactory>();
        spawner->blockCreator = &Make<RandomBlockCreator>("Random");
        for (const char letter : letters) {
            const BoardState::Meaning &meaning = legend.at(std::string(1, letter));
            BlockWeightedList::Member &member = spawner->weightedList.members.emplace_back();
            member.definition = meaning.block;
            for (const auto &[trait, value] : meaning.traits)
                member.traitValues.push_back({trait, value});
        }
        return *spawner;
    }

    // --- Board ---

    // Loads a board with these rows. The rows of further layers lie behind those of the first.
    void Load(std::vector<std::string> rows, std::vector<std::vector<std::string>> furtherLayers = {}) {
        if (spawner) {
            rows.insert(rows.begin(), std::string(rows.front().size(), 'v'));
            legend["v"].spawner = spawner;
            legend["v"].cellTraits.SetValue(&Trait("spawnerCell"), 1);
        }
        std::vector<BoardState::Picture> pictures{{0, std::move(rows)}};
        for (std::vector<std::string> &layer : furtherLayers)
            pictures.push_back({int32_t(pictures.size()), std::move(layer)});
        state = CreateAsset<BoardState>("State");
        state->defaultDestinations = directions.get();
        state->Draw(pictures, legend);
        Load(*state);
    }
    void Load(BoardState &boardState, int32_t seed = 0) {
        simulator.Initialize(seed);
        boardState.DeserializeTo(simulator);
        simulator.FinalBoardSetup();
        tick.tickNumber = -1;
        Tick();
    }
    void Tick(int32_t count = 1) {
        for (; count > 0; --count) {
            ++tick.tickNumber;
            simulator.Tick(tick);
        }
    }
    // Ticks until the board rests, but no more than the limit. Returns the number of ticks.
    int32_t Settle(int32_t limit = 10'000) {
        int32_t count = 0;
        do
            Tick();
        while (simulator.IsBusy() && ++count < limit);
        return count;
    }
    Block At(int32_t x, int32_t y, int32_t z = 0) const { return simulator.GetBlock({x, y, z}); }
    // The current board in the format of Load, without the row of spawners.
    std::string Rows(int32_t depth = 0) const {
        const BoardSpace::Bounds &bounds = simulator.BoardSpace().BoardBounds();
        std::string text;
        for (int32_t y = bounds.max.y - (spawner ? 1 : 0); y >= 0; --y) {
            for (int32_t x = 0; x <= bounds.max.x; ++x)
                text += simulator.TileExists({x, y, depth}) ? LetterOf(At(x, y, depth)) : ' ';
            text += y > 0 ? "\n" : "";
        }
        return text;
    }
    char LetterOf(const Block &block) const {
        if (!block)
            return '.';
        char ofItsKind = '?';
        for (const auto &[letter, meaning] : legend) {
            if (meaning.block != block.Definition())
                continue;
            ofItsKind = letter[0];
            bool isExact = true;
            for (const auto &[trait, value] : meaning.traits)
                isExact &= block.TraitEquals(trait, value);
            if (isExact)
                break;
        }
        return ofItsKind;
    }

private:
    // Finds components by the names of their classes.
    struct Context final : ReadContext {
        explicit Context(const std::map<std::string, Component *> &components) : components(components) {}
        Object *FindReference(const Value &reference, const Type &) override {
            return components.at(std::string(reference.AsText()));
        }
        void Report(const std::string &problem) override { throw ArgumentError(problem); }

        const std::map<std::string, Component *> &components;
    };

    void FillTraits(const Instance &instance) {
        instance.Class().ForEachField([&](const Field &field) {
            const Place place = instance.At(field);
            // `depth` is a size in objects that also have a width. In rules it is the layer on which they play.
            const bool isLayer = field.name == "depth" && !instance.Find("width");
            if (field.type->Info() == typeid(Ref<PuzzleGame::Trait>))
                *static_cast<Ref<PuzzleGame::Trait> *>(place.address) = &Trait(isLayer ? "layer" : field.name);
            else if (dynamic_cast<const Foundation::Detail::RecordField *>(field.type))
                FillTraits(place.Object());
        });
    }

    std::vector<Owned<DataAsset>> assets;
    std::map<std::string, Ref<PuzzleGame::Trait>> traits;
    std::map<std::string, Component *> components;
    std::map<std::string, List> wires;

public:
    BoardSimulator &simulator;
    BlockDefinition &pastry = Make<BlockDefinition>("Pastry");
    const Owned<DirectionSet> directions = CreateAsset<DirectionSet>("Down");
    std::map<std::string, BoardState::Meaning> legend;
    std::shared_ptr<BlockFactory> spawner;
    Owned<BoardState> state;
    PuzzleGame::Tick tick{0, MsToSec(10)};
};

}
