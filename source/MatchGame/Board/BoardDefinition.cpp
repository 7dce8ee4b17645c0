/*
 * Turns board assets into playable boards, and live boards back into assets. CreateSimulator fills
 * the gaps of its init from the definition and takes its board from CreateBoardModel, which first
 * indexes and configures the shared board definition, unless the caller says that this was done.
 * Gather goes the opposite way. Whenever a stored board is built, validated or searched for
 * faults, the legends among its definitions are first merged into a copy of it.
 */
#include "MatchGame/Board/BoardDefinition.h"

#include "MatchGame/Board/BoardLegend.h"
#include "MatchGame/Simulator/BlockGoalHitCounter.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"

namespace MatchGame {

// The default values give "b(4) d(3.5) p(100)".
std::string RuntimeColorInfo::ToString() const {
    return enabled ? "b(" + baseColorRatio + ") d(" + dcwColorRatio + ") p(" + std::to_string(fractionalPrecision) + ")"
                   : "Disabled";
}

void BoardInit::Clear() {
    // Saved first, since assigning a default object overwrites every member.
    const bool kept = levelManagerWillCreateNewEngine;
    *this = {};
    levelManagerWillCreateNewEngine = kept;
}

// Builds a table indexed by name number, with null in the gaps: names numbered 2 and 5 give six
// entries, of which four are null. The new table is filled aside, so a duplicate leaves the old
// one as it was.
template <typename T>
void BoardDefinition::Table<T>::Fill(const std::vector<Ref<T>> &list) {
    std::vector<T *> filled;
    for (const Ref<T> &entry : list) {
        if (!entry)
            continue;
        const size_t number = entry->Id().Number();
        if (filled.size() <= number)
            filled.resize(number + 1);
        if (filled[number])
            throw DuplicateKeyError("The board has two definitions of the name " + entry->Name());
        filled[number] = entry.Get();
    }
    // Only writes the table if something has changed, since other threads may be reading it.
    if (filled != byName)
        byName = std::move(filled);
}

// The tables come first, so a duplicate name throws before any block or modifier is configured.
// Empty entries in the lists are skipped.
void BoardDefinition::Prepare(const BoardConfiguration &configuration) {
    blocks.Fill(blockDefinitions);
    modifiers.Fill(modifierDefinitions);
    detectors.Fill(blockDetectors);
    for (const Ref<BlockDefinition> &block : blockDefinitions) {
        if (block)
            block->Configure(configuration);
    }
    for (const Ref<ModifierDefinition> &modifier : modifierDefinitions) {
        if (modifier)
            modifier->ChooseVariant(configuration.blocks.modifierVariantOptionIndex);
    }
}

// Adds to the board what the letters in its rows stand for, as the legends say. If several legends have a letter, the
// first one counts.
static StoredBoard WithLegend(StoredBoard board, const DefinitionSet &definitions) {
    // Works on a copy, so the start position itself keeps only its own letters.
    for (const Ref<DataAsset> &definition : definitions.GetList()) {
        if (const auto *legend = dynamic_cast<const BoardLegend *>(definition.Get()))
            legend->AddTo(board);
    }
    return board;
}

std::unique_ptr<BoardModel> BoardStateDefinition::CreateBoardModel(int32_t seed, const BoardServices *services,
                                                                   bool isPrepared) const {
    if (!isPrepared)
        boardDefinition->Prepare(*(services ? *services : BoardServices::Current()).Configuration());
    auto set = std::make_shared<const DefinitionSet>(definitions);
    return std::make_unique<BoardModel>(WithLegend(boardModel, *set), *boardDefinition, colorFactory, set, seed);
}

std::unique_ptr<Simulator> BoardStateDefinition::CreateSimulator(const BoardInit &init) const {
    BoardInit complete = init;
    // A move count of 0 in init stays, as the test is whether a value is present, not whether it
    // is zero.
    if (!complete.moveCount)
        complete.moveCount = initialMoveCount;
    // An empty goal set would count as complete from the start.
    if (!complete.blockGoalSet && !blockGoalSet.Goals().empty())
        complete.blockGoalSet = CreateBlockGoalSet();
    // A copy, so changes to the simulator's colour info don't reach this definition.
    if (!complete.runtimeColorInfo)
        complete.runtimeColorInfo = std::make_shared<RuntimeColorInfo>(runtimeColorInfo);
    return std::make_unique<Simulator>(CreateBoardModel(init.seed, init.services, init.isPrepared), complete);
}

// The move count, colour info and goals are not taken from the board and keep their earlier
// values.
void BoardStateDefinition::Gather(const BoardModel &board) {
    boardModel = board.Store();
    definitions = board.Definitions().GetList();
    // Safe casts: assets are never const objects, only the rules treat them as const.
    boardDefinition = const_cast<BoardDefinition *>(&board.Definition());
    colorFactory = const_cast<BlockModelFactoryDefinition *>(board.ColorFactoryDefinition());
}

// Needs both references, no empty definition, and at least one tile with a spawnerFactory. A board
// without tiles is therefore not valid.
bool BoardStateDefinition::Validate() const {
    if (!boardDefinition || !colorFactory ||
        std::find(definitions.begin(), definitions.end(), nullptr) != definitions.end())
        return false;
    // A spawnerFactory may come from a legend's tile, so the legends go in before the search.
    const StoredBoard board = WithLegend(boardModel, DefinitionSet(definitions));
    const Grid<const TileData *> tiles = board.Tiles();
    return std::any_of(tiles.begin(), tiles.end(), [](const TileData *tile) { return tile && tile->spawnerFactory; });
}

void BoardStateDefinition::Check(AssetLoader &loader) const {
    if (!boardDefinition)
        loader.ReportProblem(*this, {}, "The board has no boardDefinition");
    if (!colorFactory)
        loader.ReportProblem(*this, {}, "The board has no colorFactory");
    // Both conditions must hold: with a default depth of 1, a single layer is reported only when
    // it has no rows.
    if (boardDefinition && std::ssize(boardModel.layers) <= boardDefinition->DefaultBoardDepth() &&
        std::ranges::all_of(boardModel.layers, [](const auto &rows) { return rows.empty(); }))
        loader.ReportProblem(*this, {"boardModel", "layers"}, "The board has no layer for its pieces");
    for (int32_t i = 0; i < std::ssize(blockGoalSet.Goals()); i++) {
        if (!blockGoalSet.Goals()[i].blockDetector)
            loader.ReportProblem(*this, {"blockGoalSet", "goals", i}, "The goal has no blockDetector");
    }
    // An Error thrown while merging or searching becomes a report for the whole definition, and
    // doesn't leave this method.
    try {
        for (StoredBoard::Fault &fault : WithLegend(boardModel, DefinitionSet(definitions)).FindFaults()) {
            // The path of a fault starts inside the board, so this makes it start at the
            // definition.
            fault.path.insert(fault.path.begin(), "boardModel");
            loader.ReportProblem(*this, fault.path, fault.text);
        }
    } catch (const Error &error) {
        loader.ReportProblem(*this, {}, error.what());
    }
}

void RuntimeColorInfo::Describe(TypeDescription<RuntimeColorInfo> type) {
    using Self = RuntimeColorInfo;
    type.Fields<&Self::enabled, &Self::baseColorRatio, &Self::dcwColorRatio, &Self::fractionalPrecision>();
}

void BoardDefinition::Describe(TypeDescription<BoardDefinition> type) {
    using Self = BoardDefinition;
    // The tables by name are left out, because Prepare rebuilds them from the lists.
    type.Base<NamedAsset>()
        .Fields<&Self::colorSet, &Self::defaultBoardDepthId, &Self::variablesDefinition, &Self::propertiesDefinition,
                &Self::blockDefinitions, &Self::modifierDefinitions, &Self::boardViewPrototype, &Self::mechanics,
                &Self::finalizeMechanicDefinition, &Self::finalizeVisualMechanicDefinition,
                &Self::spawnOverrideMechanicDefinition, &Self::spawnReplaceMechanicDefinition,
                &Self::postProcessMechanicDefinition, &Self::runtimeColorWeightMechanicDefinition,
                &Self::blockGoalHitCounter, &Self::commandHandlerDefinitions, &Self::inputDefinitions,
                &Self::tileBorderBuilder, &Self::tileMetaDataIds, &Self::blockDetectors>();
}
DESCRIBED_TYPE(BoardDefinition, "MatchGame.BoardDefinition")

void BoardStateDefinition::Describe(TypeDescription<BoardStateDefinition> type) {
    using Self = BoardStateDefinition;
    type.Base<NamedAsset>()
        .Fields<&Self::initialMoveCount, &Self::boardDefinition, &Self::boardModel, &Self::colorFactory,
                &Self::runtimeColorInfo, &Self::definitions, &Self::blockGoalSet>();
}
DESCRIBED_TYPE(BoardStateDefinition, "MatchGame.BoardStateDefinition")

}
