#pragma once

#include "Hostside/Drawing/Texture.h"

#include <memory>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

namespace Hostside {

class Batch;
class Camera;
class Material;
class MaterialProperties;
class Shader;

// A texture on the graphics card. It ends with its owner or with the window, whichever is first.
class GraphicsTexture {
public:
    // The pixels are given in rows from the bottom, with colours multiplied by their alpha.
    GraphicsTexture(const Vector2Int &size, std::span<const Color32> pixels, FilterMode filter, WrapMode wrap);
    // A smooth texture with this many levels of detail. Its pixels come later, a part of a level at a time.
    GraphicsTexture(const Vector2Int &size, int levels);
    ~GraphicsTexture();

    void Fill(int level, const RectInt &area, const Color32 *pixels);

    bool IsLost() const { return graphics.expired(); }
    uint32_t Number() const { return number; }
    // The bytes that the pixels of all existing textures take up, the atlas included.
    static int64_t TotalBytes() { return totalBytes; }

private:
    friend class Graphics;

    static inline int64_t totalBytes = 0;

    std::weak_ptr<class Graphics> graphics;
    const int64_t bytes;
    uint32_t number = 0;
};

// A texture with depth and stencil that can be drawn into.
class RenderTarget {
public:
    RenderTarget(const Vector2Int &size, int samples, FilterMode filter, WrapMode wrap);
    ~RenderTarget();

    const GraphicsTexture &Texture() const { return texture; }
    const Vector2Int &Size() const { return size; }

    void Bind() const;
    // Copies the drawing, which has several samples for each pixel, into the texture.
    void Resolve() const;
    void BindForReading() const;

private:
    const Vector2Int size;
    GraphicsTexture texture;
    uint32_t framebuffer = 0;
    uint32_t depthAndStencil = 0;
    uint32_t sampledFramebuffer = 0;
    uint32_t sampledColor = 0;
};

// All access to the graphics card. This object belongs to the window; a program without a window has none.
class Graphics : public std::enable_shared_from_this<Graphics> {
public:
    static Graphics *Current();
    // Uses the OpenGL context that the window has just made.
    static std::shared_ptr<Graphics> Start();
    ~Graphics();

    // The target of the frame, which is separate from the window, so that it can be read and is the same without a
    // display.
    const RenderTarget &ScreenTarget();
    // The target that belongs to the texture; for null, that of the screen.
    const RenderTarget &TargetOf(RenderTexture *texture);
    // Prepares the viewport for drawing, and fills it with the background, if any. On the screen's target, the viewport
    // counts from the lower left corner of the screen, which may be only a part of the window.
    void Begin(const RenderTarget &target, const RectInt &viewport, const std::optional<Color> &background);
    // Draws the batch. Shapes before `firstSeen`, a place in its Indices(), needn't be drawn: later ones hide them.
    void Show(const Batch &batch, const Matrix4x4 &view, uint32_t firstSeen = 0);
    void End(const RenderTarget &target);
    // Called after everything of the frame is drawn. Frees what the atlas no longer needs.
    void EndFrame();
    // Whether a part of an atlas page is opaque.
    bool IsOpaque(int page, const Rect &area) const;

    // Copies the frame to the window.
    void Present(const Vector2Int &windowSize);
    // The pixels in rows from the lower left, with colours multiplied by their alpha.
    std::vector<Color32> Read(const RenderTarget &target, const RectInt &area);

private:
    friend Atlas;
    friend GraphicsTexture;

    struct Program {
        uint32_t number = 0;
        int view = -1;
        int cutoff = -1;
    };

    Graphics();
    void PrepareVertices();
    void EnsureAtlasPages(int count);
    void GiveBackAtlasPages();
    void SetAtlasPages(int count);
    void FillAtlas(int page, const RectInt &cell, std::span<const Color32> pixels);
    const Program &ProgramOf(const Shader &shader);
    void SetProperties(const Program &program, const Shader &shader, const Material *material,
                       const MaterialProperties *overrides);

    std::shared_ptr<Atlas> atlas = std::make_shared<Atlas>();
    uint32_t atlasTexture = 0;
    int atlasPages = 0;
    // The fully opaque cells of the atlas, each with the index of its page.
    std::vector<std::pair<int, RectInt>> opaqueCells;
    // The last frame in which the atlas's final page had a picture.
    int lastPageUse = 0;
    uint32_t vertexArray = 0;
    uint32_t vertexBuffer = 0;
    uint32_t indexBuffer = 0;
    // The key is the shader's number.
    std::unordered_map<int, Program> programs;
    std::unique_ptr<RenderTarget> screen;
    // The position of the screen's lower left corner in the current target.
    Vector2Int origin;
};

}

using namespace Hostside;
