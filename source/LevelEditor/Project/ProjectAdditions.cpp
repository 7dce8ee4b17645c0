// The commands of ProjectInspector that add, rename, duplicate and check assets.

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/UI/Desktop/DialogParts.h"
#include "Foundation/Culture.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/TextField.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetOperations.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/FavoritesCacheManager.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/SubAssets.h"
#include "LevelEditor/Inspectors/AssetDialogs.h"
#include "LevelEditor/Inspectors/OpenInspectors.h"
#include "LevelEditor/Project/ProjectInspector.h"
#include "LevelEditor/Project/ProjectInspectorManager.h"
#include "LevelEditor/Workbench/Dialogs.h"
#include "LevelEditor/Workbench/ValidationReport.h"

#include <algorithm>

namespace LevelEditor {

using namespace Norvex;
using Database = PexlarAssetDatabase;
using NodeType = TreeNode::NodeType;
using Item = std::shared_ptr<IconListItem>;

// --- A new asset ---

static constexpr int typeBox = 0, templateBox = 1;

// Whether the file already has as many assets of this type as it may have.
static bool IsLimitReached(const AssetTypeInfo &type, const DataAsset *asset) {
    // A maxToCreate below 1 means that there is no limit, and without an asset there is nothing to
    // count.
    if (type.maxToCreate < 1 || !asset)
        return false;
    // A type with a default template is counted by the class of that template, otherwise by its
    // AssetType. With maxToCreate 2 and two such sub-assets in the file, 2 >= 2 holds and the type
    // is not offered again.
    const Type *const created = type.DefaultTemplate() ? &Type::OfObject(*type.DefaultTemplate()) : type.AssetType();
    return created && PexlarUtils::GetSubAssetCount(asset, *created) >= type.maxToCreate;
}

static Item ChoiceOf(const std::string &name, Sprite *icon, std::any data) {
    auto item = std::make_shared<IconListItem>(name, icon, std::move(data));
    item->iconColor = DesktopStyle::Current().colors.dimText;
    return item;
}

void ProjectInspector::OnAddAssetButtonClick() {
    const Node selected = TreeView::As<TreeNode>(projectTreeView->SelectedItem());
    if (!selected)
        return Notify("Please select node location to add asset");
    if (selected->IsFavoritesFolder())
        return Notify("Can't add asset directly to favorites folder");
    // A new asset can't go below a sub-asset, so the file that contains the selected one takes its
    // place.
    const bool isPart = selected->TreeNodeType() == NodeType::SubAsset;
    const Node node = isPart ? selected->ParentNode()->shared_from_this() : selected;
    const PexlarConfigMain &settings = *editorConfig->MainConfig();
    // The action keeps a shared pointer to the node and a place computed now, so it does not
    // depend on what is selected when the button is pressed.
    const DesktopDialog *const dialog = Ask(
        "Add Asset?", "Select asset/template type and enter name.", settings.uiSettings.warningIcon.Get(),
        DialogSettings::BUTTON_ADD, {this, [this, node, place = PlaceBeside(*node)] { return AddAsset(node, place); }},
        settings.uiSettings.comboInputDialogTemplate.Get());
    newAssetInput = dialog->GetComponentInChildren<DialogInputHelper>(true);
    inputFieldSaved = newAssetInput->inputFields.front();
    inputFieldSaved->SetText("");
    // Which characters are allowed depends on the chosen type.
    const auto filter = [this](const std::string &text, int32_t index, char32_t added) {
        // The filter reads newAssetPunctuation anew for each character, so OnNewTypeChosen only
        // has to replace that field and need not set another filter.
        return PexlarUtils::ValidateAssetName(text, index, added, newAssetPunctuation);
    };
    newAssetPunctuation = nullptr;
    inputFieldSaved->SetCharacterFilter({this, filter});

    const Ref<DataAsset> asset = node->ObjectToEdit();
    std::vector<Item> items;
    for (const AssetTypeInfo *type : settings.GetInspectableAssets(AssetEditCapability::Inspectable, isPart)) {
        // The limit matters just for types that can be sub-assets. If the node has no object to
        // edit, IsLimitReached returns false and the type is offered.
        if (type->IsCapable(AssetEditCapability::Create) &&
            !(type->canBeSubAsset && IsLimitReached(*type, asset.Get())))
            items.push_back(ChoiceOf(type->DisplayName(), type->icon.Get(), type));
    }
    if (items.empty())
        return;
    // Both handlers are added before the first type is selected, so that they are in place for it:
    // the type fills the template box, and the template suggests the name.
    newAssetInput->AddComboSelectHandler(typeBox, [this](int, const Item &item) { OnNewTypeChosen(item); });
    newAssetInput->AddComboSelectHandler(templateBox, [this](int, const Item &item) { OnNewTemplateChosen(item); });
    ComboBox &types = *newAssetInput->iconComboboxes[typeBox];
    types.SetDataSource(std::make_shared<IconList>(std::move(items)));
    // Selects the type of the previous addition again. If it is no longer offered, the negative
    // index becomes 0, the first entry.
    types.SetSelectedIndex(std::max(types.FindItem(prevNewAssetTypeName), 0));
}

// Adapts the dialog to the chosen type. A type without templates gets its suggested name here; for
// one with templates, selecting the template leads to OnNewTemplateChosen, which sets the name.
void ProjectInspector::OnNewTypeChosen(const Item &item) {
    if (!item)
        return;
    const auto *const type = item->DataAs<const AssetTypeInfo *>();
    const PexlarConfigMain &settings = *editorConfig->MainConfig();
    newAssetPunctuation = settings.GetAllowedPunctuation(type);
    // This has to be set before a template is selected below, because OnNewTemplateChosen uses it
    // as the key for remembering the template.
    prevNewAssetTypeName = item->name;
    std::vector<Item> templates;
    for (const Ref<DataAsset> &each : type->assetTemplates)
        templates.push_back(ChoiceOf(each->Name(), settings.uiSettings.defaultIcon.Get(), each));
    ComboBox &box = *newAssetInput->iconComboboxes[templateBox];
    // A single template leaves nothing to choose, so the box shows it but is locked.
    box.SetInteractable(templates.size() > 1);
    if (templates.empty()) {
        // The empty list removes the templates of the type chosen before. AddAsset then finds no
        // model and creates a plain asset.
        box.SetDataSource(std::make_shared<IconList>());
        // A name without spaces may be that of a class, and keeps its capitals.
        const std::string &usual = type->DefaultAssetName();
        inputFieldSaved->SetText(Contains(usual, " ") ? ToTitleCase(usual) : usual);
        return ActivateInputFieldAndTrySelect();
    }
    box.SetDataSource(std::make_shared<IconList>(std::move(templates)));
    // For a type chosen for the first time, the lookup adds an empty name. If no template has the
    // remembered name, the first one is selected.
    box.SetSelectedIndex(std::max(box.FindItem(prevAssetTemplateTypeLookup[prevNewAssetTypeName]), 0));
}

void ProjectInspector::OnNewTemplateChosen(const Item &item) {
    const Item type = newAssetInput->iconComboboxes[typeBox]->SelectedItem();
    if (!item || !type)
        return;
    // The default name of the type goes before the name of the template, which is used just when
    // the type has none.
    const std::string &usual = type->DataAs<const AssetTypeInfo *>()->DefaultAssetNameRaw();
    inputFieldSaved->SetText(usual.empty() ? item->name : usual);
    ActivateInputFieldAndTrySelect();
    prevAssetTemplateTypeLookup[prevNewAssetTypeName] = item->name;
}

// Starts at most one SelectIdentifier at a time. Further calls before it has finished waiting do
// nothing, since the routine reads the text after the wait and so sees the latest name.
void ProjectInspector::ActivateInputFieldAndTrySelect() {
    if (needToUpdateInputField)
        return;
    needToUpdateInputField = true;
    StartRoutine(SelectIdentifier());
}

// Selects the part of the name that the user has to replace. This waits a frame, as the field selects all of its text
// when it is activated.
Routine ProjectInspector::SelectIdentifier() {
    inputFieldSaved->Activate();
    co_await WaitForEndOfFrame();
    // The flag is cleared before the field is checked. Otherwise a field that vanished during the
    // wait would leave it set, and no later dialog could activate its own field.
    needToUpdateInputField = false;
    if (!inputFieldSaved)
        co_return;
    const std::string &name = inputFieldSaved->Text();
    // If the identifier follows "Level ", the selection starts at 6 and covers just the
    // identifier, so typing replaces it and keeps the rest. Without an identifier the empty
    // selection puts the caret at the end.
    const size_t place = name.find(TEXT_SELECT_IDENTIFIER);
    if (place == std::string::npos)
        inputFieldSaved->Select(name.size(), name.size());
    else
        inputFieldSaved->Select(place, place + TEXT_SELECT_IDENTIFIER.size());
}

// Runs when the user confirms the dialog. It returns false just when the name has to be corrected,
// and then activates the field again. A failed creation is shown as a notification and still
// returns true.
bool ProjectInspector::AddAsset(const Node &node, const NewPlace &place) {
    const Item chosen = newAssetInput ? newAssetInput->iconComboboxes[typeBox]->SelectedItem() : nullptr;
    if (!chosen)
        return true;
    const std::string name(Trim(inputFieldSaved->Text()));
    if (name.empty() || Contains(name, TEXT_SELECT_IDENTIFIER)) {
        Notify(name.empty() ? "Please use valid name"
                            : "Type a name in place of " + std::string(TEXT_SELECT_IDENTIFIER));
        ActivateInputFieldAndTrySelect();
        return false;
    }
    const AssetTypeInfo &type = *chosen->DataAs<const AssetTypeInfo *>();
    const Item model = newAssetInput->iconComboboxes[templateBox]->SelectedItem();
    // The same type can become a sub-asset or a file of its own: it is a part if the node is a
    // file, and a separate file if the node is a folder.
    const bool isPart = type.canBeSubAsset && node->TreeNodeType() == NodeType::Asset;
    // The second argument is needed because the node is the file itself, which TellUnsaved would
    // otherwise pass over. An inspector with unsaved changes to that file stops the addition.
    if (isPart && TellUnsaved(*node, true))
        return true;
    // The trees must not reload while files are being created. There is no return between here and
    // EnableHierarchyReload, and a new one would have to enable reloading first.
    Manager()->DisableHierarchyReload();
    PexlarError result;
    if (type.IsFolder())
        result = PexlarUtils::CreateFolder(*node, name);
    else if (model)
        result = PexlarUtils::DuplicateAsset(*node, name, model->DataAs<Ref<DataAsset>>().Get(), isPart);
    else
        result = CreatePlainAsset(type, *node, name, isPart);
    if (!result.NoError()) {
        result.ShowNotification(*editorConfig);
    } else {
        // The hook gets the new asset and true for an addition. DeleteNodes calls the same hook
        // with false.
        if (type.addDeletePostProcessor.IsValid())
            type.addDeletePostProcessor.ExecuteStatic({result.data, true});
        if (isPart) {
            // The chain from PlaceBeside ends at the folder of the file, so the name of the file
            // is added before that of the part. For a part "Goal" in "Level1" the end of the chain
            // is "Level1", "Goal".
            NameChain file = place.chain;
            file.push_back(node->NodeName());
            SelectSoon(std::move(file), name);
        } else if (type.IsFolder())
            PostAssetCreation(place, Convert<std::string>(result.data), true);
        else
            PostAssetCreation(place, Database::GetAssetPath(Convert<Ref<DataAsset>>(result.data).Get()), false);
    }
    // This comes after the selection was requested: SelectSoon saw that reloading was disabled and
    // kept the chain for the reload that follows.
    Manager()->EnableHierarchyReload(true);
    return true;
}

PexlarError ProjectInspector::CreatePlainAsset(const AssetTypeInfo &info, const TreeNode &node, const std::string &name,
                                               bool isPart) {
    const Type *const type = info.AssetType();
    if (!type || !type->CanCreate())
        return {PexlarError::ErrorContext::AddAsset, PexlarError::ErrorType::Unsupported};
    if (!isPart)
        return PexlarUtils::CreateAsset(*type, node, name);
    // A part is made by way of DuplicateAsset, with a fresh object in the role that a template has
    // otherwise. Owned holds this object just until the method returns.
    const Owned<DataAsset> asset(type->New<DataAsset>());
    return PexlarUtils::DuplicateAsset(node, name, asset.get(), true);
}

// Describes where a new neighbour of the node will appear. For a folder the chain includes the
// folder itself, as the asset goes into it. For other nodes it ends at the parent, which for a
// sub-asset is its file.
ProjectInspector::NewPlace ProjectInspector::PlaceBeside(const TreeNode &node) {
    const TreeNode *const above = node.ParentNode();
    return {GetSelectionChain(&node, node.TreeNodeType() != NodeType::Folder), above && above->IsFavoritesFolder()};
}

// Takes a GUID for a folder and a path for other assets, and goes on with the path in both cases.
// An asset created among the favorites becomes a favorite too, before it is selected, so that the
// favorites can show it.
void ProjectInspector::PostAssetCreation(const NewPlace &place, const std::string &newAssetPathOrGuid, bool isGuid) {
    const std::string path = isGuid ? Database::GUIDToAssetPath(newAssetPathOrGuid) : newAssetPathOrGuid;
    if (place.isAmongFavorites && Database::LoadMainAssetAtPath(path)) {
        FavoritesCacheManager::Instance().AddFavorites({Database::AssetPathToGUID(path)});
        ReloadFavorites();
    }
    const std::filesystem::path file(path);
    // The name must match the one in the tree: a folder keeps its full name, while a file loses
    // its extension. "Levels/Intro.asset" gives "Intro", but a folder "Pack.2" stays "Pack.2".
    SelectSoon(place.chain, Database::IsValidFolder(path) ? file.filename().string() : file.stem().string());
}

// Selects the asset after the next reload of the tree, or at once if the tree is up to date.
void ProjectInspector::SelectSoon(NameChain folder, const std::string &name) {
    folder.push_back(name);
    _chainToSelect = std::move(folder);
    // The exchange empties _chainToSelect before the selection is made, so a later reload does not
    // jump back to this asset.
    if (!hierarchyDirty && !Manager()->HierarchyReloadDisabled)
        SelectTreeViewItem(std::exchange(_chainToSelect, {}));
}

// --- Renaming and duplicating ---

void ProjectInspector::OnRenameAssetButtonClick() {
    const Node node = TreeView::As<TreeNode>(projectTreeView->SelectedItem());
    if (!node)
        return Notify("Please select asset/folder to rename");
    if (node->IsRootNode())
        return Notify("Can't rename root node");
    if (!node->IsCapable(AssetEditCapability::Rename))
        return Notify("This asset can't be renamed; see config");
    if (TellUnsaved(*node))
        return;
    // The chain is taken before the renaming and leaves out the node's own name, because
    // SelectSoon adds the new one.
    PexlarUtils::DoRenameAssetWorkflow(
        GetTransform(), node, "Rename Asset/Folder?", "",
        [this, chain = GetSelectionChain(node.get(), true)](const std::string &name) { SelectSoon(chain, name); });
}

void ProjectInspector::OnDuplicateAssetButtonClick() {
    const Node node = TreeView::As<TreeNode>(projectTreeView->SelectedItem());
    if (!node)
        return Notify("Please select asset/folder to duplicate");
    if (node->IsRootNode())
        return Notify("Can't duplicate root node");
    if (!node->IsCapable(AssetEditCapability::Duplicate))
        return Notify("This asset can't be duplicated; see config");
    if (!TellUnsaved(*node))
        DuplicateSaved(node);
}

// Asks about unsaved changes in the node's files, one inspector at a time. Each answer calls this
// method again with the inspector added to the decided ones, and the copy is made when none is
// left to ask about.
void ProjectInspector::DuplicateSaved(const Node &node, std::vector<Ref<AbstractInspectorController>> decided) {
    for (const Ref<AbstractInspectorController> &inspector : OpenInspectors::All()) {
        const bool isAsked = inspector->Dirty() && std::ranges::count(decided, inspector) == 0;
        const std::string edited = isAsked ? inspector->assetPath() : "";
        // The added "/" keeps similar names apart: for the folder "Levels", "Levels/a" is meant
        // but "Levels2/a" is not.
        const bool isMeant =
            !edited.empty() && (edited == node->FilePath() || edited.starts_with(node->FilePath() + "/"));
        if (isMeant && inspector->GetComponentInParent<ProjectInspector>(true)) {
            // The inspector must be added before the lambda copies the list. Otherwise one that
            // stays dirty after the answer would be asked about again.
            decided.push_back(inspector);
            return OpenInspectors::Ask(*inspector, {this, [this, node, decided] { DuplicateSaved(node, decided); }});
        }
    }
    Duplicate(node);
}

void ProjectInspector::Duplicate(const Node &node) {
    // The place and the kind of node are taken before the workflow starts, so the callback does
    // not need the node, which a reload may have replaced by then.
    const auto select = [this, place = PlaceBeside(*node),
                         isPart = node->TreeNodeType() == NodeType::SubAsset](const PexlarError &result) {
        const Ref<DataAsset> copy = Convert<Ref<DataAsset>>(result.data);
        if (copy && isPart)
            SelectSoon(place.chain, copy->Name());
        // The copy isn't selected if the open asset still has unsaved changes.
        else if (copy && !HasUnsavedChanges())
            PostAssetCreation(place, Database::GetAssetPath(copy.Get()), false);
    };
    PexlarUtils::DoDuplicateAssetWorkflow(GetTransform(), node, "Duplicate Asset/Folder?", "", select);
}

// --- Verifying assets ---

void ProjectInspector::OnVerifyAsset() { StartRoutine(AsyncVerifyAssets()); }

// Checks the selected files one per frame, so that the workbench can draw and the user can close
// the report in between, which ends the loop.
Routine ProjectInspector::AsyncVerifyAssets() {
    const ValidationReport report(GetTransform());
    std::vector<Node> assets;
    for (Node node : SelectedNodes()) {
        // A sub-asset stands for its whole file. Together with the count below, two selected parts
        // of one file lead to a single check.
        if (node->TreeNodeType() == NodeType::SubAsset)
            node = node->ParentNode()->shared_from_this();
        if (node->TreeNodeType() == NodeType::Asset && std::ranges::count(assets, node) == 0)
            assets.push_back(node);
    }
    if (assets.empty())
        report.Say("Nothing to check: no asset is selected");
    // Starts as true if nothing was selected, because the message above has already been given and
    // the closing one would be out of place.
    bool hasSpoken = assets.empty();
    for (size_t i = 0; i < assets.size() && report.IsOpen(); ++i) {
        const Ref<DataAsset> asset = assets[i]->ObjectToEdit();
        // The operator |= evaluates its right side each time, so later files are still checked
        // after one has produced a message. A file whose asset is missing is passed as null with
        // its path.
        hasSpoken |=
            report.Check(asset ? AssetStore::Current().AsItStands(*asset).Get() : nullptr, assets[i]->AssetPath());
        co_await NextFrame();
    }
    if (!hasSpoken && report.IsOpen())
        report.Say("No file is missing that this one names. More is only checked in levels and boards.");
}

}
