#pragma once

#include "Foundation/Asset.h"
#include "Foundation/FieldKinds.h"

#include <string>
#include <vector>

namespace Norvex {

// Lists the described constants of a class, such as the names of boosters.
class ConstantsUtil {
public:
    // The class's constants of type T, optionally followed by those of its base classes.
    template <typename T>
    static std::vector<T> GetValues(const Type &type, bool includeParentValue) {
        std::vector<T> values;
        for (const Type *current = &type; current; current = includeParentValue ? current->BaseType() : nullptr)
            AddValues(*current, values);
        return values;
    }
    // Returns the constants of the class and of its base classes, by their names. Throws a DuplicateKeyError if a name
    // occurs twice.
    static Dictionary GetNameValueDictionary(const Type &type);

    // The constants of type T of the class and all its subclasses, ordered by the subclasses' full names. Each subclass
    // includes its own subclasses again, so a grandchild's constants are listed twice.
    template <typename T>
    static std::vector<T> GetValuesOfFamily(const Type &type) {
        std::vector<T> values;
        AddValues(type, values);
        for (const Type *derived : Type::AllDerivedFrom(type))
            if (derived != &type)
                std::ranges::move(GetValuesOfFamily<T>(*derived), std::back_inserter(values));
        return values;
    }

private:
    template <typename T>
    static void AddValues(const Type &type, std::vector<T> &values) {
        for (const Constant &constant : type.Constants())
            if (constant.type == &FieldType::Of<T>())
                values.push_back(Convert<T>(constant.value));
    }
};

// An asset that lists a class's text constants, for example as the choices of a TextSpinner.
class StringConstantList : public DataAsset {
public:
    const std::vector<std::string> &Items() const { return items; }
    int Count() const { return int(items.size()); }

    static void Describe(TypeDescription<StringConstantList> type);

protected:
    void OnLoaded() override;

private:
    const Type *className = nullptr;
    bool includeDerivedTypes = false;
    std::vector<std::string> items;
};

}
