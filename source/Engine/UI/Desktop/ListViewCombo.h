/*
 * Holds the items, rows and lists for choosing or typing a text in each row. An item setter stores
 * the value and then raises PropertyChanged, on which a combo row fills itself again. In the other
 * direction, a row raises OnDataChanged after an edit, and its list raises a signal of the same
 * name. Items are shared pointers, so the lists compare them by identity: two items with equal
 * contents are still different items.
 */
#pragma once

#include "Engine/UI/Desktop/GenericAbstractDataEditor.h"
#include "Engine/UI/Desktop/ListViewCustom.h"
#include "Hostside/Scene/SceneObject.h"

#include <any>

namespace Norvex {

// What a row shows if its item has no icon.
enum class NullSpriteBehavior { DisableIcon, UseColor, ClearColor };

// An item of a ListViewCombo: an icon, and a text that the user can replace by another from a list. Setters notify the
// row that shows the item.
struct ListViewComboItemDescription : Target {
    using StringField = std::shared_ptr<GenericDataField<std::string>>;

    // Passes the name of the changed property.
    Signal<ListViewComboItemDescription, std::string_view> PropertyChanged;

    // Runs while the members, including the signal, still exist.
    ~ListViewComboItemDescription() override { EndLife(); }

    Sprite *Icon() const { return icon.Get(); }
    void SetIcon(Sprite *value) { Set(icon, Ref<Sprite>(value), "Icon"); }
    const Color &IconColor() const { return color; }
    void SetIconColor(const Color &value) { Set(color, value, "IconColor"); }
    // The enum needs its namespace here, since the method of the same name hides it within the
    // struct.
    Norvex::NullSpriteBehavior NullSpriteBehavior() const { return nullSpriteBehavior; }
    void SetNullSpriteBehavior(Norvex::NullSpriteBehavior value) {
        Set(nullSpriteBehavior, value, "NullIconSpriteBehavior");
    }
    // The rotation of the icon, in degrees.
    float RotZ() const { return zRot; }
    void SetRotZ(float value) { Set(zRot, value, "RotZ"); }
    bool IsSeparator() const { return isSeparator; }
    void SetSeparator(bool value) { Set(isSeparator, value, "IsSeparator"); }
    const StringField &ComboDataField() const { return comboDataField; }
    void SetComboDataField(StringField value) { Set(comboDataField, std::move(value), "ComboDataField"); }
    const std::any &Data() const { return data; }
    void SetData(std::any value) {
        data = std::move(value);
        Changed("Data");
    }
    // Public, so that a change that no setter sees, such as one inside the object behind
    // comboDataField, can be reported too.
    void Changed(std::string_view propertyName) { PropertyChanged.Raise(propertyName); }

private:
    // Stores before it notifies, so handlers already read the new value. It doesn't compare, so
    // setting an equal value notifies as well. Both arguments must have exactly the type of the
    // field, which is why SetIcon wraps its pointer in a Ref.
    template <typename T>
    void Set(T &field, T value, std::string_view name) {
        field = std::move(value);
        Changed(name);
    }

    Ref<Sprite> icon;
    Color color = Color::White;
    Norvex::NullSpriteBehavior nullSpriteBehavior = Norvex::NullSpriteBehavior::DisableIcon;
    float zRot = 0;
    bool isSeparator = false;
    // Shared with the editor of the row that shows the item.
    StringField comboDataField;
    std::any data;
};

using ListViewComboItem = std::shared_ptr<ListViewComboItemDescription>;

class ListViewComboItemComponent final : public ListViewItem<ListViewComboItem> {
public:
    // Raised when the user has chosen another text.
    Signal<ListViewComboItemComponent> OnDataChanged;

    // Accepts null, for which the row shows no icon and a default name. Called by the list for a
    // new item, and by the row itself after a change to the present one.
    void SetData(const ListViewComboItem &newItem) override;
    // Reads the state that SetData has left in the separator object, so it holds for the item
    // shown last. A row without such an object is always interactable.
    bool IsInteractable() const override { return !separator || !separator->IsActiveSelf(); }
    void MovedToCache() override;
    std::vector<RectTransform *> ObjectsToResize() const override;

