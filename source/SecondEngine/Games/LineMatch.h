#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Matching/Match.h"

namespace PuzzleGame {

struct DualVector3Int;

// A way to match: the player draws a line through neighbouring blocks of one colour, also diagonally. When he lets go
// and it is long enough, they all break.
class LineMatch final : public Mechanic, public IInitialSetup, public ITicker {
public:
    OrderedEvent<DualVector3Int> lineSegmentAdded, lineSegmentRemoved;
    // Raised when a line has matched. Of the Match, only `cells` is set.
    OrderedEvent<Match> lineMatched;
    OrderedEvent<Vector3Int> tryBreakAt;
    // Raised when a block on the player's line breaks before the line has matched: once for each cell of the line.
    OrderedEvent<Vector3Int> deselected;

    void InitialSetup() override { Clear(); }
    void Tick(const PuzzleGame::Tick &tick) override;
    // Adds a step to the line, from one cell to the next. A step back removes the last block from the line instead.
    void OnDrag(const DualVector3Int &drag);
    void OnDragEnded() { dragEnded = true; }
    void OnBreakBlock(const Block &block);

    static void Describe(TypeDescription<LineMatch> type);

private:
    static constexpr int32_t noColor = -1;

    Block FreeBlockAt(const Vector3Int &cell) const;
    bool IsOnLine(const Vector3Int &cell) const;
    bool IsValid() const;
    void Add(const Block &block);
    void Clear();

    int32_t minMatch = 2;
    Ref<Trait> color;
    TraitFilter matchFilter;

    // The blocks of the line in order; `match` has the cells where they stood.
    std::vector<Block> lineBlocks;
    Match match;
    int32_t currentColor = noColor;
    bool dragEnded = false;
    bool clearingLine = false;
};

}
