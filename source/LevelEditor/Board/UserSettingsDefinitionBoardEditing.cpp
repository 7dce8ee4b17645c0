/*
 * Keeps the board editor's preferences, migrates older ones and moves the values between the
 * settings and a dialog form. InitializePrefsDialogUI fills the form from the shared instance;
 * ApplySettings reads it back under the same labels, saves, and raises a signal with the old and
 * new state. The device type is also held by UserSettingsDefinition, so it is copied from there
 * before the form is shown and handed back if the form has changed it.
 */
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"

#include "Foundation/Describe.h"
#include "Foundation/Preferences.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/LegacyUserSettings.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/SettingsForm.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Plugins/Hooks.h"

namespace LevelEditor {

using BoardEditingSettings = UserSettingsDefinitionBoardEditing;

// --- Storage ---

BoardEditingSettings &BoardEditingSettings::Instance() { return LoadedOnce<BoardEditingSettings>(); }

BoardEditingSettings::Applied &BoardEditingSettings::OnAppliedSettings() {
    static constinit ProcessWide<Applied> applied;
    return applied.Get();
}

// An empty device name counts as not chosen. A name that is already there is kept without a check.
void BoardEditingSettings::FillIn() {
    if (deviceSimulatorType.empty())
        deviceSimulatorType = InitialDevice();
}

bool BoardEditingSettings::TryMigration() {
    const LegacyUserSettings older;
    // True makes the caller store the settings. Without older ones, that is only needed if boardInspectorSettings has
    // never been stored.
    if (!older)
        return Preferences::Current().GetText(PlayerPrefsKey()).find("boardInspectorSettings") == std::string::npos;
    // The second argument of Read is the value for a key that the older settings lack.
    // restoreState, AIQuality and useRuntimeColorsPlayMode are not read here and keep the values
    // they have.
    abstractsDefinitionPath = older.Read("abstractsDefinitionPath", std::string());
    boardInspectorSeedOverride = older.Read("boardInspectorSeedOverride", 0);
    hideLayerAlpha = older.Read("hideLayerAlpha", 0.0f);
    deviceSimulatorType = older.Read("deviceSimulatorType", InitialDevice());
    const Value *const viewer = older.Find("boardInspectorSettings");
    if (viewer && viewer->IsDictionary()) {
        // The members are taken over one by one. A missing key or a value that can't be converted
        // leaves its member as it was, without affecting the others.
        const auto read = [members = viewer->AsDictionary()](std::string_view key, auto &setting) {
            if (const Value *const value = members.Find(key))
                setting = TryConvert<std::remove_reference_t<decltype(setting)>>(*value).value_or(setting);
        };
        read("enabledOverlays", boardInspectorSettings.enabledOverlays);
        read("hideLayers", boardInspectorSettings.hideLayers);
        read("boardCameraSize", boardInspectorSettings.boardCameraSize);
        read("openResizer", boardInspectorSettings.openResizer);
    }
    return true;
}

// The user's seed counts only if the caller passes no seed, doesn't force a random one, and the
// override isn't the sentinel. With an override of 42, a call without arguments gives 42, while a
// defaultVal of 7 or a true forceRandom is left to the base class.
int32_t BoardEditingSettings::GetRandomSeed(int32_t defaultVal, bool forceRandom) const {
    const bool isFree = forceRandom || boardInspectorSeedOverride == RANDOM_SEED_SENTINEL;
    return defaultVal != RANDOM_SEED_SENTINEL || isFree
               ? AbstractUserSettingsDefinition::GetRandomSeed(defaultVal, forceRandom)
               : boardInspectorSeedOverride;
}

// The result is null if no main configuration is in use, so callers have to check it.
const DeviceSizeInfo *BoardEditingSettings::DeviceInfo() const {
    const PexlarConfigMain *const main = PexlarConfigMain::InUse();
    return main ? main->deviceSettings.FindDeviceSizeInfo(deviceSimulatorType) : nullptr;
}

// --- The form ---

void BoardEditingSettings::InitializePrefsDialogUI(Ref<ListViewGenericData> dataListView) {
    BoardEditingSettings &settings = Instance();
    // Refreshed first, so that the form starts from the device now in use. ApplySettings later
    // compares with this value to see whether the user has picked another one.
    settings.deviceSimulatorType = UserSettingsDefinition::Instance().deviceSimulatorType;
    SettingsForm form(PexlarConfigBoardInspector::Current(), dataListView);
    form.Add(FIELD_BOARD_SEED, settings.boardInspectorSeedOverride);
    form.Add(FIELD_AI_QUALITY, std::string(NameOf(settings.AIQuality)),
             Norvex::NamesOf(EnumType::Of<MoveAISettings::AIQuality>()));
    form.Add(FIELD_DEVICE_TYPE, settings.deviceSimulatorType, PexlarConfigMain::AvailableDevices());
    // The form works in whole percent, the setting is a fraction: 0.25 is shown as 25, and
    // ApplySettings divides by 100 again. The cast cuts off any decimals.
    const auto alpha = form.Add(FIELD_HIDE_LAYER_ALPHA, int32_t(settings.hideLayerAlpha * 100));
    alpha->Options.RangeInt = UserSettingsDefinition::HIDE_LAYER_ALPHA_RANGE;
    alpha->Options.FullRangeSlider = true;
    form.Add(FIELD_RESTORE_STATE, settings.restoreState);
    form.Add(FIELD_USE_RUNTIME_COLORS, settings.useRuntimeColorsPlayMode);
    const std::optional<std::string> staging = PexlarUtils::CombineStagingPath("");
    form.AddFolder(FIELD_ABSTRACTS_DEFINITION_FOLDER, settings.abstractsDefinitionPath,
                   staging ? PexlarUtils::PlaceOf(*staging) : std::filesystem::path());
    form.Show();
}

bool BoardEditingSettings::ApplySettings(Ref<ListViewGenericData> dataListView) {
    BoardEditingSettings &settings = Instance();
    // A copy, taken before the form's values are read, since settings refers to the shared
    // instance and changes below. Both the device comparison and the signal need the former state.
    const BoardEditingSettings before = settings;
    // The form holds these two in other types than the settings do, as a percentage and as a name,
    // so they go through locals and are converted back below.
    int32_t alpha = int32_t(settings.hideLayerAlpha * 100);
    std::string quality(NameOf(settings.AIQuality));
    const auto take = [&](std::string_view label, auto &setting) { SettingsForm::Take(*dataListView, label, setting); };
    take(FIELD_BOARD_SEED, settings.boardInspectorSeedOverride);
    take(FIELD_AI_QUALITY, quality);
    take(FIELD_DEVICE_TYPE, settings.deviceSimulatorType);
    take(FIELD_HIDE_LAYER_ALPHA, alpha);
    take(FIELD_RESTORE_STATE, settings.restoreState);
    take(FIELD_USE_RUNTIME_COLORS, settings.useRuntimeColorsPlayMode);
    take(FIELD_ABSTRACTS_DEFINITION_FOLDER, settings.abstractsDefinitionPath);
    settings.hideLayerAlpha = float(alpha) / 100;
    // A text that names no known quality leaves the former quality in place.
    settings.AIQuality = ParseEnum<MoveAISettings::AIQuality>(quality).value_or(settings.AIQuality);
    // Comes before the signal, so listeners run when the new settings have already been handed
    // over for saving.
    settings.SaveSettings();
    // The device is only set if this form has changed it, as another page of the dialog may have set it, too.
    if (settings.deviceSimulatorType != before.deviceSimulatorType)
        UserSettingsDefinition::Instance().ChooseDevice(settings.deviceSimulatorType);
    OnAppliedSettings().Raise(before, settings);
    return false;
}

void BoardEditingSettings::BoardInspectorSettings::Describe(TypeDescription<BoardInspectorSettings> type) {
    using Self = BoardInspectorSettings;
    type.Fields<&Self::enabledOverlays, &Self::hideLayers, &Self::boardCameraSize, &Self::openResizer>();
}
// The three hooks are static functions, so they work on the shared Instance() and not on an object
// of the dialog's.
void BoardEditingSettings::Describe(TypeDescription<BoardEditingSettings> type) {
    type.Base<AbstractUserSettingsDefinition>()
        .Fields<&BoardEditingSettings::boardInspectorSeedOverride, &BoardEditingSettings::deviceSimulatorType,
                &BoardEditingSettings::hideLayerAlpha, &BoardEditingSettings::abstractsDefinitionPath,
                &BoardEditingSettings::restoreState, &BoardEditingSettings::AIQuality,
                &BoardEditingSettings::useRuntimeColorsPlayMode, &BoardEditingSettings::boardInspectorSettings>()
        .Mark(Hooks<&BoardEditingSettings::InitializeSettings, &BoardEditingSettings::InitializePrefsDialogUI,
                    &BoardEditingSettings::ApplySettings>());
}
DESCRIBED_TYPE(UserSettingsDefinitionBoardEditing, "LevelEditor.UserSettingsDefinitionBoardEditing")

}
