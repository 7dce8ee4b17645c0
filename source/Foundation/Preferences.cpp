/*
 * Keeps settings in memory as texts, 32-bit integers or floats, and stores them together in one
 * JSON file. The constructor reads the file, the setters and deleters only change the entries and
 * set hasChanged, and Flush writes everything back, at the latest in the destructor. The mutex
 * guards the entries and the mark in each of these calls after construction.
 */
#include "Foundation/Preferences.h"

#include "Foundation/Conversion.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"

namespace Foundation {

namespace {

// The folder set by SetCurrentFolder; empty for the default one.
std::filesystem::path &ChosenFolder() {
    static std::filesystem::path folder;
    return folder;
}

constinit ProcessWide<Preferences> current([] {
    return std::make_unique<Preferences>(ChosenFolder().empty() ? Preferences::DefaultFolder() : ChosenFolder());
});

}

Preferences::Preferences(std::filesystem::path folder) : file(std::move(folder) / "preferences.json") {
    try {
        for (const auto &[key, value] : Json::Parse(ReadFile(file)).AsDictionary()) {
            if (value.IsText())
                entries.emplace(key, std::string(value.AsText()));
            else if (value.IsInteger())
                entries.emplace(key, Convert<int32_t>(value));
            else
                entries.emplace(key, Convert<float>(value));
        }
    } catch (const Error &) {
        // A failure can come after some entries were read. They are dropped too, so the
        // preferences are either complete or empty.
        entries.clear();
    }
}

Preferences::~Preferences() {
    try {
        Flush();
    } catch (const Error &) {
        // A destructor can't report the failure, so the changes are lost.
    }
}

Preferences &Preferences::Current() { return current.Get(); }

// The folder is read when the current instance is made, so a later call doesn't move an existing
// one.
void Preferences::SetCurrentFolder(std::filesystem::path folder) { ChosenFolder() = std::move(folder); }

std::filesystem::path Preferences::DefaultFolder() { return UserFolder("XDG_CONFIG_HOME", ".config"); }

template <typename T>
T Preferences::Get(std::string_view key, T fallback) const {
    const std::lock_guard lock(mutex);
    const auto found = entries.find(key);
    // An entry of another kind isn't converted: it counts as missing and gives the fallback.
    const T *value = found == entries.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : std::move(fallback);
}

int32_t Preferences::GetInt(std::string_view key, int32_t fallback) const { return Get(key, fallback); }
float Preferences::GetFloat(std::string_view key, float fallback) const { return Get(key, fallback); }
std::string Preferences::GetText(std::string_view key, std::string_view fallback) const {
    return Get(key, std::string(fallback));
}

bool Preferences::Has(std::string_view key) const {
    const std::lock_guard lock(mutex);
    return entries.contains(key);
}

void Preferences::Set(std::string_view key, Entry value) {
    const std::lock_guard lock(mutex);
    entries.insert_or_assign(std::string(key), std::move(value));
    hasChanged = true;
}

void Preferences::Delete(std::string_view key) {
    const std::lock_guard lock(mutex);
    // Deleting a missing key causes no write, and |= keeps the mark of earlier changes.
    hasChanged |= entries.erase(std::string(key)) > 0;
}

void Preferences::DeleteAll() {
    const std::lock_guard lock(mutex);
    hasChanged |= !entries.empty();
    entries.clear();
}

void Preferences::Flush() {
    const std::lock_guard lock(mutex);
    if (!hasChanged)
        return;
    Dictionary tree;
    for (const auto &[key, entry] : entries)
        tree.Set(key, std::visit([](const auto &value) { return Value(value); }, entry));
    WriteFile(file, Json::Stringify(tree, true));
    // Comes after the writing: if that throws, the mark stays and the next Flush tries again.
    hasChanged = false;
}

}
