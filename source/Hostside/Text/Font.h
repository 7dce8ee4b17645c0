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
// A missing cut is made from the regular one. A file that is not below content/ is looked for by its name among the
// fonts of the system.
class Font : public DataAsset {
public:
    // What labels have that name no other one: "fonts/Default".
    static Font *Default();
    // From a font file in memory. A FormatError where it is none.
    static Owned<Font> Create(std::string file, std::string name = {});

    const std::vector<Ref<Font>> &Fallbacks() const { return fallbacks; }
    // Labels that are shown follow it.
    void SetFallbacks(std::vector<Ref<Font>> fonts);

    // Whether it or one of its fallbacks can show the character.
    bool CanShow(char32_t character) const { return FindFace(character, false, false).face != nullptr; }

    struct Choice {
        const FontFace *face = nullptr;
        // The file has no such cut: its glyphs are changed when they are drawn.
        bool needsThickening = false;
        bool needsSlant = false;

        bool operator==(const Choice &) const = default;
    };
    // None where no font has the character.
    Choice FindFace(char32_t character, bool isBold, bool isItalic) const;
    // Of the font itself, whatever characters it has; none where its files are missing.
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

    // Regular, bold, italic and both. They stay open as long as the program runs.
    std::array<const FontFace *, 4> faces{};
    // While fallbacks are asked, for those that refer to each other.
    mutable bool isAsked = false;
};

}

using namespace Hostside;
