#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Norvex {
class Randomizer;
}

namespace Tarrowby {

// The card of Truffle Bingo: 25 numbers in five rows, which are marked as they are drawn. A full row, column or
// diagonal is a bingo, a full card a blackout. The card isn't saved: the event makes it again from its seed, and
// repeats the marks.
class BingoV2Card {
public:
    static constexpr int32_t INVALID = -1;
    static constexpr int32_t DIMENSION = 5;
    static constexpr int32_t NUM_SPACES = 25;

    enum class BingoType : int32_t { Row, Column, DiagonalTopLeft, DiagonalBottomLeft };
    enum class MarkResult : int32_t { Invalid, Miss, Hit, CompletedBingo, CompletedBlackout };
    enum class BingoDisplayType : int32_t { None, Bingo, ComboBingo, BlackoutBingo };

    // A row, column or diagonal. Index says which row or column.
    struct Line {
        BingoType Type;
        int32_t Index;
        bool operator==(const Line &) const = default;
    };
    // The first space of a line, and the steps to its next space.
    struct LineIterators {
        int32_t Row = 0, Col = 0, RowDelta = 0, ColDelta = 0;
    };

    // One space with its number. It reads from the card, so it mustn't outlive the card.
    class NumberData {
    public:
        int32_t Row() const { return row; }
        int32_t Col() const { return col; }
        int32_t Number() const { return card->numberPositions[size_t(GetSpaceIndex(row, col))]; }
        bool IsMarked() const { return card->isMarked[size_t(GetSpaceIndex(row, col))]; }
        bool IsOnTopLeftDiagonal() const { return row == col; }
        bool IsOnBottomLeftDiagonal() const { return row + col == DIMENSION - 1; }
        bool InBingo() const { return !CompletedBingos().empty(); }
        // The full lines through this space: row, column, diagonals.
        std::vector<Line> CompletedBingos() const;

    private:
        friend class BingoV2Card;
        NumberData(const BingoV2Card &card, int32_t row, int32_t col) : card(&card), row(row), col(col) {}

        const BingoV2Card *card;
        int32_t row, col;
    };

    // Draws 25 different numbers up to maxNumber, which must be at least 25.
    void Initialize(Norvex::Randomizer &rand, int32_t maxNumber);
    int32_t MaxNumber() const { return maxNumber; }

    struct Marking {
        MarkResult Result = MarkResult::Invalid;
        int32_t NumBingosCompleted = 0;
    };
    // Returns Invalid for a space that is already marked or outside the card, and Miss for a number that isn't on the
    // card.
    Marking MarkNumber(int32_t number);
    MarkResult MarkNumber(int32_t row, int32_t col);

    std::optional<int32_t> TryGetNumber(int32_t row, int32_t col) const;
    std::optional<NumberData> TryGetNumberData(int32_t number) const;
    std::optional<NumberData> TryGetNumberData(int32_t row, int32_t col) const;

    bool IsBingoCompleted(BingoType type, int32_t index) const { return bingos[GetBingoArrayIndex(type, index)]; }
    // The only space that a line still needs, or nullopt.
    std::optional<NumberData> TryGetAlmostBingo(BingoType type, int32_t index) const;
    // The missing space of each line that lacks only one. A space that completes several lines appears several times.
    std::vector<NumberData> AlmostBingoSpaces() const;
    static LineIterators GetBingoIterators(BingoType type, int32_t index);

    int32_t NumBingos() const;
    bool BlackoutCompleted() const { return NumBingos() == int32_t(bingos.size()); }
    int32_t NumSpacesMarked() const;
    static BingoDisplayType GetBingoDisplayType(bool completedBlackout, int32_t numBingos);

    // For developers: marked spaces are an X, or an O in a full line.
    std::string ToString() const;

private:
    static int32_t GetSpaceIndex(int32_t row, int32_t col) { return col + row * DIMENSION; }
    static size_t GetBingoArrayIndex(BingoType type, int32_t index);
    void TryCompleteBingo(BingoType type, int32_t index);

    int32_t maxNumber = 0;
    // The index of each number's space, or INVALID. Empty before Initialize.
    std::vector<int8_t> spaceOfNumber;
    std::array<int32_t, NUM_SPACES> numberPositions{};
    std::array<bool, NUM_SPACES> isMarked{};
    // Whether each line is full: the rows, the columns, and the two diagonals.
    std::array<bool, 2 * DIMENSION + 2> bingos{};
};

}
