#pragma once

#include "Hostside/Text/Label.h"

namespace Tarrowby {

struct LabelTextUtility {
    // Only where there is a label and a text.
    static void SetText(const Ref<Label> &label, std::string_view text);
    // The same with the text of a key, where that is not empty.
    static void SetKey(const Ref<Label> &label, std::string_view key);
    // For what is used again: without a key the label says what its template does, not what it said last.
    static void SetKeyOrTemplate(const Ref<Label> &label, std::string_view key);
    // Whether the name begins with a character that neither the label's font nor one of its own fallbacks has.
    static bool IsForeignName(const Ref<Label> &label, std::string_view name);
};

// A font whose fallbacks are only loaded when it is told to.
class LabelFontAsset final : public Font {
public:
    // As they come, they also become fallbacks of the oldest other font.
    void LoadFallbackFonts();

    static void Describe(TypeDescription<LabelFontAsset> type);

private:
    void OnFontAssetLoaded(const Ref<Font> &font);

    std::vector<WeakReference> fallbackFontAssetWeakReferences;

    Ref<Font> baseFontAsset;
};

}
