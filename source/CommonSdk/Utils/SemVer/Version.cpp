#include "CommonSdk/Utils/SemVer/Version.h"

#include "CommonSdk/Utils/SemVer/Scanner.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <optional>
#include <tuple>

namespace Kelvane::CommonSdk::SemVer {

namespace {

// Returns this part of a pre-release as a number, or nothing if it is a text.
std::optional<int32_t> NumberIn(std::string_view identifier) {
    const std::optional<int32_t> number = TryParse<int32_t>(identifier, NumberStyle::Sign);
    return number && *number >= 0 ? number : std::nullopt;
}

std::string CleanPreRelease(std::string_view preRelease) {
    std::vector<std::string> identifiers = Split(preRelease, '.');
    for (std::string &identifier : identifiers) {
        if (const std::optional<int32_t> number = NumberIn(identifier))
            identifier = ToText(*number);
    }
    return Join(".", identifiers);
}

std::weak_ordering CompareIdentifiers(const std::string &left, const std::string &right) {
    const std::optional<int32_t> leftNumber = NumberIn(left);
    const std::optional<int32_t> rightNumber = NumberIn(right);
    if (leftNumber && rightNumber)
        return *leftNumber <=> *rightNumber;
    // Numbers come before texts.
    if (leftNumber || rightNumber)
        return rightNumber.has_value() <=> leftNumber.has_value();
    return left <=> right;
}

std::weak_ordering ComparePreReleases(const std::string &left, const std::string &right) {
    if (left.empty() || right.empty())
        return left.empty() <=> right.empty();
    const std::vector<std::string> leftParts = Split(left, '.');
    const std::vector<std::string> rightParts = Split(right, '.');
    return std::lexicographical_compare_three_way(leftParts.begin(), leftParts.end(), rightParts.begin(),
                                                  rightParts.end(), CompareIdentifiers);
}

int32_t TakeNumber(Scanner &scanner, bool loose, bool &isValid) {
    const std::string_view digits = scanner.TakeWhile(Scanner::IsDigit);
    isValid &= !digits.empty() && (loose || digits.size() == 1 || digits[0] != '0');
    return isValid ? Parse<int32_t>(digits, NumberStyle::Digits) : 0;
}

}

Version::Version(std::string_view text, bool loose) : text(text) {
    Scanner scanner{text};
    if (loose) {
        scanner.TakeWhile([](char c) { return c == 'v' || c == '=' || Scanner::IsBlank(c); });
    } else {
        scanner.SkipBlanks();
        scanner.Take('v');
    }
    bool isValid = true;
    major = TakeNumber(scanner, loose, isValid);
    isValid &= scanner.Take('.');
    minor = TakeNumber(scanner, loose, isValid);
    isValid &= scanner.Take('.');
    patch = TakeNumber(scanner, loose, isValid);

    std::string_view tag;
    if (loose || scanner.rest.starts_with('-'))
        tag = scanner.TakeWhile(Scanner::IsTag);
    // Removes the dash that comes before the pre-release. With `loose`, a dash alone stays, since it is the pre-release
    // itself.
    const std::string_view raw = tag.starts_with('-') && (tag.size() > 1 || !loose) ? tag.substr(1) : tag;
    isValid &= tag.empty() || !raw.empty();
    if (scanner.Take('+')) {
        build = scanner.TakeWhile(Scanner::IsTag);
        isValid &= !build.empty();
    }
    scanner.SkipBlanks();
    if (!isValid || !scanner.rest.empty())
        throw ArgumentError("Invalid version string: " + std::string(text));
    if (raw.empty())
        return;
    preRelease = CleanPreRelease(raw);
    if (!loose && preRelease != raw)
        throw ArgumentError("Invalid pre-release version: " + std::string(raw));
}

std::string Version::Clean() const {
    return Format("{0}.{1}.{2}{3}{4}", major, minor, patch, preRelease.empty() ? "" : "-" + CleanPreRelease(preRelease),
                  build.empty() ? "" : "+" + build);
}

std::weak_ordering Version::operator<=>(const Version &other) const {
    if (const auto order =
            std::tie(major, minor, patch, build) <=> std::tie(other.major, other.minor, other.patch, other.build);
        order != 0)
        return order;
    return ComparePreReleases(preRelease, other.preRelease);
}

}
