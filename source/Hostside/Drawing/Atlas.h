#pragma once

#include "Foundation/Geometry.h"

#include <memory>
#include <span>
#include <vector>

namespace Hostside {

class Atlas;

// A small picture in the atlas, for as long as this lives. What is drawn from the atlas takes part in one draw call, so
// pictures, icons and glyphs belong here.
class AtlasImage {
public:
    AtlasImage() = default;
    AtlasImage(AtlasImage &&other) noexcept = default;
    AtlasImage &operator=(AtlasImage &&other) noexcept;
    ~AtlasImage();

    // Frees the place at once, instead of after the frame: for what the frame doesn't show.
    void Leave();

    // False without graphics, and once the window that it was made for has gone.
    explicit operator bool() const { return !atlas.expired(); }

    int Page() const { return page; }
    // Where the picture is on its page: the texture coordinates of its lower left and upper right corner.
    const Rect &Area() const { return area; }

private:
    friend Atlas;

    std::weak_ptr<Atlas> atlas;
    int page = 0;
    RectInt cell;
    Rect area;
};

// Packs small pictures on pages that all belong to one texture.
class Atlas : public std::enable_shared_from_this<Atlas> {
public:
    static constexpr int pageSize = 2048;
    static constexpr int largestImage = 1024;
    // Before there are more, pictures make room that nobody has seen for a while.
    static constexpr int enoughPages = 3;

    // None where there are no graphics.
    static Atlas *Current();

    // Rows from the bottom, colours multiplied with their alpha. The picture's edges go on around it, so that
    // neighbours never shine through.
    AtlasImage Add(const Vector2Int &size, std::span<const Color32> pixels);
    // For shapes without a picture.
    const AtlasImage &White() const { return white; }

private:
    friend AtlasImage;
    friend class Graphics;

    struct Page {
        std::vector<RectInt> free;
    };

    bool TakeCell(const Vector2Int &size, AtlasImage &image);
    // What is being drawn may still show the cells of pictures that went meanwhile: they are free after the frame.
    void FreeLeftCells();
    void FreeCell(int page, RectInt cell);
    void Fill(const AtlasImage &image, const Vector2Int &size, std::span<const Color32> pixels);

    std::vector<Page> pages;
    std::vector<std::pair<int, RectInt>> leftCells;
    AtlasImage white;
};

}

using namespace Hostside;
