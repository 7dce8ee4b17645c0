#include "Hostside/Drawing/Atlas.h"

#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Drawing/Texture.h"

#include <algorithm>
#include <stdexcept>

namespace Hostside {

// The edge of a picture goes on so far into its cell, and cells lie on multiples of it: then no smaller copy of the
// page, down to a quarter, mixes neighbours.
static constexpr int margin = 4;

AtlasImage &AtlasImage::operator=(AtlasImage &&other) noexcept {
    std::swap(atlas, other.atlas);
    std::swap(page, other.page);
    std::swap(cell, other.cell);
    std::swap(area, other.area);
    return *this;
}

void AtlasImage::Leave() {
    if (const std::shared_ptr<Atlas> owner = std::exchange(atlas, {}).lock())
        owner->FreeCell(page, cell);
}

AtlasImage::~AtlasImage() {
    if (const std::shared_ptr<Atlas> owner = atlas.lock())
        owner->leftCells.emplace_back(page, cell);
}

Atlas *Atlas::Current() {
    const Graphics *graphics = Graphics::Current();
    return graphics ? graphics->atlas.get() : nullptr;
}

AtlasImage Atlas::Add(const Vector2Int &size, std::span<const Color32> pixels) {
    if (size.x < 1 || size.y < 1 || size.x > largestImage || size.y > largestImage)
        throw OutOfRangeError("Pictures in the atlas are 1 to " + std::to_string(largestImage) +
                              " pixels wide and high");
    if (pixels.size() != size_t(size.x) * size_t(size.y))
        throw ArgumentError("The pixels do not fit the size of the picture");

    const auto cellLength = [](int length) { return (length + 3 * margin - 1) / margin * margin; };
    AtlasImage image;
    const Vector2Int cellSize(cellLength(size.x), cellLength(size.y));
    bool isPlaced = TakeCell(cellSize, image);
    if (!isPlaced && pages.size() >= enoughPages) {
        Texture2D::LetUnseenLeaveAtlas();
        isPlaced = TakeCell(cellSize, image);
    }
    if (!isPlaced) {
        pages.push_back({{RectInt(0, 0, pageSize, pageSize)}});
        Graphics::Current()->EnsureAtlasPages(int(pages.size()));
        TakeCell(cellSize, image);
    }
    image.atlas = weak_from_this();
    const Vector2 corner(image.cell.Position() + Vector2Int(margin, margin));
    image.area = Rect(corner / pageSize, Vector2(size) / pageSize);
    Fill(image, size, pixels);
    return image;
}

bool Atlas::TakeCell(const Vector2Int &size, AtlasImage &image) {
    for (size_t page = 0; page < pages.size(); ++page) {
        std::vector<RectInt> &free = pages[page].free;
        const auto waste = [&](const RectInt &space) {
            const Vector2Int rest = space.Size() - size;
            return rest.x < 0 || rest.y < 0 ? pageSize : std::min(rest.x, rest.y);
        };
        const auto best = std::ranges::min_element(free, {}, waste);
        if (best == free.end() || waste(*best) == pageSize)
            continue;

        const RectInt space = *best;
        free.erase(best);
        // What is left of the space is cut so that the larger piece stays whole.
        const Vector2Int rest = space.Size() - size;
        const bool isCutUpright = rest.x > rest.y;
        const RectInt right(space.x + size.x, space.y, rest.x, isCutUpright ? space.height : size.y);
        const RectInt above(space.x, space.y + size.y, isCutUpright ? size.x : space.width, rest.y);
        for (const RectInt &piece : {right, above}) {
            if (piece.width > 0 && piece.height > 0)
                free.push_back(piece);
        }
        image.page = int(page);
        image.cell = RectInt(space.Position(), size);
        return true;
    }
    return false;
}

void Atlas::FreeLeftCells() {
    for (const auto &[page, cell] : std::exchange(leftCells, {}))
        FreeCell(page, cell);
}

void Atlas::FreeCell(int page, RectInt space) {
    std::vector<RectInt> &free = pages[size_t(page)].free;
    // Grows by neighbours that share a whole side.
    const auto join = [&](const RectInt &other) {
        const bool isBeside =
            other.y == space.y && other.height == space.height && (other.XMax() == space.x || space.XMax() == other.x);
        const bool isAbove =
            other.x == space.x && other.width == space.width && (other.YMax() == space.y || space.YMax() == other.y);
        if (isBeside || isAbove)
            space = RectInt::MinMax(Math::Min(space.Min(), other.Min()), Math::Max(space.Max(), other.Max()));
        return isBeside || isAbove;
    };
    while (std::erase_if(free, join) > 0) {
    }
    free.push_back(space);
}

void Atlas::Fill(const AtlasImage &image, const Vector2Int &size, std::span<const Color32> pixels) {
    const Vector2Int cell = image.cell.Size();
    std::vector<Color32> filled;
    filled.reserve(size_t(cell.x) * size_t(cell.y));
    for (int y = 0; y < cell.y; ++y) {
        const auto row = pixels.begin() + ptrdiff_t(std::clamp(y - margin, 0, size.y - 1)) * size.x;
        filled.insert(filled.end(), margin, row[0]);
        filled.insert(filled.end(), row, row + size.x);
        filled.insert(filled.end(), size_t(cell.x - margin - size.x), row[size.x - 1]);
    }
    Graphics::Current()->FillAtlas(image.page, image.cell, filled);
}

}
