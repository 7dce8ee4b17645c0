#pragma once

#include <algorithm>
#include <string_view>

namespace Kelvane::CommonSdk::SemVer {

// Consumes a text from its beginning.
struct Scanner {
    static bool IsBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
    static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
    // The characters of pre-releases and builds.
    static bool IsTag(char c) {
        return IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '.';
    }

    std::string_view TakeWhile(bool (*belongs)(char)) {
        const std::string_view taken = rest.substr(0, std::ranges::find_if_not(rest, belongs) - rest.begin());
        rest.remove_prefix(taken.size());
        return taken;
    }
    bool Take(char wanted) {
        const bool isThere = rest.starts_with(wanted);
        rest.remove_prefix(isThere);
        return isThere;
    }
    bool SkipBlanks() { return !TakeWhile(IsBlank).empty(); }

    std::string_view rest;
};

}
