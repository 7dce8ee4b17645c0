/*
 * Edits an asset as a list of rows, one for each field shown, without knowing its type beforehand.
 * PlainInspector holds the rows in `fields`, and ShowRows brings them into the list view. The rows
 * and the list find the inspector among their parents and hand it clicks and keys. A changed value
 * arrives in OnDataChanged, a change to the entries of a list in OnEdited, and both redraw the
 * rows, mark the asset as changed and tell the tool that uses it. Such changes may replace the
 * rows, so code that needs a row for them works on a copy.
 */
#include "LevelEditor/Inspectors/PlainInspector.h"

#include "Engine/UI/Desktop/ContextMenu.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/FieldKinds.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Configuration/PexlarCommonSettings.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Fields/GenericDataEditors.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Inspectors/AssetDialogs.h"

namespace LevelEditor {

using Norvex::ContextMenu;
using Norvex::MenuItem;

// --- Rows ---

void AssetFieldRow::OnCreated() {
    ListViewGenericDataComponent::OnCreated();
    // Measured once, before any indent is added. SetData counts from here, since a row is used for
    // one field after another and the indents would otherwise add up.
    labelStart = LabelField->GetRectTransform()->OffsetMin().x;
    handle->Clicked.Add(Delegate(this, &AssetFieldRow::ToggleOpen));
}

// A narrow list, as beside a tool, gives the names a larger part of its width.
void AssetFieldRow::OnRectSizeChanged() {
    ListViewGenericDataComponent::OnRectSizeChanged();
    // From a width of 500 on, the names get 0.36 of it. At 400 they get 0.45, and from 360
    // downwards 0.5. The lower limit of 1 avoids a division by zero before the row has a width.
    const float part = std::clamp(180 / std::max(1.0f, GetRectTransform()->Width()), 0.36f, 0.5f);
    RectTransform &label = *LabelField->GetRectTransform();
    // Tiny differences are ignored, so that the anchors aren't set again for each small change of
    // the width.
    if (std::abs(label.AnchorMax().x - part) < 0.002f)
        return;
    // The name ends where the editor begins, so both anchors must get the same value.
    label.SetAnchorMax({part, label.AnchorMax().y});
    EditorContainer->SetAnchorMin({part, EditorContainer->AnchorMin().y});
}

// Notes and asset names have editors of their own, which the base class doesn't know. So they are
// picked out before it chooses.
Norvex::GenericAbstractDataEditor *AssetFieldRow::ChooseEditor(const Field &field) const {
    if (field->DataType() == typeid(FieldNote))
        return DataNote.Get();
    if (field->DataType() == typeid(AssetName))
        return DataAssetName.Get();
    return ListViewGenericDataComponent::ChooseEditor(field);
}

void AssetFieldRow::SetData(const Field &newItem) {
    ListViewGenericDataComponent::SetData(newItem);
    const AssetRow &row = AssetFields::RowOf(*newItem);
    // A row of depth 2 starts two indents to the right of labelStart, and one of depth 0 starts at
    // it.
    const float indent = Norvex::DesktopStyle::Current().sizes.indent * float(row.depth);
    RectTransform &label = *LabelField->GetRectTransform();
    if (label.OffsetMin().x != labelStart + indent)
        label.SetOffsetMin({labelStart + indent, label.OffsetMin().y});
    if (handle->Host()->IsActiveSelf() != row.unfolds)
        handle->Host()->SetActive(row.unfolds);
    arrow->SetLocalEulerAngles({0, 0, row.isOpen ? -90.0f : 0.0f});
    // These are the conditions under which OpenMenu has something to offer. If a menu item with
    // another condition is added there, it has to be added here too.
    ShowMenuButton(row.mayGrow || row.isEntry || GetComponentInParent<PlainInspector>()->MayOpen(row.reference));
}

// The button is made when a row first needs it, and is only hidden afterwards, as the row may show
// another field next.
void AssetFieldRow::ShowMenuButton(bool isShown) {
    if (isShown && !menuButton) {
        menuButton = Instantiate(menuTemplate, GetTransform());
        menuButton->Clicked.Add(Delegate(this, &AssetFieldRow::OpenMenu));
    }
    if (menuButton && menuButton->Host()->IsActiveSelf() != isShown)
        menuButton->Host()->SetActive(isShown);
}

void AssetFieldRow::ToggleOpen() { GetComponentInParent<PlainInspector>()->ToggleOpen(AssetFields::RowOf(*Item())); }

void AssetFieldRow::OpenMenu() {
    const Vector3 corner = menuButton->GetRectTransform()->WorldCorners()[0];
    GetComponentInParent<PlainInspector>()->OpenMenu(AssetFields::RowOf(*Item()), {corner.x, corner.y});
}

void AssetFieldRow::Describe(TypeDescription<AssetFieldRow> type) {
    using Self = AssetFieldRow;
    type.Base<ListViewGenericDataComponent>()
        .Fields<&Self::handle, &Self::arrow, &Self::menuTemplate, &Self::DataNote, &Self::DataAssetName>();
}
DESCRIBED_TYPE(AssetFieldRow, "LevelEditor.AssetFieldRow")

// --- The list ---

bool AssetFieldList::HandleKeys() {
    const Field field = SelectedItem();
    auto *const inspector = GetComponentInParent<PlainInspector>();
    if (!field || !inspector)
        return false;
    const AssetRow &row = AssetFields::RowOf(*field);
    // The left arrow closes an open row and the right arrow opens a closed one. In the other two
    // cases the key isn't used here.
    if (row.unfolds && IsTyped(row.isOpen ? KeyCode::LeftArrow : KeyCode::RightArrow)) {
        inspector->ToggleOpen(row);
    } else if (row.isEntry && IsTyped(KeyCode::Delete)) {
        inspector->RemoveEntry();
    } else if (row.mayGrow && IsTyped(KeyCode::Insert)) {
        inspector->AddEntry();
    } else if (IsTyped(KeyCode::Return)) {
        // Return goes into the row's text field if there is one, and otherwise folds or unfolds
        // the row. The row may have no component at the moment, hence the check.
        const auto *const shown = GetItemComponent(SelectedIndex());
        if (auto *const input =
                shown && shown->Editor() ? shown->Editor()->GetComponentInChildren<TextField>() : nullptr)
            input->Activate();
        else if (row.unfolds)
            inspector->ToggleOpen(row);
    } else {
        return false;
    }
    return true;
}

void AssetFieldList::Describe(TypeDescription<AssetFieldList> type) { type.Base<ListViewGenericData>(); }
DESCRIBED_TYPE(AssetFieldList, "LevelEditor.AssetFieldList")

// --- The asset ---

void PlainInspector::OnCreated() {
    AbstractInspectorController::OnCreated();
    fieldList->OnDataChanged.Add(Delegate(this, &PlainInspector::OnDataChanged));
    fieldList->ContextClicked.Add(Delegate(this, &PlainInspector::OnContextClicked));
}

void PlainInspector::Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams) {
    AbstractInspectorController::Initialize(asset, config, extraParams);
    // The rest of this class uses assetToEdit without checking it, so nothing may be shown without
    // an asset.
    if (!assetToEdit)
        return;
    BeginStates();
    Refresh();
}

