/*
 * Builds lists of choices from names or enumerations, and holds the parts of GenericDataField that
 * don't depend on its type.
 */
#include "Engine/UI/Desktop/GenericDataField.h"

namespace Norvex {

std::shared_ptr<IconList> ChoicesOf(const std::vector<std::string> &names) {
    std::vector<std::shared_ptr<IconListItem>> items;
    for (const std::string &name : names) {
        items.push_back(std::make_shared<IconListItem>(name));
        items.back()->isSeparator = name == comboSeparator;
    }
    return std::make_shared<IconList>(std::move(items));
}

std::vector<std::string> NamesOf(const EnumType &enumeration) {
    std::vector<EnumType::Item> items = enumeration.Items();
    // Names that share a number stay in the order in which Items returns them.
    std::ranges::stable_sort(items, {}, &EnumType::Item::number);
    std::vector<std::string> names;
    std::ranges::transform(items, std::back_inserter(names), &EnumType::Item::name);
    return names;
}

std::string TextOfDecimal(float number) { return ToText(number, "N2"); }

// CompareTo gets here when both types differ but the other is text, bool, int32_t or float;
// otherwise it has returned 0.
void ThrowIncomparable(const std::type_info &a, const std::type_info &b) {
    throw ArgumentError(
        Format("A field of {0} can't be compared with one of {1}", Type::Of(a).FullName(), Type::Of(b).FullName()));
}

}
