#pragma once

#include "Hostside/Drawing/Shader.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace Hostside {

class Material;

// A corner of a shape that is drawn.
struct Vertex {
    Vector3 position;
    // The position in the texture, from 0 to 1.
    Vector2 uv;
    Color32 color = Color::White;
    // A value for custom shaders. Sprites and images give the position within their rectangle, from 0 to 1.
    Vector2 detail;

    // Filled in by the batch: the page of the atlas, or -1 for a texture of its own, and whether it adds light.
    int16_t page = 0;
    int16_t isAdditive = 0;
};

// The texture and material with which triangles are painted. Everything may be left out: then they have the colour of
// their vertices.
struct Paint {
    Hostside::Texture *texture = nullptr;
    const Hostside::Material *material = nullptr;
    // Values that replace those of the material.
    const MaterialProperties *overrides = nullptr;
};

// The stencil buffer holds a count for each pixel: how many masks cover it.
struct Stencil {
    enum class Test : uint8_t { None, AtLeast, Below };
    // How a mask changes the count of each pixel that passes its test. The mask itself isn't shown.
    enum class Write : uint8_t { None, Add, Remove };

    Test test = Test::None;
    Write write = Write::None;
    uint8_t count = 1;
    // Texels with less alpha don't belong to the mask.
    float cutoff = 0.5f;

    bool operator==(const Stencil &) const = default;
};

// Collects what is drawn, in its order, in as few draw calls as possible. A new call begins with another clip or
// stencil, another texture outside the atlas, another material, or other values for a material. But materials with the
// default shader share a call, unless they use depth or BlendMode::Multiply.
//
// Positions are in the world for cameras, and in pixels of the screen for overlays. A batch also works without
// graphics.
class Batch {
public:
    struct Call {
        // Null if the atlas is the only texture.
        Hostside::Texture *texture = nullptr;
        // Null for the default shader.
        const Hostside::Material *material = nullptr;
        // The index in the list of overrides below; -1 for none.
        int overrides = -1;
        std::optional<RectInt> clip;
        Stencil stencil;
        bool clearsStencil = false;
        uint32_t firstIndex = 0;
        uint32_t indexCount = 0;
    };

    // Corners in fours, from the lower left clockwise.
    void DrawQuads(const Paint &paint, std::span<const Vertex> corners);
    // `numbers` holds three indices of the vertices for each triangle.
    void DrawTriangles(const Paint &paint, std::span<const Vertex> vertices, std::span<const int> numbers);
    // Draws glyphs and the like, which their owner keeps in the atlas: the texture coordinates are those of the page.
    // The default shader is used unless the material has another.
    void DrawFromAtlas(const Paint &paint, int page, std::span<const Vertex> corners);

    // --- Settings for all that is drawn afterwards ---

    // In pixels of the target, from its lower left corner.
    void SetClip(const std::optional<RectInt> &newClip) { clip = newClip; }
    const std::optional<RectInt> &Clip() const { return clip; }
    void SetStencil(const Hostside::Stencil &newStencil) { stencil = newStencil; }
    const Hostside::Stencil &Stencil() const { return stencil; }
    // Removes all masks. Call this before masks are written, since earlier drawing may have left some.
    void ClearStencil();
    // A number that changes whenever masks are written.
    int StencilChanges() const { return stencilChanges; }

    // How many pixels of the screen one unit of the positions covers in width.
    float PixelsPerUnit() const { return pixelsPerUnit; }

    // --- For the painter ---

    void Begin(float newPixelsPerUnit);
    const std::vector<Call> &Calls() const { return calls; }
    const std::vector<Vertex> &Vertices() const { return vertices; }
    const std::vector<uint32_t> &Indices() const { return indices; }
    // Returns the values that replace those of the call's material; null if there are none.
    const MaterialProperties *OverridesOf(const Call &call) const {
        return call.overrides < 0 ? nullptr : &overrides[size_t(call.overrides)];
    }

private:
    // A texture's area on a page of the atlas. The page is -1 if the texture isn't in the atlas.
    struct Place {
        int16_t page;
        Rect area;
    };
    Place Find(Hostside::Texture *texture, std::span<const Vertex> shape) const;
    // Begins a new call if the paint needs one.
    void Open(const Paint &paint, Hostside::Texture *ownTexture);
    // Returns the index of the first new vertex.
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
