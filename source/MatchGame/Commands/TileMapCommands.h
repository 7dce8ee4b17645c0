#pragma once

#include "MatchGame/Commands/Command.h"

namespace MatchGame {

// Tells a block that is drawn as part of a surface which of the cells around it belong to the same surface.
class UpdateTileMapView : public DebuggableCommand {
public:
    enum Neighbors : uint8_t {
        None = 0,
        TopLeft = 1,
        Top = 2,
        TopRight = 4,
        Right = 8,
        BottomRight = 16,
        Bottom = 32,
        BottomLeft = 64,
        Left = 128
    };

    // The block's key; 0 for no block.
    int32_t key = 0;
    // The kind of block whose pictures are shown.
    const BlockDefinition *blockDefinition = nullptr;
    Neighbors neighbors = None;
    // The newer of two commands for one block has the higher number.
    int32_t order = 0;

    UpdateTileMapView &Set(int32_t blockKey, const BlockDefinition *definition, Neighbors around, int32_t orderNumber,
                           uint32_t delay) {
        DebuggableCommand::Set(delay);
        key = blockKey;
        blockDefinition = definition;
        neighbors = around;
        order = orderNumber;
        return *this;
    }
};

}
