#pragma once

#include <algorithm>
#include <vector>

namespace Tarrowby {

// A list never opens with half a row at its top. This is how far it is scrolled to begin with one of them, or with an
// earlier one where all that follow it fit into the view. The rows begin at these edges, and end at the last height.
inline float ScrollToRow(size_t row, const std::vector<float> &edges, float end, float view) {
    const auto last = std::ranges::find_if(edges, [&](float edge) { return end - edge <= view; });
    return last == edges.end() ? edges[row] : std::min(edges[row], *last);
}

}
