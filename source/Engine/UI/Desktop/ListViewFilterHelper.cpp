/*
 * Cuts a search into lower-case words, then tests names against them by substring or, for long
 * lists, by whole name.
 */
#include "Engine/UI/Desktop/ListViewFilterHelper.h"

#include "Foundation/Text.h"

#include <algorithm>

namespace Norvex {

FilterWords::FilterWords(std::string_view search) {
    constexpr std::string_view delimiters = " ,\n\r";
    const std::string lower = ToLower(search);
    for (size_t begin = lower.find_first_not_of(delimiters); begin != std::string::npos;) {
        const size_t end = lower.find_first_of(delimiters, begin);
        words.push_back(lower.substr(begin, end - begin));
        // After the last word, end is npos, so this gives npos too and the loop ends.
        begin = lower.find_first_not_of(delimiters, end);
    }
    // Repeated words count too: 500 are still searched as parts of names, 501 as whole names.
    if (words.size() > fullSearchThreshold)
        names.insert(words.begin(), words.end());
}

bool FilterWords::Finds(std::string_view name) const {
    const std::string lower = ToLower(name);
    if (!names.empty())
        return names.contains(lower);
    return std::ranges::any_of(words, [&](const std::string &word) { return lower.find(word) != std::string::npos; });
}

}
