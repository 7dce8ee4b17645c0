#pragma once

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Format.h"

namespace Tarrowby {

// Translates a key into itself, followed by its first argument: "level(3)".
struct KeysAsTexts : Norvex::ITranslationService {
    std::string Translate(std::string_view key) override { return std::string(key); }
    std::string TranslateWith(std::string_view key, std::span<const FormatArgument> arguments) override {
        return Format("{0}({1})", key, arguments[0].Write(""));
    }
};

}
