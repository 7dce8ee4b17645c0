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
    // Neither holes nor cells above the spawners are inside, nor those that blocks only pass through.
    bool IsEmpty(const Vector2Int &gridKey) const;

    Ref<PuzzleGame::BoardSimulator> boardSimulator;
    Ref<PuzzleGame::Trait> spawnerCellTrait, passThroughCellTrait;
    // Its default value is the layer that counts.
    Ref<PuzzleGame::Trait> defaultDepth;
    Ref<MatchGame::TileBorderBuilder> tileBorderBuilder;
    std::vector<Ref<MatchGame::BorderView>> borderViews;
};

}