void PlainInspector::Refresh() {
    const PexlarConfigMain *const main = editorConfig ? editorConfig->MainConfig() : nullptr;
    const AssetTypeInfo *const type = main ? main->GetAssetTypeInfo(assetToEdit.Get()) : nullptr;
    // An entry for the general type "DataAsset" says nothing about this asset, so the name of its
    // class is shown instead.
    const bool isNamed = type && type->assetType != "DataAsset";
    const std::string name = isNamed ? type->DisplayName() : ReadableName(Type::OfObject(*assetToEdit).Name());
    const bool isTemplate =
        dynamic_cast<const Template *>(assetToEdit.Get()) || dynamic_cast<const SceneTemplate *>(assetToEdit.Get());
    const bool isListPart = Type::OfObject(*assetToEdit).Name() == "ListPart";
    title->SetText(name + (isTemplate   ? " (can only be looked at here)"
                           : isListPart ? " (its entries are changed in the list that gathers them)"
                                        : ""));
    const auto tooltip = [main](std::string_view className, std::string_view field) {
        // Without a main configuration, or without a text for the field, the tooltip is empty.
        return main ? main->GetTooltip(className, field).value_or("") : "";
    };
    fields.Show(*assetToEdit, FileOfAsset(), tooltip);
    ShowRows();
}