    static void Describe(TypeDescription<ListViewComboItemComponent> type);

private:
    void Follow(const ListViewComboItem &newItem);
    // Ignores which property has changed and fills the whole row. Item() is up to date, since
    // ListViewCustom::ShowItem stores the item before it calls SetData.
    void OnPropertyChanged(std::string_view) { SetData(Item()); }
    void ShowIcon(const ListViewComboItemDescription &shown);

    Ref<SceneObject> dataContainer;
    Ref<SceneObject> separator;
    Ref<Image> icon;
    Ref<GenericAbstractDataEditor> genericDataCombo;
    bool setNativeSize = false;
    // SetData replaces this with whether the item has an icon, except for an item shown as a line.
    bool clearIconOnCache = true;
    // The item that carries the handler of this row. It is kept apart from Item(), which already
    // returns the new item when SetData runs, so that the handler can be removed from the old one.
    // Sharing ownership keeps that item alive until then.
    ListViewComboItem followed;
};

// A list in which the user chooses the text of each row. Rows can be dragged, also into another such list.
class ListViewCombo final : public ListViewCustom<ListViewComboItemComponent, ListViewComboItem> {
public:
    // Raised whenever a text in one of its rows has been chosen.
    Signal<ListViewCombo> OnDataChanged;

    static void Describe(TypeDescription<ListViewCombo> type);

protected:
    void AddCallback(ListViewComboItemComponent &row) override;
    void RemoveCallback(ListViewComboItemComponent &row) override;

private:
    // Doesn't tell which row has changed.
    void OnComboChanged() { OnDataChanged.Raise(); }
};

// Inherits the defaults: the dragged data is the item of the row, and nothing is done on a drop.
class ListViewComboDragSupport final : public ListViewCustomDragSupport<ListViewComboItemComponent, ListViewComboItem> {
public:
    static void Describe(TypeDescription<ListViewComboDragSupport> type);
};

// Adds no rule of its own. ListViewCustom::FindDropPlace gives no place to rows from a list with
// another row or item type.
class ListViewComboDropSupport final : public RowDropSupport {
public:
    static void Describe(TypeDescription<ListViewComboDropSupport> type);
};

// --- Lists of text inputs ---

struct ListViewTextInputDescription : Target {
    using StringField = ListViewComboItemDescription::StringField;

    Signal<ListViewTextInputDescription, std::string_view> PropertyChanged;

    explicit ListViewTextInputDescription(StringField field = {}) : textIputDataField(std::move(field)) {}
    ~ListViewTextInputDescription() override { EndLife(); }

    const StringField &TextIputDataField() const { return textIputDataField; }
    void SetTextIputDataField(StringField value) {
        textIputDataField = std::move(value);
        // Raised after the field is stored, even if it is the same one as before.
        PropertyChanged.Raise("TextIputDataField");
    }

private:
    StringField textIputDataField;
};

using ListViewTextInputItem = std::shared_ptr<ListViewTextInputDescription>;

class ListViewTextInputComponent final : public ListViewItem<ListViewTextInputItem> {
public:
    // Raised by the action that SetData gives to the editor.
    Signal<ListViewTextInputComponent> OnDataChanged;

    void SetData(const ListViewTextInputItem &newItem) override;

    static void Describe(TypeDescription<ListViewTextInputComponent> type);

private:
    Ref<GenericAbstractDataEditor> genericDataInputField;
};

// Works like ListViewCombo: it listens to each of its rows from AddCallback to RemoveCallback and
// raises one signal for all of them.
class ListViewTextInput final : public ListViewCustom<ListViewTextInputComponent, ListViewTextInputItem> {
public:
    Signal<ListViewTextInput> OnDataChanged;

    static void Describe(TypeDescription<ListViewTextInput> type);

protected:
    void AddCallback(ListViewTextInputComponent &row) override;
    void RemoveCallback(ListViewTextInputComponent &row) override;

private:
    void OnInputFieldChanged() { OnDataChanged.Raise(); }
};

}
