/*
 * Turns the rays of a shape into the board cells they cover around an anchor. Reset() keeps
 * pointers to the shape and the board and rewinds the walk through OnReset(); each MoveNext() then
 * searches on until it has a cell or runs out of rays. Both walks pass over gaps within the
 * bounds, but end a ray at its first cell outside them.
 */
#include "SecondEngine/Matching/Shape.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSpace.h"

namespace PuzzleGame {

void Shape::IntRay::Describe(TypeDescription<IntRay> type) { type.Fields<&IntRay::origin, &IntRay::direction>(); }
void Shape::Describe(TypeDescription<Shape> type) { type.Fields<&Shape::rays>(); }
void ShapeDefinition::Describe(TypeDescription<ShapeDefinition> type) {
    type.Base<DataAsset>().Fields<&ShapeDefinition::shape>();
}
DESCRIBED_TYPE(ShapeDefinition, "PuzzleGame.ShapeDefinition")

void Shape::Enumerator::Reset(const Vector3Int &anchorCell, const Shape &newShape, const BoardSpace &boardSpace) {
    anchor = anchorCell;
    shape = &newShape;
    space = &boardSpace;
    current.reset();
    OnReset();
}

const Vector3Int &Shape::Enumerator::Current() const {
    if (!current)
        throw InvalidOperationError("The enumerator of the shape is at no cell");
    return *current;
}

void Shape::DepthFirstEnumerator::OnReset() {
    rayIndex = 0;
    depth = 0;
}

bool Shape::DepthFirstEnumerator::MoveNext() {
    // Cleared first, so that Current() throws once the walk has ended.
    current.reset();
    while (!current) {
        if (rayIndex >= shape->rays.size())
            return false;
        const IntRay &ray = shape->rays[rayIndex];
        const Vector3Int cell = ray.At(anchor, depth);
        const bool isInside = space->BoardBounds().Contains(cell);
        // A gap yields nothing but does not stop the ray: if the board lacks the cell at depth 1,
        // depths 0 and 2 still come out.
        if (isInside && space->Contains(cell))
            current = cell;
        // A ray without a direction would give the same cell at every depth, so it ends after
        // depth 0.
        if (isInside && !ray.IsCell()) {
            ++depth;
        } else {
            ++rayIndex;
            depth = 0;
        }
    }
    return true;
}

void Shape::BreadthFirstEnumerator::OnReset() {
    depth = 0;
    activeRays.Clear();
    checkedRays.Clear();
    for (size_t i = 0; i < shape->rays.size(); ++i)
        activeRays.Push(i);
}

bool Shape::BreadthFirstEnumerator::MoveNext() {
    current.reset();
    while (!current) {
        if (activeRays.IsEmpty())
            return false;
        const size_t index = activeRays.Pop();
        const IntRay &ray = shape->rays[index];
        const Vector3Int cell = ray.At(anchor, depth);
        if (space->BoardBounds().Contains(cell)) {
            if (space->Contains(cell))
                current = cell;
            if (!ray.IsCell())
                checkedRays.Push(index);
        }
        // All rays share one depth, so it grows only when the ring is done. If no ray goes on, the
        // swap leaves activeRays empty and the next turn ends the walk.
        if (activeRays.IsEmpty()) {
            ++depth;
            std::swap(activeRays, checkedRays);
        }
    }
    return true;
}

}
