/*
 * Builds the form with the user's settings and copies the edited values back.
 * InitializePrefsDialogUI reads the shared settings object, lets Form make a typed field for each
 * setting, and hands the fields to the list view as its data source. The pickers change fields,
 * not settings, so a choice counts only once ApplySettings has walked that data source. Fields and
 * settings are paired by label and value type, so the two functions must agree on both. Work on
 * the canvas scale and the root project is only requested, through flags of DialogUserSettings,
 * while a new layout is switched to at once.
 */
#include "Engine/Assets/TextAsset.h"
#include "Engine/UI/Desktop/DesktopFileDialog.h"
#include "Engine/UI/Desktop/GenericDataField.h"
#include "Engine/UI/Desktop/Splitter.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Device/Folders.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Fields/ListViewGenericData.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/UserSettings/DialogUserSettings.h"
#include "LevelEditor/Workbench/PexlarHotKeyMappingDefinition.h"

#include <algorithm>

// The form with the workbench's own settings, in the dialog of the user's settings.
namespace LevelEditor {

using Norvex::AbstractGenericDataField;
using Norvex::GenericDataField;
using FieldPtr = std::shared_ptr<AbstractGenericDataField>;
using TextFieldPtr = std::shared_ptr<GenericDataField<std::string>>;

namespace {

// Not just a caption: if the user chooses it, this very text is stored in the setting.
constexpr std::string_view none = "<None>";

namespace Labels {
// A label does three jobs: it is shown, it is the key for the tooltip, and ApplySettings
// recognises the field by it. Labels must therefore differ from each other, and renaming one also
// changes which tooltip is looked up.
constexpr std::string_view mouseScrollFlip = "Mouse Scroll Flip", startGame = "Start Game",
                           bypassWarnings = "Bypass Warnings", disableConfigUpdates = "Disable Config Updates",
                           editorLayout = "Editor Layout", screenRes = "Screen Res", canvasScale = "Canvas Scale",
                           keyMapping = "Custom Key Mapping", searchSubRoots = "Custom Search SubRoots",
                           downloads = "%DOWNLOADS%", ttsVoice = "TTS Voice";
}

// Collects the form's fields, and gives each its tooltip from the workbench's configuration.
class Form {
public:
    // Opens a dialog whose choice fills the field.
    using Picker = void (*)(const TextFieldPtr &field, const Ref<ListViewGenericData> &list);

    Form(const PexlarConfigMain &main, Ref<ListViewGenericData> list) : main(main), list(std::move(list)) {}

    // T comes from the setting passed in, and ApplySettings casts to a field of the setting's
    // type. Passing a converted value would make that cast fail, and the edit would be dropped
    // silently.
    template <typename T>
    AbstractGenericDataField::OptionsDef &Add(std::string_view label, T value) {
        return Add(std::make_shared<GenericDataField<T>>(std::move(value), std::string(label)));
    }
    void AddChoice(std::string_view label, std::string value, const std::vector<std::string> &choices) {
        Add(std::make_shared<GenericDataField<std::string>>(std::move(value), std::string(label), choices));
    }

    void AddPicked(std::string_view label, std::string value, Picker pick) {
        const auto field = std::make_shared<GenericDataField<std::string>>(std::move(value), std::string(label));
        AbstractGenericDataField::OptionsDef &options = Add(field);
        options.DisplayComboOption = true;
        // The field owns this callback, so a strong pointer to the field would form a cycle and
        // never free it. The list is copied into the callback because the Form is gone by the time
        // the user clicks.
        options.OnComboOptionClick = [=, picked = std::weak_ptr(field), shown = list](const std::string &) {
            if (const TextFieldPtr living = picked.lock(); living && shown)
                pick(living, shown);
        };
    }

    std::vector<FieldPtr> fields;

private:
    AbstractGenericDataField::OptionsDef &Add(FieldPtr field) {
        // A label without a tooltip in the configuration gets an empty one.
        field->Options.ToolTip =
            main.GetTooltip(PexlarTooltipDB::SectionType::UserSettings, field->Label()).value_or("");
        // The reference points into the field on the heap, not into the vector, so it stays valid
        // when more fields are added.
        return fields.emplace_back(std::move(field))->Options;
    }

