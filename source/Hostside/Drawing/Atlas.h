#pragma once

#include "Foundation/Geometry.h"

#include <memory>
#include <span>
#include <vector>

namespace Hostside {

class Atlas;

// A small picture, which stays in the atlas as long as this object lives. All that is drawn from the atlas can share
// one draw call, so pictures, icons and glyphs belong here.
class AtlasImage {
public:
    AtlasImage() = default;
    AtlasImage(AtlasImage &&other) noexcept = default;
    AtlasImage &operator=(AtlasImage &&other) noexcept;
    ~AtlasImage();

    // Frees the picture's place in the atlas at once, instead of after the frame: for pictures that the frame doesn't
    // show.
    void Leave();

    // False without graphics, and once the window that the picture was made for no longer exists.
    explicit operator bool() const { return !atlas.expired(); }

    int Page() const { return page; }
    // The picture's area on its page, in texture coordinates.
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
    // From this number of pages on, pictures that nobody has seen for a while are removed before a further page is
    // added.
    static constexpr int enoughPages = 3;

    // Null without graphics.
    static Atlas *Current();

    // The pixels are given in rows from the bottom, with colours multiplied by their alpha. The pixels at the picture's
    // edges are repeated around it, so that its neighbours in the atlas never shine through.
    AtlasImage Add(const Vector2Int &size, std::span<const Color32> pixels);
    // A white picture, for shapes without a picture.
    const AtlasImage &White() const { return white; }

private:
    friend AtlasImage;
    friend class Graphics;

    struct Page {
        std::vector<RectInt> free;
    };

    bool TakeCell(const Vector2Int &size, AtlasImage &image);
    // Frees the cells of pictures that no longer exist. Called after the frame, since what is being drawn may still
    // show them.
    void FreeLeftCells();
    void FreeCell(int page, RectInt cell);
    void Fill(const AtlasImage &image, const Vector2Int &size, std::span<const Color32> pixels);

    std::vector<Page> pages;
    std::vector<std::pair<int, RectInt>> leftCells;
    AtlasImage white;
};

}

using namespace Hostside;
