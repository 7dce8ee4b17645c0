/*
 * Names the value types, and checks or repairs text that should be UTF-8.
 */
#include "GameServices/msgpack/Format.h"

#include "Foundation/Text.h"
#include "GameServices/msgpack/MessagePackException.h"

namespace gs::msgpack {

std::string ToText(ValueType type) {
    // Indexed by the enum's value, so the order must match ValueType.
    static constexpr const char *names[]{"NIL", "BOOLEAN", "INTEGER", "FLOAT", "ARRAY", "MAP", "RAW", "LONG", "ULONG"};
    return names[size_t(type)];
}

std::string ToValidUtf8(std::string_view text) { return IsAscii(text) ? std::string(text) : ToUtf8(ToUtf32(text)); }

void RequireUtf8(std::string_view text) {
    while (!text.empty()) {
        // TakeCharacter returns U+FFFD for broken bytes but also for a genuine U+FFFD, so this
        // must be determined before it shortens the text.
        const bool spellsReplacement = text.starts_with("\uFFFD");
        if (TakeCharacter(text) == U'\uFFFD' && !spellsReplacement) {
            const FormatError cause("The text is not valid UTF-8");
            throw MessagePackException(cause.Message(), std::make_exception_ptr(cause));
        }
    }
}

}
