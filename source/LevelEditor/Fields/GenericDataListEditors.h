#pragma once

#include "Engine/UI/Desktop/ListViewCombo.h"

namespace LevelEditor {

// The base of editors for lists of texts. The field's InitializeEditorCallback must give `list` a row for each text.
template <typename List>
class GenericDataListEditor : public Norvex::GenericAbstractDataEditor {
public:
    using Item = typename List::Item;
    using Field = std::shared_ptr<Norvex::AbstractGenericDataField>;
    using StringField = Norvex::GenericDataField<std::string>;

    void Initialize(const Field &newField, Action changedEvent) override;
    // Adds an item after the selected one.
    void OnAddItem();
    void OnDeleteItem();

protected:
    void OnCreated() override;
    void OnDestroyed() override;

    // Null if nothing can be added.
    virtual Item NewItem() const = 0;
    virtual std::shared_ptr<StringField> TextOf(const Item &item) const = 0;

    Ref<List> list;

private:
    void SynchroniseModel();

    std::shared_ptr<typename List::Items> followed;
};

// Edits a list of texts, each of them chosen from the same choices.
class GenericDataEnumList final : public GenericDataListEditor<Norvex::ListViewCombo> {
public:
    Norvex::ListViewCombo *EnumListCombo() const { return list.Get(); }

    static void Describe(TypeDescription<GenericDataEnumList> type);

protected:
    Item NewItem() const override;
    std::shared_ptr<StringField> TextOf(const Item &item) const override { return item->ComboDataField(); }
};

// Edits a list of texts that the designer types in.
class GenericDataStringList final : public GenericDataListEditor<Norvex::ListViewTextInput> {
public:
    Norvex::ListViewTextInput *InputListView() const { return list.Get(); }

    static void Describe(TypeDescription<GenericDataStringList> type);

protected:
    Item NewItem() const override;
    std::shared_ptr<StringField> TextOf(const Item &item) const override { return item->TextIputDataField(); }
};

}
