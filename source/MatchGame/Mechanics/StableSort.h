#pragma once

#include <algorithm>

namespace MatchGame {

// Sorts a short list by a key of its items, and keeps equal ones in their order. Unlike std::stable_sort it allocates
// nothing, so it may run in a look-ahead.
template <typename List, typename KeyOf>
void StableSortBy(List &list, KeyOf keyOf) {
    const auto isBefore = [&](const auto &a, const auto &b) { return keyOf(a) < keyOf(b); };
    for (auto item = list.begin(); item != list.end(); ++item)
        std::rotate(std::upper_bound(list.begin(), item, *item, isBefore), item, item + 1);
}

}
