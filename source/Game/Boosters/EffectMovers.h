#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Canvas/RectTransform.h"

// What moves effects over the board, or over a canvas: animations drive a progress from 0 to 1, and these turn it into
// places.
namespace Tarrowby {

// Moves its object along a straight line or an arc, in the space of its parent.
class AnimatedEffectorMover : public Component {
public:
    // The progress. An arc goes on beyond 1, a line ends there.
    float t = 0;
    bool Parabolic = false;

    const Vector2 &StartPosition() const { return startPos; }
    const Vector2 &EndPosition() const { return endPos; }
    void SetLerpPositions(const Vector2 &start, const Vector2 &end);
    // An arc that takes so many seconds under this gravity, and ends at its end whatever that is.
    void SetParabolicParams(const Vector2 &start, const Vector2 &end, float seconds, float gravity);

    Vector2 GetLerp(float progress) const;
    Vector2 GetParabola(float progress) const;

    // Otherwise it only moves when it is told.
    bool UpdateAutomatically() const { return m_UpdateAutomatically; }
    void SetUpdateAutomatically(bool value) { m_UpdateAutomatically = value; }
    void UpdatePos() { OnMove(Parabolic ? GetParabola(t) : GetLerp(t)); }

    static void Describe(TypeDescription<AnimatedEffectorMover> type);

protected:
    virtual void OnMove(const Vector2 &position);

    Vector2 startPos;
    Vector2 endPos;

private:
    // After the animations of the frame.
    void OnLateUpdate() override;

    float time = 1;
    float g = -9.8f;
    float velX = 1;
    float velY = 1;
    bool m_UpdateAutomatically = true;
};

// Moves a property of a rectangle on a canvas.
class AnimatedRectTransformMover final : public AnimatedEffectorMover {
public:
    enum class RectTransformProperty : int32_t { AnchoredPosition, Pivot, AnchorMin, AnchorMax };

    static void Describe(TypeDescription<AnimatedRectTransformMover> type);

protected:
    void OnStart() override;
    void OnMove(const Vector2 &position) override;

private:
    Ref<RectTransform> m_RectTransform;
    RectTransformProperty m_PropertyToMove = RectTransformProperty::AnchoredPosition;
    // Begins where the rectangle is.
    bool m_RecordStartPosition = false;
};

// Goes its way by itself, in the world, and is switched off at the end.
class AnimatedEffectorAutoMover final : public AnimatedEffectorMover {
public:
    static void Describe(TypeDescription<AnimatedEffectorAutoMover> type);

protected:
    void OnEnabled() override { timeSpent = 0; }

private:
    void OnUpdate() override;
    void OnLateUpdate() override {}

    // Seconds.
    float runTime = 0;
    float timeSpent = 0;
};

// Several movers with one progress.
class AnimatedEffectorMoverGroup final : public Component {
public:
    float t = 0;

    static void Describe(TypeDescription<AnimatedEffectorMoverGroup> type);

protected:
    void OnStart() override;

private:
    void OnLateUpdate() override;

    std::vector<Ref<AnimatedEffectorMover>> m_AnimatedEffectorMovers;
};

// Leaves drops on the way of the mover on its object. They go with it.
class PastryBagDropSpawner final : public Component {
public:
    // On the whole way, and on one as long as the board is high.
    void SetMaxDrops(uint32_t count) { maxDrops = count; }
    void SetBoardMaxDrops(uint32_t count) { boardMaxDrops = count; }

    static void Describe(TypeDescription<PastryBagDropSpawner> type);

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    void OnLateUpdate() override;
    void SpawnDrop();

    Ref<SceneObject> DropViewTemplate;
    // To the side, along the height of the board, times the amplitude.
    AnimationCurve OffsetCurve;
    float amplitude = 0;
    // Seconds from one to the next when they go, in their order.
    float removalInterval = 0;
    Ref<AnimatedEffectorMover> mover;
    uint32_t maxDrops = 30;
    uint32_t boardMaxDrops = 30;
    std::vector<Ref<SceneObject>> spawnedDrops;
};

}
