#pragma once

#include "MatchGame/Board/BlockModel.h"
#include "MatchGame/Presentation/Views/BlockView.h"

#include "Hostside/Text/Label.h"

#include <map>

namespace MatchGame {

class BoardController;

// The numbers shown on a board's blocks: board.Part<BlockCounters>(). They change later than the simulator's, such as
// when a flying piece arrives.
class BlockCounters {
public:
    explicit BlockCounters(BoardController &) {}

    // Starts a counter with the value of the block's data field. One that exists is only reset if `anew` is true.
    void Begin(const BlockModel &block, BlockDataField::Key field, bool anew = false) {
        if (block.HasDataField(field) && (anew || !counters.contains({block.key, field})))
            counters[{block.key, field}] = block.GetDataField(field, true);
    }
    // Changes the counter, if there is one.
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
