#pragma once

namespace LevelEditor {

// A mark for fields with a time in milliseconds since 1970 (0 or -1 for none), which are shown and typed as dates.
struct DatedTime {};

}
