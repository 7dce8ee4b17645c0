/*
 * Turns a board from stored lists into a running simulator and back. After loading, OnLoaded()
 * checks the pictures drawn in letters, and Draw() turns them into the same lists of cells,
 * blocks, cell traits and spawners that the data can also hold directly. DeserializeTo() writes
 * these lists into the simulator and then into its spawn and settle mechanics. SerializeFrom()
 * reads them back and leaves out block traits and links that the defaults supply anyway.
 */
#include "SecondEngine/Core/BoardState.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"
#include "SecondEngine/Falling/SettleMechanic.h"
#include "SecondEngine/Falling/SpawnMechanic.h"

#include <algorithm>
#include <set>

namespace PuzzleGame {

void BoardState::BlockState::Describe(TypeDescription<BlockState> type) {
    type.Fields<&BlockState::cell, &BlockState::definition, &BlockState::traits>();
}
void BoardState::CellState::Describe(TypeDescription<CellState> type) {
    type.Fields<&CellState::cell, &CellState::traits>();
}
void BoardState::Spawner::Describe(TypeDescription<Spawner> type) {
    type.Fields<&Spawner::factory, &Spawner::positions>();
}
void BoardState::Spawner::Positions::Describe(TypeDescription<Positions> type) {
    type.Fields<&Positions::origin, &Positions::offset>();
}
void BoardState::CellLinks::Describe(TypeDescription<CellLinks> type) {
    type.Fields<&CellLinks::cell, &CellLinks::links>();
}
void BoardState::Picture::Describe(TypeDescription<Picture> type) { type.Fields<&Picture::depth, &Picture::rows>(); }
void BoardState::Meaning::Describe(TypeDescription<Meaning> type) {
    type.Fields<&Meaning::block, &Meaning::traits, &Meaning::cellTraits, &Meaning::spawner>();
}

void BoardState::Describe(TypeDescription<BoardState> type) {
    type.Base<DataAsset>()
        .Fields<&BoardState::cells, &BoardState::blockStates, &BoardState::cellStates, &BoardState::spawners,
                &BoardState::defaultDestinations, &BoardState::cellDestinations, &BoardState::cellOrigins,
                &BoardState::defaultBoardTraits, &BoardState::pictures, &BoardState::legend>();
}
DESCRIBED_TYPE(BoardState, "PuzzleGame.BoardState")

// --- Boards drawn in letters ---

void BoardState::OnLoaded() {
    CheckPictures();
    // Empties the pictures and the legend, so from here on the board exists only in the lists and
    // can't be drawn twice.
    Draw(std::exchange(pictures, {}), std::exchange(legend, {}));
}

void BoardState::CheckPictures() const {
    // Letters that aren't reported: a blank, which is no cell, a dot, which is an empty cell, and each letter that was
    // reported before.
    std::set<char> known{' ', '.'};
    for (int32_t i = 0; i < std::ssize(pictures); ++i) {
        const std::vector<std::string> &rows = pictures[size_t(i)].rows;
        std::vector<size_t> lengths;
        std::ranges::transform(rows, std::back_inserter(lengths), &std::string::size);
        // The middle length of the sorted rows counts as the usual one: lengths 9, 7 and 9 sort to
        // 7, 9, 9, so only the row with 7 is reported. A picture without rows never reaches that
        // lookup.
        std::ranges::sort(lengths);
        for (int32_t y = 0; y < std::ssize(rows); ++y) {
            const auto report = [&](const std::string &problem) {
                ContentLoader::Current().ReportProblem(*this, {"pictures", i, "rows", y}, problem);
            };
            const std::string &row = rows[size_t(y)];
            if (const size_t usual = lengths[lengths.size() / 2]; row.size() != usual)
                report(Format("The row has {0} cells, the others {1}", row.size(), usual));
            for (const char letter : row) {
                // The insertion succeeds just once per letter, and the set spans all pictures, so
                // a missing letter gives one report however often it is drawn.
                if (!legend.contains(std::string(1, letter)) && known.insert(letter).second)
                    report(Format("The legend has no \"{0}\"", letter));
            }
        }
    }
}

void BoardState::Draw(const std::vector<Picture> &boards, const std::map<std::string, Meaning> &meanings) {
    // The index of each factory in `spawners`. All cells that have the same letter in the pictures share one entry
    // there.
    std::map<const BlockFactory *, size_t> places;
    for (const Picture &picture : boards) {
        for (size_t y = 0; y < picture.rows.size(); ++y) {
            // The last row of a picture is the lowest one, as y grows upwards: of 9 rows, y = 0
            // reads rows[8].
            const std::string &row = picture.rows[picture.rows.size() - 1 - y];
            for (size_t x = 0; x < row.size(); ++x) {
                if (row[x] == ' ')
                    continue;
                const Vector3Int cell(int(x), int(y), picture.depth);
                // Added before the legend is asked, so a letter without a meaning still gives an
                // empty cell.
                cells.push_back(cell);
                const auto found = meanings.find(std::string(1, row[x]));
                if (found == meanings.end())
                    continue;
                const Meaning &meaning = found->second;
                if (meaning.block)
                    blockStates.push_back({cell, meaning.block, meaning.traits});
                if (meaning.cellTraits.size() > 0)
                    cellStates.push_back({cell, meaning.cellTraits});
                if (!meaning.spawner)
                    continue;
                // The size of the list is the index that a new entry will get. For a known factory
                // the older index is kept.
                const auto [place, isNew] = places.try_emplace(meaning.spawner.get(), spawners.size());
                if (isNew)
                    spawners.push_back({meaning.spawner, {}});
                // The origin is the cell below the letter and the offset leads back up: a letter
                // at (4, 8) gives the origin (4, 7) and the offset (0, 1).
                spawners[place->second].positions.push_back({cell - Vector3Int(0, 1, 0), {0, 1, 0}});
            }
        }
    }
}

// --- Loading the board ---

// Reports mistakes in the file and skips the faulty entries, so that the rest can be played.
void BoardState::DeserializeTo(BoardSimulator &simulator) {
    // Each entry is guarded by itself, so a cell that lies too far away costs only that cell.
    // Writing to the board space directly raises no onCellAdded.
    for (const Vector3Int &cell : cells)
        Guarded([&] { simulator.BoardSpace().Add(cell); });
    for (const BlockState &state : blockStates) {
        if (!state.definition) {
            Console::Error(Format("{0}: the block at {1} has no kind", Name(), ToText(state.cell)));
            continue;
        }
        const Block block = state.definition->CreateBlock(state.cell);
        // From general to special, so that later values win: the board's defaults, the kind's
        // traits, then the block's own. SerializeBlocks() relies on this order.
        block.SetTraits(defaultBoardTraits);
        block.SetTraits(state.definition->traits);
        block.SetTraits(state.traits);
        // Throws if two big blocks lie over each other.
        Guarded([&] { simulator.AddBlock(block); });
    }
    std::vector<BoardSimulator::TraitsOfCell> cellsTraits;
    for (const CellState &state : cellStates)
        cellsTraits.push_back({state.cell, state.traits});
    simulator.SetCellsTraits(std::move(cellsTraits));

    DeserializeTo<SpawnMechanic>(simulator, [&](SpawnMechanic &mechanic) {
        mechanic.DefaultBoardTraits = defaultBoardTraits;
        for (const Spawner &spawner : spawners) {
            if (!spawner.factory)
                continue;
            spawner.factory->Initialize(simulator.Randomizer(), defaultBoardTraits);
            mechanic.AddFactoryColors(*spawner.factory);
            for (const Spawner::Positions &position : spawner.positions)
                Guarded([&] { mechanic.Add(position.origin, spawner.factory, position.offset); });
        }
    });
    DeserializeTo<SettleMechanic>(simulator, [&](SettleMechanic &mechanic) {
        LinkedCells &links = mechanic.LinkedCells();
        // SerializeLinks() doesn't save links that equal the defaults, so these directions are
        // needed here to get them back.
        links.DefaultDestinationDirections = defaultDestinations;
        for (const CellLinks &entry : cellDestinations)
            Guarded([&] { links.SetDestinations(entry.cell, entry.links); });
        for (const CellLinks &entry : cellOrigins)
            Guarded([&] { links.SetOrigins(entry.cell, entry.links); });
    });
}

// --- Saving the board ---

void BoardState::SerializeFrom(BoardSimulator &simulator) {
    // The default traits and destinations are not read back from the simulator. They stay as they
    // are, since the saved entries are measured against them.
    cells.clear();
    for (const Vector3Int &cell : simulator.Cells())
        cells.push_back(cell);
    SerializeBlocks(simulator);
    cellStates.clear();
    for (const BoardSimulator::TraitsOfCell &cell : simulator.CellsTraits())
        cellStates.push_back({cell.cell, cell.traits});
    spawners.clear();
    DeserializeTo<SpawnMechanic>(simulator, [&](const SpawnMechanic &mechanic) {
        for (const SpawnMechanic::Spawner &spawner : mechanic.Spawners()) {
            // Spawners that share a factory are gathered in one entry, in the order in which the
            // factories first appear.
            auto place = std::ranges::find(spawners, spawner.factory, &Spawner::factory);
            if (place == spawners.end())
                place = spawners.insert(place, {spawner.factory, {}});
            place->positions.push_back({spawner.cell, spawner.offset});
        }
    });
    SerializeLinks(simulator);
}

void BoardState::SerializeBlocks(BoardSimulator &simulator) {
    blockStates.clear();
    for (const Block &block : simulator.Blocks()) {
        BlockState &state = blockStates.emplace_back(BlockState{block.Cell(), block.Definition(), {}});
        // The traits that the block gets anyway when it is loaded, so they needn't be saved.
        TraitSet known = defaultBoardTraits;
        known.SetTraits(block.Definition()->traits);
        for (const auto &[trait, value] : block.TraitSet()) {
            // Example: with a board default of 1 and a kind's value of 3, a block with 3 saves
            // nothing, while a block with 1 saves 1, because loading would otherwise give it 3.
            if (known.GetValue(trait) != value)
                state.traits.SetValue(trait, value);
        }
    }
}

void BoardState::SerializeLinks(BoardSimulator &simulator) {
    DeserializeTo<SettleMechanic>(simulator, [&](const SettleMechanic &mechanic) {
        const LinkedCells &links = mechanic.LinkedCells();
        // A copy, so that the mechanic keeps its own defaults. It answers which links a cell would
        // get from the directions stored with this board.
        LinkedCells defaults = links;
        defaults.DefaultDestinationDirections = defaultDestinations;
        const auto add = [&](std::vector<CellLinks> &list, const Vector3Int &cell, const LinkedCellSet *set,
                             int32_t scalar) {
            // Without default directions there is nothing to compare with, so each set that exists
            // is saved.
            if (!set || (defaultDestinations && *set == defaults.DefaultLinksOf(cell, scalar)))
                return;
            if (defaultDestinations)
                Console::Log(Format("Serializing link: {0} -> {1}", ToText(cell), ToText(set->primaryLink)));
            list.push_back({cell, *set});
        };
        cellDestinations.clear();
        cellOrigins.clear();
        // Links of cells that are not on the board are left out.
        for (const Vector3Int &cell : simulator.Cells()) {
            add(cellDestinations, cell, links.DestinationsOf(cell), 1);
            add(cellOrigins, cell, links.OriginsOf(cell), -1);
        }
    });
}

}
