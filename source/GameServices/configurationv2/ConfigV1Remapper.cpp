#include "GameServices/configurationv2/ConfigV1Remapper.h"

#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"

namespace gs::configurationv2 {

// Settings and their paths in the configuration. All others are in "__gs", with two underscores.
static constexpr std::pair<std::string_view, std::string_view> remappedSections[]{
    {"analytics", "_gs.analytics"}, {"logging", "logging"}, {"logging_filter", "logging_filter"}};

static std::string RemapKey(std::string_view key) {
    for (const auto &[section, path] : remappedSections)
        if (key == section)
            return std::string(path);
    return "__gs." + std::string(key);
}

Value ConfigV1Remapper::operator[](std::string_view key) const { return data::Data::Get<Value>(Tree(), RemapKey(key)); }

std::optional<Value> ConfigV1Remapper::TryGetValue(std::string_view key) const {
    if (!ContainsKey(key))
        return std::nullopt;
    return data::Data::Opt<Value>(Tree(), RemapKey(key), nullptr);
}

bool ConfigV1Remapper::ContainsKey(std::string_view key) const { return data::Data::Has(Tree(), RemapKey(key)); }

std::vector<ConfigV1Remapper::Entry> ConfigV1Remapper::Entries() const {
    std::vector<Entry> entries;
    if (const Dictionary own = DictionaryAt(Tree(), "__gs"))
        for (const auto &[key, value] : own)
            entries.emplace_back(key, value);
    for (const auto &[section, path] : remappedSections)
        if (const std::optional<Value> value = TryGetValue(section))
            entries.emplace_back(section, *value);
    return entries;
}

std::vector<std::string> ConfigV1Remapper::Keys() const {
    std::vector<std::string> keys;
    std::ranges::transform(Entries(), std::back_inserter(keys), &Entry::first);
    return keys;
}

std::vector<Value> ConfigV1Remapper::Values() const {
    std::vector<Value> values;
    std::ranges::transform(Entries(), std::back_inserter(values), &Entry::second);
    return values;
}

void ConfigV1Remapper::CopyTo(std::span<Entry> array, size_t index) const {
    std::vector<Entry> entries = Entries();
    if (index > array.size() || entries.size() > array.size() - index)
        throw OutOfRangeError("The entries do not fit into the array");
    std::ranges::move(entries, array.subspan(index).begin());
}

Dictionary ConfigV1Remapper::ToDictionary() const {
    const Dictionary settings;
    for (const auto &[key, value] : Entries())
        settings.Set(key, value);
    for (const auto &[section, path] : remappedSections)
        if (!ContainsKey(section))
            settings.Remove(section);
    return settings;
}

Dictionary ConfigV1Remapper::Tree() const {
    const Dictionary tree = configV1.Data();
    if (!tree)
        throw MissingReferenceError("Configuration.data is null");
    return tree;
}

}
