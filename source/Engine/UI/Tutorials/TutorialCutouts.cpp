/*
 * Fills clipped rectangles in a picture stored row by row, and combines several holes into one
 * answer: whether a touch passes, or the box around them.
 */
#include "Engine/UI/Tutorials/TutorialCutouts.h"

#include <algorithm>

namespace Norvex {

void FillPixels(std::span<Color32> pixels, int32_t width, int32_t height, const RectInt &area, Color32 color) {
    // Counts only complete rows that the span holds: 100 pixels at width 30 give 3 rows. A width
    // of 0 gives none and avoids a division by zero.
    const int32_t rows = width > 0 ? std::min(height, int32_t(pixels.size() / size_t(width))) : 0;
    const Vector2Int min = Math::Max(area.Min(), {0, 0});
    const Vector2Int max = Math::Min(area.Max(), {width, rows});
    if (min.x >= max.x || min.y >= max.y)
        return;
    const auto row = [&](int32_t y) { return pixels.subspan(size_t(y * width + min.x), size_t(max.x - min.x)); };
    std::ranges::fill(row(min.y), color);
    for (int32_t y = min.y + 1; y < max.y; ++y)
        std::copy_n(row(min.y).data(), max.x - min.x, row(y).data());
}

// Null entries are skipped, and an empty list lets no touch through.
bool AnyAllowsInput(const std::vector<Ref<ITutorialCutout>> &cutouts, const Vector2 &point) {
    return std::ranges::any_of(cutouts,
                               [&](const Ref<ITutorialCutout> &cutout) { return cutout && cutout->AllowInput(point); });
}

Rect BoxAround(std::span<const Rect> rects) {
    // Starts from the first rectangle, as starting from zeros would stretch the box to the
    // screen's corner.
    Rect box = rects.empty() ? Rect() : rects.front();
    for (const Rect &rect : rects)
        box = Rect::MinMax(Math::Min(box.Min(), rect.Min()), Math::Max(box.Max(), rect.Max()));
    return box;
}

}
