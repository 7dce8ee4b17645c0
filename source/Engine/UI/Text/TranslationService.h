#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Text/Locales.h"
#include "Engine/UI/Text/TextConfig.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Text/Font.h"

namespace Norvex {

class LocalizationData;

// Keeps the texts of the player's language: those of the default locale, with the locale's own and those of the live
// configuration laid over them. What is missing or does not fit its arguments is shown as it stands, with a warning.
//
// It begins in the default locale, and takes that of the device once the app is initialised.
class TranslationService final : public ITranslationService, public Target {
public:
    static constexpr std::string_view DEFAULT_LANGUAGE = "en_us";
    static constexpr std::string_view TRADITIONAL_CHINESE = "zh_tw";
    static constexpr std::string_view CHINESE = "zh";
    static constexpr std::string_view TRADITIONAL_CHINESE_LABEL = "hant";
    static constexpr std::string_view CHINESE_LABEL = "hans";
    static constexpr std::array<std::string_view, 3> TraditionalChineseLanguageRegions{"hk", "mo", "tw"};

    struct Config {
        // For texts that were found, for missing keys, and for default texts that stand in for a locale's own.
        struct DebugFormatting {
            DebugTextWrapper processed;
            DebugTextWrapper missing;
            DebugTextWrapper questionable;
            static void Describe(TypeDescription<DebugFormatting> type);
        };

        // The default one must be among them.
        std::vector<LocaleData> Locales;
        // The first font is the base font.
        std::vector<Norvex::FontFallbackData> FontFallbackData;
        // Is removed when there are texts.
        std::shared_ptr<IBlockadeToken> BlockadeToken;
        DebugFormatting DebugFormattingConfig;
    };

    explicit TranslationService(const Config &config);

    Signal<TranslationService> LocaleChanged;
    // With the error's text. The locale stays what it was.
    Signal<TranslationService, const std::string &> LocaleChangeFailedEvent;
    // With the key. The warning may be switched off; this is not.
    static Signal<TranslationService, std::string_view> &OnKeyMissing();
    // For those who show texts. Nothing happens without the service.
    static void WhenLocaleChanges(Action handler);

    using ITranslationService::Translate;
    std::string Translate(std::string_view key) override;
    std::string TranslateWith(std::string_view key, std::span<const FormatArgument> arguments) override;

    const std::vector<LocaleData> &AvailableLocales() const { return config.Locales; }
    const std::string &CurrentLocale() const { return locale; }
    // Takes the locale that fits the tag best, as soon as its texts and fonts are loaded.
    void SetCurrentLocale(std::string_view languageTag);
    // Letter case counts, but for the last resort: the first locale of the language, or else the default one.
    std::string GetParsedLocale(std::string_view languageTag) const;

    bool VisualDebuggingEnabled() const { return debugging; }
    void SetVisualDebuggingEnabled(bool enabled);
    // All other fonts take its fallbacks.
    Font *BaseFontAsset() const { return baseFontAsset.Get(); }
    void SetBaseFontAsset(Font *font) { baseFontAsset = font; }
    // None without the root of the configuration.
    const TextTable *KeyOverrides() const { return textConfig ? &textConfig->TextKeyOverrides() : nullptr; }

    static void Describe(TypeDescription<TranslationService> type);

private:
    const LocaleData *FindLocale(std::string_view key) const;
    std::string GetLocaleFromBaseLanguage(std::string_view baseLanguage) const;
    const std::string *FindText(std::string_view key) const;

    void SetLocale(const std::string &newLocale);
    Routine ChangeLocale(std::string newLocale);
    std::vector<WeakReference> FontsFor(std::string_view newLocale) const;
    void ApplyLocale(const std::string &newLocale, const LocalizationData &texts);
    void ApplyFonts(const std::vector<Ref<Font>> &fonts);
    void FireLocaleChangedEvent();
    void FailLocaleChange(const std::string &error);
    void SetLocaleChangeCompleted();

    struct Routines : RoutineOwner {};

    const Config config;
    const TextConfig *textConfig = nullptr;
    Ref<Font> baseFontAsset;
    TextTable defaultTranslations;
    TextTable translations;
    // As the live configuration had them when the locale was applied.
    TextTable keyValueOverrides;

    std::string locale;
    bool localeChangeInProgress = false;
    std::optional<std::string> nextLocaleToSet;
    bool debugging = false;
    Routines routines;
};

// Binds it under its class and its interface, and holds the start back until there are texts.
class TranslationServiceInstaller final : public AbstractServiceInstaller<TranslationService> {
public:
    static void Describe(TypeDescription<TranslationServiceInstaller> type);

protected:
    void BindDependencies() override;
    void SetConfigurationObject() override;

private:
    std::vector<LocaleData> data;
    std::vector<FontFallbackData> fontFallbackData;
    TranslationService::Config::DebugFormatting debugConfiguration;
};

}
