/*
 * Looks up colours by name and describes the asset's fields for the type system.
 */
#include "MatchGame/Board/ColorSet.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// The match is exact and the first one wins: in red, blue, red, the name red gives 0.
int32_t ColorSet::GetColorIndex(std::string_view name) const {
    for (size_t i = 0; i < colors.size(); i++) {
        if (colors[i].name == name)
            return static_cast<int32_t>(i);
    }
    return -1;
}

void ColorSet::Color::Describe(TypeDescription<Color> type) { type.Fields<&Color::name, &Color::color>(); }
void ColorSet::Describe(TypeDescription<ColorSet> type) { type.Base<NamedAsset>().Fields<&ColorSet::colors>(); }
DESCRIBED_TYPE(ColorSet, "MatchGame.ColorSet")

}
