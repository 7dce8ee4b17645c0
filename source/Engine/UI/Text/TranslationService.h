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

// Holds the texts of the player's language: those of the default locale, overridden by the locale's own and by the live
// configuration. A missing key, or a text that doesn't fit its arguments, is shown as it is, with a warning.
//
// Starts in the default locale, and changes to the device's locale once the app is initialised.
class TranslationService final : public ITranslationService, public Target {
public:
    static constexpr std::string_view DEFAULT_LANGUAGE = "en_us";
    static constexpr std::string_view TRADITIONAL_CHINESE = "zh_tw";
    static constexpr std::string_view CHINESE = "zh";
    static constexpr std::string_view TRADITIONAL_CHINESE_LABEL = "hant";
    static constexpr std::string_view CHINESE_LABEL = "hans";
    static constexpr std::array<std::string_view, 3> TraditionalChineseLanguageRegions{"hk", "mo", "tw"};

    struct Config {
        // Marks around each text, which show whether it was found, is missing, or was taken from the default locale
        // instead.
        struct DebugFormatting {
            DebugTextWrapper processed;
            DebugTextWrapper missing;
            DebugTextWrapper questionable;
            static void Describe(TypeDescription<DebugFormatting> type);
        };

        // All locales that the game offers. The default one must be among them.
        std::vector<LocaleData> Locales;
        // The fonts, each with its fallbacks. The first is the base font.
        std::vector<Norvex::FontFallbackData> FontFallbackData;
        // Blocks the app's start until the texts are loaded.
        std::shared_ptr<IBlockadeToken> BlockadeToken;
        DebugFormatting DebugFormattingConfig;
    };

    explicit TranslationService(const Config &config);

    Signal<TranslationService> LocaleChanged;
    // Called with the error message. The locale stays unchanged.
    Signal<TranslationService, const std::string &> LocaleChangeFailedEvent;
    // Called with the missing key, even if the warning is switched off.
    static Signal<TranslationService, std::string_view> &OnKeyMissing();
    // Calls the handler whenever the locale changes. Does nothing without the service.
    static void WhenLocaleChanges(Action handler);

    using ITranslationService::Translate;
    std::string Translate(std::string_view key) override;
    std::string TranslateWith(std::string_view key, std::span<const FormatArgument> arguments) override;

    const std::vector<LocaleData> &AvailableLocales() const { return config.Locales; }
    const std::string &CurrentLocale() const { return locale; }
    // Changes to the locale that best matches the tag, as soon as its texts and fonts are loaded.
    void SetCurrentLocale(std::string_view languageTag);
    // Returns the locale with this tag (case-sensitive), or else the first one of the same language, or else the
    // default one.
    std::string GetParsedLocale(std::string_view languageTag) const;

    bool VisualDebuggingEnabled() const { return debugging; }
    void SetVisualDebuggingEnabled(bool enabled);
    // The font whose fallbacks are used for all other fonts, too.
    Font *BaseFontAsset() const { return baseFontAsset.Get(); }
    void SetBaseFontAsset(Font *font) { baseFontAsset = font; }
    // Maps the keys of texts to the keys that replace them.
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
    // Replacement texts from the live configuration, as it was when the locale was applied.
    TextTable keyValueOverrides;

    std::string locale;
    bool localeChangeInProgress = false;
    std::optional<std::string> nextLocaleToSet;
    bool debugging = false;
    Routines routines;
};

// Binds the service under its class and its interface, and blocks the app's start until the texts are loaded.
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
