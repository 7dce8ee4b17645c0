#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/ProcessState.h"

#include <memory>

namespace Kelvane::CommonSdk {

namespace Detail {
// The text of content/kv-settings/<key>.json, or none.
std::optional<std::string> FindPrefs(std::string_view key);
void ReportBrokenPrefs(std::string_view key);
}

// What the makers of a game decide for a client library, as a described record:
//
//     class AuthPrefs : public AbstractPrefs<AuthPrefs> {
//     public:
//         static constexpr std::string_view PrefsKey = "auth";
//         static void Describe(TypeDescription<AuthPrefs> type);
//         int32_t maxAttempts = 5;
//     };
//
// The members start with their defaults, and the file content/kv-settings/auth.json overlays them. A broken file is
// reported, and the defaults hold. The game itself never writes these files.
template <typename Record>
class AbstractPrefs {
public:
    // The one record that everybody reads, loaded at its first use.
    static const Record &Instance() { return instance.Get(); }
    static std::unique_ptr<Record> Load();

private:
    static inline constinit ProcessWide<Record> instance{&Load};
};

template <typename Record>
std::unique_ptr<Record> AbstractPrefs<Record>::Load() {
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
