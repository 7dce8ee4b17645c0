#pragma once

#include "Foundation/Value.h"

namespace gs::net {

// Queries and forms from dictionaries.
class NetworkUtils {
public:
    // Null values are left out, dictionaries written as JSON. The query may be none.
    static std::string ToQueryString(const Dictionary &query, bool encode = false);
    // Nothing is escaped.
    static std::string GenerateUrlWithQuery(std::string_view url, const Dictionary &query);

    // The fields of a form as texts; a dictionary among them becomes its query string, and null stays.
    static Dictionary ToNameValueCollection(const Dictionary &fields);
    // The body of such a form. A null value is reported and left out.
    static std::string ToWWWForm(const Dictionary &fields);

    // Trees as JSON, null as nothing.
    static std::string TextOf(const Value &value);
};

}
