#include "Engine/Links/DeepLinkService.h"

#include "Foundation/Uri.h"

namespace Norvex {

std::map<std::string, std::string> DeepLinkService::ParseQueryString(std::string_view query) {
    std::map<std::string, std::string> parameters;
    if (query.empty())
        return parameters;
    if (const size_t mark = query.find('?'); mark != query.npos)
        query.remove_prefix(mark + 1);
    for (size_t start = 0; start <= query.size();) {
        const std::string_view piece = query.substr(start, query.find('&', start) - start);
        const size_t equals = piece.find('=');
        parameters[Uri::UnescapeDataString(piece.substr(0, equals))] =
            equals == piece.npos ? "" : Uri::UnescapeDataString(piece.substr(equals + 1));
        start += piece.size() + 1;
    }
    return parameters;
}

}
