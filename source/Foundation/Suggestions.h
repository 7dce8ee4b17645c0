#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <tuple>

// Suggests the right name when one is misspelt.
namespace Foundation {

// How many letters have to be changed, swapped, added or removed to get from one text to the other. If that is more
// than `most`, the result is any number above `most`.
size_t EditDistance(std::string_view from, std::string_view to, size_t most);

// Returns "; did you mean ...?" with the most similar name; empty if none is similar enough.
template <typename Names>
std::string SuggestionFrom(const Names &names, std::string_view wrong) {
    const size_t most = std::max<size_t>(2, wrong.size() / 4);
    // Compared by distance, then by length.
    std::tuple<size_t, size_t, std::string_view> nearest(most + 1, 0, "");
    for (const std::string_view name : names) {
        const size_t longer = std::max(name.size(), wrong.size()) - std::min(name.size(), wrong.size());
        if (longer <= most && name.size() > 2)
            nearest = std::min(nearest, std::tuple(EditDistance(wrong, name, most), longer, name));
    }
    if (std::get<0>(nearest) > most)
        return "";
    return std::string("; did you mean \"").append(std::get<2>(nearest)).append("\"?");
}

}

using namespace Foundation;
