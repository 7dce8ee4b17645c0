/*
 * Builds a flat strip mesh along the route on the same object and hands it to that object's mesh
 * filter. UpdateMesh samples the path afresh with its own spacing instead of using the route's
 * stored samples, and CreateMesh turns them into vertices and triangles. The component keeps
 * ownership of the mesh; the filter gets only a pointer.
 */
#include "Game/Map/Routes/EasyRoad.h"

#include "Foundation/Describe.h"
#include "Game/Map/Routes/EasySplinePath2D.h"

namespace Pallisk::EditorTools {

void EasyRoad::OnUpdate() {
    if (liveUpdate)
        UpdateMesh();
}

void EasyRoad::UpdateMesh() {
    const EasySplinePath2D *route = GetComponent<EasySplinePath2D>();
    if (!route)
        return;
    const std::vector<Vector2> samples = route->path.GetEquidistancePoints(segmentLenght, 1);
    mesh = CreateMesh(samples, route->path.closed, trackWidth);
    GetOrAddComponent<MeshFilter>()->SetSharedMesh(mesh.get());
    // The number of repeats is rounded to a whole one: 100 samples with spacing 1 and tiling 1
    // give 5.
    if (Material *material = GetOrAddComponent<MeshRenderer>()->SharedMaterial())
        material->SetTextureScale({1, float(Math::RoundToInt(segmentLenght * tiling * float(samples.size()) * 0.05f))});
}

Owned<Mesh> EasyRoad::CreateMesh(std::span<const Vector2> samples, bool closed, float width) {
    const int count = int(samples.size());
    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<int> triangles;
    for (int i = 0; i < count; ++i) {
        const bool goesOn = closed || i < count - 1;
        // At either end of an open strip the point stands in for its missing neighbour, so the
        // direction comes from one side only.
        const int next = goesOn ? (i + 1) % count : i, previous = closed || i > 0 ? (i + count - 1) % count : i;
        const Vector2 forward = (samples[next] - samples[previous]).Normalized();
        const Vector2 left = Vector2(-forward.y, forward.x) * width * 0.5f;
        // Five samples give 0, 0.5, 1, 0.5, 0.
        const float along = 1 - std::abs(2 * float(i) / float(std::max(count - 1, 1)) - 1);
        vertices.insert(vertices.end(), {samples[i] + left, samples[i] - left});
        uvs.insert(uvs.end(), {{0, along}, {1, along}});
        // Sample i owns vertices 2i (left) and 2i + 1 (right). With four closed samples, the last
        // quad joins 6 and 7 to 0 and 1.
        if (goesOn)
            triangles.insert(triangles.end(), {2 * i, 2 * next, 2 * i + 1, 2 * i + 1, 2 * next, 2 * next + 1});
    }
    Owned<Mesh> strip = Mesh::Create("Road");
    strip->SetVertices(std::move(vertices));
    strip->SetUVs(std::move(uvs));
    strip->SetTriangles(std::move(triangles));
    return strip;
}

void EasyRoad::Describe(TypeDescription<EasyRoad> type) {
    type.Base<Component>()
        .Fields<&EasyRoad::trackWidth, &EasyRoad::segmentLenght, &EasyRoad::tiling, &EasyRoad::liveUpdate>()
        .Methods<&EasyRoad::UpdateMesh>();
}

DESCRIBED_TYPE(EasyRoad, "Pallisk.EditorTools.EasyRoad")

}
