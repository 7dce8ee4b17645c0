/*
 * Finds the text for a key and switches between locales. The constructor loads the default texts
 * synchronously, so that lookups work at once, then asks for the device's locale. A change runs as
 * a routine: it loads the texts and fonts, applies them, and only then tells the listeners. One
 * flag and one waiting slot ensure that a single change runs at a time. The installer checks the
 * locales, registers the configuration and blocks the app's initialisation until the constructor
 * lifts that block.
 */
#include "Engine/UI/Text/TranslationService.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/LocalizationData.h"
#include "Engine/Utilities/NativeUtils.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Text/LoadedFonts.h"

#include <algorithm>

namespace Norvex {

static void WarnOfText(const std::string &text) { Services::GetLogger<TranslationService>().Warn(text); }

TranslationService::TranslationService(const Config &config) : config(config) {
    if (const auto configs = Services::Config())
        textConfig = configs->Get<TextConfig>();
    const auto assets = Services::Asset();
    const Ref<LocalizationData> texts =
        assets->LoadSync<LocalizationData>(Require(FindLocale(DEFAULT_LANGUAGE), "default locale").LocaleAsset);
    defaultTranslations = ToTextTable(Require(texts, "default texts").TranslationData());
    // Sets the locale, which is passed to GetDeviceLanguage below, and the default locale's
    // overrides. Its texts stay in the default table alone.
    ApplyLocale(std::string(DEFAULT_LANGUAGE), *texts);
    if (!config.FontFallbackData.empty())
        baseFontAsset = assets->LoadSync<Font>(config.FontFallbackData.front().FontAssetReference);
    // The installer blocks the app's initialisation with this token, and the locale change
    // requested below waits for that same block to end.
    if (config.BlockadeToken)
        Services::Blockade()->Remove(*config.BlockadeToken);
    // Devices write the region in capitals, unlike the game's locales.
    SetCurrentLocale(ToLower(NativeUtils::GetDeviceLanguage(locale)));
}

// Belongs to the process rather than to one service, so handlers can be added without a service at
// hand.
Signal<TranslationService, std::string_view> &TranslationService::OnKeyMissing() {
    static constinit ProcessWide<Signal<TranslationService, std::string_view>> signal;
    return signal.Get();
}

void TranslationService::WhenLocaleChanges(Action handler) {
    if (const auto service = Services::Container().ResolveOpt<TranslationService>())
        service->LocaleChanged.Add(std::move(handler));
}

// --- Texts ---

static const std::string *Lookup(const TextTable *table, std::string_view key) {
    // A null table counts as empty, as happens for the key overrides when there is no text
    // configuration.
    if (!table)
        return nullptr;
    const auto found = table->find(key);
    return found == table->end() ? nullptr : &found->second;
}

// The first table with the key wins: live overrides, then the locale's own texts, then the default
// ones. An empty override still counts as found.
const std::string *TranslationService::FindText(std::string_view key) const {
    for (const TextTable *table : {&keyValueOverrides, &translations, &defaultTranslations})
        if (const std::string *text = Lookup(table, key))
            return text;
    return nullptr;
}

std::string TranslationService::Translate(std::string_view key) {
    // Keys are replaced only once: if a leads to b and b to c, then a shows the text of b.
    if (const std::string *otherKey = Lookup(KeyOverrides(), key))
        key = *otherKey;
    // Checked after the replacement, so a blank replacement key ends here as well.
    if (key.find_first_not_of(" \t\r\n") == key.npos) {
        WarnOfText("TranslationService can not localize an empty key.");
        return {};
    }
    if (const std::string *text = FindText(key))
        return debugging ? config.DebugFormattingConfig.processed.Format(*text) : *text;
    WarnOfText(Format("Translation key {0} is missing", key));
    // Handlers get the key after replacement, not the one the caller passed.
    OnKeyMissing().Raise(key);
    return debugging ? config.DebugFormattingConfig.missing.Format(key) : std::string(key);
}

std::string TranslationService::TranslateWith(std::string_view key, std::span<const FormatArgument> arguments) {
    const std::string text = Translate(key);
    // Returned unformatted, so its placeholders stay visible.
    if (arguments.empty()) {
        WarnOfText(Format("No arguments were provided for translation key {0}.", key));
        return text;
    }
    try {
        return FormatList(text, arguments);
    } catch (const FormatError &) {
        WarnOfText(Format("translation key {0} is not able to be formatted with provided arguments", key));
        return text;
    }
}

// --- Choosing the locale ---

const LocaleData *TranslationService::FindLocale(std::string_view key) const {
    // The result points into the configuration, which is constant and lives as long as the
    // service. Case matters here.
    const auto found = std::ranges::find(config.Locales, key, &LocaleData::Locale);
    return found == config.Locales.end() ? nullptr : &*found;
}

std::string TranslationService::GetParsedLocale(std::string_view languageTag) const {
    std::string whole = Replace(languageTag, "-", "_");
    const std::vector<std::string> parts = Split(whole, '_');
    const std::string &language = parts.front(), &last = parts.back();
    const std::string second = parts.size() > 1 ? parts[1] : "";
    // The script label is checked before the region, because it says more: zh-hans-hk becomes zh
    // despite its region, while zh-hk and zh-hant-hk become zh_tw.
    if (language == CHINESE) {
        const auto isTraditional = [&](std::string_view region) { return region == last || region == second; };
        if (Contains(whole, TRADITIONAL_CHINESE_LABEL))
            whole = TRADITIONAL_CHINESE;
        else if (Contains(whole, CHINESE_LABEL))
            whole = CHINESE;
        else if (std::ranges::any_of(TraditionalChineseLanguageRegions, isTraditional))
            whole = TRADITIONAL_CHINESE;
    }
    // Goes from the exact tag to looser ones. For en-latn-us it tries en_latn_us, en_us and
    // en_latn. A bare de is its own last part, so de_de is tried after de.
    for (const std::string &key : {whole, Join("_", {language, last}), Join("_", {language, second})})
        if (FindLocale(key))
            return key;
    return GetLocaleFromBaseLanguage(language);
}

std::string TranslationService::GetLocaleFromBaseLanguage(std::string_view baseLanguage) const {
    // An empty prefix would match the first locale in the list, whatever it is.
    if (baseLanguage.empty())
        return std::string(DEFAULT_LANGUAGE);
    // The order of the configuration decides: for pt, the first listed of pt_br and pt_pt is
    // taken.
    for (const LocaleData &each : config.Locales)
        if (StartsWithIgnoringCase(each.LocaleName, baseLanguage) || StartsWithIgnoringCase(each.Locale, baseLanguage))
            return each.Locale;
    WarnOfText(Format("{0} not found as locale name", baseLanguage));
    return std::string(DEFAULT_LANGUAGE);
}

void TranslationService::SetCurrentLocale(std::string_view languageTag) {
    // The tag is resolved now, but compared with the current locale only when the block ends, as
    // that may have changed by then.
    const auto change = [this, parsed = GetParsedLocale(languageTag)] {
        // If another locale is being loaded, it will replace the current one. So even the current one must be set
        // again.
        if (parsed != locale || localeChangeInProgress)
            SetLocale(parsed);
    };
    Services::Blockade()->WhenNotBlocked(BlockadeType::AppInitialized, {this, change});
}

void TranslationService::SetVisualDebuggingEnabled(bool enabled) {
    debugging = enabled;
    // Loads the texts again, unless a locale change is in progress, which uses the new setting anyway.
    if (!localeChangeInProgress)
        SetLocale(locale);
}

// --- Changing the locale ---

void TranslationService::SetLocale(const std::string &newLocale) {
    // Raises the flag and reads its old state in one step. Only the latest request waits: if b and
    // then c are asked for while a loads, b is never loaded.
    if (std::exchange(localeChangeInProgress, true))
        nextLocaleToSet = newLocale;
    else
        routines.StartRoutine(ChangeLocale(newLocale));
}

// Takes the locale by value, since the routine outlives the call and the caller's string may be
// gone after a wait.
Routine TranslationService::ChangeLocale(std::string newLocale) {
    // The locale is known to exist: GetParsedLocale returns a listed one or the default one, which
    // the constructor requires.
    const auto texts = Services::Asset()->Load<LocalizationData>(FindLocale(newLocale)->LocaleAsset);
    co_await texts;
    if (!texts->Value()) {
        FailLocaleChange("LocalizationData for " + newLocale + " failed to load");
        co_return;
    }
    // Fonts are loaded before anything is applied, so a failure of either load leaves the old
    // locale whole.
    const auto fonts = Services::Asset()->LoadAll<Font>(FontsFor(newLocale));
    co_await fonts;
    if (std::ranges::count(fonts->Value(), Ref<Font>()) > 0) {
        FailLocaleChange("Font fallback for " + newLocale + " failed to load");
        co_return;
    }
    // The locale must be set first, because ApplyFonts counts the fallbacks of the current locale.
    ApplyLocale(newLocale, *texts->Value());
    ApplyFonts(fonts->Value());
    // The flag is still up while the handlers run, so a locale chosen by one of them waits until
    // this change is completed.
    FireLocaleChangedEvent();
    SetLocaleChangeCompleted();
}

// Each font, followed by its fallbacks.
std::vector<WeakReference> TranslationService::FontsFor(std::string_view newLocale) const {
    std::vector<WeakReference> fonts;
    for (const FontFallbackData &chain : config.FontFallbackData) {
        fonts.push_back(chain.FontAssetReference);
        for (const LocaleFontData &fallback : chain.LocaleFontData)
            if (fallback.Locale == newLocale)
                fonts.push_back(fallback.FontAssetReference);
    }
    return fonts;
}

void TranslationService::ApplyLocale(const std::string &newLocale, const LocalizationData &texts) {
    locale = newLocale;
    // `translations` gets only the locale's own texts. Missing ones are taken from the default locale.
    translations.clear();
    if (locale != DEFAULT_LANGUAGE) {
        const TextTable own = ToTextTable(texts.TranslationData());
        // Only keys of the default locale are taken over; a key found in the locale's own texts
        // alone counts as missing. An empty own text is left out too, and FindText then falls
        // through to the default one.
        for (const auto &[key, text] : defaultTranslations) {
            if (debugging)
                translations[key] = config.DebugFormattingConfig.questionable.Format(text);
            else if (const std::string *ownText = Lookup(&own, key); ownText && !ownText->empty())
                translations[key] = *ownText;
        }
    }
    const bool hasOverrides = textConfig && textConfig->TextKeyValueOverrides().contains(locale);
    // Assigning an empty table drops the overrides of the previous locale.
    keyValueOverrides = hasOverrides ? textConfig->TextKeyValueOverrides().at(locale) : TextTable();
}

// Relies on the order made by FontsFor. If font A has two fallbacks and font B none, the list is
// A, a1, a2, B: A gets the range from a1 up to B, and B gets an empty one. Both methods must walk
// the configuration alike, or fonts get the wrong fallbacks.
void TranslationService::ApplyFonts(const std::vector<Ref<Font>> &fonts) {
    auto next = fonts.begin();
    for (const FontFallbackData &chain : config.FontFallbackData) {
        const Ref<Font> &font = *next++;
        const auto first = std::exchange(next, next + chain.TotalFallbacksForLocale(locale));
        font->SetFallbacks({first, next});
        // Only fills a gap, so a base font that is already set stays.
        if (!baseFontAsset)
            baseFontAsset = font;
    }
}

void TranslationService::FireLocaleChangedEvent() {
    for (const Ref<Font> &font : LoadedFonts())
        if (baseFontAsset && font != baseFontAsset)
            font->SetFallbacks(baseFontAsset->Fallbacks());
    // Raised last, since handlers such as TextKey's translate at once and need the new texts and
    // fonts in place.
    LocaleChanged.Raise();
}

void TranslationService::FailLocaleChange(const std::string &error) {
    Services::GetLogger<TranslationService>().Error(error);
    // Raised before the change is completed, so a locale that a handler asks for in response is
    // queued and then started below.
    LocaleChangeFailedEvent.Raise(error);
    SetLocaleChangeCompleted();
}

void TranslationService::SetLocaleChangeCompleted() {
    // Must come before SetLocale, which would otherwise put the waiting locale back in the queue.
    // Emptying the slot keeps it from being loaded again after the next change.
    localeChangeInProgress = false;
    if (const std::optional<std::string> next = std::exchange(nextLocaleToSet, std::nullopt))
        SetLocale(*next);
}

// --- The installer ---

void TranslationServiceInstaller::BindDependencies() {
    bindServiceNonLazy = true;
    // Resolves the interface through the class's own binding instead of giving it a separate
    // constructor call.
    Services().BindFromMethod<ITranslationService>(
        [](const Type &) { return Services().Resolve(Type::Of<TranslationService>()); });
}

void TranslationServiceInstaller::SetConfigurationObject() {
    // Lookups stop at the first match, so a second entry with the same tag could not be reached by
    // it.
    for (const LocaleData &each : data)
        if (std::ranges::count(data, each.Locale, &LocaleData::Locale) > 1)
            throw DuplicateKeyError("The locale " + each.Locale + " is listed twice");
    // The configuration and the blockade share this token, which lets the service's constructor
    // remove exactly the block that is added here.
    const auto token = std::make_shared<TypedBlockadeToken<BlockadeType>>(this, BlockadeType::AppInitialized);
    Services().SetServiceConfigurationObject<TranslationService>(std::make_shared<TranslationService::Config>(
        TranslationService::Config{data, fontFallbackData, token, debugConfiguration}));
    if (BlockadeService *blockades = Services().ResolveOpt<BlockadeService>())
        blockades->Add(*token);
}

void TranslationService::Config::DebugFormatting::Describe(TypeDescription<DebugFormatting> type) {
    type.Fields<&DebugFormatting::processed, &DebugFormatting::missing, &DebugFormatting::questionable>();
}
void TranslationService::Describe(TypeDescription<TranslationService> type) {
    type.Interface<ITranslationService>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
void TranslationServiceInstaller::Describe(TypeDescription<TranslationServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<TranslationService>>()
        .Fields<&TranslationServiceInstaller::data, &TranslationServiceInstaller::fontFallbackData,
                &TranslationServiceInstaller::debugConfiguration>();
}
DESCRIBED_TYPE(TranslationService, "Norvex.TranslationService")
DESCRIBED_TYPE(TranslationServiceInstaller, "Norvex.TranslationServiceInstaller")

}
