#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Object.h"
#include "Hostside/Drawing/Atlas.h"

#include <string>
#include <vector>

namespace Hostside {

class GraphicsTexture;
class Picture;

enum class FilterMode { Point, Bilinear };
enum class WrapMode { Clamp, Repeat };

// Something with pixels that can be drawn. Points in it are pixels from the lower left, texture coordinates go from 0
// to 1. Textures can be made, written and read without graphics; they reach the card when they are first drawn.
class Texture : public Object {
public:
    ~Texture() override;

    int Width() const { return size.x; }
    int Height() const { return size.y; }
    const Vector2Int &Size() const { return size; }

    FilterMode Filter() const { return filter; }
    void SetFilter(FilterMode mode);
    WrapMode Wrap() const { return wrap; }
    void SetWrap(WrapMode mode);

    static void Describe(TypeDescription<Texture> type);

protected:
    friend class Batch;
    friend class Graphics;

    explicit Texture(const Vector2Int &size) : size(size) {}

    // The texture's picture in the atlas; null if it can't be there. `scale` is the size of the texture's pixels on the
    // screen: pictures made of shapes are drawn again when they get larger.
    virtual const AtlasImage *InAtlas(float scale) { return nullptr; }
    // The texture outside the atlas, as shaders need it for anything but the main picture.
    virtual const GraphicsTexture *OnItsOwn() = 0;
    virtual void OnSamplingChanged() {}

    Vector2Int size;
    FilterMode filter = FilterMode::Bilinear;
    WrapMode wrap = WrapMode::Clamp;
};

class RenderTexture;

// A texture whose pixels the program can read and write. Pictures of the content are such textures too.
class Texture2D final : public Texture {
public:
    // Makes a transparent texture.
    static Owned<Texture2D> Create(int width, int height, std::string name = {});
    // Reads an SVG, PNG or JPEG file. Throws a FormatError if it is none of them, or larger than 8192 pixels.
    static Owned<Texture2D> Decode(ByteView file, std::string name = {});
    // A copy of what the last frame shows; transparent without graphics.
    static Owned<Texture2D> OfScreen();
    ~Texture2D() override;

    // Outside the texture, returns the nearest pixel at its edge.
    Color GetPixel(int x, int y) const;
    // Pixels outside the texture are ignored. Changes become visible once Apply has been called.
    void SetPixel(int x, int y, const Color &color);
    // In rows from the lower left.
    const std::vector<Color32> &Pixels() const;
    void SetPixels(std::vector<Color32> newPixels);
    void Apply();
    // All pixels become transparent.
    void Resize(int width, int height);

    // Copies from a render texture, or from the screen if `source` is null, as far as both reach. Without graphics
    // nothing happens.
    void ReadPixels(const RenderTexture *source, const RectInt &area, const Vector2Int &destination = {});

    // Takes over the size and content of a picture file. After a FormatError the texture is as it was.
    void LoadImage(ByteView file);
    std::string EncodeToPng() const;

    // Removes pictures from the atlas that nobody has seen for half a minute. They are drawn again when they are shown.
    static void LetUnseenLeaveAtlas();

private:
    explicit Texture2D(const Vector2Int &size);

    const AtlasImage *InAtlas(float scale) override;
    const GraphicsTexture *OnItsOwn() override;
    void OnSamplingChanged() override;

    std::vector<Color32> Premultiplied() const;

    // The picture file that the texture was made from. Its pixels are drawn when they are needed.
    std::shared_ptr<const Picture> picture;
    mutable std::vector<Color32> pixels;

    AtlasImage image;
    // The number of pixels in the atlas for each pixel of the texture.
    float imageScale = 0;
    int lastSeen = 0;
    std::unique_ptr<GraphicsTexture> ownTexture;
};

// A texture that cameras draw into.
class RenderTexture final : public Texture {
public:
    // `samples` is the number of samples for each pixel. Several of them make the edges of shapes smooth.
    static Owned<RenderTexture> Create(int width, int height, std::string name = {}, int samples = 1);
    ~RenderTexture() override;

    // Frees the memory on the graphics card. The next drawing allocates it again.
    void Release();

private:
    friend class Graphics;

    RenderTexture(const Vector2Int &size, int samples);

    const GraphicsTexture *OnItsOwn() override;
    void OnSamplingChanged() override;

    const int samples;
    std::unique_ptr<class RenderTarget> target;
};

}

using namespace Hostside;
