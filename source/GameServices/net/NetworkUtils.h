#pragma once

#include "Foundation/Value.h"

namespace gs::net {

// Makes queries and bodies of forms from dictionaries.
class NetworkUtils {
public:
    // Null values are left out, dictionaries written as JSON. The query may be null.
    static std::string ToQueryString(const Dictionary &query, bool encode = false);
    // Does not escape anything.
    static std::string GenerateUrlWithQuery(std::string_view url, const Dictionary &query);

    // Returns the fields of a form as texts. A dictionary becomes a query string, and null stays null.
    static Dictionary ToNameValueCollection(const Dictionary &fields);
    // Returns the fields as the body of a form. A null value is reported and left out.
    static std::string ToWWWForm(const Dictionary &fields);

    // Lists and dictionaries become JSON, null an empty text.
    static std::string TextOf(const Value &value);
};

}
