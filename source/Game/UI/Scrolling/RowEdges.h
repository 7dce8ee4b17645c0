#pragma once

#include <algorithm>
#include <vector>

namespace Tarrowby {

// Returns the scroll position at which a list begins with this row, or with an earlier row if all rows from there fit
// into the view. So a list never opens with half a row at its top. The rows begin at these edges, and the last one ends
// at `end`.
inline float ScrollToRow(size_t row, const std::vector<float> &edges, float end, float view) {
    const auto last = std::ranges::find_if(edges, [&](float edge) { return end - edge <= view; });
    return last == edges.end() ? edges[row] : std::min(edges[row], *last);
}

}
