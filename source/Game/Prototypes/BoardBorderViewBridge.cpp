/*
 * Hands a tile's transform and a test for empty neighbours to the border builder, which gets the
 * same borderViews list on each call.
 */
#include "Game/Prototypes/BoardBorderViewBridge.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Events/Handlers.h"

namespace Tarrowby {

void BoardBorderViewBridge::Describe(TypeDescription<BoardBorderViewBridge> type) {
    using Self = BoardBorderViewBridge;
    type.Base<Component>()
        .Fields<&Self::boardSimulator, &Self::spawnerCellTrait, &Self::passThroughCellTrait, &Self::defaultDepth,
                &Self::tileBorderBuilder>()
        .Mark(PuzzleGame::Handlers<&Self::BuildBorderView>());
}
DESCRIBED_TYPE(BoardBorderViewBridge, "Tarrowby.BoardBorderViewBridge")

void BoardBorderViewBridge::BuildBorderView(const Vector2Int &gridKey,
                                            const Ref<PuzzleGame::Reference::TileView> &tileView) {
    tileBorderBuilder->BuildBorder(
        gridKey, tileView->GetTransform(), [this](const Vector2Int &neighbor) { return IsEmpty(neighbor); },
        borderViews);
}

bool BoardBorderViewBridge::IsEmpty(const Vector2Int &gridKey) const {
    // The layer comes from the trait's default value, not from a cell, so one asset sets it for
    // the whole board.
    const Vector3Int cell(gridKey, defaultDepth ? defaultDepth->DefaultValue() : 0);
    const PuzzleGame::TraitSet *traits = boardSimulator->CellTraits(cell);
    // A cell may have no traits; then its tile alone decides. A trait counts at exactly 1, so a
    // value of 2 does not make the cell empty.
    return !boardSimulator->TileExists(cell) ||
           (traits && (traits->GetValue(spawnerCellTrait) == 1 || traits->GetValue(passThroughCellTrait) == 1));
}

}
