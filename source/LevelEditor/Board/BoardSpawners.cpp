/*
 * Manages the spawners that belong to the edited board: lists them, shows what refers to the
 * selected one, and adds, deletes, renames and duplicates them. The list is built from the
 * sub-assets whose names match the prefix of the board, and each row carries its spawner as data,
 * which the other methods read back from the selection. A new spawner is a copy of a template
 * chosen in AddSpawnerDialog. Each successful addition, and each deletion, ends in ShowChanged,
 * which notes the change and has the inspector show the new set; renaming and duplicating reach it
 * through their callbacks.
 */
#include "LevelEditor/Board/BoardSpawners.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DialogParts.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/FactoryEntries.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/TreeNode.h"
#include "LevelEditor/Inspectors/AssetDialogs.h"
#include "LevelEditor/Project/ProjectInspector.h"
#include "LevelEditor/Workbench/Dialogs.h"

#include <algorithm>

namespace LevelEditor {

using Choice = std::shared_ptr<Norvex::IconListItem>;
using Choices = Norvex::IconList;

// --- The list ---

void BoardSpawners::Begin() { bmfListView->Selected.Add({this, &BoardSpawners::OnBMFSelect}); }

void BoardSpawners::SetBMFDataSource() {
    // The text belongs to a selected spawner, so it is hidden until OnBMFSelect fills it for a row
    // of the new list.
    spawnerReferencersText->Host()->SetActive(false);
    auto rows = std::make_shared<Choices>();
    const auto spawners = PexlarUtils::GetSubAssetMap<Spawner>(
        inspector->assetToEdit.Get(), BoardEditingUtil::GetBoardPrefix(inspector->BoardState()));
    for (const auto &[name, spawner] : spawners) {
        const AssetTypeInfo *const type = editorConfig->MainConfig()->GetAssetTypeInfo(spawner.Get());
        // A spawner whose type the configuration doesn't know gets a notification instead of a
        // row. The others are still listed.
        if (!type) {
            editorConfig->ShowNotifyAutohide("Unrecognized block model factory type: " +
                                             std::string(Type::OfObject(*spawner).Name()));
            continue;
        }
        const Choice row = FactoryEntries::Choice(name, type, spawner);
        // The action holds its own reference and tests it when it runs, as the spawner may be gone
        // by then.
        row->optionAction = {this, [this, spawner = spawner] {
                                 if (spawner)
                                     PexlarUtils::ShowAssetInspectorDialog(inspector->GetTransform(), *spawner, {},
                                                                           true, inspector);
                             }};
        rows->Add(row);
    }
    bmfListView->SetDataSource(std::move(rows));
}

// Names of all that refers to the asset, also in unsaved files.
static std::string ReferencersOf(const DataAsset &part) {
    // Two sources are joined: the paths that the asset database knows, and the assets collected in
    // `referencing`. The paths come first in the text.
    PexlarUtils::ReferencingAssets referencing;
    PexlarUtils::CacheReferencingAssets(&part, referencing);
    std::vector<std::string> names = PexlarAssetDatabase::GetReferencingPaths(part);
    for (const Ref<DataAsset> &asset : referencing[&part])
        names.push_back(asset->Name());
    return Join(", ", names);
}

void BoardSpawners::OnBMFSelect(int index) {
    const Ref<Spawner> spawner = (*bmfListView->DataSource())[index]->DataAs<Ref<Spawner>>();
    // An empty text means that nothing refers to the spawner, or that the row has none. The label
    // is hidden in both cases.
    const std::string names = spawner ? ReferencersOf(*spawner) : "";
    spawnerReferencersText->SetText("Used by " + names);
    spawnerReferencersText->Host()->SetActive(!names.empty());
}

// Null has two causes: no row is selected, which shows the message, or the selected row holds no
// spawner, which shows nothing. Callers have to check the result either way.
Ref<BoardSpawners::Spawner> BoardSpawners::SelectedSpawner(std::string_view messageForNone) const {
    const Choice row = bmfListView->SelectedItem();
    if (!row)
        editorConfig->ShowNotifyAutohide(messageForNone);
    return row ? row->DataAs<Ref<Spawner>>() : nullptr;
}

void BoardSpawners::OnShowInfoSpawners() {
    const Ref<Spawner> spawner = SelectedSpawner("Please select spawner first");
    if (const AssetTypeInfo *const type =
            spawner ? editorConfig->MainConfig()->GetAssetTypeInfo(spawner.Get()) : nullptr)
        PexlarUtils::ShowReleaseNotes(type);
}

// --- New spawners ---

// Asks for a type, one of its templates and a name.
class BoardSpawners::AddSpawnerDialog final : public Target {
public:
    // The list of templates is filled only in ChooseType. The handlers are therefore added before
    // the first type is selected at the end, so that this selection fills the second list as well.
    AddSpawnerDialog(BoardSpawners &spawners, Norvex::DialogInputHelper &input,
                     std::vector<const AssetTypeInfo *> types)
        : spawners(spawners), name(*input.inputFields.front()), typeCombo(*input.iconComboboxes[0]),
          templateCombo(*input.iconComboboxes[1]) {
        name.SetTextWithoutNotify("");
        const std::vector<std::string> &allowed =
            spawners.editorConfig->MainConfig()->uiSettings.defaultAllowedAssetPunctuation;
        // The capture copies the list of allowed punctuation, though `allowed` is a reference
        // here. The filter thus doesn't depend on the configuration object staying alive.
        name.SetCharacterFilter([allowed](const std::string &text, int32_t index, char32_t added) {
            return PexlarUtils::ValidateAssetName(text, index, added, &allowed);
        });
        auto items = std::make_shared<Choices>();
        for (const AssetTypeInfo *const type : types)
            items->Add(FactoryEntries::Choice(type->DisplayName(), type, type));
        input.AddComboSelectHandler(0, [this](int, const Choice &type) { ChooseType(type); });
        input.AddComboSelectHandler(1, [this](int, const Choice &model) { ChooseTemplate(model); });
        typeCombo.SetDataSource(std::move(items));
        // Starts with the type that was chosen last time. A negative result of the search, for a
        // name that isn't in the list, becomes 0, the first entry.
        typeCombo.SetSelectedIndex(std::max(typeCombo.FindItem(spawners.prevNewBMFTypeName), 0));
    }

