#pragma once

#include "GameServices/configuration/Configuration.h"

namespace gs::configurationv2 {

// The client's own settings, read from the single-tree configuration: the entries of its "__gs", and the sections
// "analytics", "logging" and "logging_filter", which stand elsewhere in the tree. Holds no copy, and can't be written
// to.
class ConfigV1Remapper {
public:
    using Entry = std::pair<std::string, Value>;

    explicit ConfigV1Remapper(const configuration::Configuration &configV1) : configV1(configV1) {}

    // A key can have dots, as a path into the entry. For a missing key, operator[] throws a DataError, and TryGetValue
    // returns nullopt.
    Value operator[](std::string_view key) const;
    std::optional<Value> TryGetValue(std::string_view key) const;
    bool ContainsKey(std::string_view key) const;
    // Compares only the key, not the value.
    bool Contains(const Entry &entry) const { return ContainsKey(entry.first); }

    // The entries of "__gs" in their order, then "analytics", "logging" and "logging_filter".
    std::vector<Entry> Entries() const;
    std::vector<std::string> Keys() const;
    std::vector<Value> Values() const;
    size_t Count() const { return Keys().size(); }
    void CopyTo(std::span<Entry> array, size_t index) const;
    // Returns a new dictionary with the same entries. It shares the values.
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