    const PexlarConfigMain &main;
    const Ref<ListViewGenericData> list;
};

// Changes the field and redraws the list. The setting itself keeps its value until ApplySettings.
void Show(const TextFieldPtr &field, const Ref<ListViewGenericData> &list, std::string value) {
    field->Value = std::move(value);
    if (list)
        list->UpdateItems();
}

// Lets the user choose an asset in his own folder. The field gets the asset's path, relative to that folder.
template <typename T>
void PickFile(const TextFieldPtr &field, const Ref<ListViewGenericData> &list) {
    const std::optional<std::string> sandbox = PexlarUtils::CombineUserSandboxPath("");
    const std::filesystem::path root = sandbox ? PexlarUtils::PlaceOf(*sandbox) : std::filesystem::path();
    // Without a folder of the user's own there is nothing to choose from, so no dialog opens.
    if (!sandbox || !is_directory(root))
        return;
    const auto take = [field, list, root](const std::string &path) {
        // With the root /u/box, the file /u/box/keys/a.json becomes keys/a.json.
        const std::string chosen = std::filesystem::path(path).lexically_relative(root);
        // Loading the file as T is the check: a file that doesn't load as this type leaves the
        // field unchanged.
        if (PexlarAssetDatabase::LoadAssetAtPath<T>(*PexlarUtils::CombineUserSandboxPath(chosen)))
            Show(field, list, chosen);
    };
    Norvex::DesktopFileDialog::OpenFile({.root = root, .selected = field->Value, .pattern = "*.json", .onChosen = take},
                                        *Canvas::Of(*list)->Root());
}

void PickFolder(const TextFieldPtr &field, const Ref<ListViewGenericData> &list) {
    const auto take = [field, list](const std::string &path) {
        // Unlike PickFile, this stores the path as the dialog gives it, and only if it is an
        // existing folder.
        if (std::filesystem::is_directory(path))
            Show(field, list, path);
    };
    // Drops the root of the path: /data/files becomes data/files.
    const std::string selected = std::filesystem::path(field->Value).relative_path();
    Norvex::DesktopFileDialog::OpenFolder({.selected = selected, .onChosen = take}, *Canvas::Of(*list)->Root());
}

// Returns "<None>", and the names of the layout files in the folder.
std::vector<std::string> LayoutsIn(const std::string &folder) {
    std::vector<std::string> names{std::string(none)};
    std::error_code ignored;
    // With the error code, a missing folder yields an empty range instead of an exception, and
    // "<None>" remains the only choice.
    for (const auto &file : std::filesystem::directory_iterator(Folders::Content() / folder, ignored)) {
        if (file.path().extension() == ".wlt")
            names.push_back(file.path().filename());
    }
    // Sorting starts after the first entry to keep "<None>" on top. Otherwise a name such as
    // "2x.wlt" would come before it, as digits sort before "<".
    std::ranges::sort(names.begin() + 1, names.end());
    return names;
}

}

void UserSettingsDefinition::InitializePrefsDialogUI(Ref<ListViewGenericData> dataListView) {
    const UserSettingsDefinition &settings = Instance();
    const PexlarConfigMain &main = *PexlarConfig::Instance()->MainConfig();
    Form form(main, dataListView);
    form.Add(Labels::mouseScrollFlip, settings.mouseScrollFlip);
    form.Add(Labels::startGame, settings.startGameAtStartup);
    form.Add(Labels::bypassWarnings, settings.bypassDialogWarnings);
    form.Add(Labels::disableConfigUpdates, settings.disableConfigUpdates);
    form.AddChoice(Labels::editorLayout, settings.pexlarLayoutToUse, LayoutsIn(main.uiSettings.layoutFolderPath));
    form.AddChoice(Labels::screenRes, settings.screenResolution,
                   {std::begin(ScreenResolutions), std::end(ScreenResolutions)});
    // The range can be set after adding because Add returns the options of the stored field.
    form.Add(Labels::canvasScale, settings.canvasScale).RangeInt = CANVAS_SCALE_RANGE;
    form.AddPicked(Labels::keyMapping, settings.customKeyMap, &PickFile<PexlarHotKeyMappingDefinition>);
    form.AddPicked(Labels::searchSubRoots, settings.customSearchSubRoots, &PickFile<Norvex::TextAsset>);
    form.AddPicked(Labels::downloads, settings.downloadsPath, &PickFolder);
    form.AddChoice(Labels::ttsVoice, settings.textToSpeechVoice, {std::string(none), "Default"});
    // The list view now holds the fields, and ApplySettings reads them back from there.
    dataListView->SetDataSource(std::make_shared<Norvex::ObservableList<FieldPtr>>(std::move(form.fields)));
}

bool UserSettingsDefinition::ApplySettings(Ref<ListViewGenericData> dataListView) {
    UserSettingsDefinition &settings = Instance();
    // If the field has this label, copies its value into the setting. Returns whether that changed the setting.
    const auto take = [](const FieldPtr &field, std::string_view label, auto &setting) {
        using T = std::remove_reference_t<decltype(setting)>;
        // Gives null if the field holds another type, so take can be tried on every field with
        // every setting.
        const auto *const typed = dynamic_cast<const GenericDataField<T> *>(field.get());
        // The label is compared before the exchange, so other fields of the same type don't
        // overwrite the setting. If the setting is false and the field true, exchange returns
        // false and stores true; the two differ, so the result is true.
        return typed && field->Label() == label && std::exchange(setting, typed->Value) != typed->Value;
    };
    bool hasNewLayout = false;
    for (const FieldPtr &field : *dataListView->DataSource()) {
        take(field, Labels::mouseScrollFlip, settings.mouseScrollFlip);
        take(field, Labels::startGame, settings.startGameAtStartup);
        take(field, Labels::bypassWarnings, settings.bypassDialogWarnings);
        take(field, Labels::keyMapping, settings.customKeyMap);
        take(field, Labels::searchSubRoots, settings.customSearchSubRoots);
        take(field, Labels::downloads, settings.downloadsPath);
        take(field, Labels::ttsVoice, settings.textToSpeechVoice);
        // The second call is skipped when the first returns true. Nothing is lost, as a field has
        // just one label.
        if (take(field, Labels::canvasScale, settings.canvasScale) ||
            take(field, Labels::screenRes, settings.screenResolution))
            DialogUserSettings::UpdateCanvasScale() = true;
        // The flag is only ever raised here, so a request made earlier by other code stays in
        // force.
        if (take(field, Labels::disableConfigUpdates, settings.disableConfigUpdates))
            DialogUserSettings::FixupRootProjectContext() = true;
        if (take(field, Labels::editorLayout, settings.pexlarLayoutToUse)) {
            // The setting already holds the new name here, because take has stored it.
            Norvex::AutoLayoutChanger::TrySwitchLayouts(settings.pexlarLayoutToUse);
            hasNewLayout = true;
        }
    }
    // Raised even if the same files are chosen as before, as their contents may have changed.
    PexlarConfig::Instance()->RaiseKeyMapSettingsChanged();
    // Both events follow the loop, so that handlers which read the settings find all fields
    // copied.
    PexlarConfig::Instance()->RaiseSearchSubRootsSettingsChanged();
    // Reports a changed choice of layout only; the other changes don't affect the result.
    return hasNewLayout;
}

}
