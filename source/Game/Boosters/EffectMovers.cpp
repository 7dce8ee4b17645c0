/*
 * Turns a progress into positions, for objects in a scene and for rectangles on a canvas. After
 * the frame's animations have set t, OnLateUpdate calls UpdatePos, which computes a point on a
 * line or an arc and hands it to the virtual OnMove, where subclasses decide what is moved. A
 * group takes over this step for its movers, so that they share one progress. The automatic mover
 * advances t by the clock instead. The drop spawner only reads its mover's t and leaves objects
 * along the line.
 */
#include "Game/Boosters/EffectMovers.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

// --- The mover ---

void AnimatedEffectorMover::SetLerpPositions(const Vector2 &start, const Vector2 &end) {
    startPos = start;
    endPos = end;
}

// Chooses velocities so that the arc meets the end after `seconds`, which must not be 0. From (0,
// 0) to (4, 0) in 2 seconds under gravity 10, velX is 2 and velY is 10: the arc is at (2, 5) after
// one second and at (4, 0) after two. Positive gravity pulls down. Parabolic isn't changed here,
// so the arc is followed only if that flag is set too.
void AnimatedEffectorMover::SetParabolicParams(const Vector2 &start, const Vector2 &end, float seconds, float gravity) {
    SetLerpPositions(start, end);
    time = seconds;
    g = gravity;
    velX = (end.x - start.x) / seconds;
    velY = (end.y - start.y + seconds * seconds * gravity / 2) / seconds;
}

Vector2 AnimatedEffectorMover::GetLerp(float progress) const {
    // Clamped, so a progress outside 0 to 1 rests at one of the ends.
    return startPos + (endPos - startPos) * std::clamp(progress, 0.0f, 1.0f);
}

Vector2 AnimatedEffectorMover::GetParabola(float progress) const {
    // Not clamped: with a time of 2, a progress of 1.5 gives the point at 3 seconds, past the end.
    const float seconds = progress * time;
    return {startPos.x + velX * seconds, startPos.y + velY * seconds - g / 2 * seconds * seconds};
}

void AnimatedEffectorMover::OnMove(const Vector2 &position) {
    Transform &transform = *GetTransform();
    // Keeps z, so moving doesn't change the object's depth.
    transform.SetLocalPosition({position, transform.LocalPosition().z});
}

void AnimatedEffectorMover::OnLateUpdate() {
    if (m_UpdateAutomatically)
        UpdatePos();
}

// --- Movers on a canvas ---

namespace {

// In the order of RectTransformProperty.
constexpr struct {
    // Reads and writes are paired in one row, and the enum's value is the index. A new property
    // needs its row at the same position.
    const Vector2 &(RectTransform::*get)() const;
    void (RectTransform::*set)(const Vector2 &value);
} rectProperties[] = {
    {&RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition},
    {&RectTransform::Pivot, &RectTransform::SetPivot},
    {&RectTransform::AnchorMin, &RectTransform::SetAnchorMin},
    {&RectTransform::AnchorMax, &RectTransform::SetAnchorMax},
};

}

void AnimatedRectTransformMover::OnStart() {
    const auto get = rectProperties[static_cast<size_t>(m_PropertyToMove)].get;
    // Replaces a start set before this point; the end stays as it was.
    if (m_RecordStartPosition && m_RectTransform)
        startPos = ((*m_RectTransform).*get)();
}

void AnimatedRectTransformMover::OnMove(const Vector2 &position) {
    const auto set = rectProperties[static_cast<size_t>(m_PropertyToMove)].set;
    if (m_RectTransform)
        ((*m_RectTransform).*set)(position);
}

// --- Automatic mover ---

void AnimatedEffectorAutoMover::OnUpdate() {
    timeSpent += FrameTime::Delta();
    // Tested before dividing, so a runTime of 0 ends the move in the first update. With a runTime
    // of 2, t is 0.25 after half a second.
    const bool isOver = timeSpent >= runTime;
    t = isOver ? 1 : timeSpent / runTime;
    Transform &transform = *GetTransform();
    // Follows the straight line even if Parabolic is set.
    transform.SetPosition({GetLerp(t), transform.Position().z});
    // Enabling the component again restarts the move, since OnEnabled sets timeSpent to 0.
    if (isOver)
        SetEnabled(false);
}

// --- Several movers ---

void AnimatedEffectorMoverGroup::OnStart() {
    // Without this, the movers would also move by themselves in their own late updates, perhaps
    // before they got the group's progress.
    for (const Ref<AnimatedEffectorMover> &mover : m_AnimatedEffectorMovers) {
        if (mover)
            mover->SetUpdateAutomatically(false);
    }
}

void AnimatedEffectorMoverGroup::OnLateUpdate() {
    for (const Ref<AnimatedEffectorMover> &mover : m_AnimatedEffectorMovers) {
        if (!mover)
            continue;
        mover->t = t;
        mover->UpdatePos();
    }
}

// --- Drops ---

void PastryBagDropSpawner::OnStart() { mover = GetComponent<AnimatedEffectorMover>(); }

