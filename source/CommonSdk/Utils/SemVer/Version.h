#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

namespace Kelvane::CommonSdk::SemVer {

// A version such as "1.2.3-beta.2+build.5". Versions are ordered by their numbers, then by build (none comes first),
// and then by pre-release (none comes last).
class Version {
public:
    // With loose, the text may begin with any "v", "=" and blanks, have zeros before its numbers, and lack the "-"
    // before the pre-release. A text that is no version is an ArgumentError, a number that is too great an
    // OverflowError.
    explicit Version(std::string_view text, bool loose = false);
    Version(int32_t major, int32_t minor, int32_t patch, std::string preRelease = {}, std::string build = {})
        : major(major), minor(minor), patch(patch), preRelease(std::move(preRelease)), build(std::move(build)) {}

    int32_t Major() const { return major; }
    int32_t Minor() const { return minor; }
    int32_t Patch() const { return patch; }
    // Empty if the version has no pre-release or no build.
    const std::string &PreRelease() const { return preRelease; }
    const std::string &Build() const { return build; }

    // The text that was read, or the clean form if there is none.
    std::string ToString() const { return text.empty() ? Clean() : text; }
    std::string Clean() const;
    // The version without pre-release and build.
    Version BaseVersion() const { return {major, minor, patch}; }
    bool IsCompatibleWith(const Version &other) const { return major == other.major; }

    std::weak_ordering operator<=>(const Version &other) const;
    bool operator==(const Version &other) const { return *this <=> other == 0; }

private:
    std::string text;
    int32_t major = 0;
    int32_t minor = 0;
    int32_t patch = 0;
    std::string preRelease;
    std::string build;
};

}
