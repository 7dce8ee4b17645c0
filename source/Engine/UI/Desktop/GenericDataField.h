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

// How a field is shown and edited.
struct GenericDataFieldOptions {
    bool Editable = true;
    // Shows the editor's button with further options, which calls one of the next two.
    bool DisplayComboOption = false;
    // Below 1 the row has its smallest height.
    int32_t PreferredHeight = -1;
    std::function<void(const std::string &value)> OnComboOptionClick = {};
    std::function<void(AbstractGenericDataField &field)> OnVectorOptionClick = {};
    // Called whenever an editor has been bound to the field, to fill its list or adjust it.
    std::function<void(GenericAbstractDataEditor &editor)> InitializeEditorCallback = {};
    // The limits of a slider.
    Vector2Int RangeInt = {};
    bool FullRangeSlider = false;
    // Makes what a list of choices gets when the user adds something.
    std::function<std::shared_ptr<ListViewComboItemDescription>()> NewComboItemInst = {};
    // A list of texts: chosen ones, or typed ones.
    bool StringListEditComboMode = true;
    TextFieldContent ContentType = TextFieldContent::Standard;
    // Of a list; 0 and less is any number.
    int32_t MaxItems = -1;
    std::string ToolTip = {};
    Color MainColor = Color::White;
    Ref<Object> HostsideAsset = {};
    std::any Data = {};

    bool HasRangeData() const { return RangeInt.x != RangeInt.y; }
};

// A labelled value that a row of a list shows and edits, or a cell of a table. Editors write into it and tell their
// list; its owner then reads it.
class AbstractGenericDataField {
public:
    using OptionsDef = GenericDataFieldOptions;
    // Of list editors and others that say nothing.
    static constexpr int32_t DEFAULT_ENUM_EDITOR_HEIGHT = 300;

    virtual ~AbstractGenericDataField() = default;

    virtual std::string ToString() const { return Label(); }
    virtual const std::string &Label() const = 0;
    virtual void SetLabel(std::string label) = 0;
    virtual const std::type_info &DataType() const = 0;
    // Above 0 where the other one's value is greater, so that tables sort by it. Of two kinds: an ArgumentError.
    virtual int32_t CompareTo(const AbstractGenericDataField *other) const = 0;

    OptionsDef Options;
    // What its owner knows it by.
    std::any DataTag;
};

std::shared_ptr<IconList> ChoicesOf(const std::vector<std::string> &names);
// In the order of their numbers.
std::vector<std::string> NamesOf(const EnumType &enumeration);

template <typename T>
class GenericDataField final : public AbstractGenericDataField {
public:
    // Without a list of choices. A text field then is typed into.
    explicit GenericDataField(T value, std::string label = {}, OptionsDef options = {})
        : Value(std::move(value)), label(std::move(label)) {
        Options = std::move(options);
    }
    // With one, even if it is empty.
    GenericDataField(T value, std::string label, const std::vector<std::string> &choices, OptionsDef options = {})
        : GenericDataField(std::move(value), std::move(label), std::move(options)) {
        DataSource = ChoicesOf(choices);
    }
    // The list may be shared. Where there is none, the names of the enumeration are the choices.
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

// "2,048.50"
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
