#pragma once

#include "Foundation/Asset.h"

#include <string>
#include <vector>

// The game's languages, with their texts and fonts.
namespace Norvex {

struct LocaleData {
    // Such as "en_us", or just a language.
    std::string Locale;
    std::string LocaleName;
    // The locale's LocalizationData.
    WeakReference LocaleAsset;

    static void Describe(TypeDescription<LocaleData> type);
};

struct LocaleFontData {
    std::string Locale;
    WeakReference FontAssetReference;

    static void Describe(TypeDescription<LocaleFontData> type);
};

// A font, and the fallback fonts for characters that it lacks in some locales.
struct FontFallbackData {
    WeakReference FontAssetReference;
    std::vector<Norvex::LocaleFontData> LocaleFontData;

    int TotalFallbacksForLocale(std::string_view locale) const;
    static void Describe(TypeDescription<FontFallbackData> type);
};

// Puts coloured marks around a text to show where it comes from.
struct DebugTextWrapper {
    std::string format = "!!!{text}!!!";
    std::string color = "green";

    std::string Format(std::string_view text) const;
    static void Describe(TypeDescription<DebugTextWrapper> type);
};

}
