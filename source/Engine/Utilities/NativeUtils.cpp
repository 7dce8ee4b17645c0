/*
 * Turns the device's locale or the system's language name into one language code, going from the
 * most explicit source to the least: a chosen locale, then a listed language, then the table of
 * beginnings, then the fallback.
 */
#include "Engine/Utilities/NativeUtils.h"

#include <algorithm>

namespace Norvex {

namespace {

constexpr std::string_view plainLanguageCodes[] = {"af", "ar", "eu", "be", "bg", "ca", "cs", "da", "nl", "en",
                                                   "et", "fo", "fi", "fr", "de", "el", "he", "hu", "is", "id",
                                                   "it", "ja", "ko", "lv", "lt", "no", "pl", "pt", "ro", "ru",
                                                   "hr", "sk", "sl", "es", "sv", "th", "tr", "uk", "vi"};

// Maps beginnings of the system's language name to codes. The first match is used.
constexpr std::pair<std::string_view, std::string_view> otherLanguageCodes[] = {
    {"zh_CN", "zh-hans"}, {"zh_SG", "zh-hans"}, {"zh_TW", "zh-hant"}, {"zh_HK", "zh-hant"}, {"zh", "zh-CN"},
    {"nb", "no"},         {"nn", "no"},         {"sr", "hr"},         {"bs", "hr"}};

}

std::string NativeUtilsCommon::GetDeviceLanguage(const std::string &fallback) {
    if (const std::optional<std::string> locale = Device::ChosenLocale())
        return *locale;
    const std::string name = Device::SystemLanguage();
    // Cuts off region, encoding and variant, so "pt_BR.UTF-8" becomes "pt". Without any of these
    // marks the whole name remains, since substr accepts npos as a length.
    const std::string language = name.substr(0, name.find_first_of("_.@"));
    if (std::ranges::count(plainLanguageCodes, language) > 0)
        return language;
    // "zh_TW.UTF-8" gives "zh-hant", while other regions reach the short "zh" entry, which must
    // stay behind the longer ones. The length check keeps out three-letter languages that merely
    // begin like an entry.
    for (const auto &[start, code] : otherLanguageCodes)
        if (name.starts_with(start) && language.size() == 2)
            return std::string(code);
    return fallback;
}

}
