#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Bytes.h"
#include "Hostside/Text/FontFace.h"

#include <array>
#include <string>
#include <vector>

namespace Hostside {

// A family of font files, and other fonts that stand in for characters it does not have:
//
//     { "type": "Font", "regular": "fonts/Quicksand-Medium.ttf", "bold": "fonts/Quicksand-Bold.ttf",
//       "fallbacks": ["fonts/Symbols"] }
//
// A missing style, such as bold, is made from the regular one. A file that is not below content/ is looked for by its
// name among the fonts of the system.
class Font : public DataAsset {
public:
    // The font of labels that name no other one: "fonts/Default".
    static Font *Default();
    // Makes a font from a font file in memory. Throws a FormatError if it is none.
    static Owned<Font> Create(std::string file, std::string name = {});

    const std::vector<Ref<Font>> &Fallbacks() const { return fallbacks; }
    // Visible labels use the new fallbacks at once.
    void SetFallbacks(std::vector<Ref<Font>> fonts);

    // Whether the font or one of its fallbacks can show the character.
    bool CanShow(char32_t character) const { return FindFace(character, false, false).face != nullptr; }

    struct Choice {
        const FontFace *face = nullptr;
        // Set if the font lacks the wanted style. Then the glyphs of another style are changed when they are drawn.
        bool needsThickening = false;
        bool needsSlant = false;

        bool operator==(const Choice &) const = default;
    };
    // Looks in the fallbacks, too. The result has no face if no font has the character.
    Choice FindFace(char32_t character, bool isBold, bool isItalic) const;
    // This font's own face for the style, never a fallback's; null if its files are missing.
    Choice OwnFace(bool isBold, bool isItalic) const;

    static void Describe(TypeDescription<Font> type);

protected:
    void OnLoaded() override;

private:
    std::string regular;
    std::string bold;
    std::string italic;
    std::string boldItalic;
    std::vector<Ref<Font>> fallbacks;

    // The faces for regular, bold, italic, and both. They stay open as long as the program runs.
    std::array<const FontFace *, 4> faces{};
    // Set while the fallbacks are searched, since fonts may refer to each other in a circle.
    mutable bool isAsked = false;
};

}

using namespace Hostside;
