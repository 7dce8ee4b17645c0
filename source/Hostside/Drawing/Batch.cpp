/*
 * Turns shapes into one list of vertices and one of indices, cut into draw calls. The drawing
 * methods let Open choose or begin a call before they append indices, because the last call counts
 * the indices that follow it. Clip, stencil and a pending clear are state that Open reads, so they
 * have to be set before the shape is drawn. Begin empties the lists for the next picture.
 */
#include "Hostside/Drawing/Batch.h"

#include "Hostside/Drawing/Material.h"

#include <algorithm>

namespace Hostside {

static const PropertyName tintName("_Color");
static const PropertyName pictureName("_MainTex");

// The material, if it needs a draw call of its own; null if the default shader will do.
static const Material *Special(const Material *material) {
    if (!material)
        return nullptr;
    // Additive blending doesn't need a call of its own, since AddVertices marks it on each vertex.
    const bool isUsual = &material->Shader() == Shader::Usual().get() && material->Blend() != BlendMode::Multiply &&
                         !material->UsesDepth();
    return isUsual ? nullptr : material;
}

// Whether any override goes to the shader. An override of the colour doesn't: it is written into the vertices.
static bool HasOverrides(const Paint &paint, const Material *special) {
    // Without a special material, overrides don't split a call: colour and texture are read from
    // them by TintOf and TextureOf.
    return special && paint.overrides &&
           std::ranges::any_of(special->Shader().Defaults().Entries(),
                               [&](const auto &entry) { return paint.overrides->Find(entry.name); });
}

static Texture *TextureOf(const Paint &paint) {
    Texture *overriding = paint.overrides ? paint.overrides->GetTexture(pictureName) : nullptr;
    if (overriding || paint.texture)
        return overriding ? overriding : paint.texture;
    return paint.material ? paint.material->GetTexture(pictureName) : nullptr;
}

static Color TintOf(const Paint &paint) {
    const Color tint = paint.material ? paint.material->GetColor(tintName) : Color::White;
    return paint.overrides ? paint.overrides->GetColor(tintName, tint) : tint;
}

void Batch::Begin(float newPixelsPerUnit) {
    // stencilChanges isn't reset with the rest, so a number remembered from an earlier picture
    // doesn't match by accident.
    calls.clear();
    vertices.clear();
    indices.clear();
    overrides.clear();
    pixelsPerUnit = newPixelsPerUnit;
    clip.reset();
    stencil = {};
    clearsStencil = false;
}

void Batch::ClearStencil() {
    // The flag waits for the next call, which Open then begins even if nothing else differs.
    clearsStencil = true;
    ++stencilChanges;
}

void Batch::DrawQuads(const Paint &paint, std::span<const Vertex> corners) {
    if (corners.empty())
        return;
    Texture *texture = TextureOf(paint);
    const Place place = Find(texture, corners);
    Open(paint, place.page < 0 ? texture : nullptr);
    AddQuadIndices(AddVertices(paint, place, corners), corners.size());
}

void Batch::DrawFromAtlas(const Paint &paint, int page, std::span<const Vertex> corners) {
    if (corners.empty())
        return;
    Open(paint, nullptr);
    AddQuadIndices(AddVertices(paint, {int16_t(page), {0, 0, 1, 1}}, corners), corners.size());
}

void Batch::DrawTriangles(const Paint &paint, std::span<const Vertex> shape, std::span<const int> numbers) {
    if (numbers.empty())
        return;
    Texture *texture = TextureOf(paint);
    const Place place = Find(texture, shape);
    Open(paint, place.page < 0 ? texture : nullptr);
    const uint32_t first = AddVertices(paint, place, shape);
    // The numbers count from the shape's first vertex. With 8 vertices before it, 0, 1, 2 become
    // 8, 9, 10.
    for (const int number : numbers)
        indices.push_back(first + uint32_t(number));
    calls.back().indexCount += uint32_t(numbers.size());
}

// How many pixels on the screen each pixel of the texture covers. Measured along the first edge that crosses the
// texture.
static float ScaleOf(std::span<const Vertex> shape, const Vector2 &textureSize, float pixelsPerUnit) {
    // Tries two edges at most, since the first may have no length in the texture. An edge across
    // 100 texels that is 2 units long, at 100 pixels per unit, gives 200 / 100 = 2. Without a
    // usable edge the scale is 0.
    for (size_t i = 1; i < std::min<size_t>(shape.size(), 3); ++i) {
        const float texels = ((shape[i].uv - shape[i - 1].uv) * textureSize).Magnitude();
        if (texels > 0.5f)
            return Math::Distance(shape[i].position, shape[i - 1].position) * pixelsPerUnit / texels;
    }
    return 0;
}

Batch::Place Batch::Find(Texture *texture, std::span<const Vertex> shape) const {
    if (!texture) {
        const Atlas *atlas = Atlas::Current();
        // The area has no size, so AddVertices puts each corner on the centre of the white
        // picture, whatever its coordinates.
        return atlas ? Place{int16_t(atlas->White().Page()), {atlas->White().Area().Center(), {}}} : Place{};
    }
    if (const AtlasImage *image = texture->InAtlas(ScaleOf(shape, texture->Size(), pixelsPerUnit)))
        return {int16_t(image->Page()), image->Area()};
    return {-1, {0, 0, 1, 1}};
}

void Batch::Open(const Paint &paint, Texture *ownTexture) {
    const Material *material = Special(paint.material);
    const bool hasOverrides = HasOverrides(paint, material);
    if (!calls.empty() && !clearsStencil) {
        Call &last = calls.back();
        const bool hasSameValues = hasOverrides
                                       ? last.overrides >= 0 && overrides[size_t(last.overrides)] == *paint.overrides
                                       : last.overrides < 0;
        // A call has room for one texture beside the atlas. If it has used only the atlas so far,
        // it can still take one, as each vertex's page tells the two apart.
        const bool hasRoomForTexture = !ownTexture || !last.texture || last.texture == ownTexture;
        if (last.material == material && hasSameValues && hasRoomForTexture && last.clip == clip &&
            last.stencil == stencil) {
            if (ownTexture)
                last.texture = ownTexture;
            return;
        }
    }
    if (hasOverrides)
        overrides.push_back(*paint.overrides);
    // The exchange hands a pending clear to this call alone.
    calls.push_back({.texture = ownTexture,
                     .material = material,
                     .overrides = hasOverrides ? int(overrides.size()) - 1 : -1,
                     .clip = clip,
                     .stencil = stencil,
                     .clearsStencil = std::exchange(clearsStencil, false),
                     .firstIndex = uint32_t(indices.size())});
}

uint32_t Batch::AddVertices(const Paint &paint, const Place &place, std::span<const Vertex> shape) {
    const auto first = uint32_t(vertices.size());
    vertices.insert(vertices.end(), shape.begin(), shape.end());
    const std::span<Vertex> added = std::span(vertices).subspan(first);

    const bool isAdditive = paint.material && paint.material->Blend() == BlendMode::Additive;
    const Vector2 scale = paint.material ? paint.material->TextureScale() : Vector2::One;
    const Vector2 offset = paint.material ? paint.material->TextureOffset() : Vector2::Zero;
    for (Vertex &vertex : added) {
        // Scale and offset apply within the picture, before the result is mapped to its area: 0.5
        // in an area that starts at 0.25 and is 0.1 wide becomes 0.3.
        vertex.uv = place.area.Position() + (vertex.uv * scale + offset) * place.area.Size();
        vertex.page = place.page;
        vertex.isAdditive = isAdditive;
    }
    const Color tint = TintOf(paint);
    if (tint != Color::White) {
        for (Vertex &vertex : added)
            vertex.color = Color(vertex.color) * tint;
    }
    return first;
}

void Batch::AddQuadIndices(uint32_t first, size_t cornerCount) {
    // Four corners become two triangles that share a diagonal: corners 4 to 7 give 4, 5, 6 and 6,
    // 7, 4. The count has to be a multiple of four.
    for (uint32_t corner = first; corner < first + cornerCount; corner += 4)
        indices.insert(indices.end(), {corner, corner + 1, corner + 2, corner + 2, corner + 3, corner});
    calls.back().indexCount += uint32_t(cornerCount / 4 * 6);
}

}
