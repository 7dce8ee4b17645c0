#pragma once

#include <algorithm>
#include <vector>

namespace Tarrowby {

// Returns the scroll position at which the view begins with this row or, near the end of the list, with the first row
// from which the rest fits into the view. So it never begins with half a row. The rows begin at these edges, and the
// last one ends at `end`.
inline float ScrollToRow(size_t row, const std::vector<float> &edges, float end, float view) {
    const auto last = std::ranges::find_if(edges, [&](float edge) { return end - edge <= view; });
    return last == edges.end() ? edges[row] : std::min(edges[row], *last);
}

}
