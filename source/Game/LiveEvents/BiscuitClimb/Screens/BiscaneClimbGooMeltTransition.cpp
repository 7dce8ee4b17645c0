/*
 * Plays one melt at a time: a grid of randomly sized blobs is laid over the view, the blobs and
 * two edge strips stretch downwards, and a picture slides between two markers. Both public entry
 * points go through Begin, which ends a running melt before it starts the Melt routine. Melt lays
 * the blobs, waits a frame, then builds one tween sequence in which everything starts together.
 * The blobs stay in the scene after the tweens end, until the next melt or Cleanup destroys them.
 */
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbTweens.h"

#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

// Covers the screen with blobs of syrup that run down while a picture slides in or out. Designers wire
// ShowGooMeltTransition and HideGooMeltTransition.
class BiscaneClimbGooMeltTransition final : public Component {
public:
    // Showing and hiding run the same melt and differ just in the pair of markers between which
    // the picture moves.
    void ShowGooMeltTransition() { Begin(moveUpStartPosRect, moveUpEndPosRect); }
    void HideGooMeltTransition() { Begin(moveDownStartPosRect, moveDownEndPosRect); }
    void Cleanup();

    static void Describe(TypeDescription<BiscaneClimbGooMeltTransition> type);

protected:
    void OnDestroyed() override { Cleanup(); }

private:
    void Begin(const Ref<Transform> &from, const Ref<Transform> &to);
    Routine Melt(Ref<Transform> from, Ref<Transform> to);
    void LayBlobs();
    void RemoveBlobs();

    Ref<Transform> moveUpStartPosRect;
    Ref<Transform> moveUpEndPosRect;
    Ref<Transform> moveDownStartPosRect;
    Ref<Transform> moveDownEndPosRect;
    Ref<Transform> topEdge;
    Ref<Transform> bottomEdge;
    Ref<Transform> completeImageToMoveRect;
    float durationToMove = 1;
    // Added to a blob's width to get its final height.
    float meltingAmount = 0.4f;
    float meltDuration = 2.5f;
    float gooDelay = 0.1f;
    std::vector<Ref<SceneObject>> gooToSpawn;
    Ref<Transform> topLeft;
    Ref<Transform> topRight;
    Ref<Transform> bottomLeft;
    Ref<Transform> bottomRight;
    Ref<Transform> parentToGoo;
    // In units of half the view's shorter side.
    float objectHeight = 0.4f;
    float objectWidth = 0.45f;
    float maxOffset = 0.14f;

    std::vector<Ref<SceneObject>> allSpawnedObjects;
    TweenSequence activeSequence;
    Routine melting;
};

void BiscaneClimbGooMeltTransition::Begin(const Ref<Transform> &from, const Ref<Transform> &to) {
    // The old routine and its tweens must end first, because Melt soon destroys the blobs that
    // those tweens still stretch.
    melting.Stop();
    activeSequence.Kill();
    melting = StartRoutine(Melt(from, to));
}

void BiscaneClimbGooMeltTransition::RemoveBlobs() {
    for (const Ref<SceneObject> &blob : allSpawnedObjects)
        Destroy(blob);
    allSpawnedObjects.clear();
}

