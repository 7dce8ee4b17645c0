#include "Hostside/Drawing/Atlas.h"

#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Drawing/Picture.h"
#include "Hostside/Drawing/Texture.h"

#include <algorithm>
#include <bitset>
#include <optional>
#include <stdexcept>

namespace Hostside {

// The width in pixels of the border around each picture, which repeats the picture's edge. Pictures lie on a grid of
// the same width. So neighbours don't mix in the page's mipmaps, down to a quarter of its size.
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

static int FreePixels(const auto &pages) {
    int count = 0;
    for (const auto &page : pages) {
        for (const RectInt &space : page.free)
            count += space.width * space.height;
    }
    return count;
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
    // Each round removes more pictures that nobody sees. So a further page is only added if the pictures on the screen
    // need it.
    for (int i = 0; i < 6 && !isPlaced && pages.size() >= enoughPages; ++i) {
        Texture2D::LetUnseenLeaveAtlas();
        isPlaced = TakeCell(cellSize, image);
    }
    // If there is room, but only in pieces that are too small, half the size will do until the picture is drawn again.
    if (!isPlaced && pages.size() >= enoughPages && std::min(size.x, size.y) > 1 &&
        FreePixels(pages) > pageSize * pageSize) {
        const Picture::Drawing half = Halved(size, pixels);
        return Add(half.size, half.pixels);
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

// Finds room that spans several free spaces, which were cut up as pictures came and went.
static std::optional<RectInt> FindAcross(const std::vector<RectInt> &free, const Vector2Int &size) {
    // Divides the page into squares as wide as the margin. A set bit stands for a free one.
    constexpr int squares = Atlas::pageSize / margin;
    std::vector<std::bitset<squares>> rows(squares);
    for (const RectInt &space : free) {
        const std::bitset<squares> all = ~std::bitset<squares>();
        const std::bitset<squares> covered = all >> size_t(squares - space.width / margin) << size_t(space.x / margin);
        for (int y = space.y / margin; y < space.YMax() / margin; ++y)
            rows[size_t(y)] |= covered;
    }
    // Clears all bits except where a free area of the wanted size has its lower left corner. A set bit stands for a
    // free length of 1 at first, then of 2, 4, 8 and so on, up to `length`.
    const auto inSteps = [](int length, const auto &narrow) {
        for (int reached = 1, step = 0; reached < length; reached += step) {
            step = std::min(reached, length - reached);
            narrow(size_t(step));
        }
    };
    for (std::bitset<squares> &row : rows)
        inSteps(size.x / margin, [&](size_t step) { row &= row >> step; });
    inSteps(size.y / margin, [&](size_t step) {
        for (size_t y = 0; y < squares; ++y)
            rows[y] &= y + step < squares ? rows[y + step] : std::bitset<squares>();
    });
    const auto row = std::ranges::find_if(rows, &std::bitset<squares>::any);
    if (row == rows.end())
        return std::nullopt;
    int x = 0;
    while (!(*row)[size_t(x)])
        ++x;
    return RectInt(x * margin, int(row - rows.begin()) * margin, size.x, size.y);
}

static void CutOut(const RectInt &cell, std::vector<RectInt> &free) {
    for (const RectInt &space : std::exchange(free, {})) {
        const Vector2Int min = Math::Max(space.Min(), cell.Min());
        const Vector2Int max = Math::Min(space.Max(), cell.Max());
        if (min.x >= max.x || min.y >= max.y) {
            free.push_back(space);
            continue;
        }
        for (const RectInt &rest :
             {RectInt::MinMax(space.Min(), {min.x, space.YMax()}), RectInt::MinMax({max.x, space.y}, space.Max()),
              RectInt::MinMax({min.x, space.y}, {max.x, min.y}),
              RectInt::MinMax({min.x, max.y}, {max.x, space.YMax()})}) {
            if (rest.width > 0 && rest.height > 0)
                free.push_back(rest);
        }
    }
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
        // Cuts the rest of the space into two pieces, so that the larger one is as large as possible.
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
    for (size_t page = 0; page < pages.size(); ++page) {
        if (const std::optional<RectInt> cell = FindAcross(pages[page].free, size)) {
            CutOut(*cell, pages[page].free);
            image.page = int(page);
            image.cell = *cell;
            return true;
        }
    }
    return false;
}

void Atlas::FreeLeftCells() {
    for (const auto &[page, cell] : std::exchange(leftCells, {}))
        FreeCell(page, cell);
}

void Atlas::FreeCell(int page, RectInt space) {
    std::vector<RectInt> &free = pages[size_t(page)].free;
    // Joins the space with a free one if they share a whole side.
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
