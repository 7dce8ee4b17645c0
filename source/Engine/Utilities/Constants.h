#pragma once

#include "Foundation/Asset.h"
#include "Foundation/FieldKinds.h"

#include <string>
#include <vector>

namespace Norvex {

// The constants that classes describe: vocabularies such as the names of boosters.
class ConstantsUtil {
public:
    // Those of the class that are a T, then those of its bases if they are wanted.
    template <typename T>
    static std::vector<T> GetValues(const Type &type, bool includeParentValue) {
        std::vector<T> values;
        for (const Type *current = &type; current; current = includeParentValue ? current->BaseType() : nullptr)
            AddValues(*current, values);
        return values;
    }
    // Of the class and its bases; a name that occurs twice is a DuplicateKeyError.
    static Dictionary GetNameValueDictionary(const Type &type);

    // Those of the class that are a T, then the same for every class that derives from it, by full name. Each of these
    // brings its own derived classes along, so what a grandchild declares is listed twice.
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

// The text constants of a class as an asset, for designers who let players pick one of them.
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
