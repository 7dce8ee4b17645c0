#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"

#include <optional>

namespace LevelEditor {

// One form for each abstract blocker. The blocker's id stands in each form's abdOwnerId.
using BlockCombo = std::vector<MatchGame::AbstractsBlockInfo>;

// All ways to choose a form for each abstract blocker of a level, of which there can be very many: they are made one by
// one. The last blocker changes fastest.
class BlockCombos {
public:
    // The blockers in use, by their ids, in their order.
    using Definitions = std::vector<std::pair<int32_t, Ref<MatchGame::AbstractsBlockerDefinition>>>;

    // With includePartialCombos some blockers may also be left out: their cells stay empty.
    BlockCombos(const Definitions &definitions, bool includePartialCombos);

    // The number of all choices. If it is too large for an int64_t, the largest int64_t.
    int64_t Count() const;
    // Returns the next choice; nullopt after the last one.
    std::optional<BlockCombo> Next();

private:
    struct Blocker {
        std::vector<MatchGame::AbstractsBlockInfo> forms;
        size_t place = 0;
        bool isChosen = true;
    };
    bool Advance();

    std::vector<Blocker> blockers;
    const bool includesPartial;
    bool isOver;
};

}
