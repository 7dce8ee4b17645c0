#include "Foundation/Uri.h"

#include "Foundation/Errors.h"
#include "Foundation/Text.h"
#include "Foundation/Value.h"

#include <algorithm>
#include <charconv>
#include <vector>

namespace Foundation {
namespace {

// The marks that each piece of an address may hold as they are, besides letters, digits and "-._~".
constexpr std::string_view userInfoMarks = "!$&'()*+,;=:";
constexpr std::string_view pathMarks = "!$&'()*+,;=:@/[]";
constexpr std::string_view queryMarks = "!$&'()*+,;=:@/[]?";
constexpr std::string_view addressMarks = "!$&'()*+,;=:@/[]?#";

bool IsUriLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool IsUriDigit(char c) { return c >= '0' && c <= '9'; }
bool IsAmong(char c, std::string_view marks) { return marks.find(c) != marks.npos; }
bool IsUnreserved(char c) { return IsUriLetter(c) || IsUriDigit(c) || IsAmong(c, "-._~"); }

// Returns the decoded byte if the text begins with an escape such as "%20".
std::optional<char> LeadingEscape(std::string_view text) {
    if (text.size() < 3 || text[0] != '%')
        return std::nullopt;
    uint8_t byte = 0;
    if (std::from_chars(text.data() + 1, text.data() + 3, byte, 16).ptr != text.data() + 3)
        return std::nullopt;
    return char(byte);
}

void AppendEscape(std::string &text, char c) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    text += {'%', digits[uint8_t(c) >> 4], digits[uint8_t(c) & 15]};
}

std::string EscapeAllBut(std::string_view text, std::string_view marks) {
    std::string escaped;
    for (; !text.empty(); text.remove_prefix(1)) {
        if (IsUnreserved(text[0]) || IsAmong(text[0], marks) || LeadingEscape(text))
            escaped += text[0];
        else
            AppendEscape(escaped, text[0]);
    }
    return escaped;
}

// Cuts off the end of the text, from the first `mark` on, and returns it.
std::string_view TakeFrom(std::string_view &text, char mark) {
    const size_t start = std::min(text.find(mark), text.size());
    const std::string_view end = text.substr(start);
    text = text.substr(0, start);
    return end;
}

bool IsScheme(std::string_view text) {
    return !text.empty() && IsUriLetter(text[0]) &&
           std::ranges::all_of(text, [](char c) { return IsUriLetter(c) || IsUriDigit(c) || IsAmong(c, "+-."); });
}

bool IsHost(std::string_view text) {
    if (text.size() > 2 && text.front() == '[' && text.back() == ']')
        return text.find_first_not_of("0123456789abcdefABCDEF:.", 1) == text.size() - 1;
    return std::ranges::all_of(text, [](char c) { return IsUnreserved(c) || uint8_t(c) >= 0x80; });
}

int DefaultPort(std::string_view scheme) {
    if (scheme == "http" || scheme == "ws")
        return 80;
    return scheme == "https" || scheme == "wss" ? 443 : -1;
}

std::string WithoutDotSteps(std::string_view path) {
    if (path.empty())
        return "/";
    std::vector<std::string> kept;
    bool endsInDots = false;
    for (std::string &step : Split(path.substr(1), '/')) {
        endsInDots = step == "." || step == "..";
        if (!endsInDots)
            kept.push_back(std::move(step));
        else if (step == ".." && !kept.empty())
            kept.pop_back();
    }
    if (endsInDots)
        kept.emplace_back();
    return '/' + Join("/", kept);
}

}

Uri::Uri(std::string_view text) {
    if (!Read(text))
        throw FormatError("Invalid URI: the text is no absolute address.");
}

std::optional<Uri> Uri::TryParse(std::string_view text) {
    Uri uri;
    return uri.Read(text) ? std::optional(std::move(uri)) : std::nullopt;
}

Uri Uri::FromFile(const std::filesystem::path &file) {
    return Uri("file://" + Replace(EscapeDataString(std::filesystem::absolute(file).string()), "%2F", "/"));
}

