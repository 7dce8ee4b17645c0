/*
 * Reads the parts into a local array and stores them only once every piece has parsed, so invalid
 * text leaves all parts 0.
 */
#include "GameServices/quest/recurrence/Duration.h"

#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

namespace gs::quest {

Duration::Duration(std::string_view given) {
    const std::vector<std::string> pieces = Split(given, ':');
    if (pieces.size() > parts.size())
        return;
    decltype(parts) read{};
    // Aligns the pieces to the right: four pieces start at index 2, the days.
    size_t place = parts.size() - pieces.size();
    for (const std::string &piece : pieces) {
        const std::optional<int32_t> number = TryParse<int32_t>(piece);
        if (!number)
            return;
        read[place++] = *number;
    }
    parts = read;
    text = given;
}

}
