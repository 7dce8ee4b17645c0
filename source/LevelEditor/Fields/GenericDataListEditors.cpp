/*
 * Keeps a field that holds a list of texts in step with an editable list view. Once Initialize has
 * set up the field, the editor follows the rows of the list's data source. Changes of the rows,
 * and of the data within them, lead to SynchroniseModel, which rebuilds the field's texts and
 * reports the change. The derived classes supply new rows and find the text of a row.
 */
#include "LevelEditor/Fields/GenericDataListEditors.h"

#include "Foundation/Describe.h"
#include "LevelEditor/Configuration/IPexlarConfig.h"

namespace LevelEditor {

template <typename List>
void GenericDataListEditor<List>::OnCreated() {
    list->OnDataChanged.Add(Delegate(this, &GenericDataListEditor::SynchroniseModel));
}

template <typename List>
void GenericDataListEditor<List>::OnDestroyed() {
    if (followed)
        followed->Changed.Remove(Delegate(this, &GenericDataListEditor::SynchroniseModel));
}

template <typename List>
void GenericDataListEditor<List>::Initialize(const Field &newField, Action changedEvent) {
    // Stops following the former rows, so that their changes no longer reach this editor. On first
    // use there are none, and followed is null.
    OnDestroyed();
    GenericAbstractDataEditor::Initialize(newField, std::move(changedEvent));
    // Read after the base's Initialize, since the field's callback has to supply the rows first.
    followed = list->DataSource();
    followed->Changed.Add(Delegate(this, &GenericDataListEditor::SynchroniseModel));
}

template <typename List>
void GenericDataListEditor<List>::SynchroniseModel() {
    if (auto *const texts = dynamic_cast<Norvex::GenericDataField<std::vector<std::string>> *>(dataField.get())) {
        // Rebuilt from all rows, so the order is right whatever was inserted, removed or edited.
        texts->Value.clear();
        for (const Item &item : *list->DataSource())
            texts->Value.push_back(TextOf(item)->Value);
    }
    InvokeDataChangeEvent();
}

template <typename List>
void GenericDataListEditor<List>::OnAddItem() {
    const int count = list->DataSource()->Count();
    // A MaxItems of 0 or less sets no limit.
    if (dataField->Options.MaxItems > 0 && count >= dataField->Options.MaxItems) {
        IPexlarConfig::Current()->ShowNotify("Max items reached!");
        return;
    }
    const Item item = NewItem();
    if (!item)
        return;
    // With three items and none selected, the new one goes to place 3, the end. With item 1
    // selected it goes to place 2.
    const int place = list->SelectedIndex() < 0 ? count : list->SelectedIndex() + 1;
    list->DataSource()->Insert(place, item);
    list->Select(place);
}

template <typename List>
void GenericDataListEditor<List>::OnDeleteItem() {
    const int index = list->SelectedIndex();
    if (index < 0)
        return;
    list->DataSource()->RemoveAt(index);
    if (list->DataSource()->IsEmpty())
        return;
    // Deleting item 2 selects item 1; deleting item 0 selects the item that takes its place.
    const int next = std::max(0, index - 1);
    list->Select(next);
    list->ScrollTo(next);
}

// The template's members are defined here and not in the header, so each list type in use needs
// its own instantiation.
template class GenericDataListEditor<Norvex::ListViewCombo>;
template class GenericDataListEditor<Norvex::ListViewTextInput>;

GenericDataEnumList::Item GenericDataEnumList::NewItem() const {
    return dataField->Options.NewComboItemInst ? dataField->Options.NewComboItemInst() : nullptr;
}

GenericDataStringList::Item GenericDataStringList::NewItem() const {
    const auto text = std::make_shared<StringField>("0");
    text->Options.ContentType = dataField->Options.ContentType;
    return std::make_shared<Norvex::ListViewTextInputDescription>(text);
}

void GenericDataEnumList::Describe(TypeDescription<GenericDataEnumList> type) {
    type.Base<Norvex::GenericAbstractDataEditor>()
        .Field<&GenericDataEnumList::list>("listViewCombo")
        .Method<&GenericDataEnumList::OnAddItem>("OnAddItem")
        .Method<&GenericDataEnumList::OnDeleteItem>("OnDeleteItem");
}
DESCRIBED_TYPE(GenericDataEnumList, "LevelEditor.GenericDataEnumList")

void GenericDataStringList::Describe(TypeDescription<GenericDataStringList> type) {
    type.Base<Norvex::GenericAbstractDataEditor>()
        .Field<&GenericDataStringList::list>("listView")
        .Method<&GenericDataStringList::OnAddItem>("OnAddItem")
        .Method<&GenericDataStringList::OnDeleteItem>("OnDeleteItem");
}
DESCRIBED_TYPE(GenericDataStringList, "LevelEditor.GenericDataStringList")

}
