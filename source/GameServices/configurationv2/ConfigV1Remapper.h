#pragma once

#include "GameServices/configuration/Configuration.h"

namespace gs::configurationv2 {

// The client's own settings as the single-tree configuration has them: the entries of its "__gs", and three sections
// that it keeps elsewhere. It holds no copy, and cannot be written to.
class ConfigV1Remapper {
public:
    using Entry = std::pair<std::string, Value>;

    explicit ConfigV1Remapper(const configuration::Configuration &configV1) : configV1(configV1) {}

    // A dot in a key goes on into the entry. A missing one is a DataError for the first, and none for the second.
    Value operator[](std::string_view key) const;
    std::optional<Value> TryGetValue(std::string_view key) const;
    bool ContainsKey(std::string_view key) const;
    // Only the key counts.
    bool Contains(const Entry &entry) const { return ContainsKey(entry.first); }

    // Those of "__gs" in their order, then the sections.
    std::vector<Entry> Entries() const;
    std::vector<std::string> Keys() const;
    std::vector<Value> Values() const;
    size_t Count() const { return Keys().size(); }
    void CopyTo(std::span<Entry> array, size_t index) const;
    // A new dictionary that answers every key as this does now. It shares the values.
    Dictionary ToDictionary() const;

    bool IsReadOnly() const { return true; }
    void Set(std::string_view, const Value &) { Refuse(); }
    void Add(std::string_view, const Value &) { Refuse(); }
    bool Remove(std::string_view) { Refuse(); }
    // Empties the whole tree that the configuration hands out.
    void Clear() { Tree().Clear(); }

private:
    [[noreturn]] static void Refuse() { throw InvalidOperationError("Read-only"); }
    Dictionary Tree() const;

    const configuration::Configuration &configV1;
};

}
