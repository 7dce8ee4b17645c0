#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Renderer.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>

// Components that keep one object, the follower, over another, the leader. They run in the late update, after the
// leaders' animations.
namespace Norvex {

// Each frame, moves and resizes followers so that they cover their leaders. A follower has only one leader.
template <typename PairType>
class PairConstraint : public Component {
public:
    using Pair = PairType;

    // Returns the first pair with this leader, or null. The pointer is valid until pairs are added or removed.
    Pair *GetPairFromLeader(const Transform *leader) {
        return Find([&](const Pair &pair) { return leader && pair.leader.Get() == leader; });
    }
    Pair *GetPairFromFollower(const Transform *follower) {
        return Find([&](const Pair &pair) { return follower && pair.follower.Get() == follower; });
    }
    void Remove(const Pair &pair) { pairs.erase(pairs.begin() + (&pair - pairs.data())); }
    // Removes the pair, and destroys the scene object of the follower.
    void DestroyAndRemove(const Transform *leader) {
        if (const Pair *pair = GetPairFromLeader(leader))
            DestroyAndRemove(*pair);
    }
    void DestroyAndRemoveAll() {
        while (!pairs.empty())
            DestroyAndRemove(pairs.back());
    }
    virtual void Constrain() = 0;

protected:
    void DestroyAndRemove(const Pair &pair) {
        if (pair.follower)
            Destroy(pair.follower->Host());
        Remove(pair);
    }

    std::vector<Pair> pairs;

private:
    void OnLateUpdate() override { Constrain(); }
    template <typename F>
    Pair *Find(const F &fits) {
        const auto found = std::ranges::find_if(pairs, fits);
        return found == pairs.end() ? nullptr : &*found;
    }
};

struct RectTransformPair {
    Ref<RectTransform> follower;
    Ref<RectTransform> leader;

    static void Describe(TypeDescription<RectTransformPair> type);
};

// Keeps rectangles, the followers, over other ones, their leaders. A follower is destroyed when its leader is gone.
class RectTransformConstraint final : public PairConstraint<RectTransformPair> {
public:
    void Add(RectTransform *follower, RectTransform *leader);
    void Constrain() override;

    static void Describe(TypeDescription<RectTransformConstraint> type);
};

struct RectTransformMeshPair {
    Ref<RectTransform> follower;
    Ref<Transform> leader;
    std::vector<Ref<Renderer>> renderers;

    // Returns `renderers`. If that is empty, first fills it with all renderers below `leader`.
    const std::vector<Ref<Renderer>> &Renderers();

    static void Describe(TypeDescription<RectTransformMeshPair> type);
};

// Keeps rectangles over the area that renderers cover on the screen.
class RectTransformMeshConstraint final : public PairConstraint<RectTransformMeshPair> {
public:
    void Add(RectTransform *follower, Transform *leader, std::vector<Ref<Renderer>> leaderRenderers = {});
    void Constrain() override;
    // Makes the next Constrain() search for the renderers again.
    void Reset();

    static void Describe(TypeDescription<RectTransformMeshConstraint> type);

private:
    // By default the main camera.
    Ref<Camera> cameraComponent;
};

// Moves and scales an object in the world so that it just fits into a rectangle.
class MeshRectTransformConstraint final : public Component {
public:
    void OnFieldsChanged() override { Reset(); }

    static void Describe(TypeDescription<MeshRectTransformConstraint> type);

private:
    void OnEnabled() override { Reset(); }
    void OnLateUpdate() override;
    void Reset();

    Ref<Transform> follower;
    Ref<RectTransform> leader;

    std::array<Vector3, 4> priorWorldCorners{};
    // The area that the follower covers at a scale of 1, and the vector from its position to the centre of this area.
    Rect followerRect;
    Vector2 followerPivotOffset;
};

}
