/*
 * Builds debug pages that each look into one service or try it out: blockades, privacy dialogs,
 * the view stack, memory, sound, the theme, the configuration and the log. Some look a service up
 * while the page is built and print what they find, so those texts show that moment. Others pass
 * reading functions to the page, which get the service when they are called. Missing services are
 * allowed for where a page looks them up itself, and ShownConfig filters the configuration before
 * it reaches the screen or the clipboard.
 */
#include "Game/Debug/IDebugService.h"
#include "Game/Launch/PrivacyConsentController.h"
#include "Game/Player/ThemeStateData.h"
#include "Game/Store/ConfigRootWatchers.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Native/KvUsercentrics.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/SecretRootAttribute.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/Utilities/NativeUtils.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "Hostside/Device/SystemMemory.h"

// Tools that show what a single service does, or try it out.
namespace Tarrowby {

using namespace Norvex;

MENU_TOOL(BlockadeWidget, "Blockades") {
    page.Text("The BlockadeService allows us to prevent certain actions (typically input) by registering and checking "
              "tokens of varying types.");
    page.Text("Active Blockade Tokens:");
    // A missing service gives an empty map, so the page then shows the same text as for no active
    // tokens.
    const auto *const blockades = FindFeature<BlockadeService>();
    // Taken once while the page is built; tokens that come or go later do not change these lines.
    const auto tokens = blockades ? blockades->GetActiveTokenInfo() : std::map<std::string, std::string>();
    for (const auto &[mask, owner] : tokens)
        page.Text(mask + " (" + owner + ")");
    if (tokens.empty())
        page.Text("No active blockade tokens present.");
}

MENU_TOOL(CmpWidget, "Default/PrivacyTools") {
    // These buttons call static functions, so the page needs no service and can be built without
    // one.
    page.Button("Force Device into CMP Region", &KvUsercentrics::ForceCmpRegion);
    page.Button("Show CMP First Layer", &PrivacyConsentController::Execute);
    page.Button("Show CMP Second Layer", &KvUsercentrics::ShowSettings);
}

MENU_TOOL(DisplayStatusWidget, "UI") {
    const auto *const popups = FindFeature<IPopupService>();
    // The shared pointer keeps the configuration alive while its type is read. With no popup
    // service or no current popup, the line ends after the colon.
    const std::shared_ptr<PopupConfig> config = popups ? popups->CurrentPopupConfig() : nullptr;
    page.Text("Current popup config: " + (config ? std::string(Type::OfObject(*config).Name()) : ""));
    page.Text("View stack:");
    const auto *const screens = FindFeature<IUserInterfaceService>();
    if (!screens)
        return;
    // A view in the stack can be gone already, so each reference is tested before use. A view
    // without a configuration is listed with type 0.
    for (const Ref<CanvasView> &view : screens->CurrentViewStack())
        if (view)
            page.Text(
                Format("        {0}: {1}", view->Host()->Name(), view->ViewConfig() ? view->ViewConfig()->type : 0));
}

// Both buttons only return free memory: content stays loaded, as nobody knows what is unused.
MENU_TOOL(MemoryProfilingWidget, "Memory Profiling") {
    page.Button("Unload Unused Assets", &SystemMemory::ReturnFree);
    page.Button("GC Collect", &SystemMemory::ReturnFree);
}

MENU_TOOL(SoundSettingsWidget, "Default") {
    page.Title("Audio Settings");
    const auto sounds = page.First<SoundService>();
    sounds.Switch(
        "Sound Effects", [](const SoundService &service) { return service.Settings().SfxOn(); },
        [](SoundService &service, bool isOn) {
            // The value is set before the listeners are told, so that they find the new state when
            // they read the settings.
            service.Settings().SetSfxOn(isOn);
            service.Settings().NotifyListeners();
        });
    // Follows the same order as the sound effects: set first, then notify. Without the
    // notification a listener would not learn of the change.
    sounds.Switch(
        "Music", [](const SoundService &service) { return service.Settings().MusicOn(); },
        [](SoundService &service, bool isOn) {
            service.Settings().SetMusicOn(isOn);
            service.Settings().NotifyListeners();
        });
}

// --- The theme ---

static std::string LocalTime(int64_t unixSeconds) { return ToText(DateTime::FromUnixSeconds(unixSeconds).ToLocal()); }

// Puts the theme's times, readiness and bundles into one text. The start comes from the player's
// data and the end from the service, so a missing player record affects only the first line, where
// the start becomes 0.
static std::string ThemeDetails(const IThemeService &themes) {
    constexpr int32_t usualStart = 1541401200;
    const auto *player = FindFeature<ThemeStateData>();
    const int32_t start = player ? player->LastKnownThemeStart() : 0;
    // An end equal to the largest 32-bit integer means that the theme does not end, so it must not
    // go through LocalTime.
    const int32_t end = themes.ThemeEndTime();
    std::string text =
        Format("Last Known Theme Start {0} ({1})\nTheme End {2} ({3})\nTheme Data Ready: {4}\n",
               start == usualStart ? "Default" : LocalTime(start), start,
               end == std::numeric_limits<int32_t>::max() ? "Never" : LocalTime(end), end, themes.IsThemeDataReady());
    text += "Bundles Download Status:";
    // The heading above is printed even if there are no bundles; each bundle then adds a line.
    for (const auto &[bundle, isDownloaded] : themes.CurrentThemeBundleStatus())
        text += Format("\n{0} {1}", isDownloaded, bundle);
    return text;
}

CANVAS_TOOL(ThemeDebugWidget) {
    // Both texts are given as functions of the service, so the page can call them again for a
    // newer state.
    const auto themes = page.First<IThemeService>();
    themes.Text([](const IThemeService &service) {
        return Format("Theme: {0} is {1}", service.ThemeName(), service.IsThemeActive() ? "active" : "NOT active");
    });
    themes.Text(&ThemeDetails);
}

// --- The configuration and the log ---

// Returns the current configuration as text, without the roots that hold keys to outside services.
static std::string ShownConfig(const ConfigService &config) {
    // A separate dictionary, so that the removals below leave the configuration that the game uses
    // untouched. A Dictionary is a handle, which is why a const one can still be filled.
    const Dictionary shown;
    // Without a current configuration nothing is copied, and the result is an empty dictionary as
    // text.
    if (const Dictionary &all = config.CurrentConfig())
        for (const auto &[key, value] : all)
            shown.Set(key, value);
    // Secret roots are found by the mark on their type. A new root that holds keys must carry
    // SecretRootAttribute, or its contents appear here in full.
    for (const Type *root : Type::AllDerivedFrom(Type::Of<AbstractConfigRoot>()))
        if (root->FindMark<SecretRootAttribute>())
            shown.Remove(AbstractConfigRoot::GetDefaultKey(*root).value_or(""));
    return Json::Stringify(shown, true);
}

CANVAS_TOOL(GSConfigDebugWidget) {
    const auto config = page.First<ConfigService>();
    // The row is kept for the Copy button, which takes the text from this field. So what was left
    // out of the field does not get to the clipboard either.
    const DebugRow shown = config.Field("", &ShownConfig, {.name = "configText", .height = 320});
    page.Button("Copy", [shown] { NativeUtils::CopyToClipboard(shown.Text()); });
}

// Nothing is thrown, in spite of the name: the click writes an entry at error level, which is
// enough to try out whatever reacts to errors in the log.
CANVAS_TOOL(ThrowExceptionDebugWidget) {
    page.Button("Write an error to the log",
                [] { Services::GetLogger<ThrowExceptionDebugWidget>().Error("ThrowException"); });
}

// Shows how often each watched part of the live configuration has changed, and when it last did.
CANVAS_TOOL(ConfigWatcherDebugWidget) {
    page.First<IDebugService>().Text([](const IDebugService &debug) {
        std::vector<std::string> lines;
        bool hasChanged = false;
        // An unchanged watcher has an empty dictionary but still adds its line. Only if the
        // dictionaries are all empty does the single sentence replace the list.
        for (const auto &watcher : debug.ConfigRootWatchers()) {
            hasChanged = hasChanged || !watcher->MetadataDict().IsEmpty();
            lines.push_back(Json::Stringify(watcher->MetadataDict()));
        }
        return hasChanged ? Join("\n", lines) : "Nothing has changed.";
    });
}

}
