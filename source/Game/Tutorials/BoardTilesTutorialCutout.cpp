/*
 * Finds where tiles of the played board lie on the screen, paints those areas into the overlay's
 * pixels and decides which points let input through. Apply works the areas out anew before it
 * paints. AllowInput and the bounding box only read the stored result, so they follow a moved tile
 * no sooner than the next Apply.
 */
#include "Game/Tutorials/BoardTilesTutorialCutout.h"

#include "Game/Tutorials/TutorialLookups.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/UIExtensions.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void BoardTilesTutorialCutout::CalculateRects() {
    cutoutRects.clear();
    clickableRects.clear();
    const Camera *camera = Norvex::ICameraService::Main();
    // Both lists are already cleared, so without a board or a camera nothing is painted and no
    // point is let through.
    if (cutouts.empty() || !PlayedBoard() || !camera)
        return;
    for (const TileCutout &cutout : cutouts) {
        const MatchGame::TileView *tile = PlayedTile(cutout.gridKey);
        const Renderer *renderer = tile ? tile->GetComponentInChildren<Renderer>() : nullptr;
        if (!renderer)
            continue;
        const Rect own = Norvex::UIExtensions::GetScreenRect(renderer->Bounds(), *camera);
        const Vector4 &padding = cutout.padding;
        // Padding counts in sizes of the tile itself. A tile from 100 to 180 across, with x = 0.5
        // and z = 1, gets a hole from 60 to 260.
        cutoutRects.push_back(Rect::MinMax(own.Min() - own.Size() * Vector2(padding.x, padding.y),
                                           own.Max() + own.Size() * Vector2(padding.z, padding.w)));
        if (cutout.clickable)
            clickableRects.push_back(cutoutRects.back());
    }
    boundingBox = Norvex::BoxAround(cutoutRects);
}

void BoardTilesTutorialCutout::Apply(std::span<Color32> pixels, int32_t width, int32_t height, Color32 color) {
    CalculateRects();
    for (const Rect &rect : cutoutRects) {
        // Rounds outwards, so that partly covered pixels are painted too: 10.6 to 20.2 becomes 10
        // to 21.
        const RectInt area = RectInt::MinMax({int32_t(rect.x), int32_t(rect.y)}, Math::CeilToInt(rect.Max()));
        Norvex::FillPixels(pixels, width, height, area, color);
    }
}

bool BoardTilesTutorialCutout::AllowInput(const Vector2 &point) const {
    return std::ranges::any_of(clickableRects, [&](const Rect &rect) { return rect.Contains(point); });
}

void BoardTilesTutorialCutout::TileCutout::Describe(TypeDescription<TileCutout> type) {
    type.Fields<&TileCutout::gridKey, &TileCutout::padding, &TileCutout::clickable>();
}

}
