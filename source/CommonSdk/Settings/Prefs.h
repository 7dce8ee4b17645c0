#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"

#include <memory>

namespace Kelvane::CommonSdk {

namespace Detail {
// The text of content/kv-settings/<key>.json, or none.
std::optional<std::string> FindPrefs(std::string_view key);
void ReportBrokenPrefs(std::string_view key);
}

// Preferences are what the makers of a game decide for a client library: a described record with a static PrefsKey. Its
// members start with their defaults, and the file content/kv-settings/<key>.json overlays them. A broken file is
// reported, and the defaults hold.
template <typename Record>
std::unique_ptr<Record> LoadPrefs() {
    auto record = std::make_unique<Record>();
    const std::optional<std::string> text = Detail::FindPrefs(Record::PrefsKey);
    if (!text)
        return record;
    try {
        Populate(*text, *record);
    } catch (const Error &) {
        Detail::ReportBrokenPrefs(Record::PrefsKey);
        record = std::make_unique<Record>();
    }
    return record;
}

}
