#pragma once

namespace LevelEditor {

// A mark on a field with a time in milliseconds since 1970, or with 0 or -1 for none: it is shown and typed as a date.
struct DatedTime {};

}
