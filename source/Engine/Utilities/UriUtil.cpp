/*
 * Builds URL query strings by walking a dictionary and percent-encoding keys and values through
 * Foundation's Uri.
 */
#include "Engine/Utilities/UriUtil.h"

#include "Foundation/Conversion.h"
#include "Foundation/Uri.h"

namespace Norvex {

std::string UriUtil::QueryString(const Dictionary &parameters) {
    std::string query;
    if (!parameters)
        return query;
    for (const auto &[key, value] : parameters) {
        if (!query.empty())
            query += '&';
        // A null value keeps its key, so {"a": null} gives "a=".
        query += Escape(key) + '=' + (value.IsNull() ? "" : Escape(Convert<std::string>(value)));
    }
    return query;
}

std::string UriUtil::Escape(std::string_view text) { return Uri::EscapeDataString(text); }

}