void PastryBagDropSpawner::OnDestroyed() {
    float delay = 0;
    // The delay grows before each use: with an interval of 0.1, the drops go after 0.1, 0.2 and
    // 0.3 seconds.
    for (const Ref<SceneObject> &drop : spawnedDrops)
        Destroy(drop, delay += removalInterval);
}

void PastryBagDropSpawner::OnLateUpdate() {
    if (!mover || !DropViewTemplate)
        return;
    // With 30 drops and a progress of 0.25, wanted is 7.5, so there are 7 drops. The loop catches
    // up when one frame covers several drops. If maxDrops is 0 nothing is spawned, which also
    // keeps SpawnDrop from dividing by 0.
    const float wanted = mover->t * static_cast<float>(maxDrops);
    while (static_cast<float>(spawnedDrops.size() + 1) <= wanted)
        SpawnDrop();
}

void PastryBagDropSpawner::SpawnDrop() {
    // The index of the new drop, from 0. The first lies at the start of the line, and each appears
    // one step after the mover has passed its place.
    const auto count = static_cast<float>(spawnedDrops.size());
    // The curve is read by distance on the board, not by share of the way. With 20 drops on the
    // way and 30 on the board, drop 10 lies halfway along the line but takes the offset at a third
    // of the curve.
    const float offset = boardMaxDrops > 0 ? OffsetCurve.Evaluate(count / static_cast<float>(boardMaxDrops)) : 0;
    const Vector2 place = mover->GetLerp(count / static_cast<float>(maxDrops)) + Vector2(offset * amplitude, 0);
    // Made a sibling, so that the drop neither follows this object nor goes away with it.
    SceneObject *drop = Instantiate(DropViewTemplate.Get(), GetTransform()->Parent());
    drop->GetTransform()->SetLocalPosition({place, GetTransform()->LocalPosition().z});
    drop->SetActive(true);
    spawnedDrops.emplace_back(drop);
}

// --- Descriptions ---

void AnimatedEffectorMover::Describe(TypeDescription<AnimatedEffectorMover> type) {
    using Self = AnimatedEffectorMover;
    type.Base<Component>()
        .Fields<&Self::t, &Self::Parabolic, &Self::startPos, &Self::endPos, &Self::time, &Self::g, &Self::velX,
                &Self::velY, &Self::m_UpdateAutomatically>();
}
DESCRIBED_TYPE(AnimatedEffectorMover, "Tarrowby.AnimatedEffectorMover")

DESCRIBED_ENUM(AnimatedRectTransformMover::RectTransformProperty, "Tarrowby.RectTransformProperty",
               {"AnchoredPosition", AnimatedRectTransformMover::RectTransformProperty::AnchoredPosition},
               {"Pivot", AnimatedRectTransformMover::RectTransformProperty::Pivot},
               {"AnchorMin", AnimatedRectTransformMover::RectTransformProperty::AnchorMin},
               {"AnchorMax", AnimatedRectTransformMover::RectTransformProperty::AnchorMax})
void AnimatedRectTransformMover::Describe(TypeDescription<AnimatedRectTransformMover> type) {
    type.Base<AnimatedEffectorMover>()
        .Fields<&AnimatedRectTransformMover::m_RectTransform, &AnimatedRectTransformMover::m_PropertyToMove,
                &AnimatedRectTransformMover::m_RecordStartPosition>();
}
DESCRIBED_TYPE(AnimatedRectTransformMover, "Tarrowby.AnimatedRectTransformMover")

void AnimatedEffectorAutoMover::Describe(TypeDescription<AnimatedEffectorAutoMover> type) {
    // timeSpent isn't described, as it starts from 0 whenever the component is enabled.
    type.Base<AnimatedEffectorMover>().Fields<&AnimatedEffectorAutoMover::runTime>();
}
DESCRIBED_TYPE(AnimatedEffectorAutoMover, "Tarrowby.AnimatedEffectorAutoMover")

void AnimatedEffectorMoverGroup::Describe(TypeDescription<AnimatedEffectorMoverGroup> type) {
    type.Base<Component>()
        .Fields<&AnimatedEffectorMoverGroup::m_AnimatedEffectorMovers, &AnimatedEffectorMoverGroup::t>();
}
DESCRIBED_TYPE(AnimatedEffectorMoverGroup, "Tarrowby.AnimatedEffectorMoverGroup")

void PastryBagDropSpawner::Describe(TypeDescription<PastryBagDropSpawner> type) {
    // The mover and the list of drops are left out: OnStart and SpawnDrop fill them.
    type.Base<Component>()
        .Fields<&PastryBagDropSpawner::DropViewTemplate, &PastryBagDropSpawner::OffsetCurve,
                &PastryBagDropSpawner::amplitude, &PastryBagDropSpawner::removalInterval,
                &PastryBagDropSpawner::maxDrops, &PastryBagDropSpawner::boardMaxDrops>();
}
DESCRIBED_TYPE(PastryBagDropSpawner, "Tarrowby.PastryBagDropSpawner")

}