    void Add() {
        // The name is trimmed first, so one made of spaces counts as empty and is refused.
        const std::string text = Trim(name.Text());
        const Choice type = typeCombo.SelectedItem(), model = templateCombo.SelectedItem();
        if (!type || !model)
            return;
        const Ref<DataAsset> asset = model->DataAs<Ref<DataAsset>>();
        if (text.empty())
            spawners.editorConfig->ShowNotifyAutohide("Please use valid name");
        else if (!asset)
            spawners.editorConfig->ShowNotifyAutohide(
                "todo: could also create a new empty asset through code if necessary");
        else
            spawners.AddSpawner(*type->DataAs<const AssetTypeInfo *>(), *asset, text);
    }

private:
    void ChooseType(const Choice &chosen) {
        const AssetTypeInfo &type = *chosen->DataAs<const AssetTypeInfo *>();
        // Must be set before a template is selected below, because ChooseTemplate uses it as the
        // key under which it remembers the template.
        spawners.prevNewBMFTypeName = chosen->name;
        auto items = std::make_shared<Choices>();
        for (const Ref<DataAsset> &model : type.assetTemplates)
            items->Add(std::make_shared<Norvex::IconListItem>(
                model ? model->Name() : "???", spawners.editorConfig->MainConfig()->uiSettings.defaultIcon.Get(),
                model));
        // With one template or none there is nothing to choose.
        templateCombo.SetInteractable(items->Count() > 1);
        templateCombo.SetDataSource(std::move(items));
        // Each type remembers its own last template. For a type that is new to the lookup,
        // operator[] adds an empty entry, and the max falls back to index 0 if the search finds
        // nothing.
        templateCombo.SetSelectedIndex(
            std::max(templateCombo.FindItem(spawners.prevAssetTemplateTypeLookup[chosen->name]), 0));
        // Replaces what was typed before, as the default name depends on the type. This comes
        // before TakeKeyboard, which searches the new text for the part to select.
        name.SetText(type.DefaultAssetNameRaw().empty() ? chosen->name : type.DefaultAssetNameRaw());
        TakeKeyboard();
    }
    void ChooseTemplate(const Choice &model) {
        spawners.prevAssetTemplateTypeLookup[spawners.prevNewBMFTypeName] = model->name;
        TakeKeyboard();
    }
    // Puts the cursor into the name field and selects the placeholder in the default name, so that
    // typing replaces just that part. A placeholder of 4 characters at place 3 gives a selection
    // from 3 to 7. Without a placeholder, the field is only activated.
    void TakeKeyboard() {
        name.Activate();
        constexpr std::string_view toReplace = ProjectInspector::TEXT_SELECT_IDENTIFIER;
        if (const size_t place = name.Text().find(toReplace); place != std::string::npos)
            name.Select(place, place + toReplace.size());
    }

