#pragma once

#include "MatchGame/Board/NameId.h"

#include "Foundation/Geometry.h"

#include <vector>

namespace MatchGame {

// The names of a board's colours, by index.
class ColorSet : public NamedAsset {
public:
    struct Color {
        std::string name;
        Foundation::Color color = Foundation::Color::Black;
        static void Describe(TypeDescription<Color> type);
    };

    std::vector<Color> colors;

    // Returns -1 when no colour has the name.
    int32_t GetColorIndex(std::string_view name) const;
    const Color *GetColor(int32_t index) const {
        return index >= 0 && size_t(index) < colors.size() ? &colors[index] : nullptr;
    }
    static void Describe(TypeDescription<ColorSet> type);
};

}