// Copies the edited asset, whatever object is passed in. The copy is a new object of the same
// class, so later edits to the fields of the asset don't change the snapshot.
AbstractInspectorController::Snapshot PlainInspector::CloneAssetState(Object *) {
    const Instance now = Instance::Of(*assetToEdit);
    const Snapshot copy(now.Class().New<DataAsset>(), EndAndDelete());
    CopyContext context;
    // The context has to know which copy belongs to the asset before CopyFields works with it.
    context.Add(*assetToEdit, *copy);
    CopyFields(Instance::Of(*copy), now, context);
    return copy;
}

// Takes the content into the asset being edited instead of swapping the object, so references to
// it stay valid. The tool is told as after an edit, but SetDirty isn't called, as going back to a
// state is no new change.
void PlainInspector::RestoreState(const Snapshot &state) {
    TakeContent(*state);
    fields.Refresh();
    ShowRows();
    TellTool();
}

// --- Editing ---

void PlainInspector::ShowRows(const std::string &selected) {
    // If the list already has these rows, they are only redrawn. It is filled anew only when rows
    // have come, gone or moved, as after unfolding or searching.
    if (fields.Rows() == fieldList->DataSource()->Items())
        fieldList->UpdateItems();
    else
        fieldList->DataSource()->Replace(fields.Rows());
    // An empty path leaves the selection alone. So does a path that has no row at present, for
    // which the index is -1.
    const AssetFields::Field field = selected.empty() ? nullptr : fields.Find(selected);
    if (const int index = field ? fieldList->DataSource()->IndexOf(field) : -1; index >= 0) {
        // The next keys are for the selected entry, not for the control that was used.
        fieldList->Focus();
        fieldList->Select(index);
        fieldList->ScrollTo(index);
    }
}

void PlainInspector::TellProblem() {
    if (const std::string problem = fields.TakeProblem(); !problem.empty())
        editorConfig->ShowNotifyAutohide(problem, 5, Norvex::NotifySequence::None, Norvex::InfoType::Error);
}

// Only common settings with an update action have a tool to tell. For other assets this does
// nothing.
void PlainInspector::TellTool() const {
    auto *const settings = dynamic_cast<PexlarCommonSettings *>(assetToEdit.Get());
    if (settings && settings->settingsUpdateAction())
        settings->settingsUpdateAction()(*settings);
}

// The path names the row to select afterwards, for example the entry that was just added.
void PlainInspector::OnEdited(const std::string &selected) {
    ShowRows(selected);
    SetDirty();
    TellTool();
}

void PlainInspector::OnDataChanged() {
    // The path is empty if nothing was written. The rows are redrawn even then, so that they show
    // what the fields hold, but the asset isn't marked as changed.
    const std::string path = fields.Write();
    ShowRows();
    if (!path.empty()) {
        SetDirty(path);
        TellTool();
    }
    TellProblem();
}

// The pointer leads into the selected row and is good only until the rows change. AddEntry and
// RemoveEntry therefore pass on a copy.
const AssetRow *PlainInspector::SelectedRow() const {
    const AssetFields::Field field = fieldList->SelectedItem();
    return field ? &AssetFields::RowOf(*field) : nullptr;
}

void PlainInspector::ToggleOpen(const AssetRow &row) {
    // Copied first, since the row may be gone once SetOpen has changed the rows.
    const std::string path = row.path;
    fields.SetOpen(row, !row.isOpen);
    ShowRows(path);
}

void PlainInspector::OnSearch(const std::string &text) {
    fields.SetFilter(text);
    ShowRows();
}

void PlainInspector::OnContextClicked(int index, const Vector2 &screen) {
    // A click beside the rows has a negative index and opens no menu.
    if (index >= 0)
        OpenMenu(AssetFields::RowOf(*(*fieldList->DataSource())[index]), screen);
}

