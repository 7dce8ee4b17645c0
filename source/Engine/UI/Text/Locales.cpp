/*
 * Counts how many fallback fonts a font has for a locale and wraps debug texts in coloured marks.
 * The rest describes the fields of these plain data types.
 */
#include "Engine/UI/Text/Locales.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <algorithm>

namespace Norvex {

int FontFallbackData::TotalFallbacksForLocale(std::string_view locale) const {
    return int(std::ranges::count(LocaleFontData, locale, &Norvex::LocaleFontData::Locale));
}

// The parts of the format before and after the braces become coloured marks, and the name inside
// the braces is ignored. With the defaults, Shop gets a green !!! on either side and keeps its own
// colour.
std::string DebugTextWrapper::Format(std::string_view text) const {
    return Foundation::Format("<color={0}>{1}</color>{2}<color={0}>{3}</color>", color,
                              format.substr(0, format.find('{')), text, format.substr(format.find('}') + 1));
}

void LocaleData::Describe(TypeDescription<LocaleData> type) {
    type.Fields<&LocaleData::Locale, &LocaleData::LocaleName, &LocaleData::LocaleAsset>();
}
void LocaleFontData::Describe(TypeDescription<LocaleFontData> type) {
    type.Fields<&LocaleFontData::Locale, &LocaleFontData::FontAssetReference>();
}
void FontFallbackData::Describe(TypeDescription<FontFallbackData> type) {
    type.Fields<&FontFallbackData::FontAssetReference, &FontFallbackData::LocaleFontData>();
}
void DebugTextWrapper::Describe(TypeDescription<DebugTextWrapper> type) {
    type.Fields<&DebugTextWrapper::format, &DebugTextWrapper::color>();
}

}
