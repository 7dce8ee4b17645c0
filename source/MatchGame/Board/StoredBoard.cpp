#include "MatchGame/Board/StoredBoard.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace MatchGame {

namespace {

using Rows = std::vector<std::string>;

constexpr char32_t Nothing = U'.';

template <typename T>
const T *Lookup(const std::map<std::string, T> &legend, char32_t letter) {
    if (letter == Nothing)
        return nullptr;
    const std::string text = ToUtf8(std::u32string(1, letter));
    const auto found = legend.find(text);
    if (found == legend.end())
        throw FormatError("The board has a letter that stands for nothing: " + text);
    return &found->second;
}

// Gives the visitor each cell's column and row, and what stands there.
template <typename T, typename Visitor>
void Read(const Rows &rows, int height, const std::map<std::string, T> &legend, Visitor visit) {
    for (int row = 0; row < static_cast<int>(rows.size()); row++) {
        int x = 0;
        for (std::string_view rest = rows[row]; !rest.empty(); x++)
            visit(Vector2Int(x, height - 1 - row), Lookup(legend, TakeCharacter(rest)));
    }
}

// The letter that stands for the content, a new one where there is none yet.
template <typename T>
char32_t LetterFor(std::map<std::string, T> &legend, const T *content) {
    if (!content)
        return Nothing;
    for (const auto &[letter, known] : legend) {
        if (known == *content)
            return ToUtf32(letter).front();
    }
    for (char32_t letter = U'A';; letter++) {
        if (IsLetter(letter) && legend.emplace(ToUtf8(std::u32string(1, letter)), *content).second)
            return letter;
    }
}

// That of most rows.
size_t UsualLength(const StoredBoard &board) {
    std::map<size_t, int> rowsByLength;
    for (const Rows &layer : board.layers) {
        for (const std::string &row : layer)
            rowsByLength[ToUtf32(row).size()]++;
    }
    for (const std::string &row : board.tileRows)
        rowsByLength[ToUtf32(row).size()]++;
    const auto most = std::ranges::max_element(rowsByLength, {}, [](const auto &entry) { return entry.second; });
    return most == rowsByLength.end() ? 0 : most->first;
}

// Empty for a sound row.
template <typename T>
std::string FaultOf(const std::string &row, size_t usualLength, const std::map<std::string, T> &legend) {
    const std::u32string letters = ToUtf32(row);
    try {
        for (char32_t letter : letters)
            Lookup(legend, letter);
    } catch (const FormatError &error) {
        return error.what();
    }
    return letters.size() == usualLength ? ""
                                         : Format("The row has {0} cells, the others {1}", letters.size(), usualLength);
}

void SetLetter(Rows &rows, const Vector2Int &gridKey, char32_t letter) {
    std::string &row = rows.at(rows.size() - 1 - gridKey.y);
    std::u32string letters = ToUtf32(row);
    letters.at(gridKey.x) = letter;
    row = ToUtf8(letters);
}

}

Vector3Int StoredBoard::Size() const {
    Vector3Int size(0, 0, static_cast<int>(layers.size()));
    auto include = [&](const Rows &rows) {
        size.y = std::max(size.y, static_cast<int>(rows.size()));
        for (const std::string &row : rows)
            size.x = std::max(size.x, static_cast<int>(ToUtf32(row).size()));
    };
    for (const Rows &layer : layers)
        include(layer);
    include(tileRows);
    if (std::max({size.x, size.y, size.z}) > 256)
        throw FormatError("The board is too large: " + CellText(size));
    return size;
}

Cube<const StoredBlock *> StoredBoard::Blocks() const {
    Cube<const StoredBlock *> cube(Size());
    for (int depth = 0; depth < cube.Size().z; depth++) {
        Read(layers[depth], cube.Size().y, blocks,
             [&](const Vector2Int &gridKey, const StoredBlock *block) { cube[Vector3Int(gridKey, depth)] = block; });
    }
    return cube;
}

Grid<const TileData *> StoredBoard::Tiles() const {
    Grid<const TileData *> grid(Size().XY());
    Read(tileRows, grid.Size().y, tiles,
         [&](const Vector2Int &gridKey, const TileData *tile) { grid[gridKey] = tile; });
    return grid;
}

std::vector<StoredBoard::Fault> StoredBoard::FindFaults() const {
    const int32_t depths = Size().z;
    const size_t usualLength = UsualLength(*this);
    std::vector<Fault> faults;
    const auto check = [&](const Rows &rows, const auto &legend, const std::vector<Value> &path) {
        for (int32_t row = 0; row < std::ssize(rows); row++) {
            Fault fault{path, FaultOf(rows[row], usualLength, legend)};
            fault.path.push_back(row);
            if (!fault.text.empty())
                faults.push_back(std::move(fault));
        }
    };
    for (int32_t depth = 0; depth < depths; depth++)
        check(layers[depth], blocks, {"layers", depth});
    check(tileRows, tiles, {"tileRows"});
    return faults;
}

StoredBoard StoredBoard::Empty(const Vector3Int &size) {
    StoredBoard board;
    board.tileRows.assign(size.y, std::string(size.x, '.'));
    board.layers.assign(size.z, board.tileRows);
    return board;
}

void StoredBoard::SetBlock(const Vector3Int &cubeKey, const StoredBlock *block) {
    SetLetter(layers.at(cubeKey.z), cubeKey.XY(), LetterFor(blocks, block));
}

void StoredBoard::SetTile(const Vector2Int &gridKey, const TileData *tile) {
    SetLetter(tileRows, gridKey, LetterFor(tiles, tile));
}

void StoredBoard::Describe(TypeDescription<StoredBoard> type) {
    type.Fields<&StoredBoard::blocks, &StoredBoard::layers, &StoredBoard::tiles, &StoredBoard::tileRows>();
}

}
