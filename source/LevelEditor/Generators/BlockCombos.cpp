/*
 * Counts like an odometer through the forms of a level's blockers, holding just the current
 * position. Next reads out that position and then advances it, so isOver is known before the
 * following call. In partial mode, an outer binary counter picks which blockers take part.
 */
#include "LevelEditor/Generators/BlockCombos.h"

#include <limits>
#include <ranges>

namespace LevelEditor {

BlockCombos::BlockCombos(const Definitions &definitions, bool includePartialCombos)
    : includesPartial(includePartialCombos), isOver(definitions.empty()) {
    for (const auto &[id, definition] : definitions) {
        Blocker &blocker = blockers.emplace_back();
        if (definition)
            blocker.forms = definition->possibleBlockInfo;
        for (MatchGame::AbstractsBlockInfo &form : blocker.forms)
            form.abdOwnerId = id;
        // Partial mode starts with the first blocker alone, so the choice without blockers isn't
        // returned.
        blocker.isChosen = !includesPartial || blockers.size() == 1;
    }
}

int64_t BlockCombos::Count() const {
    if (blockers.empty())
        return 0;
    int64_t count = 1;
    for (const Blocker &blocker : blockers) {
        // A blocker without forms counts as one way. With includesPartial, leaving the blocker out is a further way.
        const int64_t ways = std::max<int64_t>(std::ssize(blocker.forms), 1) + includesPartial;
        if (__builtin_mul_overflow(count, ways, &count))
            return std::numeric_limits<int64_t>::max();
    }
    // Takes off the choice that leaves out all blockers. With 2 and 3 forms there are 2 * 3 = 6
    // choices, or 3 * 4 - 1 = 11 with partial ones.
    return count - includesPartial;
}

std::optional<BlockCombo> BlockCombos::Next() {
    if (isOver)
        return {};
    BlockCombo combo;
    for (const Blocker &blocker : blockers) {
        if (blocker.isChosen && !blocker.forms.empty())
            combo.push_back(blocker.forms[blocker.place]);
    }
    isOver = !Advance();
    return combo;
}

bool BlockCombos::Advance() {
    for (Blocker &blocker : blockers | std::views::reverse) {
        if (blocker.isChosen && ++blocker.place < blocker.forms.size())
            return true;
        blocker.place = 0;
    }
    if (!includesPartial)
        return false;
    // Moves on to the next choice of blockers. The first blocker changes fastest.
    for (Blocker &blocker : blockers) {
        // A binary count: first, second, both, then none, which ends it.
        blocker.isChosen = !blocker.isChosen;
        if (blocker.isChosen)
            return true;
    }
    return false;
}

}
