/*
 * Keeps a bingo card: draws its numbers, marks them and records which of its 12 lines are full.
 * Numbers and spaces are tied both ways, by numberPositions from space to number and by
 * spaceOfNumber back, and Initialize fills the two together. Marking a number sets the flag of its
 * space and then tests just the lines through it, so the line flags keep up with the marks. Bingos
 * and the blackout are counted from the line flags, and lines that lack one mark are found from
 * both kinds of flag.
 */
#include "Game/LiveEvents/Bingo/BingoV2Card.h"

#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

#include <algorithm>
#include <numeric>

namespace Tarrowby {

using enum BingoV2Card::BingoType;
using MarkResult = BingoV2Card::MarkResult;
using BingoDisplayType = BingoV2Card::BingoDisplayType;

void BingoV2Card::Initialize(Norvex::Randomizer &rand, int32_t newMaxNumber) {
    maxNumber = newMaxNumber;
    std::vector<int32_t> pool(size_t(maxNumber), 0);
    std::iota(pool.begin(), pool.end(), 1);
    // Has one entry more than there are numbers, so that a number is its own index. Entry 0 stays
    // INVALID, as the numbers begin at 1.
    spaceOfNumber.assign(size_t(maxNumber) + 1, INVALID);
    isMarked.fill(false);
    bingos.fill(false);
    for (size_t space = 0; space < numberPositions.size(); ++space) {
        // A drawn number leaves the pool, so none can appear twice. The card follows from the
        // values that rand gives and from maxNumber, so the event can make it again from a seed.
        const auto drawn = pool.begin() + rand.CreateInt(0, int32_t(pool.size()));
        numberPositions[space] = *drawn;
        spaceOfNumber[size_t(*drawn)] = int8_t(space);
        pool.erase(drawn);
    }
}

// --- Spaces ---

std::optional<int32_t> BingoV2Card::TryGetNumber(int32_t row, int32_t col) const {
    const int32_t space = GetSpaceIndex(row, col);
    // An empty spaceOfNumber shows that Initialize hasn't run. The positions hold zeros then,
    // which aren't numbers of a card.
    if (spaceOfNumber.empty() || space < 0 || space >= NUM_SPACES)
        return std::nullopt;
    return numberPositions[size_t(space)];
}

std::optional<BingoV2Card::NumberData> BingoV2Card::TryGetNumberData(int32_t number) const {
    // Turns away a number out of range, a number that isn't on this card, and any number before
    // Initialize, when the list is empty.
    if (number < 0 || number >= std::ssize(spaceOfNumber) || spaceOfNumber[size_t(number)] == INVALID)
        return std::nullopt;
    const int32_t space = spaceOfNumber[size_t(number)];
    // Splits the index into its place: space 13 is row 2, column 3.
    return NumberData(*this, space / DIMENSION, space % DIMENSION);
}

std::optional<BingoV2Card::NumberData> BingoV2Card::TryGetNumberData(int32_t row, int32_t col) const {
    const std::optional<int32_t> number = TryGetNumber(row, col);
    return number ? TryGetNumberData(*number) : std::nullopt;
}

int32_t BingoV2Card::NumSpacesMarked() const { return int32_t(std::ranges::count(isMarked, true)); }

// --- Marking ---

BingoV2Card::Marking BingoV2Card::MarkNumber(int32_t number) {
    const std::optional<NumberData> data = TryGetNumberData(number);
    if (!data)
        return {MarkResult::Miss};
    if (data->IsMarked())
        return {MarkResult::Invalid};
    // Must be set before the lines are tested, since TryCompleteBingo reads it.
    isMarked[size_t(GetSpaceIndex(data->row, data->col))] = true;
    // None of the lines through this space can have been full before, so the growth of the count
    // is the number of lines it fills: up to four at the centre, which lies on both diagonals.
    const int32_t bingosBefore = NumBingos();
    TryCompleteBingo(Row, data->row);
    TryCompleteBingo(Column, data->col);
    if (data->IsOnTopLeftDiagonal())
        TryCompleteBingo(DiagonalTopLeft, 0);
    if (data->IsOnBottomLeftDiagonal())
        TryCompleteBingo(DiagonalBottomLeft, 0);
    const int32_t completed = NumBingos() - bingosBefore;
    if (completed == 0)
        return {MarkResult::Hit};
    // A plain hit needs no test for a blackout, because the last open space of the card also fills
    // at least its row and its column.
    return {BlackoutCompleted() ? MarkResult::CompletedBlackout : MarkResult::CompletedBingo, completed};
}

MarkResult BingoV2Card::MarkNumber(int32_t row, int32_t col) {
    const std::optional<int32_t> number = TryGetNumber(row, col);
    // Drops the number of completed lines, which only the other overload returns.
    return number ? MarkNumber(*number).Result : MarkResult::Invalid;
}

// --- Lines ---

size_t BingoV2Card::GetBingoArrayIndex(BingoType type, int32_t index) {
    // Rows take places 0 to 4, columns 5 to 9 and the diagonals 10 and 11, so column 3 is at 8.
    // The index is ignored for a diagonal.
    switch (type) {
    case Row:
        return size_t(index);
    case Column:
        return size_t(DIMENSION + index);
    case DiagonalTopLeft:
        return 2 * DIMENSION;
    case DiagonalBottomLeft:
        return 2 * DIMENSION + 1;
    }
    return 0;
}

BingoV2Card::LineIterators BingoV2Card::GetBingoIterators(BingoType type, int32_t index) {
    switch (type) {
    case Row:
        return {index, 0, 0, 1};
    case Column:
        return {0, index, 1, 0};
    case DiagonalTopLeft:
        return {0, 0, 1, 1};
    case DiagonalBottomLeft:
        // Climbs from row 4, column 0 through the centre to row 0, column 4. Row and column add up
        // to 4 all the way, which is what IsOnBottomLeftDiagonal tests.
        return {DIMENSION - 1, 0, -1, 1};
    }
    return {};
}

void BingoV2Card::TryCompleteBingo(BingoType type, int32_t index) {
    const LineIterators line = GetBingoIterators(type, index);
    for (int32_t i = 0; i < DIMENSION; ++i)
        if (!isMarked[size_t(GetSpaceIndex(line.Row + i * line.RowDelta, line.Col + i * line.ColDelta))])
            return;
    // A flag is set here and stays set until Initialize clears them all, as marks are never taken
    // back.
    bingos[GetBingoArrayIndex(type, index)] = true;
}

std::optional<BingoV2Card::NumberData> BingoV2Card::TryGetAlmostBingo(BingoType type, int32_t index) const {
    if (spaceOfNumber.empty() || IsBingoCompleted(type, index))
        return std::nullopt;
    const LineIterators line = GetBingoIterators(type, index);
    std::optional<NumberData> open;
    for (int32_t i = 0; i < DIMENSION; ++i) {
        const NumberData data(*this, line.Row + i * line.RowDelta, line.Col + i * line.ColDelta);
        if (data.IsMarked())
            continue;
        // This is the second open space, so one mark wouldn't fill the line.
        if (open)
            return std::nullopt;
        open = data;
    }
    // Holds a space whenever the loop ends: a line without an open one has its flag set and was
    // turned away at the top.
    return open;
}

std::vector<BingoV2Card::NumberData> BingoV2Card::AlmostBingoSpaces() const {
    std::vector<NumberData> spaces;
    const auto add = [&](BingoType type, int32_t index) {
        if (const std::optional<NumberData> data = TryGetAlmostBingo(type, index))
            spaces.push_back(*data);
    };
    for (int32_t i = 0; i < DIMENSION; ++i) {
        add(Row, i);
        add(Column, i);
    }
    add(DiagonalBottomLeft, 0);
    add(DiagonalTopLeft, 0);
    return spaces;
}

std::vector<BingoV2Card::Line> BingoV2Card::NumberData::CompletedBingos() const {
    std::vector<Line> lines;
    const auto add = [&](BingoType type, int32_t index) {
        if (card->IsBingoCompleted(type, index))
            lines.push_back({type, index});
    };
    // Inside NumberData the bare name Row means its method, so the enumerator needs the qualifier.
    add(BingoType::Row, row);
    add(BingoType::Column, col);
    if (IsOnTopLeftDiagonal())
        add(DiagonalTopLeft, 0);
    if (IsOnBottomLeftDiagonal())
        add(DiagonalBottomLeft, 0);
    return lines;
}

int32_t BingoV2Card::NumBingos() const { return int32_t(std::ranges::count(bingos, true)); }

BingoDisplayType BingoV2Card::GetBingoDisplayType(bool completedBlackout, int32_t numBingos) {
    // Tested first, since the mark that brings a blackout fills several lines and would otherwise
    // count as a combo.
    if (completedBlackout)
        return BingoDisplayType::BlackoutBingo;
    return numBingos > 1    ? BingoDisplayType::ComboBingo
           : numBingos == 1 ? BingoDisplayType::Bingo
                            : BingoDisplayType::None;
}

std::string BingoV2Card::ToString() const {
    // The largest number sets the width. With a maximum of 75, the number 7 is written as 07 and a
    // blank, and a mark as one letter and two blanks, so both take three characters.
    const size_t digits = ToText(maxNumber).size();
    const std::string blanks(digits, ' ');
    std::string text = "<mspace=0.75em>" + blanks;
    for (const char letter : std::string_view("BING"))
        text += letter + blanks;
    text += "O";
    for (int32_t space = 0; space < NUM_SPACES; ++space) {
        if (space % DIMENSION == 0)
            text += "\n  ";
        const std::optional<NumberData> data = TryGetNumberData(space / DIMENSION, space % DIMENSION);
        if (data && !data->IsMarked())
            text += ToText(data->Number(), "D" + ToText(digits)) + " ";
        else
            text += (!data ? "" : data->InBingo() ? "O" : "X") + blanks;
    }
    return text + "</mspace>";
}

// These names are strings of their own and place the enums under another class than the C++ code
// does, so renaming the C++ types doesn't change them.
DESCRIBED_ENUM(MarkResult, "Tarrowby.BingoV2GemModel.BingoCard.MarkResult", {"Invalid", MarkResult::Invalid},
               {"Miss", MarkResult::Miss}, {"Hit", MarkResult::Hit}, {"CompletedBingo", MarkResult::CompletedBingo},
               {"CompletedBlackout", MarkResult::CompletedBlackout})
DESCRIBED_ENUM(BingoDisplayType, "Tarrowby.BingoV2GemModel.BingoCard.BingoDisplayType",
               {"None", BingoDisplayType::None}, {"Bingo", BingoDisplayType::Bingo},
               {"ComboBingo", BingoDisplayType::ComboBingo}, {"BlackoutBingo", BingoDisplayType::BlackoutBingo})

}
