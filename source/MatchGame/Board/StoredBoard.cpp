/*
 * Turns rows of letters into grids of pointers to block and tile data, and draws such content back
 * into the rows. Reading goes from Size through Read and Lookup; drawing goes through Draw, which
 * gets its letter from LetterFor. Rows run from the top down while y counts from the bottom, so
 * both ways flip the row with the height of the whole board. The pointers in the grids point into
 * this board's own legends, so they last only as long as those entries. FindFaults uses the same
 * Lookup, but turns its exceptions into messages.
 */
#include "MatchGame/Board/StoredBoard.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <set>

namespace MatchGame {

namespace {

using Rows = std::vector<std::string>;

constexpr char32_t Nothing = U'.';

template <typename T>
const T *Lookup(const std::map<std::string, T> &legend, char32_t letter) {
    // The dot is tested before the legend, so a legend entry for a dot has no effect on reading.
    if (letter == Nothing)
        return nullptr;
    const std::string text = ToUtf8(std::u32string(1, letter));
    const auto found = legend.find(text);
    if (found == legend.end())
        throw FormatError("The board has a letter that stands for nothing: " + text);
    return &found->second;
}

// Calls the visitor with the column and row of each cell, and with its content.
template <typename T, typename Visitor>
void Read(const Rows &rows, int height, const std::map<std::string, T> &legend, Visitor visit) {
    // The height is the whole board's, not that of these rows. With a height of 3, row 0 is y = 2
    // and row 2 is y = 0; a drawing of two rows then fills y = 2 and y = 1, and the visitor isn't
    // called for y = 0.
    for (int row = 0; row < static_cast<int>(rows.size()); row++) {
        int x = 0;
        // Taking a character shortens the rest by one letter, which may be several bytes, so x
        // counts letters and not bytes.
        for (std::string_view rest = rows[row]; !rest.empty(); x++)
            visit(Vector2Int(x, height - 1 - row), Lookup(legend, TakeCharacter(rest)));
    }
}

template <typename T>
using Legend = std::map<std::string, T>;

// Returns the letter for the content, and adds a new one if there is none yet. The board's own letters come first.
template <typename T>
std::string LetterFor(Legend<T> &own, const Legend<T> *common, const T *content) {
    if (!content)
        return {char(Nothing)};
    // A new letter must be free in both legends. If it were already in the common one, the own
    // entry would hide the common meaning.
    const auto isFree = [&](const std::string &letter) {
        return !own.contains(letter) && !(common && common->contains(letter));
    };
    for (const auto &[letter, known] : own) {
        if (known == *content)
            return letter;
    }
    // A common letter that the board itself defines is skipped, because it would be read with the
    // board's own meaning. A letter found here isn't copied into the own legend, and Blocks and
    // Tiles look only there, so the caller has to supply the entry before reading the board.
    for (const auto &[letter, known] : common ? *common : Legend<T>()) {
        if (known == *content && !own.contains(letter))
            return letter;
    }
    // Goes up from A until a letter is free: if A and B are taken, the content gets C. The own
    // legend stores a copy of the content.
    for (char32_t letter = U'A';; letter++) {
        const std::string text = ToUtf8(std::u32string(1, letter));
        if (IsLetter(letter) && isFree(text)) {
            own.emplace(text, *content);
            return text;
        }
    }
}

// The length that most rows have.
size_t UsualLength(const StoredBoard &board) {
    std::map<size_t, int> rowsByLength;
    for (const Rows &layer : board.layers) {
        for (const std::string &row : layer)
            rowsByLength[ToUtf32(row).size()]++;
    }
    for (const std::string &row : board.tileRows)
        rowsByLength[ToUtf32(row).size()]++;
    // The map is sorted by length and the first maximum wins, so in a tie the shorter length is
    // the usual one: two rows of 4 and two of 5 give 4.
    const auto most = std::ranges::max_element(rowsByLength, {}, [](const auto &entry) { return entry.second; });
    return most == rowsByLength.end() ? 0 : most->first;
}

// Returns what is wrong with the row; empty if nothing is.
template <typename T>
std::string FaultOf(const std::string &row, size_t usualLength, const std::map<std::string, T> &legend) {
    const std::u32string letters = ToUtf32(row);
    // An unknown letter is reported before a wrong length, so a row with both faults gives only
    // the message about the letter.
    try {
        for (char32_t letter : letters)
            Lookup(legend, letter);
    } catch (const FormatError &error) {
        return error.what();
    }
    return letters.size() == usualLength ? ""
                                         : Format("The row has {0} cells, the others {1}", letters.size(), usualLength);
}

// Gives the same height as Size, but without measuring the rows or checking the limit.
size_t Height(const StoredBoard &board) {
    size_t height = board.tileRows.size();
    for (const Rows &layer : board.layers)
        height = std::max(height, layer.size());
    return height;
}

template <typename T>
bool Shows(const Legend<T> &own, const Legend<T> *common, const std::string &letter, const T *content) {
    // The own legend is asked first, as in LetterFor. A letter that neither legend has, such as
    // the dot, counts as showing no content.
    const auto found = own.find(letter);
    if (found != own.end())
        return content && found->second == *content;
    const auto shared = common ? common->find(letter) : own.end();
    return common && shared != common->end() ? content && shared->second == *content : !content;
}

// Sets the content of one cell. Rows that are missing at the end are only added if there is content to draw.
template <typename T>
void Draw(const StoredBoard &board, Rows &rows, const Vector2Int &gridKey, Legend<T> &own, const Legend<T> *common,
          const T *content) {
    // In a board of height 3, y = 0 is row 2. The result is unsigned, so y has to be below the
    // height.
    const size_t row = Height(board) - 1 - size_t(gridKey.y);
    if (row >= rows.size()) {
        if (!content)
            return;
        // The new rows, including those between the old end and this one, get dots for the full
        // width, so that the column below exists.
        rows.resize(row + 1, std::string(size_t(board.Size().x), char(Nothing)));
    }
    // The row is decoded first so that the column counts letters. A column beyond the row's end
    // makes at() throw.
    std::u32string letters = ToUtf32(rows[row]);
    char32_t &letter = letters.at(size_t(gridKey.x));
    // Returning before LetterFor keeps the legend free of needless entries and leaves the drawing
    // as it was.
    if (Shows(own, common, ToUtf8(std::u32string(1, letter)), content))
        return;
    letter = ToUtf32(LetterFor(own, common, content)).front();
    rows[row] = ToUtf8(letters);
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
    // Exactly 256 still passes. The check comes before Blocks and Tiles create their grids, so an
    // oversized board throws first.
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
    // The grid covers the whole board, not just tileRows, so its columns and rows match those of
    // Blocks.
    Grid<const TileData *> grid(Size().XY());
    Read(tileRows, grid.Size().y, tiles,
         [&](const Vector2Int &gridKey, const TileData *tile) { grid[gridKey] = tile; });
    return grid;
}

std::vector<StoredBoard::Fault> StoredBoard::FindFaults() const {
    // Size throws for a board above the limit, so such a board gets an exception instead of a list
    // of faults.
    const int32_t depths = Size().z;
    const size_t usualLength = UsualLength(*this);
    std::vector<Fault> faults;
    // One mistake can show in many rows: without its legend, for example, each letter is unknown. So of the messages
    // that differ only in their last word, such as the letter, only the first is reported.
    std::set<std::string> told;
    const auto check = [&](const Rows &rows, const auto &legend, const std::vector<Value> &path) {
        for (int32_t row = 0; row < std::ssize(rows); row++) {
            Fault fault{path, FaultOf(rows[row], usualLength, legend)};
            fault.path.push_back(row);
            // The set is shared by all layers and the tile rows. If most rows have 4 cells, two
            // rows of 3 and one of 5 give two faults: the second row of 3 repeats a message, while
            // 5 makes a new one.
            if (!fault.text.empty() && told.insert(fault.text.substr(0, fault.text.rfind(' '))).second)
                faults.push_back(std::move(fault));
        }
    };
    for (int32_t depth = 0; depth < depths; depth++)
        check(layers[depth], blocks, {"layers", depth});
    check(tileRows, tiles, {"tileRows"});
    return faults;
}

// Each layer starts as a copy of the dotted tile rows, so all drawings have the full size. Both
// legends start empty.
StoredBoard StoredBoard::Empty(const Vector3Int &size) {
    StoredBoard board;
    board.tileRows.assign(size.y, std::string(size.x, '.'));
    board.layers.assign(size.z, board.tileRows);
    return board;
}

void StoredBoard::SetBlock(const Vector3Int &cubeKey, const StoredBlock *block, const StoredBoard *legends) {
    const size_t depth = size_t(cubeKey.z);
    // Layers are added only for content; clearing a cell above the last layer changes nothing. New
    // layers have no rows until Draw adds them.
    if (block && depth >= layers.size())
        layers.resize(depth + 1);
    if (depth < layers.size())
        Draw(*this, layers[depth], cubeKey.XY(), blocks, legends ? &legends->blocks : nullptr, block);
}

void StoredBoard::SetTile(const Vector2Int &gridKey, const TileData *tile, const StoredBoard *legends) {
    Draw(*this, tileRows, gridKey, tiles, legends ? &legends->tiles : nullptr, tile);
}

void StoredBoard::Describe(TypeDescription<StoredBoard> type) {
    type.Fields<&StoredBoard::blocks, &StoredBoard::layers, &StoredBoard::tiles, &StoredBoard::tileRows>();
}

}
