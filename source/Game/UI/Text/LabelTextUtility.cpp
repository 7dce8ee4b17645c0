/*
 * Puts plain or translated texts on labels and adds fallback fonts to fonts once those have
 * loaded. SetKeyOrTemplate goes through SetKey, and SetKey through SetText, so a missing label or
 * an empty text ends quietly there and the label keeps what it shows. LoadFallbackFonts first
 * picks a second font to extend, then starts the loads; OnFontAssetLoaded handles each font as it
 * arrives.
 */
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Text/TextKey.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Text/LoadedFonts.h"

namespace Tarrowby {

using namespace Norvex;

void LabelTextUtility::SetText(const Ref<Label> &label, std::string_view text) {
    if (label && !text.empty())
        label->SetText(text);
}

void LabelTextUtility::SetKey(const Ref<Label> &label, std::string_view key) {
    const auto texts = Services::Translation();
    // Without a translation service the key itself is shown.
    if (label && !key.empty())
        SetText(label, texts ? texts->Translate(key) : std::string(key));
}

void LabelTextUtility::SetKeyOrTemplate(const Ref<Label> &label, std::string_view key) {
    if (!label || !key.empty())
        return SetKey(label, key);
    // Set directly, because SetText ignores an empty text. A label without a TextKey stays empty.
    label->SetText({});
    if (auto *own = label->GetComponent<TextKey>())
        own->Show();
}

bool LabelTextUtility::IsForeignName(const Ref<Label> &label, std::string_view name) {
    if (!label || name.empty())
        return false;
    // Only the first character is tested, so a name that turns foreign later on doesn't count.
    const auto hasIt = [first = TakeCharacter(name)](const Ref<Font> &font) {
        const FontFace *face = font ? font->OwnFace(false, false).face : nullptr;
        return face && face->Has(first);
    };
    const Ref<Font> font = label->Font() ? label->Font() : Font::Default();
    return !hasIt(font) && std::ranges::none_of(font->Fallbacks(), hasIt);
}

void LabelFontAsset::LoadFallbackFonts() {
    const auto assets = Services::Asset();
    if (!assets)
        return;
    const std::vector<Ref<Font>> fonts = LoadedFonts();
    // Chosen before the loads begin, because OnFontAssetLoaded reads baseFontAsset. It is null if
    // no other font is loaded.
    const auto other = std::ranges::find_if(fonts, [this](const Ref<Font> &font) { return font.Get() != this; });
    baseFontAsset = other == fonts.end() ? nullptr : *other;
    for (const WeakReference &reference : fallbackFontAssetWeakReferences)
        assets->Load<Font>(reference)->WithValue(Delegate(this, &LabelFontAsset::OnFontAssetLoaded));
}

void LabelFontAsset::OnFontAssetLoaded(const Ref<Font> &font) {
    for (Font *taker : {static_cast<Font *>(this), baseFontAsset.Get()}) {
        // Skips fonts that are already in the list, so that repeated calls of LoadFallbackFonts
        // add nothing twice.
        if (!font || !taker || std::ranges::count(taker->Fallbacks(), font) > 0)
            continue;
        std::vector<Ref<Font>> all = taker->Fallbacks();
        all.push_back(font);
        taker->SetFallbacks(std::move(all));
    }
}

// baseFontAsset isn't described, since LoadFallbackFonts finds it anew each time.
void LabelFontAsset::Describe(TypeDescription<LabelFontAsset> type) {
    type.Base<Font>()
        .Fields<&LabelFontAsset::fallbackFontAssetWeakReferences>()
        .Methods<&LabelFontAsset::LoadFallbackFonts>();
}
DESCRIBED_TYPE(LabelFontAsset, "Tarrowby.LabelFontAsset")

}
