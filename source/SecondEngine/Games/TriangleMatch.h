#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Matching/Match.h"

namespace PuzzleGame {

// Plane geometry, in numbers that are the same on every machine.
class GeometryUtilFix64 {
public:
    // Lines that only touch count too.
    static bool LineSegmentsIntersect(const Vector3Fix64 &p1, const Vector3Fix64 &p2, const Vector3Fix64 &q1,
                                      const Vector3Fix64 &q2);
    // Points on an edge count too. The corners must not lie on one line.
    static bool IsInsideTriangle(const Vector3Fix64 &t0, const Vector3Fix64 &t1, const Vector3Fix64 &t2,
                                 const Vector3Fix64 &point);
};

// A way to match: the player taps three blocks of one colour, and what lies between them breaks.
class TriangleMatch final : public Mechanic, public IInitialSetup, public ITicker {
public:
    OrderedEvent<Vector3Int> tryBreakAt;
    // Raised when a triangle has matched. Of the Match's fields, only `cells` is set.
    OrderedEvent<Match> triangleMatched;
    OrderedEvent<std::vector<Block>> matchedTriangleVertices;
    // Raised for a cell whose tap was accepted, and for each selected cell when the selection is cancelled.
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

    // Whether the match includes the cells that the triangle's edges merely cross.
    bool anyIntersection = false;
    // The width of a square in the middle of each cell, in percent of the cell. If an edge of the triangle crosses the
    // square, anyIntersection adds the cell to the match.
    int32_t cellScalePercent = 100;
    Ref<Trait> color;
    // The default value of this trait is the z coordinate of the cells to break. Null stands for 0.
    Ref<Trait> depth;
    // Only blocks with this trait break.
    Ref<Trait> breakable;
    // Tapped blocks with this trait become breakable when the triangle is complete.
    Ref<Trait> helper;
    TraitFilter matchFilter;

    std::vector<Block> tappedBlocks;
    Match match;
};

}
