#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Foundation/Conversion.h"

#include <memory>
#include <string>
#include <vector>

namespace Norvex {

// Creates objects that read themselves from values.
class FromObjectUtils {
public:
    // The type must be a subclass of T. Throws an error if the object can't be created.
    template <typename T>
    static std::shared_ptr<T> FromObject(const Value &data, const Type &type) {
        const std::shared_ptr<T> object = type.Create<T>();
        object->FromObject(data);
        return object;
    }

    // Creates an object for each item. A null list gives an empty result.
    template <std::derived_from<IFromObject> T>
    static std::vector<T> GetList(const List &dataObjects) {
        std::vector<T> objects;
        if (dataObjects)
            for (const Value &data : dataObjects)
                objects.emplace_back().FromObject(data);
        return objects;
    }
    template <std::derived_from<IFromObject> T>
    static std::vector<T> GetList(const Dictionary &dataObjects, std::string_view key) {
        return GetList<T>(ListUnder(dataObjects, key));
    }
    // The items as texts, with null as an empty text.
    static std::vector<std::string> GetStringList(const Dictionary &dataObjects, std::string_view key) {
        std::vector<std::string> texts;
        for (const Value &item : ListUnder(dataObjects, key))
            texts.push_back(item.IsNull() ? "" : Convert<std::string>(item));
        return texts;
    }

private:
    static List ListUnder(const Dictionary &dictionary, std::string_view key) {
        const Value *value = dictionary.Find(key);
        return value && value->IsList() ? value->AsList() : List();
    }
};

}
