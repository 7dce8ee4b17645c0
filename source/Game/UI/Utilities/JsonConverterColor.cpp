/*
 * Converts a colour to a text of its red, green, blue and alpha values, separated by commas, and
 * back in the same order.
 */
#include "Game/UI/Utilities/JsonConverterColor.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

Value JsonConverterColor::WriteJson(const std::optional<Color> &color) {
    if (!color)
        return {};
    return Format("{0},{1},{2},{3}", double(color->r), double(color->g), double(color->b), double(color->a));
}

std::optional<Color> JsonConverterColor::ReadJson(const Value &value) {
    if (value.IsNull())
        return std::nullopt;
    if (!value.IsText())
        return Color::White;
    const std::vector<std::string> parts = Split(value.AsText(), ',');
    // Further parts are ignored: "1,0.5,0,1,7" reads like "1,0.5,0,1".
    if (parts.size() < 4)
        throw FormatError(Format("A colour has four numbers: {0}", value.AsText()));
    return Color(Parse<float>(parts[0]), Parse<float>(parts[1]), Parse<float>(parts[2]), Parse<float>(parts[3]));
}

}
