#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Writes a colour as one text, such as "1,0.5,0,1", in the same way for all languages. A missing colour becomes null.
struct JsonConverterColor {
    static bool CanConvert(const Type &type) { return &type == &Type::Of<Color>(); }
    static Value WriteJson(const std::optional<Color> &color);
    // Reads a colour from its text. Returns nullopt for null, and white for any other type. Throws a FormatError for a
    // text without four numbers.
    static std::optional<Color> ReadJson(const Value &value);
};

}
