/*
 * Converts between lists of values and vectors of strings.
 */
#include "GameServices/data/TextLists.h"

#include "Foundation/Conversion.h"
#include "Foundation/Json.h"

namespace gs::data {

std::vector<std::string> TextsOf(const Value &list) {
    std::vector<std::string> texts;
    // Nulls are skipped, so the positions in the result can differ from those in the list. Kinds
    // after Text become JSON.
    for (const Value &item : list.IsList() ? list.AsList() : List())
        if (!item.IsNull())
            texts.push_back(item.Kind() <= ValueKind::Text ? Convert<std::string>(item) : Json::Stringify(item));
    return texts;
}

List ListOf(const std::vector<std::string> &texts) {
    const List list;
    for (const std::string &item : texts)
        list.Add(item);
    return list;
}

}
