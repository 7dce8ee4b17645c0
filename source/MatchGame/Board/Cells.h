#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Geometry.h"

#include <string>
#include <vector>

namespace MatchGame {

// A grid key is a column and a row, a cube key adds the depth. Their hash keys are unique on boards of up to 256
// columns and rows.
constexpr int32_t XYToHashKey(int32_t x, int32_t y) { return x + 256 * y; }
constexpr int32_t GridToHashKey(const Vector2Int &key) { return XYToHashKey(key.x, key.y); }
constexpr int32_t XYZToHashKey(int32_t x, int32_t y, int32_t z) { return x + 256 * y + 65536 * z; }
constexpr int32_t CubeToHashKey(const Vector3Int &key) { return XYZToHashKey(key.x, key.y, key.z); }

// "(3, 2)"
std::string CellText(const Vector2Int &key);
std::string CellText(const Vector3Int &key);

// Iterates over every cell of a board of this size, or only over those at one depth. All scans go in this order: the
// depth changes fastest, then the row, then the column; all ascend.
//
//     for (const Vector3Int &key : CubeCells(board.Size()))
class CubeCells {
public:
    explicit CubeCells(const Vector3Int &size);
    CubeCells(const Vector2Int &size, int depth) : size(size, depth + 1), firstDepth(depth) {}

    struct End {};
    class Iterator {
    public:
        explicit Iterator(const CubeCells &cells)
            : size(cells.size), firstDepth(cells.firstDepth), current(size.y > 0 ? 0 : size.x, 0, firstDepth) {}
        const Vector3Int &operator*() const { return current; }
        Iterator &operator++() {
            if (++current.z < size.z)
                return *this;
            current.z = firstDepth;
            if (++current.y < size.y)
                return *this;
            current.y = 0;
            ++current.x;
            return *this;
        }
        bool operator==(End) const { return current.x >= size.x; }

    private:
        Vector3Int size;
        int firstDepth;
        Vector3Int current;
    };

    Iterator begin() const { return Iterator(*this); }
    End end() const { return {}; }

private:
    Vector3Int size;
    int firstDepth = 0;
};

// Like CubeCells, for grid keys.
class GridCells {
public:
    explicit GridCells(const Vector2Int &size) : size(size) {}

    struct End {};
    class Iterator {
    public:
        explicit Iterator(const Vector2Int &size) : size(size), current(size.y > 0 ? 0 : size.x, 0) {}
        const Vector2Int &operator*() const { return current; }
        Iterator &operator++() {
            if (++current.y < size.y)
                return *this;
            current.y = 0;
            ++current.x;
            return *this;
        }
        bool operator==(End) const { return current.x >= size.x; }

    private:
        Vector2Int size;
        Vector2Int current;
    };

    Iterator begin() const { return Iterator(size); }
    End end() const { return {}; }

private:
    Vector2Int size;
};

[[noreturn]] void ThrowOutside(const Vector2Int &gridKey, const Vector2Int &size);
[[noreturn]] void ThrowOutside(const Vector3Int &cubeKey, const Vector3Int &size);

constexpr bool IsInside(int position, int size) {
    return static_cast<unsigned>(position) < static_cast<unsigned>(size);
}
constexpr bool IsInside(const Vector2Int &key, const Vector2Int &size) {
    return IsInside(key.x, size.x) && IsInside(key.y, size.y);
}
constexpr bool IsInside(const Vector3Int &key, const Vector3Int &size) {
    return IsInside(key.XY(), size.XY()) && IsInside(key.z, size.z);
}

constexpr size_t CountCells(const Vector2Int &size) { return static_cast<size_t>(size.x) * size.y; }
constexpr size_t CountCells(const Vector3Int &size) { return CountCells(size.XY()) * size.z; }

// Returns the cell's index, counted in the order of GridCells or CubeCells.
constexpr size_t PlaceOf(const Vector2Int &key, const Vector2Int &size) {
    return static_cast<size_t>(key.y + size.y * key.x);
}
constexpr size_t PlaceOf(const Vector3Int &key, const Vector3Int &size) {
    return static_cast<size_t>(key.z + size.z * (key.y + size.y * key.x));
}

// One value for each cell, in the order of GridCells and CubeCells. A position outside throws an OutOfRangeError.
template <typename T, typename Key>
class CellList {
public:
    CellList() = default;
    explicit CellList(const Key &size) : list(CountCells(size)), size(size) {}

    const Key &Size() const { return size; }
    size_t Length() const { return list.size(); }
    bool HasKey(const Key &key) const { return IsInside(key, size); }
    size_t GetIndex(const Key &key) const {
        if (!HasKey(key))
            ThrowOutside(key, size);
        return PlaceOf(key, size);
    }
    T &operator[](const Key &key) { return list[GetIndex(key)]; }
    const T &operator[](const Key &key) const { return list[GetIndex(key)]; }
    auto begin() { return list.begin(); }
    auto end() { return list.end(); }
    auto begin() const { return list.begin(); }
    auto end() const { return list.end(); }

    bool operator==(const CellList &) const = default;

private:
    std::vector<T> list;
    Key size;
};

// One value for each pair of column and row.
template <typename T>
using Grid = CellList<T, Vector2Int>;
// One value for each column, row and depth.
template <typename T>
using Cube = CellList<T, Vector3Int>;

}
