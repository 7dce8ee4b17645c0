#pragma once

#include "Foundation/Lenient.h"

namespace gs::crm {

// Returns the number that is stored under the name, or 0. The name may have dots, so it isn't used as a path.
inline int64_t CountOf(const Dictionary &counters, std::string_view name) {
    return Lenient<int64_t>(counters, name).value_or(0);
}
inline void CountOneMore(const Dictionary &counters, std::string_view name) {
    counters.Set(name, int32_t(CountOf(counters, name) + 1));
}

}
