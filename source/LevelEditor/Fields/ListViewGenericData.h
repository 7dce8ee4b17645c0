#pragma once

#include "Engine/UI/Desktop/GenericAbstractDataEditor.h"
#include "Engine/UI/Desktop/ListViewCustom.h"

namespace LevelEditor {

// A row with the label of a field, and the editor for its type of values.
class ListViewGenericDataComponent : public Norvex::ListViewItem<std::shared_ptr<Norvex::AbstractGenericDataField>> {
public:
    using Field = std::shared_ptr<Norvex::AbstractGenericDataField>;

    // Raised when the editor has written into the field.
    Signal<ListViewGenericDataComponent> OnDataChanged;

    void SetData(const Field &newItem) override;
    std::vector<RectTransform *> ObjectsToResize() const override;
    Norvex::GenericAbstractDataEditor *Editor() const { return editor.Get(); }

    static void Describe(TypeDescription<ListViewGenericDataComponent> type);

protected:
    // Null for values that can't be edited.
    virtual Norvex::GenericAbstractDataEditor *ChooseEditor(const Field &field) const;

    Ref<Label> LabelField;
    Ref<RectTransform> EditorContainer;

private:
    using Model = Ref<Norvex::GenericAbstractDataEditor>;

    Norvex::GenericAbstractDataEditor *TakeEditor(const Field &field);

    Model DataFieldEnumCombo;
    Model DataValueText;
    // The editor for texts with several lines.
    Model DataValueLines;
    Model DataValueBool;
    Model DataSlider;
    Model DataVector;
    Model DataEnumList;
    Model DataInputFieldList;

    Model editor;
    // Each template with the editor that this row has made from it, to be used again when the list is scrolled.
    std::vector<std::pair<Model, Model>> kept;
};

// Fields with their labels, each in the editor for its type. The workbench's configuration names the editors of types
// that are not built in.
class ListViewGenericData
    : public Norvex::ListViewCustom<ListViewGenericDataComponent, ListViewGenericDataComponent::Field> {
public:
    using Field = ListViewGenericDataComponent::Field;

    // Raised whenever the user has changed the value of any field.
    Signal<ListViewGenericData> OnDataChanged;

    static void Describe(TypeDescription<ListViewGenericData> type);

protected:
    void AddCallback(ListViewGenericDataComponent &row) override;
    void RemoveCallback(ListViewGenericDataComponent &row) override;
    float HeightOf(const Field &item) const override;

private:
    void DataChanged() { OnDataChanged.Raise(); }
};

}
