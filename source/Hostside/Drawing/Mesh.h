#pragma once

#include "Hostside/Drawing/Renderer.h"

#include <vector>

namespace Hostside {

class Sprite;

// A shape made of triangles, built at run time.
class Mesh final : public Object {
public:
    static Owned<Mesh> Create(std::string name = {});
    // The shape of the sprite around its pivot, with its part of the texture.
    static Owned<Mesh> Create(const Sprite &sprite);

    const std::vector<Vector3> &Vertices() const { return vertices; }
    void SetVertices(std::vector<Vector3> positions);
    // One entry for each vertex, or none at all.
    const std::vector<Vector2> &UVs() const { return uvs; }
    void SetUVs(std::vector<Vector2> coordinates) { uvs = std::move(coordinates); }
    const std::vector<Color> &Colors() const { return colors; }
    void SetColors(std::vector<Color> vertexColors) { colors = std::move(vertexColors); }
    const std::vector<Vector3> &Normals() const { return normals; }
    void SetNormals(std::vector<Vector3> directions) { normals = std::move(directions); }
    // Three vertex indices for each triangle. SetTriangles throws an OutOfRangeError if a vertex doesn't exist.
    const std::vector<int> &Triangles() const { return triangles; }
    void SetTriangles(std::vector<int> numbers);
    void Clear();

    const Foundation::Bounds &Bounds() const { return bounds; }

private:
    Mesh() = default;

    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<Color> colors;
    std::vector<Vector3> normals;
    std::vector<int> triangles;
    Foundation::Bounds bounds;
};

// Holds the mesh that the MeshRenderer on its object shows.
class MeshFilter final : public Component {
public:
    Hostside::Mesh *SharedMesh() const { return mesh.Get(); }
    void SetSharedMesh(Hostside::Mesh *newMesh) { mesh = newMesh; }

    static void Describe(TypeDescription<MeshFilter> type);

private:
    Ref<Hostside::Mesh> mesh;
};

// Shows the mesh of the MeshFilter on its object, with the picture "_MainTex" of its material.
class MeshRenderer : public Renderer {
public:
    Foundation::Bounds LocalBounds() const override;

    static void Describe(TypeDescription<MeshRenderer> type);

protected:
    virtual Mesh *ShownMesh() const;
    void Draw(Batch &batch, const Camera *camera) override;

private:
    std::vector<Vertex> corners;
};

// Shows a mesh that is set here, instead of that of a MeshFilter.
class SkinnedMeshRenderer final : public MeshRenderer {
public:
    Hostside::Mesh *SharedMesh() const { return mesh.Get(); }
    void SetSharedMesh(Hostside::Mesh *newMesh) { mesh = newMesh; }

    static void Describe(TypeDescription<SkinnedMeshRenderer> type);

protected:
    Mesh *ShownMesh() const override { return mesh.Get(); }

private:
    Ref<Hostside::Mesh> mesh;
};

}

using namespace Hostside;
