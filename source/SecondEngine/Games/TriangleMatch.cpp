/*
 * Lets the player tap three blocks of one colour and breaks what is breakable in the triangle
 * between them. OnTap gathers the corners in tappedBlocks, and Tick acts once all are there.
 * CollectCells then tests the cells around them with Contains, which relies on the geometry
 * functions at the top. A locked or moving block among those cells cancels the whole selection;
 * otherwise the match is announced first and the cells are broken after that.
 */
#include "SecondEngine/Games/TriangleMatch.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

// --- Geometry ---

static Fix64 Cross(const Vector3Fix64 &a, const Vector3Fix64 &b) { return a.x * b.y - a.y * b.x; }
static Fix64 Dot(const Vector3Fix64 &a, const Vector3Fix64 &b) { return a.x * b.x + a.y * b.y; }
static bool IsWithin(Fix64 value, Fix64 limit) { return value >= Fix64() && value <= limit; }

bool GeometryUtilFix64::LineSegmentsIntersect(const Vector3Fix64 &p1, const Vector3Fix64 &p2, const Vector3Fix64 &q1,
                                              const Vector3Fix64 &q2) {
    const Vector3Fix64 r = p2 - p1, s = q2 - q1, between = q1 - p1;
    const Fix64 slope = Cross(r, s);
    // The lines are parallel, or a segment has no length. This case must be handled apart, since
    // the last line divides by slope.
    if (slope == Fix64()) {
        const bool isOneLine = Cross(between, r) == Fix64();
        return isOneLine && (IsWithin(Dot(between, r), Dot(r, r)) || IsWithin(Dot(p1 - q1, s), Dot(s, s)));
    }
    // The two quotients say how far along each segment the lines meet, from 0 to 1. For
    // (0,0)-(2,0) and (1,-1)-(1,1), slope is 4 and both are 2 / 4 = 0.5, so they cross in their
    // middles. Touching ends count too.
    return IsWithin(Cross(between, s) / slope, 1) && IsWithin(Cross(between, r) / slope, 1);
}

bool GeometryUtilFix64::IsInsideTriangle(const Vector3Fix64 &t0, const Vector3Fix64 &t1, const Vector3Fix64 &t2,
                                         const Vector3Fix64 &point) {
    const Vector3Fix64 fromLast = point - t2;
    // The point is written as a weighted mean of the corners: a for t0, b for t1, and the rest for
    // t2. No weight may be negative, so edges count as inside. For corners (0,0), (4,0), (0,4) and
    // point (1,1), size is 16, a is 0.5, b is 0.25 and the rest is 0.25. The corners may come in
    // either turning direction, but must not lie on one line, as size would be 0.
    const Fix64 size = (t1.y - t2.y) * (t0.x - t2.x) + (t2.x - t1.x) * (t0.y - t2.y);
    const Fix64 a = ((t1.y - t2.y) * fromLast.x + (t2.x - t1.x) * fromLast.y) / size;
    const Fix64 b = ((t2.y - t0.y) * fromLast.x + (t0.x - t2.x) * fromLast.y) / size;
    return a >= Fix64() && b >= Fix64() && Fix64(1) - a - b >= Fix64();
}

// --- The match ---

void TriangleMatch::Describe(TypeDescription<TriangleMatch> type) {
    type.Base<Mechanic>()
        .Fields<&TriangleMatch::anyIntersection, &TriangleMatch::cellScalePercent, &TriangleMatch::color,
                &TriangleMatch::depth, &TriangleMatch::breakable, &TriangleMatch::helper, &TriangleMatch::matchFilter,
                &TriangleMatch::tryBreakAt, &TriangleMatch::triangleMatched, &TriangleMatch::matchedTriangleVertices,
                &TriangleMatch::selected, &TriangleMatch::deselected>()
        .Mark(Handlers<&TriangleMatch::OnTap, &TriangleMatch::OnBreakBlock>());
}
DESCRIBED_TYPE(TriangleMatch, "PuzzleGame.TriangleMatch")

void TriangleMatch::OnTap(const Vector3Int &cell) {
    const Block block = Simulator().GetBlock(cell);
    // A full selection takes no more taps until Tick has dealt with it. A block that fails the
    // filter is ignored and leaves the selection as it is.
    if (tappedBlocks.size() == trianglePoints || !block || !matchFilter.DidPass(block))
        return;
    // A tap on another colour, or on a block that is already selected, drops the selection. The
    // tapped block doesn't start a new one.
    if (!tappedBlocks.empty() &&
        (!block.TraitEquals(tappedBlocks.front(), color) || std::ranges::count(tappedBlocks, block) > 0)) {
        Deselect();
        return;
    }
    tappedBlocks.push_back(block);
    selected.Invoke(block.Cell());
}

