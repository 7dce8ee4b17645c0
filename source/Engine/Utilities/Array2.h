#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Format.h"
#include "Foundation/Geometry.h"

#include <algorithm>
#include <span>
#include <vector>

namespace Norvex {

// A value for each cell of a grid.
template <typename T>
class Array2 {
public:
    Array2() = default;
    explicit Array2(const Vector2Int &size, const T &value = T())
        : size(Math::Max(size, Vector2Int::Zero)), values(size_t(this->size.x) * size_t(this->size.y), value) {}

    const Vector2Int &GetSize() const { return size; }
    bool Contains(int x, int y) const { return x >= 0 && x < size.x && y >= 0 && y < size.y; }
    bool Contains(const Vector2Int &cell) const { return Contains(cell.x, cell.y); }
    // Whether the other grid, moved by the offset, lies completely within this one.
    template <typename U>
    bool Contains(const Array2<U> &containee, const Vector2Int &offset = {}) const {
        return Contains(offset) && Contains(offset + containee.GetSize() - Vector2Int::One);
    }

    // Returns an empty value for a cell outside the grid.
    T Get(const Vector2Int &cell) const { return Contains(cell) ? values[IndexOf(cell)] : T(); }
    T Get(const Vector3Int &cell) const { return Get(Vector2Int(cell.x, cell.y)); }
    // Throws an OutOfRangeError for a cell outside the grid.
    T Set(const Vector2Int &cell, T value) {
        if (!Contains(cell))
            throw OutOfRangeError(Format("The grid has no cell ({0}, {1})", cell.x, cell.y));
        values[IndexOf(cell)] = value;
        return value;
    }

private:
    size_t IndexOf(const Vector2Int &cell) const { return size_t(cell.x) * size_t(size.y) + size_t(cell.y); }

    Vector2Int size;
    std::vector<T> values;
};

namespace Array2Extensions {

// The size of the smallest grid that contains these cells; at least one cell.
inline Vector2Int GetGridSize(std::span<const Vector2Int> cells) {
    Vector2Int largest;
    for (const Vector2Int &cell : cells)
        largest = Math::Max(largest, cell);
    return largest + Vector2Int::One;
}

// Iterates over the cells of a grid, column by column:
//
//     for (Array2Extensions::Enumerator cells(size); cells.Next();)
//         Paint(cells.Current());
class Enumerator {
public:
    explicit Enumerator(const Vector2Int &size) : size(size) {
        if (size.x < 1 || size.y < 1)
            throw ArgumentError(Format("All dimensions must be nonzero: ({0}, {1})", size.x, size.y));
    }

    bool Next() {
        if (++current.y < size.y)
            return true;
        current.y = 0;
        if (current.x == size.x - 1)
            return false;
        ++current.x;
        return true;
    }
    const Vector2Int &Current() const { return current; }
    void Reset() { current = {0, -1}; }

private:
    Vector2Int size;
    Vector2Int current{0, -1};
};

}

}
