#pragma once

#include "Hostside/Drawing/Mesh.h"

#include <span>

namespace Pallisk::EditorTools {

// Shows the route on its object as a strip, with the mesh filter and the mesh renderer on the same object.
class EasyRoad final : public Component {
public:
    float trackWidth = 3;
    // The distance between the strip's points along the route, from 0.05 to 1.5.
    float segmentLenght = 1;
    // How densely the picture repeats along the strip.
    float tiling = 1;
    // Whether the strip follows the route in every frame.
    bool liveUpdate = false;

    void UpdateMesh();
    // Creates a strip whose second half mirrors the picture of the first half, so that a closed strip has no seam.
    static Owned<Mesh> CreateMesh(std::span<const Vector2> samples, bool closed, float width);

    static void Describe(TypeDescription<EasyRoad> type);

private:
    void OnUpdate() override;

    Owned<Mesh> mesh;
};

}
