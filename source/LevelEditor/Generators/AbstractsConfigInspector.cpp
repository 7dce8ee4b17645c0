/*
 * Edits an AbstractsConfig: its switches, its list of blocker definitions, and the exchange of
 * definitions with a shared folder. The list view calls back through delegates to create, remove,
 * show and copy definitions, which live as sub-assets in the config's file while the config refers
 * to them by index. Most edits go to assetCopy and are reported as changes, but creating, removing
 * and renaming also act on the file's objects directly. An import passes through the same creation
 * path as a new definition, with globalABDToAdd carrying the model from one step to the next.
 */
#include "LevelEditor/Generators/AbstractsConfigInspector.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Desktop/DesktopFileDialog.h"
#include "Engine/UI/Desktop/DialogParts.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Board/Mechanics/ConfigFields.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Generators/AbstractsLevelGenerator.h"
#include "LevelEditor/Inspectors/OpenInspectors.h"
#include "LevelEditor/Workbench/Dialogs.h"
#include "LevelEditor/Workbench/SceneTree.h"
#include "LevelEditor/Workbench/SharedValues.h"

#include <algorithm>

namespace LevelEditor {

using MatchGame::AbstractsConfig;
using Database = PexlarAssetDatabase;

static constexpr std::string_view tooltipSection = "AbstractsConfig";

// Ties a switch's label to the config value behind it. The label is also the key by which
// OnMiscDataChanged finds the edited value, so labels must be unique.
struct AbstractsSwitch {
    std::string_view label;
    bool AbstractsConfig::*value;
};
// SetDataSource and OnMiscDataChanged both walk this table, so a row added here is both shown and
// read back.
static constexpr AbstractsSwitch switches[]{{"Partial Combos", &AbstractsConfig::generatePartialCombos},
                                            {"Mirror Vertically", &AbstractsConfig::mirrorVertically},
                                            {"Mirror Horizontally", &AbstractsConfig::mirrorHorizontally},
                                            {"Rotate 90", &AbstractsConfig::rotate90},
                                            {"Rotate 180", &AbstractsConfig::rotate180},
                                            {"Rotate 270", &AbstractsConfig::rotate270},
                                            {"Apply Liquid", &AbstractsConfig::applyLiquid}};

// The pointer form of any_cast gives null instead of throwing, so an empty element and one of
// another type both come out as a null definition. The type must match exactly: a Ref to a base
// class wouldn't be found.
static Ref<AbstractsConfigInspector::Definition> DefinitionIn(const std::any &element) {
    const auto *const definition = std::any_cast<Ref<AbstractsConfigInspector::Definition>>(&element);
    return definition ? *definition : nullptr;
}

// --- The view ---

void AbstractsConfigInspector::OnCreated() {
    List &view = *mainListView;
    view.CreateItemInstDelegate = [this] { return CreateNewABD(); };
    view.RemoveItemDelegate = [this](const Element &element) { RemoveABD(element); };
    view.InitializeItemListViewDelegate = [this](const Element &element, ListViewGenericData &fields) {
        InitializeAbstractsListView(element, fields);
    };
    view.ItemDataChanged = [this](const Element &element, ListViewGenericData &fields, int index) {
        if (index >= 0)
            OnItemDataChanged(element, fields);
    };
    // While SetDataSource fills the list, the rows come from the model and must not be written
    // back to it. The sync does more than mark a change: it also removes definitions from the file
    // that have no row.
    view.SyncEnumerableDataSourceToModelDelegate = [this](const std::vector<List::Item> &items) {
        if (!DisableDirtying)
            SyncListDataSourceToModel(items);
    };
    view.GetItemNameDelegate = [](int, const Element &element) {
        const Ref<Definition> definition = DefinitionIn(element);
        return definition ? definition->Name() : std::string(PexlarUtils::NULL_COMBO_SELECTION);
    };
    view.GetWarnActionStringDelegate = [](List::WarnActionFlags) {
        return std::string("This action will save existing changes and can not undo. Continue?");
    };
    // Stays hidden until a definition is shown, as there is nothing to export before that.
    exportButton->SetActive(false);
}

void AbstractsConfigInspector::Initialize(DataAsset *asset, PexlarConfig *config,
                                          const std::vector<Value> &extraParams) {
    BaseConfigInspectorController::Initialize(asset, config, extraParams);
    AddOnce(miscDataList->OnDataChanged, {this, &AbstractsConfigInspector::OnMiscDataChanged});
}

void AbstractsConfigInspector::SetDataSource() {
    // Remembers the former value and puts it back at the end, so a call made while the flag is
    // already set doesn't clear it too early.
    const bool before = std::exchange(DisableDirtying, true);
    std::vector<Element> elements;
    for (const Ref<Definition> &definition : assetCopy->abstractsBlockerDefinitions) {
        // Gaps left by deleted definitions get no row, but they stay in the config. For [A, null,
        // B] the rows are A and B, while the index of B remains 2, so a row number can't be used
        // as an index into the config.
        if (definition)
            elements.emplace_back(definition);
    }
    mainListView->Initialize(std::move(elements), true);

    ConfigFields fields(boardInspectorConfig.Get(), tooltipSection);
    for (const AbstractsSwitch &each : switches) {
        // The switch for liquids is only shown with liquidGeneration, and can't be changed: none are generated yet.
        const bool isLiquid = each.value == &AbstractsConfig::applyLiquid;
        if (!isLiquid || (boardInspectorConfig && boardInspectorConfig->abstractsLevelsSettings.liquidGeneration))
            fields.Add(each.label, (*assetCopy).*each.value, {.Editable = !isLiquid});
    }
    fields.Show(*miscDataList);
    DisableDirtying = before;
}

void AbstractsConfigInspector::OnMiscDataChanged() {
    // Reads all switches back at each change, as the event doesn't say which one was edited.
    for (const AbstractsSwitch &each : switches)
        TakeOver(*miscDataList, each.label, (*assetCopy).*each.value);
    OnDataChanged();
}

// --- The selected definition ---

std::vector<Ref<AbstractsConfigInspector::Definition>> AbstractsConfigInspector::DefinitionsInFile() const {
    // Collects what the file itself contains, which can differ from what the config's list refers
    // to. SyncListDataSourceToModel relies on this to find definitions that have to be removed.
    std::vector<Ref<Definition>> definitions;
    PexlarUtils::ForEachSubAsset<Definition>(assetToEdit.Get(), {}, {},
                                             [&](Definition &definition) { definitions.push_back(&definition); });
    return definitions;
}

void AbstractsConfigInspector::InitializeAbstractsListView(const Element &element, ListViewGenericData &fields) {
    const Ref<Definition> selected = DefinitionIn(element);
    if (!selected) {
        Norvex::Services::GetLogger<AbstractsConfigInspector>().Error(
            "Tried initializing list an AbstractsBlockerDefinition that was null.");
        return;
    }
    exportButton->SetActive(true);
    // The selected definition appears under its plain name and the others with the copy prefix.
    // OnItemDataChanged uses this prefix to tell a request to copy from the selected definition's
    // own entry.
    const auto nameOf = [&](const Definition &definition) {
        return (&definition == selected.Get() ? "" : std::string(COPY_PREFIX)) + definition.Name();
    };
    const auto &listed = assetCopy->abstractsBlockerDefinitions;
    ConfigFields rows(boardInspectorConfig.Get(), tooltipSection);
    // The index is looked up in the config's list, gaps included, and not taken from the row. A
    // definition that isn't listed yet gives the size of the list.
    BoardEditingUtil::AddAbstractsBlockerGenericDataField(assetToEdit.Get(), rows.items,
                                                          int32_t(std::ranges::find(listed, selected) - listed.begin()),
                                                          {.label = std::string(FIELD_ABD),
                                                           .tooltipSection = std::string(tooltipSection),
                                                           .dialogParent = GetTransform(),
                                                           .parentInspector = this,
                                                           .showGlobals = true},
                                                          nameOf);
    rows.Show(fields);
}

// Copies another definition into the selected one, if the user has just picked one to copy.
void AbstractsConfigInspector::OnItemDataChanged(const Element &element, const ListViewGenericData &fields) {
    const Ref<Definition> selected = DefinitionIn(element);
    if (!selected) {
        Norvex::Services::GetLogger<AbstractsConfigInspector>().Error(
            "Tried changing data on AbstractsBlockerDefinition that was null.");
        return;
    }
    // Without the prefix, the field still names the selected definition itself, or something else
    // was edited, so there is nothing to copy.
    const std::string *const chosen = ValueIn<std::string>(fields, FIELD_ABD);
    if (!chosen || !chosen->starts_with(COPY_PREFIX))
        return;
    const std::string name = chosen->substr(COPY_PREFIX.size());
    // Finds the first definition of that name, passing over gaps and the selected definition,
    // which must not be copied into itself.
    const auto find = [&](const std::vector<Ref<Definition>> &among) {
        const auto found = std::ranges::find_if(
            among, [&](const Ref<Definition> &each) { return each && each != selected && each->Name() == name; });
        return found == among.end() ? nullptr : found->Get();
    };
    const std::string ownName = selected->Name();
    std::string newName = ownName;
    // Shared definitions are searched first, so one of them wins over a definition in this file
    // with the same name. Only a copy of a shared definition leads to a new name; a copy from this
    // file keeps the selected one's name.
    if (const Definition *const global = find(AbstractsLevelGenerator::GetGlobalAbstractsDefinitionAssets())) {
        selected->Copy(*global);
        newName =
            Contains(name, ABD_PREFIX) ? name : Format(ABD_GLOBAL_NAME, mainListView->MainDataSource()->Count(), name);
    } else if (const Definition *const own = find(DefinitionsInFile()))
        selected->Copy(*own);
    // Restores the name, which Copy has changed: the file and its references still know the asset by its old name.
    selected->SetName(ownName);
    // An empty text means that there is no problem, and RenameObject isn't called at all if the
    // name stays the same. A failed renaming is reported, but the copied content stays.
    const std::string problem = newName == ownName ? "" : Database::RenameObject(*selected, newName);
    if (!problem.empty())
        editorConfig->ShowNotifyAutohide(problem);
    OnDataChanged();
    NoteLastingChange();
    // The row shows the definition's name and the fields still hold the choice to copy, so both
    // are refreshed after the change.
    mainListView->UpdateSelectedListItem();
    mainListView->ReInitializeItemListView();
}

// --- The list of definitions ---

void AbstractsConfigInspector::SyncListDataSourceToModel(const std::vector<List::Item> &items) {
    // Brings the config and the file in line with the rows. At first, gone holds each definition
    // in the file; those that have a row are taken out below, and the rest is removed from the
    // file. With A, B and C listed and rows for A, C and D, the config becomes [A, null, C, D] and
    // B is removed. The order of the rows has no effect on the indices.
    std::vector<Ref<Definition>> gone = DefinitionsInFile(), shown;
    for (const List::Item &item : items) {
        if (const Ref<Definition> definition = DefinitionIn(item->data))
            shown.push_back(definition);
    }
    // Placeholders refer to definitions by index, so deleted ones leave a null.
    std::vector<Ref<Definition>> &listed = assetCopy->abstractsBlockerDefinitions;
    for (Ref<Definition> &definition : listed) {
        if (!std::ranges::count(shown, definition))
            definition = nullptr;
    }
    for (const Ref<Definition> &definition : shown) {
        // New definitions go to the end, so no existing index moves. The check also keeps a
        // definition from being listed twice.
        if (!std::ranges::count(listed, definition))
            listed.push_back(definition);
        std::erase(gone, definition);
    }
    if (shown.empty())
        exportButton->SetActive(false);
    // Comes last, when the config's list no longer refers to these definitions.
    for (const Ref<Definition> &definition : gone)
        Database::RemoveObjectFromAsset(definition.Get());
    OnDataChanged();
}

// Takes the largest number found behind the first underscore of a name and adds one. Names ending
// in _2 and _5 lead to 6, so gaps in the numbering aren't filled. Names without an underscore,
// with one at the very start, or without a readable number count as 0, and an empty file leads to
// 1.
std::string AbstractsConfigInspector::GetNextAvailableABDName() const {
    int32_t largest = 0;
    for (const Ref<Definition> &definition : DefinitionsInFile()) {
        const std::string &name = definition->Name();
        const size_t mark = name.find('_');
        if (mark != std::string::npos && mark > 0)
            largest = std::max(largest, TryParse<int32_t>(name.substr(mark + 1)).value_or(0));
    }
    return Format(ABD_NAME, largest + 1);
}

AbstractsConfigInspector::Element AbstractsConfigInspector::CreateNewABD() {
    const AssetTypeInfo *const type = editorConfig->MainConfig()->GetAssetTypeInfo(Type::Of<Definition>().FullName());
    // Takes the imported model out of the member at once, so it serves for one creation even if
    // that fails. Otherwise, the next plain new definition would become a copy of it.
    const Ref<Definition> model = std::exchange(globalABDToAdd, nullptr);
    const auto *const usual = type ? dynamic_cast<const Definition *>(type->DefaultTemplate()) : nullptr;
    EditedFile *const file = FileOfAsset();
    const auto fail = [this](std::string_view problem) -> Element {
        // The list is still adding its row while this delegate runs, so the rebuild is put off
        // with a routine. The empty element returned here reads as a null definition until then.
        editorConfig->ShowNotifyAutohide(problem);
        // Removes the list's row for the definition that couldn't be created.
        StartRoutine(WaitAndExecute(0, Action(this, [this] { SetDataSource(); })));
        return {};
    };
    // The template is required even if a model has been imported.
    if (!usual || !file)
        return fail("Error creating new AbstractsBlockerDefinition because no template.");
    // Works on a copy, so neither the template nor the shared asset is changed by the new name and
    // description.
    Owned<Definition> created = CopyOf(model ? *model : *usual);
    if (model)
        created->description += "[]";
    const std::string name = GetNextAvailableABDName();
    const Ref<DataAsset> added = file->Add(std::move(created), name);
    if (!added)
        return fail("\"" + name + "\" is taken");
    SaveSoon();
    // Add returns the general asset type. It is cast back because DefinitionIn accepts nothing but
    // a Ref to a Definition. The config's list isn't touched here: the new definition enters it
    // when the rows are synced.
    return Ref<Definition>(dynamic_cast<Definition *>(added.Get()));
}

void AbstractsConfigInspector::RemoveABD(const Element &element) {
    const Ref<Definition> definition = DefinitionIn(element);
    EditedFile *const file = FileOfAsset();
    if (!definition || !file)
        return;
    // Leaves a null in place of the definition, as erasing it would shift the index of each one
    // behind it. The main asset is synced before the object leaves the file, so its list doesn't
    // go on naming a removed definition.
    std::ranges::replace(assetCopy->abstractsBlockerDefinitions, definition, Ref<Definition>());
    SyncMainAsset(*assetCopy);
    file->Remove(*definition);
    SaveSoon();
}

// Needs an asset with a file, which both callers have checked.
void AbstractsConfigInspector::SaveSoon() {
    const std::vector<Ref<AbstractInspectorController>> editing = OpenInspectors::Editing(*FileOfAsset());
    // The file is saved at once if this is its only change. Otherwise, the save would include changes that the user may
    // not want to save yet.
    const bool isAlone = std::ranges::none_of(editing, [](const auto &each) { return each->Dirty(); });
    NoteLastingChange();
    // CreateNewABD calls this before it has handed the new definition to the list. Saving right
    // away would write the config without it, so the save waits until the rows can be synced.
    constexpr float untilItIsListed = 0.1f;
    if (isAlone)
        StartRoutine(WaitAndExecute(untilItIsListed, Action(this, [this] { OnSave(); })));
}

// --- Definitions for all levels ---

bool AbstractsConfigInspector::HasSharedFolder() const {
    // An empty path stands for a missing shared folder. The user is told here, so callers can
    // simply stop.
    const bool hasOne = !AbstractsLevelGenerator::GlobalAbstractsDefinitionPath().empty();
    if (!hasOne)
        editorConfig->ShowNotifyAutohide("Sharing needs a workspace: enter your user id in the settings first");
    return hasOne;
}

void AbstractsConfigInspector::OnExportABD() {
    using Settings = Norvex::DialogSettings;
    const Ref<Definition> selected =
        mainListView->SelectedItem() ? DefinitionIn(mainListView->SelectedItem()->data) : nullptr;
    if (!selected || !HasSharedFolder())
        return;
    const PexlarConfigMain::UISettings &ui = editorConfig->MainConfig()->uiSettings;
    const std::string add(Settings::BUTTON_ADD), cancel(Settings::BUTTON_CANCEL);
    // The dialog's actions are set up before the dialog and its text field exist. The action
    // therefore captures this shared holder, which is filled in once the dialog is shown.
    const auto name = std::make_shared<Ref<TextField>>();
    Settings settings;
    settings.canvas = PexlarUtils::TopmostCanvas(GetTransform());
    settings.icon = ui.warningIcon;
    settings.title = "Add Global AbstractsDefinition Asset?";
    settings.message = "Save to " + AbstractsLevelGenerator::GlobalAbstractsDefinitionPath();
    settings.focusButton = add;
    // Captures the definition that was selected when the dialog opened, so a later change of the
    // selection doesn't alter what is exported.
    settings.actions = {{add, Settings::Action(this,
                                               [this, name, selected] {
                                                   if (*name && selected)
                                                       ExportAs(*selected, Trim((*name)->Text()));
                                                   return true;
                                               })},
                        {cancel, {}}};
    settings.keyboardButtonNameMapping = {{KeyCode::Return, add}, {KeyCode::Escape, cancel}};
    auto *const input =
        PexlarUtils::ShowDialog(settings, ui.comboInputDialogTemplate.Get())->GetComponent<Norvex::DialogInputHelper>();
    // The dialog template also has two combo boxes, which have no use here: a name is all that is
    // asked for.
    input->assettComboBox->SetActive(false);
    input->templateComboBox->SetActive(false);
    *name = input->inputFields.front();
    (*name)->SetText(selected->Name());
    (*name)->Activate();
    (*name)->SelectAll();
}

void AbstractsConfigInspector::ExportAs(const Definition &definition, const std::string &name) {
    // The mark in the description goes into a copy, so the definition in this file stays as it is.
    // Exporting "Box_3" with the description "Easy" gives "Easy[:Box_3]".
    const Owned<Definition> copy = CopyOf(definition);
    copy->description += "[:" + definition.Name() + "]";
    const std::string path = AbstractsLevelGenerator::GlobalAbstractsDefinitionPath() + "/" + name + ".json";
    // An empty name is refused before a path is used. As with renaming, an empty text means
    // success.
    const std::string problem = name.empty() ? "It needs a name" : Database::CreateAsset(*copy, path);
    if (!problem.empty())
        editorConfig->ShowNotifyAutohide(problem);
    // The rows are rebuilt whether or not the export succeeded.
    SetDataSource();
}

void AbstractsConfigInspector::OnImportABD() {
    if (!HasSharedFolder())
        return;
    const std::filesystem::path root = ContentLoader::Current().Root();
    // Gives the dialog its starting folder relative to the content root, or an empty text if there
    // is no such relative path.
    const std::string folder = AssetStore::Below(AbstractsLevelGenerator::GlobalAbstractsDefinitionPath()).value_or("");
    const auto take = [this, root](const std::string &path) {
        // Turns the chosen file's path into one relative to the root before loading it: with the
        // root /data, /data/shared/a.json becomes shared/a.json. The result waits in
        // globalABDToAdd, and AddItem then leads to CreateNewABD, which makes the copy. If nothing
        // could be loaded, no row is added.
        globalABDToAdd = Database::LoadAssetAtPath<Definition>(
            AssetStore::ProjectPath(std::filesystem::path(path).lexically_relative(root).string()));
        if (globalABDToAdd)
            mainListView->AddItem();
    };
    Norvex::DesktopFileDialog::Open({.root = root, .selected = folder, .pattern = "*.json", .onChosen = {this, take}},
                                    *PexlarUtils::TopmostCanvas(GetTransform()),
                                    *editorConfig->MainConfig()->uiSettings.fileDialogTemplate);
}

// Lists the fields and the two click handlers that belong to the view. The other handlers aren't
// needed here, as OnCreated and Initialize connect them in code.
void AbstractsConfigInspector::Describe(TypeDescription<AbstractsConfigInspector> type) {
    type.Base<AbstractInspectorController>()
        .Fields<&AbstractsConfigInspector::mainListView, &AbstractsConfigInspector::miscDataList,
                &AbstractsConfigInspector::exportButton>()
        .Methods<&AbstractsConfigInspector::OnExportABD, &AbstractsConfigInspector::OnImportABD>();
}
DESCRIBED_TYPE(AbstractsConfigInspector, "LevelEditor.AbstractsConfigInspector")

}
