#pragma once

#include "Foundation/Format.h"

#include <array>
#include <span>
#include <string>
#include <string_view>

namespace Norvex {

// Translates keys into texts in the player's language. A key without a text is returned unchanged. To change the
// language, use TranslationService.
class ITranslationService {
public:
    static constexpr std::string_view SUFFIX = "_PLACE";
    static constexpr std::string_view GENERIC_KEY = "GENERIC_PLACE";
    static constexpr int32_t GENERIC_POSITION = 20;

    virtual ~ITranslationService() = default;

    virtual std::string Translate(std::string_view key) = 0;
    // Fills the text's placeholders, such as {0}, with the arguments.
    template <typename... Arguments>
        requires(sizeof...(Arguments) > 0)
    std::string Translate(std::string_view key, const Arguments &...arguments) {
        const std::array<FormatArgument, sizeof...(Arguments)> list{FormatArgument(arguments)...};
        return TranslateWith(key, list);
    }
    // Like Translate, for a list of arguments that is made at run time.
    virtual std::string TranslateWith(std::string_view key, std::span<const FormatArgument> arguments) = 0;

    // For a count of 1, "_1" is appended to the key.
    template <typename... Arguments>
    std::string TranslatePlural(std::string_view key, int32_t count, const Arguments &...arguments) {
        const std::array<FormatArgument, sizeof...(Arguments)> list{FormatArgument(arguments)...};
        return TranslateWith(std::string(key).append(count == 1 ? "_1" : ""), list);
    }
    // Returns "1st" for 1. Low positions have translation keys of their own, such as "1_PLACE".
    std::string GetLocalizedOrdinal(int64_t position) {
        const auto place = int32_t(position);
        return place <= GENERIC_POSITION ? Translate(ToText(place).append(SUFFIX)) : Translate(GENERIC_KEY, place);
    }
};

}
