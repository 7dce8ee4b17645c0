/*
 * Holds triangle shapes and turns them into vertices for a batch. A Mesh keeps its triangle
 * numbers valid for its vertices, so drawing can pass them on unchecked. MeshRenderer asks
 * ShownMesh for the mesh each time it needs it: the base class takes that of the MeshFilter beside
 * it, and SkinnedMeshRenderer overrides this with its own.
 */
#include "Hostside/Drawing/Mesh.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>
#include <array>

namespace Hostside {

Owned<Mesh> Mesh::Create(std::string name) {
    Owned<Mesh> mesh(new Mesh());
    mesh->SetName(std::move(name));
    return mesh;
}

Owned<Mesh> Mesh::Create(const Sprite &sprite) {
    // Goes round from the lower left by way of the lower right. Positions and texture coordinates
    // use the same order, so that their entries match.
    const auto corners = [](const Rect &area) {
        return std::array{Vector2(area.x, area.y), Vector2(area.XMax(), area.y), Vector2(area.XMax(), area.YMax()),
                          Vector2(area.x, area.YMax())};
    };
    std::vector<Vector3> positions;
    for (const Vector2 &corner : corners(sprite.Area()))
        positions.push_back({corner.x, corner.y, 0});
    const std::array uvs = corners(sprite.TextureArea());

    Owned<Mesh> mesh = Create(sprite.Name());
    mesh->SetVertices(std::move(positions));
    mesh->SetUVs({uvs.begin(), uvs.end()});
    // Two triangles that share the diagonal from corner 0 to corner 2. The vertices must be set
    // before this, since SetVertices drops all triangles and SetTriangles checks against the
    // vertices.
    mesh->SetTriangles({0, 1, 2, 0, 2, 3});
    return mesh;
}

void Mesh::SetVertices(std::vector<Vector3> positions) {
    vertices = std::move(positions);
    // The old triangles might name vertices that are gone. Texture coordinates, colours and
    // normals stay as they are.
    triangles.clear();
    bounds = {vertices.empty() ? Vector3() : vertices.front(), {}};
    for (const Vector3 &vertex : vertices)
        bounds.Encapsulate(vertex);
}

void Mesh::SetTriangles(std::vector<int> numbers) {
    const auto isVertex = [&](int number) { return number >= 0 && size_t(number) < vertices.size(); };
    // Checks everything before the assignment, so a failed call leaves the old triangles in place.
    // An empty list is accepted.
    if (numbers.size() % 3 != 0 || !std::ranges::all_of(numbers, isVertex))
        throw OutOfRangeError("Triangles take three numbers each, of vertices that are there");
    triangles = std::move(numbers);
}

void Mesh::Clear() {
    // This empties the triangles and resets the bounds as well.
    SetVertices({});
    uvs.clear();
    colors.clear();
    normals.clear();
}

void MeshFilter::Describe(TypeDescription<MeshFilter> type) { type.Base<Component>().State<&MeshFilter::mesh>("mesh"); }
DESCRIBED_TYPE(MeshFilter, "Hostside.MeshFilter")

void MeshRenderer::Describe(TypeDescription<MeshRenderer> type) { type.Base<Renderer>(); }
DESCRIBED_TYPE(MeshRenderer, "Hostside.MeshRenderer")

void SkinnedMeshRenderer::Describe(TypeDescription<SkinnedMeshRenderer> type) {
    type.Base<MeshRenderer>().State<&SkinnedMeshRenderer::mesh>("mesh");
}
DESCRIBED_TYPE(SkinnedMeshRenderer, "Hostside.SkinnedMeshRenderer")

Mesh *MeshRenderer::ShownMesh() const {
    const MeshFilter *filter = GetComponent<MeshFilter>();
    return filter ? filter->SharedMesh() : nullptr;
}

Bounds MeshRenderer::LocalBounds() const {
    const Mesh *mesh = ShownMesh();
    return mesh ? mesh->Bounds() : Foundation::Bounds();
}

void MeshRenderer::Draw(Batch &batch, const Camera *) {
    const Mesh *mesh = ShownMesh();
    if (!mesh || mesh->Triangles().empty())
        return;
    const size_t count = mesh->Vertices().size();
    // A list whose length doesn't match the vertices counts as missing. The mesh is then drawn
    // with zero coordinates or in white, and nothing is read past the end of the list.
    const bool hasUVs = mesh->UVs().size() == count;
    const bool hasColors = mesh->Colors().size() == count;
    const Matrix4x4 &world = GetTransform()->LocalToWorld();
    corners.resize(count);
    for (size_t i = 0; i < count; ++i) {
        const Vector2 uv = hasUVs ? mesh->UVs()[i] : Vector2();
        corners[i] = {world.MultiplyPoint(mesh->Vertices()[i]), uv, hasColors ? mesh->Colors()[i] : Color::White, uv};
    }
    // Corner i was made from vertex i, so the mesh's triangle numbers serve as indices here
    // unchanged.
    batch.DrawTriangles(PaintWith(nullptr), corners, mesh->Triangles());
}

}
