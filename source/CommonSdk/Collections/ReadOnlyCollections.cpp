#include "CommonSdk/Collections/ReadOnlyCollections.h"

#include "Foundation/Json.h"

namespace Kelvane::CommonSdk {

std::string Detail::ItemText(const Value &item) {
    const bool hasText = !item.IsNull() && !item.IsList() && !item.IsDictionary() && !item.IsObject();
    return hasText ? Convert<std::string>(item) : Json::Stringify(item);
}

}
