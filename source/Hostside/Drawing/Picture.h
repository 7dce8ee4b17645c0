#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Errors.h"
#include "Foundation/Geometry.h"

#include <future>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Hostside {

// A decoded picture file. A picture made of shapes can be drawn at any size.
class Picture {
public:
    static constexpr int largestSide = 8192;

    // Reads an SVG, PNG or JPEG file. Throws a FormatError for anything else, and for sides longer than largestSide.
    static std::shared_ptr<const Picture> Decode(ByteView file);
    virtual ~Picture() = default;

    const Vector2Int &Size() const { return size; }
    virtual bool IsMadeOfShapes() const = 0;
    // Returns the pixels row by row from the lower left, with colours multiplied by their alpha. Only pictures made of
    // shapes are drawn at the given size; others keep their own.
    virtual std::vector<Color32> Draw(const Vector2Int &pixels) const = 0;

    // The result of drawing on another thread. Only one drawing is made at a time, and TakeDrawing returns it once,
    // when it is done.
    struct Drawing {
        Vector2Int size;
        std::vector<Color32> pixels;
    };
    void BeginDrawing(const Vector2Int &pixels) const;
    bool IsDrawing() const { return drawing.valid(); }
    std::optional<Drawing> TakeDrawing() const;

protected:
    Vector2Int size;
    // The contents of an SVG file; empty for other pictures.
    std::string source;

private:
    mutable std::future<Drawing> drawing;
};

// Draws a picture file at this size, for threads that may take their time. The pixels stay in the cache folder for the
// next start.
Picture::Drawing DrawOnce(const std::string &file, const Vector2Int &size);
// Only makes sure that the pixels are in the cache folder.
void DrawAhead(const std::string &file, const Vector2Int &size);

// The pixels are given in rows from the lower left.
std::string EncodePng(const Vector2Int &size, const std::vector<Color32> &pixels);

// The picture at half its size: each pixel is the mean of four. A side of one pixel stays.
Picture::Drawing Halved(const Vector2Int &size, std::span<const Color32> pixels);

Color32 Premultiply(const Color32 &color);
Color32 Unpremultiply(const Color32 &color);

}

using namespace Hostside;
