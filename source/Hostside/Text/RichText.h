#pragma once

#include "Foundation/Geometry.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

// How a part of a text differs from the rest of its label.
struct TextStyle {
    bool isBold = false;
    bool isItalic = false;
    std::optional<Color32> color;
    // The size in canvas units. If it is 0, the label's size is used, multiplied by the factor.
    float size = 0;
    float sizeFactor = 1;
    // The width that every character takes, as a part of the font's size; 0 leaves it to the font.
    float fixedAdvance = 0;
    // The index in the list of links; -1 for none.
    int link = -1;

    bool operator==(const TextStyle &) const = default;
};

// A picture among the text.
struct TextSprite {
    std::string name;
    // Only used if there is no name.
    int index = 0;
};

struct StyledText {
    struct Run {
        // The run ends where the next one begins.
        size_t begin;
        TextStyle style;
        // The index in the list of sprites; -1 for text.
        int sprite = -1;
    };

    // The text without tags. Each sprite has a place-holding character.
    std::string text;
    std::vector<Run> runs;
    std::vector<std::string> links;
    std::vector<TextSprite> sprites;
};

// Takes the tags out of a text:
//
//     <b>  <i>  <color=#FFD040>  <color=red>  <size=48>  <size=150%>  <mspace=0.75em>  <link="terms">
//     <sprite name="coin">  <sprite index=5>  <br>
//
// All but the last three are closed as in </b>. What is no tag, or is written wrongly, stays as text.
StyledText ParseRichText(std::string_view text);

}

using namespace Hostside;
