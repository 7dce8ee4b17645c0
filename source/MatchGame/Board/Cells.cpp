/*
 * Formats cell keys as text and raises the range errors, whose messages give both key and size,
 * such as "gridKey: (9, 0) range: (9, 9)".
 */
#include "MatchGame/Board/Cells.h"

namespace MatchGame {

std::string CellText(const Vector2Int &key) { return "(" + std::to_string(key.x) + ", " + std::to_string(key.y) + ")"; }
std::string CellText(const Vector3Int &key) {
    return "(" + std::to_string(key.x) + ", " + std::to_string(key.y) + ", " + std::to_string(key.z) + ")";
}

// Refuses negative sizes as well as zero, so a full scan visits at least one cell.
CubeCells::CubeCells(const Vector3Int &size) : size(size) {
    if (size.x < 1 || size.y < 1 || size.z < 1)
        throw OutOfRangeError("All dimensions must be nonzero: " + CellText(size));
}

void ThrowOutside(const Vector3Int &cubeKey, const Vector3Int &size) {
    throw OutOfRangeError("cubeKey: " + CellText(cubeKey) + " range: " + CellText(size));
}
void ThrowOutside(const Vector2Int &gridKey, const Vector2Int &size) {
    throw OutOfRangeError("gridKey: " + CellText(gridKey) + " range: " + CellText(size));
}

}