bool Uri::Read(std::string_view whole) {
    const std::string trimmed = Trim(whole, " \t\r\n");
    std::string_view text = trimmed;
    const size_t colon = text.find(':');
    if (colon == text.npos || !IsScheme(text.substr(0, colon)))
        return false;
    scheme = ToLower(text.substr(0, colon));
    port = DefaultPort(scheme);
    text.remove_prefix(colon + 1);

    if (const std::string_view end = TakeFrom(text, '#'); !end.empty())
        fragment = '#' + EscapeAllBut(end.substr(1), queryMarks);
    query = EscapeAllBut(TakeFrom(text, '?'), queryMarks);

    absoluteUri = scheme + ':';
    if (text.starts_with("//")) {
        const std::string slashed = Replace(text.substr(2), "\\", "/");
        std::string_view authority = slashed;
        path = WithoutDotSteps(EscapeAllBut(TakeFrom(authority, '/'), pathMarks));
        if (!ReadAuthority(authority))
            return false;
        absoluteUri += "//" + (userInfo.empty() ? "" : userInfo + '@') + Authority();
    } else {
        path = EscapeAllBut(text, pathMarks);
    }
    absoluteUri += path + query + fragment;
    return !host.empty() || (DefaultPort(scheme) < 0 && !path.empty());
}

bool Uri::ReadAuthority(std::string_view authority) {
    if (const size_t at = authority.rfind('@'); at != authority.npos) {
        userInfo = EscapeAllBut(authority.substr(0, at), userInfoMarks);
        authority.remove_prefix(at + 1);
    }
    if (const size_t colon = authority.rfind(':'); colon != authority.npos && !authority.ends_with(']')) {
        const std::string_view digits = authority.substr(colon + 1);
        authority = authority.substr(0, colon);
        if (!digits.empty()) {
            uint16_t number = 0;
            const auto [end, error] = std::from_chars(digits.begin(), digits.end(), number);
            if (error != std::errc() || end != digits.end())
                return false;
            port = number;
        }
    }
    host = ToLower(authority);
    return IsHost(host);
}

bool Uri::IsDefaultPort() const { return port == DefaultPort(scheme); }

std::string Uri::Authority() const { return IsDefaultPort() ? host : host + ':' + std::to_string(port); }

bool Uri::IsLoopback() const {
    return host == "localhost" || host == "[::1]" ||
           (host.starts_with("127.") && host.find_first_not_of("0123456789.") == host.npos);
}

Value Uri::ToValue() const { return *this ? Value(absoluteUri) : Value(); }

Uri Uri::FromValue(const Value &value) { return value.IsNull() ? Uri() : Uri(value.AsText()); }

std::string Uri::EscapeDataString(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        if (IsUnreserved(c))
            escaped += c;
        else
            AppendEscape(escaped, c);
    }
    return escaped;
}

std::string Uri::EscapeUriString(std::string_view text) { return EscapeAllBut(text, addressMarks); }

std::string Uri::UnescapeDataString(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        const std::optional<char> escape = LeadingEscape(text);
        plain += escape.value_or(text[0]);
        text.remove_prefix(escape ? 3 : 1);
    }
    return plain;
}

UriBuilder::UriBuilder(const Foundation::Uri &start)
    : path(start.AbsolutePath()), query(start.Query()), fragment(start.Fragment()) {
    if (!start)
        throw ArgumentMissingError("uri");
    root = start.AbsoluteUri().substr(0, start.AbsoluteUri().size() - path.size() - query.size() - fragment.size());
}

void UriBuilder::SetPath(std::string_view text) {
    path = EscapeAllBut(Replace(text, "\\", "/"), pathMarks);
    if (!path.starts_with('/'))
        path.insert(0, 1, '/');
}

void UriBuilder::SetQuery(std::string_view text) {
    query = EscapeAllBut(text, queryMarks);
    if (!query.empty() && !query.starts_with('?'))
        query.insert(0, 1, '?');
}

Uri UriBuilder::Uri() const { return Foundation::Uri(root + path + query + fragment); }

}
