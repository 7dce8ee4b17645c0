#pragma once

#include "Foundation/Asset.h"

#include <string>
#include <vector>

// The languages that the game has, and what each of them needs.
namespace Norvex {

struct LocaleData {
    // "en_us", or a bare language.
    std::string Locale;
    std::string LocaleName;
    // Its LocalizationData.
    WeakReference LocaleAsset;

    static void Describe(TypeDescription<LocaleData> type);
};

struct LocaleFontData {
    std::string Locale;
    WeakReference FontAssetReference;

    static void Describe(TypeDescription<LocaleFontData> type);
};

// A font, and those that stand in for what it lacks in some locale.
struct FontFallbackData {
    WeakReference FontAssetReference;
    std::vector<Norvex::LocaleFontData> LocaleFontData;

    int TotalFallbacksForLocale(std::string_view locale) const;
    static void Describe(TypeDescription<FontFallbackData> type);
};

// Puts coloured marks around a text, to tell where it has come from.
struct DebugTextWrapper {
    std::string format = "!!!{text}!!!";
    std::string color = "green";

    std::string Format(std::string_view text) const;
    static void Describe(TypeDescription<DebugTextWrapper> type);
};

}
