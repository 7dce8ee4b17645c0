#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// A colour as one text, "1,0.5,0,1", whatever the player's language. None is null.
struct JsonConverterColor {
    static bool CanConvert(const Type &type) { return &type == &Type::Of<Color>(); }
    static Value WriteJson(const std::optional<Color> &color);
    // What is no text reads as white; a text without four numbers is a FormatError.
    static std::optional<Color> ReadJson(const Value &value);
};

}
