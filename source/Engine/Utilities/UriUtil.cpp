#include "Engine/Utilities/UriUtil.h"

#include "Foundation/Bytes.h"
#include "Foundation/Conversion.h"

namespace Norvex {

std::string UriUtil::QueryString(const Dictionary &parameters) {
    std::string query;
    if (!parameters)
        return query;
    for (const auto &[key, value] : parameters) {
        if (!query.empty())
            query += '&';
        query += Escape(key) + '=' + (value.IsNull() ? "" : Escape(Convert<std::string>(value)));
    }
    return query;
}

std::string UriUtil::Escape(std::string_view text) {
    constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
    std::string escaped;
    for (size_t i = 0; i < text.size(); ++i) {
        if (plain.find(text[i]) != std::string_view::npos)
            escaped += text[i];
        else
            escaped += '%' + ToHex(text.substr(i, 1), LetterCase::Upper);
    }
    return escaped;
}

}
