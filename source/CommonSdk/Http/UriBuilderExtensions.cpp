#include "CommonSdk/Http/UriBuilderExtensions.h"

#include "Foundation/Text.h"

namespace Kelvane::CommonSdk {

UriBuilder &AddPathPart(UriBuilder &me, const std::optional<std::string> &part) {
    if (!part)
        return me;
    // "." and ".." would lead to another place instead of naming one, so their dots are escaped.
    const bool isDots = *part == "." || *part == "..";
    const std::string step = isDots ? Replace(*part, ".", "%2E") : Uri::EscapeDataString(*part);
    me.SetPath(me.Path() + (me.Path().ends_with('/') ? "" : "/") + step);
    return me;
}

UriBuilder &AddPathParts(UriBuilder &me, const std::vector<std::optional<std::string>> &parts) {
    for (const std::optional<std::string> &part : parts)
        AddPathPart(me, part);
    return me;
}

UriBuilder &AddQueryParam(UriBuilder &me, std::string_view key, const std::optional<std::string> &value) {
    me.SetQuery(me.Query() + (me.Query().empty() ? '?' : '&') + Uri::EscapeDataString(key) +
                (value ? '=' + Uri::EscapeDataString(*value) : ""));
    return me;
}

}
