#pragma once

#include "Foundation/Value.h"

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

namespace StandIns {

// A filter for records, as requests to the administration service write it:
//
//     (state IN ('Setup', 'QA') AND NOT name LIKE 'old%') OR updated_at > 1767225600000 OR 'device 7' = ANY(devices)
//
// Columns are the records' members in snake case. AND binds tighter than OR, and keywords may have any letter case. A
// quote within a text is doubled. In LIKE, "%" stands for any characters, "_" for one, and a character after "\" for
// itself; ILIKE ignores the letter case. A comparison with null never holds, with or without NOT. Outside of texts,
// "%20" is a blank, since clients join their conditions with "%20AND%20".
class ResourceFilter {
public:
    using IsMember = std::function<bool(std::string_view name)>;

    // An empty text lets all records through; an invalid filter or an unknown column is a FormatError.
    ResourceFilter(std::string_view text, const IsMember &isMember);

    bool Admits(const Dictionary &record) const { return condition(record).value_or(false); }

private:
    using Condition = std::function<std::optional<bool>(const Dictionary &record)>;
    class Reader;

    Condition condition;
};

// Sorts by columns such as "updated_at DESC, name"; what is equal keeps its order, and null comes first.
void SortResources(std::vector<Dictionary> &records, std::string_view order, const ResourceFilter::IsMember &isMember);

}
