#pragma once

#include "Engine/UI/Desktop/IconListItem.h"
#include "Foundation/Culture.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/TextField.h"

#include <any>
#include <functional>
#include <optional>

namespace Norvex {

class AbstractGenericDataField;
class GenericAbstractDataEditor;
struct ListViewComboItemDescription;

// The name of a choice that is only a line between others.
inline constexpr std::string_view comboSeparator = "_separator_";

// Settings for how a field is shown and edited.
struct GenericDataFieldOptions {
    bool Editable = true;
    // Shows a button with further options, which calls OnComboOptionClick or OnVectorOptionClick.
    bool DisplayComboOption = false;
    // Values below 1 stand for the smallest height.
    int32_t PreferredHeight = -1;
    std::function<void(const std::string &value)> OnComboOptionClick = {};
    std::function<void(AbstractGenericDataField &field)> OnVectorOptionClick = {};
    // Called whenever an editor has been bound to the field, to fill its list or adjust it.
    std::function<void(GenericAbstractDataEditor &editor)> InitializeEditorCallback = {};
    // The limits of a slider.
    Vector2Int RangeInt = {};
    bool FullRangeSlider = false;
    // Creates the new item when the user adds one to a list of choices.
    std::function<std::shared_ptr<ListViewComboItemDescription>()> NewComboItemInst = {};
    // For a list of texts: whether the user chooses texts, or types them.
    bool StringListEditComboMode = true;
    TextFieldContent ContentType = TextFieldContent::Standard;
    // The largest number of items in a list; 0 and less mean no limit.
    int32_t MaxItems = -1;
    std::string ToolTip = {};
    Color MainColor = Color::White;
    Ref<Object> HostsideAsset = {};
    std::any Data = {};

    bool HasRangeData() const { return RangeInt.x != RangeInt.y; }
};

// A labelled value that a row of a list, or a cell of a table, shows and edits. Editors write into it and notify their
// list; the owner then reads the value.
class AbstractGenericDataField {
public:
    using OptionsDef = GenericDataFieldOptions;
    // The height of editors whose fields don't set one.
    static constexpr int32_t DEFAULT_ENUM_EDITOR_HEIGHT = 300;

    virtual ~AbstractGenericDataField() = default;

    virtual std::string ToString() const { return Label(); }
    virtual const std::string &Label() const = 0;
    virtual void SetLabel(std::string label) = 0;
    virtual const std::type_info &DataType() const = 0;
    // For sorting tables: returns a value above 0 if the other field's value is greater. Throws an ArgumentError for
    // fields of different types.
    virtual int32_t CompareTo(const AbstractGenericDataField *other) const = 0;

    OptionsDef Options;
    // Any data by which the owner identifies the field.
    std::any DataTag;
};

std::shared_ptr<IconList> ChoicesOf(const std::vector<std::string> &names);
// The names of an enumeration, in the order of their numbers.
std::vector<std::string> NamesOf(const EnumType &enumeration);

template <typename T>
class GenericDataField final : public AbstractGenericDataField {
public:
    // Makes a field without a list of choices: if its value is a text, the user types it. `options` are settings, not
    // choices.
    explicit GenericDataField(T value, std::string label = {}, OptionsDef options = {})
        : Value(std::move(value)), label(std::move(label)) {
        Options = std::move(options);
    }
    // Makes a field with a list of choices, even if the list is empty.
    GenericDataField(T value, std::string label, const std::vector<std::string> &choices, OptionsDef options = {})
        : GenericDataField(std::move(value), std::move(label), std::move(options)) {
        DataSource = ChoicesOf(choices);
    }
    // The list of choices may be shared. If it is null, the names of the enumeration are the choices.
    GenericDataField(T value, std::string label, const EnumType *enumeration, std::shared_ptr<IconList> choices,
                     OptionsDef options = {})
        : GenericDataField(std::move(value), std::move(label), std::move(options)) {
        DataSource = std::move(choices);
        if (!DataSource)
            DataSource = ChoicesOf(enumeration ? NamesOf(*enumeration) : std::vector<std::string>());
    }

    std::string ToString() const override;
    const std::string &Label() const override { return label; }
    void SetLabel(std::string newLabel) override { label = std::move(newLabel); }
    const std::type_info &DataType() const override { return typeid(T); }
    int32_t CompareTo(const AbstractGenericDataField *other) const override;

    T Value;
    std::shared_ptr<IconList> DataSource;

private:
    std::string label;
};

// Returns "2,048.50", for example.
std::string TextOfDecimal(float number);
[[noreturn]] void ThrowIncomparable(const std::type_info &a, const std::type_info &b);

template <typename T>
std::string GenericDataField<T>::ToString() const {
    if constexpr (std::same_as<T, float>)
        return TextOfDecimal(Value);
    else if constexpr (std::same_as<T, bool>)
        return Value ? "True" : "False";
    else if constexpr (std::same_as<T, std::string>)
        return Value;
    else if constexpr (requires { std::string(ToText(Value)); })
        return ToText(Value);
    else
        return {};
}

template <typename T>
int32_t GenericDataField<T>::CompareTo(const AbstractGenericDataField *other) const {
    constexpr bool isOrdered =
        std::same_as<T, std::string> || std::same_as<T, bool> || std::same_as<T, int32_t> || std::same_as<T, float>;
    if (!other)
        return 0;
    const std::type_info &type = other->DataType();
    if (type != typeid(std::string) && type != typeid(bool) && type != typeid(int32_t) && type != typeid(float))
        return 0;
    if constexpr (isOrdered) {
        if (const auto *const same = dynamic_cast<const GenericDataField *>(other)) {
            if constexpr (std::same_as<T, std::string>)
                return CompareCulture(same->Value, Value);
            else
                return same->Value < Value ? -1 : same->Value > Value;
        }
    }
    ThrowIncomparable(typeid(T), type);
}

}
