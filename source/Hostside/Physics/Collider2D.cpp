/*
 * Describes the collider types and answers what the physics world asks of them: which body carries
 * a collider, and which corners a box has. The world calls AddCorners() at each update and
 * compares the result with the shape it built before.
 */
#include "Hostside/Physics/Collider2D.h"

#include "Foundation/Describe.h"
#include "Hostside/Physics/Body2D.h"

namespace Hostside {

void Collider2D::Describe(TypeDescription<Collider2D> type) {
    type.Base<Component>()
        .Abstract()
        .Field<&Collider2D::isTrigger>("trigger")
        .Fields<&Collider2D::friction, &Collider2D::bounciness>();
}
DESCRIBED_TYPE(Collider2D, "Hostside.Collider2D")

void CircleCollider2D::Describe(TypeDescription<CircleCollider2D> type) {
    type.Base<Collider2D>().Fields<&CircleCollider2D::offset, &CircleCollider2D::radius>();
}
DESCRIBED_TYPE(CircleCollider2D, "Hostside.CircleCollider2D")

void BoxCollider2D::Describe(TypeDescription<BoxCollider2D> type) {
    type.Base<Collider2D>().Fields<&BoxCollider2D::offset, &BoxCollider2D::size>();
}
DESCRIBED_TYPE(BoxCollider2D, "Hostside.BoxCollider2D")

void PolygonCollider2D::Describe(TypeDescription<PolygonCollider2D> type) {
    type.Base<Collider2D>().Fields<&PolygonCollider2D::points>();
}
DESCRIBED_TYPE(PolygonCollider2D, "Hostside.PolygonCollider2D")

Body2D *Collider2D::Body() const { return GetComponentInParent<Body2D>(); }

// Goes counterclockwise from the lower left for a positive size. An offset of (1, 0) and a size of
// (2, 4) give (0, -2), (2, -2), (2, 2) and (0, 2).
void BoxCollider2D::AddCorners(std::vector<Vector2> &corners) const {
    for (const Vector2 &side : {Vector2(-1, -1), Vector2(1, -1), Vector2(1, 1), Vector2(-1, 1)})
        corners.push_back(offset + size / 2 * side);
}

}