void PlainInspector::OpenMenu(const AssetRow &clicked, const Vector2 &screen) {
    // The menu stays open after this method has returned, and the rows may be replaced meanwhile,
    // so its items hold a copy.
    const AssetRow row = clicked;
    // Wraps a change of `fields` as a menu action. The change returns the path of the row to
    // select, and a problem is told after the rows have been redrawn.
    const auto edit = [this, row](auto change) {
        return Action(this, [this, row, change] {
            OnEdited(change(row));
            TellProblem();
        });
    };
    std::vector<MenuItem> items;
    if (MayOpen(row.reference))
        items.push_back({"Open " + row.reference, {this, [this, row] { OpenAsset(row.reference); }}});
    if (row.mayGrow)
        items.push_back({"Add an entry", edit([this](const AssetRow &list) { return fields.Add(list); })});
    if (row.isEntry) {
        if (!items.empty())
            items.push_back(MenuItem::Separator());
        // Only the entries of a list have an order and can be duplicated. Those of other
        // containers can just be deleted.
        if (dynamic_cast<const Foundation::Detail::ListField *>(row.container.type)) {
            // In a list the key is the index as text, such as "2". Other keys needn't be numbers,
            // and std::stoul would throw on them, so this stays within the check above.
            const size_t index = std::stoul(row.key), count = *row.container.type->Count(row.container.address);
            items.push_back({"Duplicate", edit([this](const AssetRow &entry) { return fields.Duplicate(entry); })});
            items.push_back({"Move up", edit([this](const AssetRow &entry) { return fields.Move(entry, -1); })});
            // Applies to the item added just before, so it must directly follow it. The first
            // entry can't move up.
            items.back().isEnabled = index > 0;
            items.push_back({"Move down", edit([this](const AssetRow &entry) { return fields.Move(entry, 1); })});
            // Of three entries, the one with index 2 can't move down, as 2 + 1 isn't less than 3.
            items.back().isEnabled = index + 1 < count;
        }
        items.push_back({"Delete", edit([this](const AssetRow &entry) { return fields.Remove(entry); })});
    }
    if (!items.empty())
        ContextMenu::Open(items, *this, screen);
}

// A level's board can't be opened from the fields of the level, as it is already shown beside them.
bool PlainInspector::MayOpen(const std::string &identifier) const {
    const std::string &own = assetToEdit->Identifier();
    // The "#" marks a part of an asset. If this page shows "a.json" within another inspector,
    // "a.json#board" is refused, but "a.json2" isn't.
    return !identifier.empty() && identifier != own && !(IsPartOfParent && identifier.starts_with(own + "#"));
}

void PlainInspector::OpenAsset(const std::string &identifier) {
    const Ref<DataAsset> live = AssetStore::Current().Loader().Load(identifier);
    if (!live)
        return;
    // If the asset is in the same file as the one shown here, opens EditedFile's copy of it, so that both assets are
    // saved together.
    const EditedFile *const file = FileOfAsset();
    const Ref<DataAsset> copy = file ? file->CopyOf(*live) : nullptr, asset = copy ? copy : live;
    // Only the dialog's own asset is saved here, as other inspectors in the dialog ask about their changes themselves.
    // The callback captures nothing, as the dialog may outlast this page.
    const auto close = [](bool saves) {
        Norvex::DesktopDialog &dialog = *Norvex::DesktopDialog::Topmost();
        const Ref<AbstractInspectorController> edited =
            dialog.GetComponentInChildren<DialogAssetInspector>(true)->AssetInspector();
        // If the save fails, the dialog stays open with the changes. Cancelling skips the save and
        // leaves the questions to LeaveAssetInspectorDialog.
        if (!saves || !edited->Dirty() || edited->OnSave())
            PexlarUtils::LeaveAssetInspectorDialog(dialog, {edited});
        return false;
    };
    PexlarUtils::ShowAssetInspectorDialog(
        GetTransform(), *asset,
        {{"Save and close", [close] { return close(true); }},
         {std::string(Norvex::DialogSettings::BUTTON_CANCEL), [close] { return close(false); }}});
}

// Also called for the Insert key. Does nothing unless the selected row can take entries.
void PlainInspector::AddEntry() {
    const AssetRow *const row = SelectedRow();
    if (!row || !row->mayGrow)
        return;
    // Passes a copy, as adding an entry may replace the row that the pointer leads to.
    OnEdited(fields.Add(AssetRow(*row)));
    TellProblem();
}

void PlainInspector::RemoveEntry() {
    const AssetRow *const row = SelectedRow();
    // The copy is needed here for the same reason as in AddEntry: the row is among those being
    // removed.
    if (row && row->isEntry)
        OnEdited(fields.Remove(AssetRow(*row)));
}

void PlainInspector::Describe(TypeDescription<PlainInspector> type) {
    type.Base<AbstractInspectorController>()
        .Fields<&PlainInspector::fieldList, &PlainInspector::title>()
        .Methods<&PlainInspector::OnSearch, &PlainInspector::AddEntry, &PlainInspector::RemoveEntry>();
}
DESCRIBED_TYPE(PlainInspector, "LevelEditor.PlainInspector")

}
