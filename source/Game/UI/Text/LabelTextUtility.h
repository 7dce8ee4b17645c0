#pragma once

#include "Hostside/Text/Label.h"

namespace Tarrowby {

struct LabelTextUtility {
    // Does nothing without a label or a text.
    static void SetText(const Ref<Label> &label, std::string_view text);
    // Shows the text of a key. Does nothing for an empty one.
    static void SetKey(const Ref<Label> &label, std::string_view key);
    // Shows the text of a key. For an empty key, it shows the template's own text, so that a reused label doesn't keep
    // its last one.
    static void SetKeyOrTemplate(const Ref<Label> &label, std::string_view key);
    // Whether the name begins with a character that neither the label's font nor one of its own fallbacks has.
    static bool IsForeignName(const Ref<Label> &label, std::string_view name);
};

// A font whose fallback fonts are only loaded when LoadFallbackFonts is called.
class LabelFontAsset final : public Font {
public:
    // Loads the fallback fonts, and adds them to this font and to the first other font that the game has loaded.
    void LoadFallbackFonts();

    static void Describe(TypeDescription<LabelFontAsset> type);

private:
    void OnFontAssetLoaded(const Ref<Font> &font);

    std::vector<WeakReference> fallbackFontAssetWeakReferences;

    Ref<Font> baseFontAsset;
};

}
