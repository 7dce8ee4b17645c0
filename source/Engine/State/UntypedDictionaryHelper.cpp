/*
 * Finds dictionaries and lists inside a state tree and creates them on request. What is returned
 * is the stored object itself, so changes made through it appear in the tree. Null passes through
 * each function, which lets calls be nested without checks in between.
 */
#include "Engine/State/UntypedDictionaryHelper.h"

namespace Norvex {

Dictionary UntypedDictionaryHelper::GetSubDictionary(const Dictionary &dict, std::string_view key,
                                                     bool createIfNotPresent) {
    if (!dict)
        return nullptr;
    if (const Value *present = dict.Find(key); present && present->IsDictionary())
        return present->AsDictionary();
    if (!createIfNotPresent)
        return nullptr;
    const Dictionary created;
    dict.Set(key, created);
    return created;
}

// An empty path returns the given dictionary. Once a step yields null, the remaining steps do,
// too.
Dictionary UntypedDictionaryHelper::GetSubDictionary(const Dictionary &dict, KeyPath keyPath, bool createIfNotPresent) {
    Dictionary found = dict;
    for (const std::string &key : keyPath)
        found = GetSubDictionary(found, key, createIfNotPresent);
    return found;
}

// The flag for the second level comes before the one for the first. If only the second is set,
// nothing is created unless the first dictionary exists.
Dictionary UntypedDictionaryHelper::GetSubSubDictionary(const Dictionary &dict, std::string_view baseKey,
                                                        std::string_view subKey, bool createSecondDictIfNotPresent,
                                                        bool createFirstDictIfNotPresent) {
    return GetSubDictionary(GetSubDictionary(dict, baseKey, createFirstDictIfNotPresent), subKey,
                            createSecondDictIfNotPresent);
}

List UntypedDictionaryHelper::GetList(const Dictionary &dict, std::string_view key, bool createIfNotPresent) {
    if (!dict)
        return nullptr;
    // A value of another kind counts as missing: a stored 5 gives null, or is replaced by an empty
    // list if creating is allowed.
    if (const Value *present = dict.Find(key); present && present->IsList())
        return present->AsList();
    if (!createIfNotPresent)
        return nullptr;
    const List created;
    dict.Set(key, created);
    return created;
}

}
