#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Canvas/RectTransform.h"

// Components that move effects over the board or over a canvas: animations drive a progress from 0 to 1, which the
// components turn into positions.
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
    // Sets an arc that takes this many seconds under this gravity, and always arrives at the end.
    void SetParabolicParams(const Vector2 &start, const Vector2 &end, float seconds, float gravity);

    Vector2 GetLerp(float progress) const;
    Vector2 GetParabola(float progress) const;

    // If false, the object moves only when UpdatePos is called.
    bool UpdateAutomatically() const { return m_UpdateAutomatically; }
    void SetUpdateAutomatically(bool value) { m_UpdateAutomatically = value; }
    void UpdatePos() { OnMove(Parabolic ? GetParabola(t) : GetLerp(t)); }

    static void Describe(TypeDescription<AnimatedEffectorMover> type);

protected:
    virtual void OnMove(const Vector2 &position);

    Vector2 startPos;
    Vector2 endPos;

private:
    // Runs after the animations of the frame, which drive the progress.
    void OnLateUpdate() override;

    float time = 1;
    float g = -9.8f;
    float velX = 1;
    float velY = 1;
    bool m_UpdateAutomatically = true;
};

// Moves a rectangle on a canvas by changing its position, its pivot or an anchor.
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
    // Whether the move starts from where the rectangle is.
    bool m_RecordStartPosition = false;
};

// Moves by itself, in world space, and is switched off at the end.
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

// Leaves drops behind an object that a mover moves. They are removed, one after the other, when the object is
// destroyed.
class PastryBagDropSpawner final : public Component {
public:
    // SetMaxDrops sets how many drops the object leaves on its way; SetBoardMaxDrops, how many it would leave on a way
    // as long as the board is high. OffsetCurve needs the second number.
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
    // How far each drop lies to the side, by its height on the board; multiplied by the amplitude.
    AnimationCurve OffsetCurve;
    float amplitude = 0;
    // Seconds from the removal of one drop to the next.
    float removalInterval = 0;
    Ref<AnimatedEffectorMover> mover;
    uint32_t maxDrops = 30;
    uint32_t boardMaxDrops = 30;
    std::vector<Ref<SceneObject>> spawnedDrops;
};

}