    BoardSpawners &spawners;
    TextField &name;
    Norvex::ComboBox &typeCombo;
    Norvex::ComboBox &templateCombo;
};

void BoardSpawners::OnAddSpawnerClicked() {
    using Settings = Norvex::DialogSettings;
    const PexlarConfigMain &main = *editorConfig->MainConfig();
    // The button's action is needed before the dialog and its controls exist. It therefore shares
    // this holder, which is filled at the end of the method, and the action keeps the
    // AddSpawnerDialog alive.
    const auto dialog = std::make_shared<std::unique_ptr<AddSpawnerDialog>>();
    const std::string add(Settings::BUTTON_ADD), cancel(Settings::BUTTON_CANCEL);
    Settings settings;
    settings.canvas = PexlarUtils::TopmostCanvas(inspector->GetTransform());
    settings.icon = main.uiSettings.warningIcon;
    settings.title = "Add Block Model Factory (i.e. Spawner)?";
    settings.message = "Select factory type and enter name";
    settings.focusButton = add;
    settings.actions = {{add, Settings::Action(this,
                                               [dialog] {
                                                   // The holder stays empty if there was no type to
                                                   // offer. The button then adds nothing.
                                                   if (*dialog)
                                                       (*dialog)->Add();
                                                   return true;
                                               })},
                        {cancel, {}}};
    settings.keyboardButtonNameMapping = {{KeyCode::Return, add}, {KeyCode::Escape, cancel}};
    auto *const input = PexlarUtils::ShowDialog(settings, main.uiSettings.comboInputDialogTemplate.Get())
                            ->GetComponent<Norvex::DialogInputHelper>();
    std::vector<const AssetTypeInfo *> types = main.GetInspectableAssets(AssetEditCapability::Embeddable_Board, true);
    // Leaves the types that can be created and whose default template is a Spawner. Other
    // embeddable assets of a board would not appear in the list of spawners.
    std::erase_if(types, [](const AssetTypeInfo *type) {
        return !type->IsCapable(AssetEditCapability::Create) || !dynamic_cast<const Spawner *>(type->DefaultTemplate());
    });
    if (!types.empty())
        *dialog = std::make_unique<AddSpawnerDialog>(*this, *input, std::move(types));
}

void BoardSpawners::AddSpawner(const AssetTypeInfo &type, const DataAsset &model, const std::string &name) {
    EditedFile *const file = inspector->FileOfAsset();
    // The prefix ties the spawner to this board. SetBMFDataSource looks for spawners by the
    // prefix, so one without it would not be listed.
    const std::string fullName = BoardEditingUtil::GetBoardPrefix(inspector->BoardState(), true) + name;
    // The template is copied, so later edits of the spawner don't change the template. The result
    // is null without a file, or if the file doesn't accept the name, and both end in the same
    // warning.
    const Ref<DataAsset> added = file ? file->Add(CopyOf(model), fullName) : nullptr;
    if (!added) {
        editorConfig->ShowNotifyAutohide("\"" + fullName + "\" can't be a name here, or is taken", 5,
                                         Norvex::NotifySequence::None, Norvex::InfoType::Warning);
        return;
    }
    // Some types have a step to run after an addition. It gets the new asset, and runs before
    // ShowChanged so that the refreshed view includes what it did.
    if (type.addDeletePostProcessor.IsValid())
        type.addDeletePostProcessor.ExecuteStatic({ToValue(added.Get()), true});
    ShowChanged();
}

// --- Deletion ---

void BoardSpawners::OnDeleteSpawnerClicked() {
    std::vector<Ref<DataAsset>> spawners;
    std::string used;
    for (const Choice &row : bmfListView->SelectedItems()) {
        const Ref<Spawner> spawner = row->DataAs<Ref<Spawner>>();
        // A row without a spawner is skipped, so the number in the question counts only what will
        // be deleted.
        if (!spawner)
            continue;
        spawners.push_back(spawner);
        const std::string names = ReferencersOf(*spawner);
        // Collects the spawners still in use, each with its referencers. If A is used by X and Y,
        // and B by Z, the text is "A (X, Y), B (Z)".
        if (!names.empty())
            used += (used.empty() ? "" : ", ") + row->name + " (" + names + ")";
    }
    if (spawners.empty()) {
        editorConfig->ShowNotifyAutohide("Please select spawner to delete");
        return;
    }
    const std::string warning = used.empty() ? ""
                                             : "Some spawners are referenced by other assets: " + used +
                                                   ".\nAfter deletion, re-assign previous referencers.\n";
    // Normally the warning is part of the question. If the user has turned such dialogs off, the
    // deletion happens at once and the warning follows as a notification, if there is one.
    if (!UserSettingsDefinition::Instance().bypassDialogWarnings) {
        PexlarUtils::ShowOKCancelDialog(
            inspector->GetTransform(), Format("Delete {0} Block Model Factories?", spawners.size()),
            warning + "You can't undo this action. Continue?",
            Norvex::DialogSettings::Action(this, [this, spawners] { return DeleteSpawners(spawners); }));
        return;
    }
    DeleteSpawners(spawners);
    if (!warning.empty())
        editorConfig->ShowNotifyAutohide(warning, 5, Norvex::NotifySequence::None, Norvex::InfoType::Warning);
}

bool BoardSpawners::DeleteSpawners(const std::vector<Ref<DataAsset>> &spawners) {
    // Has to be read before the deletion, as ShowChanged notes a change and the answer would no
    // longer tell whether there were others.
    const bool isAlone = !inspector->Dirty();
    // The board is cleared first, as it still uses the deleted spawners.
    inspector->ClearBoard();
    for (const Ref<DataAsset> &spawner : spawners)
        PexlarAssetDatabase::RemoveObjectFromAsset(spawner.Get());
    ShowChanged();
    // Saves the deletion at once, unless this would also save other changes, which nobody has asked for.
    if (isAlone)
        inspector->OnSave();
    return true;
}

void BoardSpawners::ShowChanged() {
    inspector->NoteLastingChange();
    inspector->ShowChangedSpawners();
}

// --- Names and copies ---

std::shared_ptr<TreeNode> BoardSpawners::NodeOf(Spawner &spawner) {
    // The node of the spawner gets a plain pointer to its parent. The member keeps that parent
    // alive while the dialog uses the node, until the next call replaces it.
    mainAssetTreeNode = std::make_shared<TreeNode>(inspector->GetMainAsset().Get());
    return std::make_shared<TreeNode>(&spawner, mainAssetTreeNode.get());
}

void BoardSpawners::OnRenameSpawner() {
    const Ref<Spawner> spawner = SelectedSpawner("Please select spawner to rename");
    if (!spawner)
        return;
    // The workflow calls back when the dialog is done. By then this component may be gone, so the
    // callback holds a reference and tests it.
    PexlarUtils::DoRenameAssetWorkflow(inspector->GetTransform(), NodeOf(*spawner), "Rename Spawner?",
                                       BoardEditingUtil::GetBoardPrefix(inspector->BoardState(), true),
                                       [self = Ref(this)](const std::string &) {
                                           if (self)
                                               self->ShowChanged();
                                       });
}

void BoardSpawners::OnDuplicateSpawner() {
    const Ref<Spawner> spawner = SelectedSpawner("Please select spawner duplicate");
    if (!spawner)
        return;
    // As with renaming, the prefix of the board is handed over and the list is refreshed from the
    // callback, not here, because the copy doesn't exist yet when this method returns.
    PexlarUtils::DoDuplicateAssetWorkflow(inspector->GetTransform(), NodeOf(*spawner), "Duplicate Spawner?",
                                          BoardEditingUtil::GetBoardPrefix(inspector->BoardState(), true),
                                          [self = Ref(this)](const PexlarError &) {
                                              if (self)
                                                  self->ShowChanged();
                                          });
}

void BoardSpawners::Describe(TypeDescription<BoardSpawners> type) {
    using Self = BoardSpawners;
    type.Base<Component>()
        .Fields<&Self::bmfListView, &Self::spawnerReferencersText>()
        .Methods<&Self::OnShowInfoSpawners, &Self::OnAddSpawnerClicked, &Self::OnDeleteSpawnerClicked,
                 &Self::OnRenameSpawner, &Self::OnDuplicateSpawner>();
}
DESCRIBED_TYPE(BoardSpawners, "LevelEditor.BoardSpawners")

}
