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
    // Rows from the bottom, colours multiplied with their alpha.
    GraphicsTexture(const Vector2Int &size, std::span<const Color32> pixels, FilterMode filter, WrapMode wrap);
    // A smooth one with so many levels of detail, whose pixels come later, a part of a level at a time.
    GraphicsTexture(const Vector2Int &size, int levels);
    ~GraphicsTexture();

    void Fill(int level, const RectInt &area, const Color32 *pixels);

    bool IsLost() const { return graphics.expired(); }
    uint32_t Number() const { return number; }
    // What the pixels of all that exist take up, and of the atlas.
    static int64_t TotalBytes() { return totalBytes; }

private:
    friend class Graphics;

    static inline int64_t totalBytes = 0;

    std::weak_ptr<class Graphics> graphics;
    const int64_t bytes;
    uint32_t number = 0;
};

// What can be drawn into: a texture with depth and stencil.
class RenderTarget {
public:
    RenderTarget(const Vector2Int &size, int samples, FilterMode filter, WrapMode wrap);
    ~RenderTarget();

    const GraphicsTexture &Texture() const { return texture; }
    const Vector2Int &Size() const { return size; }

    void Bind() const;
    // Brings what was drawn with several samples into the texture.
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

// Everything that reaches the graphics card goes through here. It belongs to the window; there is none without one.
class Graphics : public std::enable_shared_from_this<Graphics> {
public:
    static Graphics *Current();
    // Over the OpenGL context that the window has just made.
    static std::shared_ptr<Graphics> Start();
    ~Graphics();

    // The frame is drawn into a target of its own, so that it can be read and is the same without a screen.
    const RenderTarget &ScreenTarget();
    // None for the screen.
    const RenderTarget &TargetOf(RenderTexture *texture);
    // Places on the screen are counted as everywhere, whatever part of the window it is.
    void Begin(const RenderTarget &target, const RectInt &viewport, const std::optional<Color> &background);
    // What comes before the first index that is seen lies behind something else.
    void Show(const Batch &batch, const Matrix4x4 &view, uint32_t firstSeen = 0);
    void End(const RenderTarget &target);
    // Once all is shown that was collected.
    void EndFrame();
    // Whether a part of a page of the atlas lets nothing shine through.
    bool IsOpaque(int page, const Rect &area) const;

    // Copies the frame to the window.
    void Present(const Vector2Int &windowSize);
    // Row by row from the lower left; colours multiplied with their alpha.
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
    // Its cells without any transparency, with their pages.
    std::vector<std::pair<int, RectInt>> opaqueCells;
    // The last frame in which the last page had a picture.
    int lastPageUse = 0;
    uint32_t vertexArray = 0;
    uint32_t vertexBuffer = 0;
    uint32_t indexBuffer = 0;
    // By the shaders' numbers.
    std::unordered_map<int, Program> programs;
    std::unique_ptr<RenderTarget> screen;
    // Where the screen begins in what is being drawn into.
    Vector2Int origin;
};

}

using namespace Hostside;
