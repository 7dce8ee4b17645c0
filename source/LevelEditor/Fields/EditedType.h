#pragma once

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Engine/UI/Desktop/GenericDataField.h"

namespace LevelEditor {

using Norvex::AbstractGenericDataField;
using Norvex::GenericDataField;
using GenericField = std::shared_ptr<AbstractGenericDataField>;
struct TextChoices;

// The field as a field of T; null if its values are of another type.
template <typename T>
GenericDataField<T> *As(const GenericField &field) {
    return dynamic_cast<GenericDataField<T> *>(field.get());
}

// How the editor shows one field of an asset, as set in the asset's class.
struct FieldHints {
    Kelvane::CommonSdk::ObjectEditorProperty mark;
    int32_t lines = 1;
    const TextChoices *choices = nullptr;
    bool isDated = false;
};

// A field that shows a value, and a function that writes changes from the field's editor into that value. The function
// returns false if there are no changes.
struct BoundField {
    GenericField field;
    std::function<bool()> write;
};

// Binds a value that get reads and set writes. Reuses the former field if it holds a T, since the inspector's rows
// point to it.
template <typename T, typename Get, typename Set>
BoundField BindField(const GenericField &former, const Get &get, const Set &set,
                     std::shared_ptr<Norvex::IconList> choices = nullptr) {
    auto field = std::dynamic_pointer_cast<GenericDataField<T>>(former);
    if (!field)
        field = std::make_shared<GenericDataField<T>>(T());
    field->Value = get();
    field->DataSource = std::move(choices);
    return {field, [own = field.get(), get, set] {
                if (own->Value == get())
                    return false;
                set(own->Value);
                return true;
            }};
}

// A type of values, and the function that makes a field for one of them.
struct EditedType {
    const std::type_info *type;
    BoundField (*bind)(void *value, const FieldHints &hints, const GenericField &former);

    // Edits values of type T. If there is no editor for T, pass as Shown a type that has one: the field then holds the
    // value converted to Shown.
    template <typename T, typename Shown = T>
    static EditedType Of() {
        return {&typeid(T), [](void *value, const FieldHints &, const GenericField &former) {
                    T &own = *static_cast<T *>(value);
                    return BindField<Shown>(
                        former, [&own] { return Shown(own); }, [&own](const Shown &shown) { own = T(shown); });
                }};
    }

    // Null if no editor handles the type.
    static const EditedType *Find(const std::type_info &type);
};

// A mark on an editor: the list of types for which the plain inspector uses this editor.
using EditedTypes = std::vector<EditedType>;

template <typename... T>
EditedTypes Edits() {
    return {EditedType::Of<T>()...};
}

}
