#pragma once

#include "Engine/UI/Tutorials/TutorialCutouts.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Holes in a tutorial's overlay, over tiles of the board that is played. They lie where the tiles were when the overlay
// was last painted.
class BoardTilesTutorialCutout final : public Target, public Norvex::ITutorialCutout {
public:
    struct TileCutout {
        Vector2Int gridKey;
        // In tiles, how much further the hole reaches: left, down, right and up.
        Vector4 padding;
        // Whether taps reach the tile. If false, it is only lit.
        bool clickable = false;

        static void Describe(TypeDescription<TileCutout> type);
    };

    explicit BoardTilesTutorialCutout(std::vector<TileCutout> cutouts) : cutouts(std::move(cutouts)) {}

    void Apply(std::span<Color32> pixels, int32_t width, int32_t height, Color32 color) override;
    bool AllowInput(const Vector2 &point) const override;
    Rect GetBoundingBox() override { return boundingBox; }

private:
    void CalculateRects();

    const std::vector<TileCutout> cutouts;
    std::vector<Rect> cutoutRects;
    std::vector<Rect> clickableRects;
    Rect boundingBox;
};

}
