#include "Foundation/Suggestions.h"

#include <algorithm>
#include <numeric>
#include <vector>

namespace Foundation {

size_t EditDistance(std::string_view from, std::string_view to, size_t most) {
    // `row[j]` is the distance between the first i characters of `from` and the first j of `to`. `last` and
    // `beforeLast` are the rows for i - 1 and i - 2.
    std::vector<size_t> beforeLast, last(to.size() + 1), row(to.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 1; i <= from.size(); ++i) {
        beforeLast.swap(last);
        last = row;
        row[0] = i;
        for (size_t j = 1; j <= to.size(); ++j) {
            row[j] = std::min({row[j - 1] + 1, last[j] + 1, last[j - 1] + (from[i - 1] == to[j - 1] ? 0 : 1)});
            if (i > 1 && j > 1 && from[i - 1] == to[j - 2] && from[i - 2] == to[j - 1])
                row[j] = std::min(row[j], beforeLast[j - 2] + 1);
        }
        // Later rows can't have smaller distances, so the result will be above `most`.
        if (std::ranges::min(row) > most)
            return most + 1;
    }
    return row.back();
}

}
