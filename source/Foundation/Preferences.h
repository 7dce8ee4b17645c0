#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <variant>

namespace Foundation {

// Small values that this machine remembers from run to run, apart from the player's data: the chosen language, what
// went wrong last time, how a tool was left. Every call may come from any thread.
class Preferences {
public:
    // Reads the file in the folder. A missing or broken file counts as empty.
    explicit Preferences(std::filesystem::path folder = DefaultFolder());
    // Saves what has changed.
    ~Preferences();

    // The preferences of this program.
    static Preferences &Current();
    // Call it before the first use of Current. After that, it only takes effect at the next ResetProcessState().
    static void SetCurrentFolder(std::filesystem::path folder);
    // The folder in which this user's programs keep their settings.
    static std::filesystem::path DefaultFolder();
    std::filesystem::path Folder() const { return file.parent_path(); }

    // The fallback is also returned for a value of another kind.
    int32_t GetInt(std::string_view key, int32_t fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetText(std::string_view key, std::string_view fallback = {}) const;
    bool Has(std::string_view key) const;

    void SetInt(std::string_view key, int32_t value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
    void Delete(std::string_view key);
    void DeleteAll();

    // Writes the changes to the file now. Throws a FileError.
    void Flush();

private:
    using Entry = std::variant<int32_t, float, std::string>;

    void Set(std::string_view key, Entry value);
    template <typename T>
    T Get(std::string_view key, T fallback) const;

    mutable std::mutex mutex;
    std::filesystem::path file;
    std::map<std::string, Entry, std::less<>> entries;
    bool hasChanged = false;
};

}

using namespace Foundation;
