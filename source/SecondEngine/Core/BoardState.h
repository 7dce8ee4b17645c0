#pragma once

#include "SecondEngine/Core/BlockFactory.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Falling/LinkedCells.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace PuzzleGame {

// A saved board. Designers draw it in letters, from the top row down to row 0. A blank is no cell, and a dot an empty
// one.
//
//     "pictures": [{ "rows": ["vvv", "RG.", "GRR"] }],
//     "legend": {
//         "v": { "cellTraits": { "prototypes/Traits#spawnerCell": 1 }, "spawner": { "blockCreator": ..., ... } },
//         "R": { "block": "prototypes/blocks/Pastry", "traits": { "prototypes/Traits#color": 0 } }
//     }
//
// The spawner of a letter feeds the cell below the letter. A load turns the pictures into the lists that a game saves.
class BoardState : public DataAsset {
public:
    struct BlockState {
        Vector3Int cell;
        Ref<BlockDefinition> definition;
        // Only the traits that differ from those of the block's kind.
        TraitSet traits;

        static void Describe(TypeDescription<BlockState> type);
    };
    struct CellState {
        Vector3Int cell;
        TraitSet traits;

        static void Describe(TypeDescription<CellState> type);
    };
    struct Spawner {
        struct Positions {
            // The cell that the spawner feeds, and how far from there new blocks appear.
            Vector3Int origin;
            Vector3Int offset{0, 1, 0};

            static void Describe(TypeDescription<Positions> type);
        };
        std::shared_ptr<BlockFactory> factory;
        std::vector<Positions> positions;

        static void Describe(TypeDescription<Spawner> type);
    };
    struct CellLinks {
        Vector3Int cell;
        LinkedCellSet links;

        static void Describe(TypeDescription<CellLinks> type);
    };

    std::vector<Vector3Int> cells;
    std::vector<BlockState> blockStates;
    std::vector<CellState> cellStates;
    std::vector<Spawner> spawners;
    // The directions in which blocks may move on from a cell, unless the two lists below say something else for it.
    Ref<DirectionSet> defaultDestinations;
    std::vector<CellLinks> cellDestinations, cellOrigins;
    // The traits that every block begins with.
    TraitSet defaultBoardTraits;

    struct Picture {
        int32_t depth = 0;
        std::vector<std::string> rows;

        static void Describe(TypeDescription<Picture> type);
    };
    struct Meaning {
        Ref<BlockDefinition> block;
        TraitSet traits;
        TraitSet cellTraits;
        std::shared_ptr<BlockFactory> spawner;

        static void Describe(TypeDescription<Meaning> type);
    };
    // Adds what the pictures show to `cells`, `blockStates`, `cellStates` and `spawners`.
    void Draw(const std::vector<Picture> &boards, const std::map<std::string, Meaning> &meanings);

    int32_t CellCount() const { return int32_t(cells.size()); }
    // Puts everything onto a board that was just initialized. Subclasses add what else their boards have.
    virtual void DeserializeTo(BoardSimulator &simulator);
    // Saves the cells and blocks of the board. The default links and traits stay as they are in this asset.
    virtual void SerializeFrom(BoardSimulator &simulator);

    static void Describe(TypeDescription<BoardState> type);

protected:
    void OnLoaded() override;

    // Calls the handler with the first rule of class T, if there is one.
    template <typename T, typename Handler>
    static void DeserializeTo(BoardSimulator &simulator, const Handler &handler) {
        if (T *component = simulator.TryGetSimulatedComponent<T>())
            handler(*component);
    }

private:
    // Reports slips in the boards drawn as text: rows of unusual length, and letters that the legend lacks.
    void CheckPictures() const;
    void SerializeBlocks(BoardSimulator &simulator);
    void SerializeLinks(BoardSimulator &simulator);

    std::vector<Picture> pictures;
    std::map<std::string, Meaning> legend;
};

}
