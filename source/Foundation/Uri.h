#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace Foundation {

class Value;

// An absolute address such as "https://play.example.com/v1/clubs?id=7", in its normal form: scheme and host in lower
// case, no default port, no "." or ".." steps, and illegal characters escaped. Two addresses are equal if their normal
// forms are. Uri() is an empty address.
class Uri {
public:
    Uri() = default;
    // A text that is no absolute address is a FormatError.
    explicit Uri(std::string_view text);
    static std::optional<Uri> TryParse(std::string_view text);
    // Returns a "file:///…" address. The path may be relative to the working directory.
    static Uri FromFile(const std::filesystem::path &file);

    explicit operator bool() const { return !absoluteUri.empty(); }
    bool operator==(const Uri &other) const { return absoluteUri == other.absoluteUri; }
    auto operator<=>(const Uri &other) const { return absoluteUri <=> other.absoluteUri; }

    const std::string &AbsoluteUri() const { return absoluteUri; }
    const std::string &Scheme() const { return scheme; }
    const std::string &UserInfo() const { return userInfo; }
    // An IPv6 address keeps its brackets.
    const std::string &Host() const { return host; }
    // The scheme's default port if the text names none; -1 if the scheme has none either.
    int Port() const { return port; }
    bool IsDefaultPort() const;
    // The host, and the port unless it is the default.
    std::string Authority() const;
    // Escaped, and at least "/" if there is a host.
    const std::string &AbsolutePath() const { return path; }
    // Begins with the "?" or "#", or is empty.
    const std::string &Query() const { return query; }
    const std::string &Fragment() const { return fragment; }
    std::string PathAndQuery() const { return path + query; }

    bool IsWeb() const { return scheme == "http" || scheme == "https"; }
    bool IsFile() const { return scheme == "file"; }
    bool IsLoopback() const;
    std::string LocalPath() const { return UnescapeDataString(path); }

    // The text of the address, or null for an empty one. Fields of this type are stored in this form.
    Value ToValue() const;
    static Uri FromValue(const Value &value);

    // Escapes everything but letters, digits and "-._~": for one step of a path or one query value.
    static std::string EscapeDataString(std::string_view text);
    // Escapes only what no address can hold, such as blanks and braces: for a whole address. Existing escapes stay as
    // they are.
    static std::string EscapeUriString(std::string_view text);
    // A "%" without two hexadecimal digits after it stays, and so does "+".
    static std::string UnescapeDataString(std::string_view text);

private:
    bool Read(std::string_view text);
    bool ReadAuthority(std::string_view authority);

    std::string absoluteUri, scheme, userInfo, host, path, query, fragment;
    int port = -1;
};

inline const std::string &ToText(const Uri &uri) { return uri.AbsoluteUri(); }

// An address whose path and query are still being put together.
class UriBuilder {
public:
    explicit UriBuilder(const Foundation::Uri &start);
    explicit UriBuilder(std::string_view start) : UriBuilder(Foundation::Uri(start)) {}

    const std::string &Path() const { return path; }
    // The path begins with "/" afterwards. Backslashes become slashes; escapes stay as they are.
    void SetPath(std::string_view text);
    const std::string &Query() const { return query; }
    // The query gets a "?" in front, unless it has one or is empty.
    void SetQuery(std::string_view text);

    Foundation::Uri Uri() const;

private:
    std::string root, path, query, fragment;
};

}

template <>
struct std::hash<Foundation::Uri> {
    size_t operator()(const Foundation::Uri &uri) const noexcept { return std::hash<std::string>()(uri.AbsoluteUri()); }
};

using namespace Foundation;