void TriangleMatch::OnBreakBlock(const Block &block) {
    if (tappedBlocks.size() < trianglePoints && std::ranges::count(tappedBlocks, block) > 0)
        Deselect();
}

void TriangleMatch::Deselect() {
    for (const Block &block : tappedBlocks)
        deselected.Invoke(block.Cell());
    tappedBlocks.clear();
}

void TriangleMatch::Tick(const PuzzleGame::Tick &) {
    if (tappedBlocks.size() < trianglePoints)
        return;
    // Only tapped helpers become breakable here. Other helpers inside the triangle break only if
    // they already have the trait.
    for (const Block &block : tappedBlocks) {
        if (block.GetTraitBool(helper))
            block.SetTrait(breakable, 1);
    }
    CollectCells();
    const BoardSimulator &simulator = Simulator();
    // Cells without a block don't count as busy, even if they are locked.
    const bool isBusy = std::ranges::any_of(match.cells, [&](const Vector3Int &cell) {
        const Block block = simulator.GetBlock(cell);
        return block && (simulator.IsLocked(block) || simulator.IsLocked(cell) || simulator.IsMoving(block));
    });
    if (isBusy) {
        Deselect();
        return;
    }
    matchedTriangleVertices.Invoke(tappedBlocks);
    triangleMatched.Invoke(match);
    for (const Vector3Int &cell : match.cells) {
        // The block is fetched again, because the events and the breaks before it may have changed
        // the board.
        if (const Block block = simulator.GetBlock(cell); block && block.GetTraitBool(breakable))
            tryBreakAt.Invoke(cell);
    }
    // Cleared without Deselect, so a match raises no deselected events. Until here the list stays
    // full, which also makes OnBreakBlock ignore the corners while they break.
    tappedBlocks.clear();
}

void TriangleMatch::CollectCells() {
    match.cells.clear();
    BoardSpace::Bounds box;
    for (const Block &block : tappedBlocks)
        box.Encapsulate(block.Cell());
    // The cells are taken from this layer, whatever the z of the tapped blocks.
    const int32_t layer = depth ? depth->DefaultValue() : 0;
    for (int32_t x = box.min.x; x <= box.max.x; ++x) {
        for (int32_t y = box.min.y; y <= box.max.y; ++y) {
            if (const Vector3Int cell{x, y, layer}; Contains(cell))
                match.cells.push_back(cell);
        }
    }
}

bool TriangleMatch::Contains(const Vector3Int &cell) const {
    const Vector3Int t0 = tappedBlocks[0].Cell(), t1 = tappedBlocks[1].Cell(), t2 = tappedBlocks[2].Cell();
    const Vector3Int side = t1 - t0;
    // Compares the directions of two sides by multiplying crosswise, which avoids a division.
    // Corners (0,0), (2,2) and (4,4) give 4 == 4, so they lie on one line. Then only cells on that
    // line match, such as (1,1), and the box in CollectCells keeps them between the outer corners.
    if ((t2.x - t1.x) * side.y == (t2.y - t1.y) * side.x)
        return (cell.x - t1.x) * side.y == side.x * (cell.y - t1.y);
    const auto point = [](const Vector3Int &place) { return Vector3Fix64{place.x, place.y, place.z}; };
    // Whole coordinates do here, because moving all four points by the same amount changes
    // nothing.
    return GeometryUtilFix64::IsInsideTriangle(point(t0), point(t1), point(t2), point(cell)) ||
           (anyIntersection && IsCrossed(cell));
}

// Whether an edge of the triangle crosses the square in the middle of the cell. Its width is cellScalePercent.
bool TriangleMatch::IsCrossed(const Vector3Int &cell) const {
    // At 50 percent, the square reaches from 0.25 to 0.75 of the cell in both directions; at 100
    // it fills the cell.
    const Fix64 scale = Fix64(cellScalePercent) / Fix64(100), near = (Fix64(1) - scale) / Fix64(2), far = near + scale;
    const auto corner = [&](Fix64 x, Fix64 y) { return Vector3Fix64{Fix64(cell.x) + x, Fix64(cell.y) + y, {}}; };
    const Vector3Fix64 corners[]{corner(near, near), corner(near, far), corner(far, far), corner(far, near)};
    // Tests each side of the square against each edge of the triangle, and the remainders close
    // both outlines. A square wholly inside the triangle crosses no edge, so Contains has to ask
    // IsInsideTriangle as well.
    for (size_t i = 0; i < std::size(corners); ++i) {
        for (size_t j = 0; j < trianglePoints; ++j) {
            const Vector3Fix64 from = Vector3Fix64::CenterOf(tappedBlocks[j].Cell()),
                               to = Vector3Fix64::CenterOf(tappedBlocks[(j + 1) % trianglePoints].Cell());
            if (GeometryUtilFix64::LineSegmentsIntersect(corners[i], corners[(i + 1) % 4], from, to))
                return true;
        }
    }
    return false;
}

}
