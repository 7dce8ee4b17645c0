#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Renderer.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>

// Keep one thing over another. They do so in the late updates, when animations have moved the leaders.
namespace Norvex {

// Followers with their leaders. A follower has one.
template <typename PairType>
class PairConstraint : public Component {
public:
    using Pair = PairType;

    // The first that fits, or none; it holds until pairs are added or removed.
    Pair *GetPairFromLeader(const Transform *leader) {
        return Find([&](const Pair &pair) { return leader && pair.leader.Get() == leader; });
    }
    Pair *GetPairFromFollower(const Transform *follower) {
        return Find([&](const Pair &pair) { return follower && pair.follower.Get() == follower; });
    }
    void Remove(const Pair &pair) { pairs.erase(pairs.begin() + (&pair - pairs.data())); }
    // With the objects of the followers.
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

// Rectangles that cover others. A follower goes with its leader.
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

    // Without any, all below the leader: these are looked up once.
    const std::vector<Ref<Renderer>> &Renderers();

    static void Describe(TypeDescription<RectTransformMeshPair> type);
};

// Rectangles that cover what renderers show on the screen.
class RectTransformMeshConstraint final : public PairConstraint<RectTransformMeshPair> {
public:
    void Add(RectTransform *follower, Transform *leader, std::vector<Ref<Renderer>> leaderRenderers = {});
    void Constrain() override;
    // All renderers are looked up again.
    void Reset();

    static void Describe(TypeDescription<RectTransformMeshConstraint> type);

private:
    // The main one, unless it is set.
    Ref<Camera> cameraComponent;
};

// Moves and scales a thing of the world so that it just fits into a rectangle.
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
    // What the follower shows at a scale of 1, and the way from its position to the middle of that.
    Rect followerRect;
    Vector2 followerPivotOffset;
};

}
