#pragma once

#include "Foundation/Conversion.h"

namespace gs::expr {

// A value as it is joined to a text or shown in a message. Null is empty. A container gives only its kind, as it may be
// the player's whole state.
inline std::string TextOf(const Value &value) {
    switch (value.Kind()) {
    case ValueKind::Null:
        return {};
    case ValueKind::List:
        return "list";
    case ValueKind::Dictionary:
        return "dictionary";
    case ValueKind::Object:
        return "object";
    default:
        return Convert<std::string>(value);
    }
}

}
