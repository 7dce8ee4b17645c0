#pragma once

#include "Hostside/Drawing/Shader.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace Hostside {

class Material;

// A corner of what is drawn.
struct Vertex {
    Vector3 position;
    // In the texture, from 0 to 1.
    Vector2 uv;
    Color32 color = Color::White;
    // For shaders of one's own. Sprites and images give the place within their rectangle, from 0 to 1.
    Vector2 detail;

    // Filled in by the batch: the page of the atlas, or -1 for a texture of its own, and whether it adds light.
    int16_t page = 0;
    int16_t isAdditive = 0;
};

// What triangles are painted with. All of it may be left out: then they have the colour of their vertices.
struct Paint {
    Hostside::Texture *texture = nullptr;
    const Hostside::Material *material = nullptr;
    // Values that take the place of the material's.
    const MaterialProperties *overrides = nullptr;
};

// The stencil buffer holds a count for each pixel: how many masks cover it.
struct Stencil {
    enum class Test : uint8_t { None, AtLeast, Below };
    // Masks don't show themselves; they only change the count where their test holds.
    enum class Write : uint8_t { None, Add, Remove };

    Test test = Test::None;
    Write write = Write::None;
    uint8_t count = 1;
    // Texels with less alpha are no part of a mask.
    float cutoff = 0.5f;

    bool operator==(const Stencil &) const = default;
};

// Collects what is drawn, in its order, and joins it into as few draw calls as possible. Pictures from the atlas and
// plain shapes join, whatever their colours and whether they add light; a new call begins with another texture of its
// own, another material with a shader or values of its own, another clip or another stencil.
//
// Positions are in the space of the one who hands out the batch: the world for cameras, pixels of the screen for
// overlays. It works without graphics too, where nobody shows the result.
class Batch {
public:
    struct Call {
        // None for the atlas alone.
        Hostside::Texture *texture = nullptr;
        // None for the usual shader.
        const Hostside::Material *material = nullptr;
        // Of the overrides in the list below.
        int overrides = -1;
        std::optional<RectInt> clip;
        Stencil stencil;
        bool clearsStencil = false;
        uint32_t firstIndex = 0;
        uint32_t indexCount = 0;
    };

    // Corners in fours, from the lower left clockwise.
    void DrawQuads(const Paint &paint, std::span<const Vertex> corners);
    // Three vertex numbers for each triangle.
    void DrawTriangles(const Paint &paint, std::span<const Vertex> vertices, std::span<const int> numbers);
    // Glyphs and the like that their owner keeps in the atlas: the coordinates are those of the page. They take the
    // usual shader unless the material says otherwise.
    void DrawFromAtlas(const Paint &paint, int page, std::span<const Vertex> corners);

    // --- These hold for all that follows ---

    // In pixels of what is drawn on, from the lower left.
    void SetClip(const std::optional<RectInt> &newClip) { clip = newClip; }
    const std::optional<RectInt> &Clip() const { return clip; }
    void SetStencil(const Hostside::Stencil &newStencil) { stencil = newStencil; }
    const Hostside::Stencil &Stencil() const { return stencil; }
    // No mask covers anything any more. Whoever writes masks clears first: others have left theirs.
    void ClearStencil();
    // Another number than before whenever masks were written.
    int StencilChanges() const { return stencilChanges; }

    // How many pixels a unit of the positions is wide on the screen.
    float PixelsPerUnit() const { return pixelsPerUnit; }

    // --- For the painter ---

    void Begin(float newPixelsPerUnit);
    const std::vector<Call> &Calls() const { return calls; }
    const std::vector<Vertex> &Vertices() const { return vertices; }
    const std::vector<uint32_t> &Indices() const { return indices; }
    // None where only the material counts.
    const MaterialProperties *OverridesOf(const Call &call) const {
        return call.overrides < 0 ? nullptr : &overrides[size_t(call.overrides)];
    }

private:
    // A part of a page of the atlas; page -1 is the texture itself.
    struct Place {
        int16_t page;
        Rect area;
    };
    Place Find(Hostside::Texture *texture, std::span<const Vertex> shape) const;
    // Begins a new call if the paint needs one.
    void Open(const Paint &paint, Hostside::Texture *ownTexture);
    // Gives the number of the first one.
    uint32_t AddVertices(const Paint &paint, const Place &place, std::span<const Vertex> shape);
    void AddQuadIndices(uint32_t first, size_t cornerCount);

    std::vector<Call> calls;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<MaterialProperties> overrides;

    float pixelsPerUnit = 1;
    std::optional<RectInt> clip;
    Hostside::Stencil stencil;
    int stencilChanges = 0;
    bool clearsStencil = false;
};

}

using namespace Hostside;