// Lays the blobs in a grid between the four corners, which needn't form a rectangle.
void BiscaneClimbGooMeltTransition::LayBlobs() {
    RemoveBlobs();
    const auto along = [](const Ref<Transform> &from, const Ref<Transform> &to, float part) {
        return from->Position() + (to->Position() - from->Position()) * part;
    };
    const float unit = ClimbViewUnit(*this);
    // Counts the whole cells that fit along a side. With unit 5 and size 0.4 a cell is 2 long, so
    // a side of 21 gives 10. The loops below include both ends, which makes 11 rows of blobs.
    const auto count = [unit](const Ref<Transform> &from, const Ref<Transform> &to, float size) {
        return size > 0 ? Math::FloorToInt((to->Position() - from->Position()).Magnitude() / (unit * size)) : 0;
    };
    // A side shorter than one cell gives a count of 0. Its single row or column then sits at the
    // start of the side, without a division by zero.
    const auto part = [](int32_t index, int32_t all) { return all > 0 ? float(index) / float(all) : 0; };
    const int32_t rows = count(topLeft, bottomLeft, objectHeight), columns = count(topLeft, topRight, objectWidth);
    RandomGenerator &random = SharedRandom();
    for (int32_t row = 0; row <= rows && !gooToSpawn.empty(); ++row) {
        const Vector3 left = along(topLeft, bottomLeft, part(row, rows));
        const Vector3 right = along(topRight, bottomRight, part(row, rows));
        for (int32_t column = 0; column <= columns; ++column) {
            Vector3 place = left + (right - left) * part(column, columns);
            // Breaks up the regular grid. With unit 5 and maxOffset 0.14 a blob moves by up to 0.7
            // either way; its depth stays as it was.
            place.x += unit * random.NextFloat(-maxOffset, maxOffset);
            place.y += unit * random.NextFloat(-maxOffset, maxOffset);
            const Ref<SceneObject> &original = gooToSpawn[size_t(random.NextInt(0, int32_t(gooToSpawn.size())))];
            SceneObject *blob = Instantiate(original.Get(), parentToGoo.Get());
            const float size = random.NextFloat(0.4f, 1);
            blob->GetTransform()->SetPosition(place);
            blob->GetTransform()->SetRotation(Quaternion::Identity);
            // Blobs start half as high as they are wide. Melt relies on x still holding the full
            // size.
            blob->GetTransform()->SetLocalScale({size, size / 2, size});
            blob->SetActive(true);
            allSpawnedObjects.emplace_back(blob);
        }
    }
}

// The markers are taken by value, so the routine keeps its own copies while it is suspended.
Routine BiscaneClimbGooMeltTransition::Melt(Ref<Transform> from, Ref<Transform> to) {
    LayBlobs();
    co_await NextFrame();
    completeImageToMoveRect->SetPosition(from->Position());
    const auto stretch = [](Transform *edge, float height, float duration) {
        const Vector3 scale{edge->LocalScale().x, height, edge->LocalScale().z};
        return TweenStep::Scale(edge, scale, duration);
    };
    TweenSequence melt;
    for (const auto &[edge, part] : {std::pair(topEdge, 0.85f), std::pair(bottomEdge, 1.2f)}) {
        // Must come before stretch, which copies the current width and depth into its target. It
        // also resets the height that an earlier melt left at 1.
        edge->SetLocalScale({1, 0.5f, 1});
        // With a meltDuration of 2.5 the top edge takes 2.125 and the bottom edge 3, so they don't
        // stop together.
        melt.Insert(0, stretch(edge.Get(), 1, part * meltDuration));
    }
    melt.Insert(
        0, TweenStep::Move(completeImageToMoveRect.Get(), to->Position(), durationToMove).SetEase(EaseKind::InOutQuad));
    for (auto blob = allSpawnedObjects.rbegin(); blob != allSpawnedObjects.rend(); ++blob) {
        Transform *goo = (*blob)->GetTransform();
        // A blob of size 0.6 grows from a height of 0.3 to 1 when meltingAmount is 0.4.
        melt.Insert(0, stretch(goo, goo->LocalScale().x + meltingAmount, meltDuration)
                           .SetDelay(SharedRandom().NextFloat(0, gooDelay)));
    }
    activeSequence = melt;
}

void BiscaneClimbGooMeltTransition::Cleanup() {
    RemoveBlobs();
    melting.Stop();
    activeSequence.Kill();
}

void BiscaneClimbGooMeltTransition::Describe(TypeDescription<BiscaneClimbGooMeltTransition> type) {
    using Self = BiscaneClimbGooMeltTransition;
    // The blob list, the sequence and the routine are left out, since they exist just while the
    // transition is in use.
    type.Base<Component>()
        .Fields<&Self::moveUpStartPosRect, &Self::moveUpEndPosRect, &Self::moveDownStartPosRect,
                &Self::moveDownEndPosRect, &Self::topEdge, &Self::bottomEdge, &Self::completeImageToMoveRect,
                &Self::durationToMove, &Self::meltingAmount, &Self::meltDuration, &Self::gooDelay, &Self::gooToSpawn,
                &Self::topLeft, &Self::topRight, &Self::bottomLeft, &Self::bottomRight, &Self::parentToGoo,
                &Self::objectHeight, &Self::objectWidth, &Self::maxOffset>()
        .Methods<&Self::ShowGooMeltTransition, &Self::HideGooMeltTransition, &Self::Cleanup>();
}
DESCRIBED_TYPE(BiscaneClimbGooMeltTransition, "Tarrowby.BiscaneClimbGooMeltTransition")

}
