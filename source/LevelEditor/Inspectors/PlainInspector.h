#pragma once

#include "LevelEditor/Fields/ListViewGenericData.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Inspectors/AssetFields.h"

namespace LevelEditor {

// A row of the plain inspector: set in by its depth, with an arrow where there is more inside. At its end stands what
// can be done with a list, or with an entry of one.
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

    // Over the label, as far as there is something to unfold.
    Ref<Button> handle;
    Ref<Transform> arrow;
    // Only rows with something to do get one.
    Ref<Button> menuTemplate;
    Ref<Button> menuButton;
    Ref<Norvex::GenericAbstractDataEditor> DataNote;
    Ref<Norvex::GenericAbstractDataEditor> DataAssetName;
    float labelStart = 0;
};

// With the keyboard: the right and left arrows unfold and fold the selected row, enter goes to its editor, delete takes
// an entry away and insert adds one.
class AssetFieldList final : public ListViewGenericData {
public:
    static void Describe(TypeDescription<AssetFieldList> type);

protected:
    bool HandleKeys() override;
};

// The inspector for all assets that have none of their own, and for the settings of tools: all fields of the asset, in
// the editors for their types.
class PlainInspector final : public AbstractInspectorController {
public:
    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override;

    ListViewGenericData *FieldList() const { return fieldList.Get(); }
    const AssetFields &Fields() const { return fields; }

    void ToggleOpen(const AssetRow &row);
    void OpenMenu(const AssetRow &row, const Vector2 &screen);
    // The entry that is selected, or the list that is.
    void AddEntry();
    void RemoveEntry();

    void OnSearch(const std::string &text);
    // Not what is open with it already.
    bool MayOpen(const std::string &identifier) const;
    // In a dialog, which saves it by itself.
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
    // Shows the rows as they are now, and selects this one.
    void ShowRows(const std::string &selected = {});
    void OnEdited(const std::string &selected = {});
    void TellProblem();
    void TellTool() const;

    Ref<ListViewGenericData> fieldList;
    Ref<Label> title;

    AssetFields fields;
};

}
