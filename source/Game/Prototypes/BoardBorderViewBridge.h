#pragma once

#include "MatchGame/Presentation/Views/TileViews.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace Tarrowby {

// Builds the rim around a board, tile by tile.
class BoardBorderViewBridge final : public Component {
public:
    void BuildBorderView(const Vector2Int &gridKey, const Ref<PuzzleGame::Reference::TileView> &tileView);

    static void Describe(TypeDescription<BoardBorderViewBridge> type);

private:
    // Whether a cell lies outside the rim: holes, cells above the spawners, and cells that blocks only pass through.
    bool IsEmpty(const Vector2Int &gridKey) const;

    Ref<PuzzleGame::BoardSimulator> boardSimulator;
    Ref<PuzzleGame::Trait> spawnerCellTrait, passThroughCellTrait;
    // The trait whose default value is the layer that the rim surrounds. Null for layer 0.
    Ref<PuzzleGame::Trait> defaultDepth;
    Ref<MatchGame::TileBorderBuilder> tileBorderBuilder;
    std::vector<Ref<MatchGame::BorderView>> borderViews;
};

}
