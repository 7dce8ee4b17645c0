#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"
#include "SecondEngine/Core/Queue.h"

#include <optional>
#include <vector>

namespace PuzzleGame {

class BoardSpace;

// A pattern of cells around an anchor: those that must match, or those that a special breaks. It consists of rays. A
// ray without a direction is one cell; any other one runs on to the edge of the board.
class Shape {
public:
    struct IntRay {
        // The ray's first cell, relative to the anchor.
        Vector3Int origin;
        Vector3Int direction;

        Vector3Int At(const Vector3Int &anchor, int32_t depth) const { return anchor + origin + direction * depth; }
        bool IsCell() const { return direction == Vector3Int::Zero; }

        static void Describe(TypeDescription<IntRay> type);
    };
    class Enumerator;
    class DepthFirstEnumerator;
    class BreadthFirstEnumerator;

    std::vector<IntRay> rays;

    int32_t RayCount() const { return int32_t(rays.size()); }

    static void Describe(TypeDescription<Shape> type);
};

// Walks the cells of a shape that are on the board. Reusing an enumerator allocates nothing:
//
//     walk.Reset(anchor, shape, simulator.BoardSpace());
//     while (walk.MoveNext())
//         cells.push_back(walk.Current());
class Shape::Enumerator {
public:
    virtual ~Enumerator() = default;

    // Begins a walk. The shape and the board must live as long as it lasts.
    void Reset(const Vector3Int &anchorCell, const Shape &shape, const BoardSpace &boardSpace);
    // Goes on to the next cell; false at the end.
    virtual bool MoveNext() = 0;
    // The current cell. Throws if there is none.
    const Vector3Int &Current() const;

protected:
    virtual void OnReset() = 0;

    const Shape *shape = nullptr;
    const BoardSpace *space = nullptr;
    Vector3Int anchor;
    std::optional<Vector3Int> current;
};

// Walks ray by ray, each outward.
class Shape::DepthFirstEnumerator final : public Enumerator {
public:
    bool MoveNext() override;

private:
    void OnReset() override;

    size_t rayIndex = 0;
    int32_t depth = 0;
};

// Walks ring by ring: the beginnings of all rays, then the next cell of each, and so on.
class Shape::BreadthFirstEnumerator final : public Enumerator {
public:
    bool MoveNext() override;

private:
    void OnReset() override;

    int32_t depth = 0;
    // The rays that are still to come in this ring, and those that go on to the next one.
    Queue<size_t> activeRays, checkedRays;
};

class ShapeDefinition final : public DataAsset {
public:
    Shape shape;

    static void Describe(TypeDescription<ShapeDefinition> type);
};

}
