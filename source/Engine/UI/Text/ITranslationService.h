#pragma once

#include "Foundation/Format.h"

#include <array>
#include <span>
#include <string>
#include <string_view>

namespace Norvex {

// Turns keys into texts in the player's language. A key without a text gives itself.
class ITranslationService {
public:
    virtual ~ITranslationService() = default;

    virtual std::string Translate(std::string_view key) = 0;
    // The text has places for the arguments, as {0}.
    template <typename... Arguments>
    requires(sizeof...(Arguments) > 0) std::string Translate(std::string_view key, const Arguments &...arguments) {
        const std::array<FormatArgument, sizeof...(Arguments)> list{FormatArgument(arguments)...};
        return TranslateWith(key, list);
    }

protected:
    virtual std::string TranslateWith(std::string_view key, std::span<const FormatArgument> arguments) = 0;
};

}
