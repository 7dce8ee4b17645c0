#pragma once

#include "Game/Map/Routes/EasySplinePath2D.h"

namespace Tarrowby {

// A bird, boat or balloon that goes round and round the route of its parent. It moves in the parent's own space, and
// so stays on its way however the island is zoomed.
class RouteTraveller final : public Component {
public:
    static void Describe(TypeDescription<RouteTraveller> type);

protected:
    void OnStart() override;

private:
    void OnUpdate() override;
    Vector2 PointAt(float along) const;
    // Puts the traveller at `distance` on the route, and turns its picture towards the way ahead. `turn` is the most
    // that it may turn now: 0.5 is half-way from left to right, 1 all the way.
    void Go(float turn);

    // Units a second.
    float speed = 1;
    // Where on the lap the traveller sets out, from 0 to 1.
    float start = 0;
    // The picture, which looks to the right, is turned round where the way leads to the left.
    bool facesItsWay = true;

    Ref<Pallisk::EditorTools::EasySplinePath2D> route;
    float lap = 0;
    float distance = 0;
    Vector3 scale;
    // From -1 for left to 1 for right.
    float facing = 1;
};

}
