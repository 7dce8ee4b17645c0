/*
 * Turns fingerprints into cache names and back, and decides which texts may serve as tokens or
 * override names.
 */
#include "GameServices/configurationv2/CacheNames.h"

#include "Foundation/Errors.h"
#include "GameServices/util/NumericUtils.h"

#include <algorithm>

namespace gs::configurationv2 {

// Compares with ASCII ranges, so the locale has no influence. Empty text is refused.
static bool IsMadeOf(std::string_view text, std::string_view marks) {
    return !text.empty() && std::ranges::all_of(text, [&](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
               (letter >= 'a' && letter <= 'z') || marks.find(letter) != marks.npos;
    });
}

std::string FingerprintName(int64_t fingerprint) { return util::NumericUtils::ToBase64URLSafe(fingerprint); }

std::optional<int64_t> FingerprintOfName(std::string_view name) {
    try {
        const int64_t fingerprint = util::NumericUtils::ToLongFromBase64URLSafe(name);
        // Accepts only the spelling that FingerprintName yields, so that no second name leads to
        // the same fingerprint.
        return FingerprintName(fingerprint) == name ? std::optional(fingerprint) : std::nullopt;
    } catch (const Error &) {
        return std::nullopt;
    }
}

bool IsToken(std::string_view text) { return IsMadeOf(text, "-_="); }

bool IsOverrideName(std::string_view root) {
    // Slashes aren't among the marks, and names such as ".." fail by their leading dot.
    return IsMadeOf(root, "-_. ") && !root.starts_with('.') && root != RESYNC_NAME;
}

}
