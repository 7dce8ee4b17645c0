#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"

#include "Engine/UI/Desktop/DesktopFileDialog.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/Canvas.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/LegacyUserSettings.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Fields/ListViewGenericData.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Plugins/Hooks.h"

namespace LevelEditor {

using Settings = UserSettingsDefinitionBoardEditing;
using Norvex::AbstractGenericDataField;
using Norvex::GenericDataField;
using FieldPtr = std::shared_ptr<AbstractGenericDataField>;

static const PexlarConfigMain *MainConfigInUse() {
    return PexlarConfig::Instance() ? PexlarConfig::Instance()->MainConfig() : nullptr;
}

// --- What is stored ---

Settings &Settings::Instance() { return LoadedOnce<Settings>(); }

Settings::Applied &Settings::OnAppliedSettings() {
    static constinit ProcessWide<Applied> applied;
    return applied.Get();
}

void Settings::FillIn() {
    if (deviceSimulatorType.empty())
        deviceSimulatorType = InitialDevice();
}

bool Settings::TryMigration() {
    const LegacyUserSettings older;
    if (!older)
        return false;
    abstractsDefinitionPath = older.Read("abstractsDefinitionPath", std::string());
    boardInspectorSeedOverride = older.Read("boardInspectorSeedOverride", 0);
    hideLayerAlpha = older.Read("hideLayerAlpha", 0.0f);
    deviceSimulatorType = older.Read("deviceSimulatorType", InitialDevice());
    const Value *const viewer = older.Find("boardInspectorSettings");
    if (viewer && viewer->IsDictionary()) {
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

int32_t Settings::GetRandomSeed(int32_t defaultVal, bool forceRandom) const {
    const bool isFree = forceRandom || boardInspectorSeedOverride == RANDOM_SEED_SENTINEL;
    return defaultVal != RANDOM_SEED_SENTINEL || isFree
               ? AbstractUserSettingsDefinition::GetRandomSeed(defaultVal, forceRandom)
               : boardInspectorSeedOverride;
}

const DeviceSizeInfo *Settings::DeviceInfo() const {
    const PexlarConfigMain *const main = MainConfigInUse();
    return main ? main->deviceSettings.FindDeviceSizeInfo(deviceSimulatorType) : nullptr;
}

// --- The form ---

static void PickFolder(const std::shared_ptr<GenericDataField<std::string>> &field,
                       const Ref<ListViewGenericData> &list) {
    const std::optional<std::string> staging = PexlarUtils::CombineStagingPath("");
    const std::filesystem::path root = staging ? PexlarUtils::PlaceOf(*staging) : std::filesystem::path();
    if (!staging || !is_directory(root))
        return;
    const auto take = [field, list, root](const std::string &path) {
        if (!std::filesystem::is_directory(path))
            return;
        field->Value = std::filesystem::path(path).lexically_relative(root);
        if (list)
            list->UpdateItems();
    };
    Norvex::DesktopFileDialog::OpenFolder({.root = root, .selected = field->Value, .onChosen = take},
                                          *Canvas::Of(*list)->Root());
}

void Settings::InitializePrefsDialogUI(Ref<ListViewGenericData> dataListView) {
    const Settings &settings = Instance();
    const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    std::vector<FieldPtr> fields;
    const auto add = [&]<typename... Choices>(std::string_view label, auto value, const Choices &...choices) {
        auto field = std::make_shared<GenericDataField<decltype(value)>>(value, std::string(label), choices...);
        if (config)
            field->Options.ToolTip = config->GetTooltip(PexlarTooltipDB::SectionType::UserSettings, label).value_or("");
        fields.push_back(field);
        return field;
    };
    add(FIELD_BOARD_SEED, settings.boardInspectorSeedOverride);
    add(FIELD_AI_QUALITY, std::string(NameOf(settings.AIQuality)),
        Norvex::NamesOf(EnumType::Of<MoveAISettings::AIQuality>()));
    add(FIELD_DEVICE_TYPE, settings.deviceSimulatorType, PexlarConfigMain::AvailableDevices());
    const auto alpha = add(FIELD_HIDE_LAYER_ALPHA, int32_t(settings.hideLayerAlpha * 100));
    alpha->Options.RangeInt = UserSettingsDefinition::HIDE_LAYER_ALPHA_RANGE;
    alpha->Options.FullRangeSlider = true;
    add(FIELD_RESTORE_STATE, settings.restoreState);
    add(FIELD_USE_RUNTIME_COLORS, settings.useRuntimeColorsPlayMode);
    const auto folder = add(FIELD_ABSTRACTS_DEFINITION_FOLDER, settings.abstractsDefinitionPath);
    folder->Options.DisplayComboOption = true;
    folder->Options.OnComboOptionClick = [field = std::weak_ptr(folder), list = dataListView](const std::string &) {
        if (const auto living = field.lock(); living && list)
            PickFolder(living, list);
    };
    dataListView->SetDataSource(std::make_shared<Norvex::ObservableList<FieldPtr>>(std::move(fields)));
}

bool Settings::ApplySettings(Ref<ListViewGenericData> dataListView) {
    Settings &settings = Instance();
    const Settings before = settings;
    const auto take = [](const FieldPtr &field, std::string_view label, auto &setting) {
        const auto *const typed =
            dynamic_cast<const GenericDataField<std::remove_reference_t<decltype(setting)>> *>(field.get());
        if (typed && field->Label() == label)
            setting = typed->Value;
    };
    int32_t alpha = int32_t(settings.hideLayerAlpha * 100);
    std::string quality(NameOf(settings.AIQuality));
    for (const FieldPtr &field : *dataListView->DataSource()) {
        take(field, FIELD_BOARD_SEED, settings.boardInspectorSeedOverride);
        take(field, FIELD_AI_QUALITY, quality);
        take(field, FIELD_DEVICE_TYPE, settings.deviceSimulatorType);
        take(field, FIELD_HIDE_LAYER_ALPHA, alpha);
        take(field, FIELD_RESTORE_STATE, settings.restoreState);
        take(field, FIELD_USE_RUNTIME_COLORS, settings.useRuntimeColorsPlayMode);
        take(field, FIELD_ABSTRACTS_DEFINITION_FOLDER, settings.abstractsDefinitionPath);
    }
    settings.hideLayerAlpha = float(alpha) / 100;
    settings.AIQuality = TryConvert<MoveAISettings::AIQuality>(Value(quality)).value_or(settings.AIQuality);
    settings.SaveSettings();
    OnAppliedSettings().Raise(before, settings);
    return false;
}

void Settings::BoardInspectorSettings::Describe(TypeDescription<BoardInspectorSettings> type) {
    using Self = BoardInspectorSettings;
    type.Fields<&Self::enabledOverlays, &Self::hideLayers, &Self::boardCameraSize, &Self::openResizer>();
}
void Settings::Describe(TypeDescription<Settings> type) {
    type.Base<AbstractUserSettingsDefinition>()
        .Fields<&Settings::boardInspectorSeedOverride, &Settings::deviceSimulatorType, &Settings::hideLayerAlpha,
                &Settings::abstractsDefinitionPath, &Settings::restoreState, &Settings::AIQuality,
                &Settings::useRuntimeColorsPlayMode, &Settings::boardInspectorSettings>()
        .Mark(Hooks<&Settings::InitializeSettings, &Settings::InitializePrefsDialogUI, &Settings::ApplySettings>());
}
DESCRIBED_TYPE(UserSettingsDefinitionBoardEditing, "LevelEditor.UserSettingsDefinitionBoardEditing")

}
