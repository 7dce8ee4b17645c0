#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Matching/Match.h"

namespace PuzzleGame {

// The plane, in numbers that are the same on every machine.
class GeometryUtilFix64 {
public:
    // Ends that touch count.
    static bool LineSegmentsIntersect(const Vector3Fix64 &p1, const Vector3Fix64 &p2, const Vector3Fix64 &q1,
                                      const Vector3Fix64 &q2);
    // So do points on an edge. The corners must not lie on one line.
    static bool IsInsideTriangle(const Vector3Fix64 &t0, const Vector3Fix64 &t1, const Vector3Fix64 &t2,
                                 const Vector3Fix64 &point);
};

// A way to match: the player taps three blocks of one colour, and what lies between them breaks.
class TriangleMatch final : public Mechanic, public IInitialSetup, public ITicker {
public:
    OrderedEvent<Vector3Int> tryBreakAt;
    // Only its cells are filled in.
    OrderedEvent<Match> triangleMatched;
    OrderedEvent<std::vector<Block>> matchedTriangleVertices;
    // A tap was taken; the taps were dropped.
    OrderedEvent<Vector3Int> selected, deselected;

    void InitialSetup() override { tappedBlocks.clear(); }
    void Tick(const PuzzleGame::Tick &tick) override;
    void OnTap(const Vector3Int &cell);
    void OnBreakBlock(const Block &block);

    static void Describe(TypeDescription<TriangleMatch> type);

private:
    static constexpr size_t trianglePoints = 3;

    void Deselect();
    void CollectCells();
    bool Contains(const Vector3Int &cell) const;
    bool IsCrossed(const Vector3Int &cell) const;

    // Also cells that an edge only crosses.
    bool anyIntersection = false;
    // How much of a cell counts for that.
    int32_t cellScalePercent = 100;
    Ref<Trait> color;
    // Its default value is the layer of the triangle.
    Ref<Trait> depth;
    // Only blocks with it break.
    Ref<Trait> breakable;
    // A block with it can be broken once it was tapped.
    Ref<Trait> helper;
    TraitFilter matchFilter;

    std::vector<Block> tappedBlocks;
    Match match;
};

}
