#include "Engine/UI/Text/Locales.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <algorithm>

namespace Norvex {

int FontFallbackData::TotalFallbacksForLocale(std::string_view locale) const {
    return int(std::ranges::count(LocaleFontData, locale, &Norvex::LocaleFontData::Locale));
}

std::string DebugTextWrapper::Format(std::string_view text) const {
    return Foundation::Format("<color={0}>{1}</color>{2}<color={0}>{3}</color>", color,
                              format.substr(0, format.find('{')), text, format.substr(format.find('}') + 1));
}

void LocaleData::Describe(TypeDescription<LocaleData> type) {
    type.Field<&LocaleData::Locale>("Locale")
        .Field<&LocaleData::LocaleName>("LocaleName")
        .Field<&LocaleData::LocaleAsset>("LocaleAsset");
}
void LocaleFontData::Describe(TypeDescription<LocaleFontData> type) {
    type.Field<&LocaleFontData::Locale>("Locale").Field<&LocaleFontData::FontAssetReference>("FontAssetReference");
}
void FontFallbackData::Describe(TypeDescription<FontFallbackData> type) {
    type.Field<&FontFallbackData::FontAssetReference>("FontAssetReference")
        .Field<&FontFallbackData::LocaleFontData>("LocaleFontData");
}
void DebugTextWrapper::Describe(TypeDescription<DebugTextWrapper> type) {
    type.Field<&DebugTextWrapper::format>("format").Field<&DebugTextWrapper::color>("color");
}

}
