/*
 * Places followers over leaders: rectangles over rectangles, rectangles over the screen area of
 * renderers, or a world object inside a rectangle. The first two keep lists of pairs, which Add
 * fills and the base class's late update hands to Constrain. The third has a single pair; it
 * measures its follower in Reset and reuses those numbers whenever the leader's corners move.
 * Missing objects are treated differently: RectTransformConstraint destroys the follower and drops
 * the pair, while RectTransformMeshConstraint skips the pair and keeps it.
 */
#include "Engine/UI/Layout/RectConstraints.h"

#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/UIExtensions.h"
#include "Foundation/Describe.h"

namespace Norvex {

static std::vector<Ref<Renderer>> RenderersBelow(const Transform &root, bool includeInactive) {
    const std::vector<Renderer *> found = root.GetComponentsInChildren<Renderer>(includeInactive);
    return {found.begin(), found.end()};
}

void RectTransformConstraint::Add(RectTransform *follower, RectTransform *leader) {
    if (!GetPairFromFollower(follower))
        pairs.push_back({follower, leader});
}

void RectTransformConstraint::Constrain() {
    // Runs backwards because removing a pair shifts the later ones down, and those have already
    // been handled.
    for (size_t i = pairs.size(); i-- > 0;) {
        if (pairs[i].follower && pairs[i].leader)
            UIExtensions::Constrain(*pairs[i].follower, *pairs[i].leader);
        else
            DestroyAndRemove(pairs[i]);
    }
}

const std::vector<Ref<Renderer>> &RectTransformMeshPair::Renderers() {
    // The result is kept, so renderers added below the leader later are missed until Reset.
    // Inactive ones are collected too, and are thus already listed when they become active. If
    // none is found, the next call searches again.
    if (renderers.empty() && leader)
        renderers = RenderersBelow(*leader, true);
    return renderers;
}

void RectTransformMeshConstraint::Add(RectTransform *follower, Transform *leader,
                                      std::vector<Ref<Renderer>> leaderRenderers) {
    // A null argument or a follower that already has a pair is ignored without notice, and its
    // renderers are dropped.
    if (follower && leader && !GetPairFromFollower(follower))
        pairs.push_back({follower, leader, std::move(leaderRenderers)});
}

void RectTransformMeshConstraint::Constrain() {
    const Camera *camera = cameraComponent ? cameraComponent.Get() : ICameraService::Main();
    if (!camera)
        return;
    for (Pair &pair : pairs) {
        if (!pair.follower || !pair.leader)
            continue;
        const Bounds bounds = UIExtensions::GetCompositeActiveBounds(pair.Renderers());
        UIExtensions::Constrain(*pair.follower, UIExtensions::GetScreenRect(bounds, *camera), *camera);
    }
}

void RectTransformMeshConstraint::Reset() {
    // This also clears lists that were passed to Add, after which all renderers below the leader
    // count.
    for (Pair &pair : pairs)
        pair.renderers.clear();
}

void MeshRectTransformConstraint::Reset() {
    if (!follower || !leader)
        return;
    priorWorldCorners = {};
    // The scale has to be 1 before measuring, because OnLateUpdate multiplies these measurements
    // by the new scale.
    follower->SetLocalScale(Vector3::One);
    const Bounds bounds = UIExtensions::GetCompositeActiveBounds(RenderersBelow(*follower, false));
    followerRect = Rect::MinMax(bounds.Min().XY(), bounds.Max().XY());
    followerPivotOffset = followerRect.Center() - follower->Position().XY();
}

void MeshRectTransformConstraint::OnLateUpdate() {
    if (!follower || !leader || followerRect.width <= 0 || followerRect.height <= 0)
        return;
    const std::array<Vector3, 4> worldCorners = leader->WorldCorners();
    const auto stays = [](const Vector3 &a, const Vector3 &b) { return (a - b).SqrMagnitude() < 1e-10f; };
    // Compares with the corners last used for placing, not with those of the previous frame, so a
    // slow drift still adds up until it counts as a move.
    if (std::ranges::equal(worldCorners, priorWorldCorners, stays))
        return;
    priorWorldCorners = worldCorners;
    const Rect room = Rect::MinMax(worldCorners[0].XY(), worldCorners[2].XY());
    const float scale = std::min(room.width / followerRect.width, room.height / followerRect.height);
    // The offset grows with the scale. If a 3 x 1 area has the offset (1, 1) and the room is 6 x 4
    // around (10, 5), the scale is min(2, 4) = 2 and the position (8, 3), which puts the area's
    // centre at (10, 5).
    follower->SetPosition(room.Center() - followerPivotOffset * scale);
    follower->SetLocalScale(Vector3::One * scale);
}

// --- Descriptions ---

void RectTransformPair::Describe(TypeDescription<RectTransformPair> type) {
    type.Fields<&RectTransformPair::follower, &RectTransformPair::leader>();
}
void RectTransformConstraint::Describe(TypeDescription<RectTransformConstraint> type) {
    type.Base<Component>().Fields<&RectTransformConstraint::pairs>();
}
void RectTransformMeshPair::Describe(TypeDescription<RectTransformMeshPair> type) {
    type.Fields<&RectTransformMeshPair::follower, &RectTransformMeshPair::leader, &RectTransformMeshPair::renderers>();
}
void RectTransformMeshConstraint::Describe(TypeDescription<RectTransformMeshConstraint> type) {
    type.Base<Component>().Fields<&RectTransformMeshConstraint::cameraComponent, &RectTransformMeshConstraint::pairs>();
}
void MeshRectTransformConstraint::Describe(TypeDescription<MeshRectTransformConstraint> type) {
    type.Base<Component>().Fields<&MeshRectTransformConstraint::follower, &MeshRectTransformConstraint::leader>();
}
DESCRIBED_TYPE(RectTransformConstraint, "Norvex.RectTransformConstraint")
DESCRIBED_TYPE(RectTransformMeshConstraint, "Norvex.RectTransformMeshConstraint")
DESCRIBED_TYPE(MeshRectTransformConstraint, "Norvex.MeshRectTransformConstraint")

}
