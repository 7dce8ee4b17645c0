#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/LocalizationData.h"

namespace Norvex {

// Looks texts up in the game's table. What is missing or does not fit its arguments is shown as it stands, with a
// warning.
class TranslationService final : public ITranslationService {
public:
    struct Config {
        Ref<LocalizationData> texts;
        static void Describe(TypeDescription<Config> type);
    };

    explicit TranslationService(const Config &config) : texts(config.texts) {}

    using ITranslationService::Translate;
    std::string Translate(std::string_view key) override;

    // With the key. The warning may be switched off; this is not.
    static Signal<TranslationService, std::string_view> &OnKeyMissing();

    static void Describe(TypeDescription<TranslationService> type);

protected:
    std::string TranslateWith(std::string_view key, std::span<const FormatArgument> arguments) override;

private:
    static void Warn(const std::string &text);

    const Ref<LocalizationData> texts;
};

class TranslationServiceInstaller final : public AbstractServiceInstaller<ITranslationService, TranslationService> {
public:
    static void Describe(TypeDescription<TranslationServiceInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    TranslationService::Config config;
};

}
