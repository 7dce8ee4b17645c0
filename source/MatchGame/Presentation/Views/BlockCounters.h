#pragma once

#include "MatchGame/Board/BlockModel.h"
#include "MatchGame/Presentation/Views/BlockView.h"

#include "Hostside/Text/Label.h"

#include <map>

namespace MatchGame {

class BoardController;

// The numbers that blocks show. They go on counting while pieces arrive; the rules only say where they begin. A board
// has its own: board.Part<BlockCounters>().
class BlockCounters {
public:
    explicit BlockCounters(BoardController &) {}

    // From what the block says, unless it counts already.
    void Begin(const BlockModel &block, BlockDataField::Key field, bool anew = false) {
        if (block.HasDataField(field) && (anew || !counters.contains({block.key, field})))
            counters[{block.key, field}] = block.GetDataField(field, true);
    }
    // Changes nothing where there is no counter.
    void Add(const BlockView &view, int32_t blockKey, BlockDataField::Key field, int32_t change) {
        const auto counter = counters.find({blockKey, field});
        Label *label = view.GetComponentInChildren<Label>();
        if (counter == counters.end() || !label)
            return;
        counter->second += change;
        label->SetText(std::to_string(counter->second));
    }

private:
    std::map<std::pair<int32_t, BlockDataField::Key>, int32_t> counters;
};

}
