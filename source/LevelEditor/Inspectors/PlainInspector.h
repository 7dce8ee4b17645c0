#pragma once

#include "LevelEditor/Fields/ListViewGenericData.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Inspectors/AssetFields.h"

namespace LevelEditor {

// A row of the plain inspector: indented by its depth, with an arrow if it can be unfolded. The button at its end opens
// a menu of what can be done with the value.
class AssetFieldRow final : public ListViewGenericDataComponent {
public:
    void SetData(const Field &newItem) override;
    void ToggleOpen();
    void OpenMenu();

    static void Describe(TypeDescription<AssetFieldRow> type);

protected:
    void OnCreated() override;
    void OnRectSizeChanged() override;
    Norvex::GenericAbstractDataEditor *ChooseEditor(const Field &field) const override;

private:
    void ShowMenuButton(bool isShown);

    // The button over the label that folds and unfolds the row; hidden if there is nothing to unfold.
    Ref<Button> handle;
    Ref<Transform> arrow;
    // The template of the menu's button, which only rows with a menu get.
    Ref<Button> menuTemplate;
    Ref<Button> menuButton;
    Ref<Norvex::GenericAbstractDataEditor> DataNote;
    Ref<Norvex::GenericAbstractDataEditor> DataAssetName;
    float labelStart = 0;
};

// The list of the rows. With the keyboard, the right and left arrows unfold and fold the selected row, Enter goes to
// its editor, Delete removes an entry, and Insert adds one.
class AssetFieldList final : public ListViewGenericData {
public:
    static void Describe(TypeDescription<AssetFieldList> type);

protected:
    bool HandleKeys() override;
};

// The inspector for all assets that have none of their own, and for the settings of tools. It shows all fields of the
// asset in the editors for their types.
class PlainInspector final : public AbstractInspectorController {
public:
    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override;

    ListViewGenericData *FieldList() const { return fieldList.Get(); }
    const AssetFields &Fields() const { return fields; }

    void ToggleOpen(const AssetRow &row);
    void OpenMenu(const AssetRow &row, const Vector2 &screen);
    // Adds an entry to the selected list. RemoveEntry removes the selected entry.
    void AddEntry();
    void RemoveEntry();

    void OnSearch(const std::string &text);
    // Whether the asset can be opened from here. False if this inspector already shows it.
    bool MayOpen(const std::string &identifier) const;
    // Opens the asset in a dialog, which has its own button for saving.
    void OpenAsset(const std::string &identifier);

    static void Describe(TypeDescription<PlainInspector> type);

protected:
    void OnCreated() override;
    Snapshot CloneAssetState(Object *stateObj) override;
    void RestoreState(const Snapshot &state) override;

private:
    const AssetRow *SelectedRow() const;
    void OnDataChanged();
    void OnContextClicked(int index, const Vector2 &screen);
    // Shows the current rows, and selects the row with this path.
    void ShowRows(const std::string &selected = {});
    void OnEdited(const std::string &selected = {});
    void TellProblem();
    void TellTool() const;

    Ref<ListViewGenericData> fieldList;
    Ref<Label> title;

    AssetFields fields;
};

}
