#pragma once

#include "Foundation/Lenient.h"

namespace gs::crm {

// How often something has happened to each of the older campaigns, or at each trigger. Their names may have dots.
inline int64_t CountOf(const Dictionary &counters, std::string_view name) {
    return Lenient<int64_t>(counters, name).value_or(0);
}
inline void CountOneMore(const Dictionary &counters, std::string_view name) {
    counters.Set(name, int32_t(CountOf(counters, name) + 1));
}

}
