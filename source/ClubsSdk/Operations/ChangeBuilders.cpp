/*
 * Holds the builder steps that do more than set one member: checks on arguments, starting values
 * and nested entries. Each step fills the builder's record and returns the builder for chaining,
 * and Build() then gives a copy of the record. Changes to data are collected in the order of the
 * calls, and attributes are kept by key. ClubOperation later turns both into patches.
 */
#include "ClubsSdk/Operations/ChangeBuilders.h"

#include "ClubsSdk/Operations/MissingArgument.h"

namespace Kelvane::ClubsSdk {

ClubAttributesArgsBuilder ClubAttributesArgsBuilder::Create(std::string clubName) {
    if (clubName.empty())
        throw MissingArgument("clubName", "Value cannot be null or empty.");
    ClubAttributesArgsBuilder builder;
    builder.record.Name = std::move(clubName);
    // Metadata(key, value) writes its entries into this dictionary through Slot().
    builder.record.Metadata = Dictionary();
    return builder.Visibility(ClubsSdk::Visibility::Public).Data(Dictionary());
}

ClubPropertiesBuilder &ClubPropertiesBuilder::Metadata(std::string_view key, Value value) {
    // The nested dictionary is added only once, because adding a key twice throws. Set() then
    // overwrites: "color" given as "red" and later as "blue" leaves one entry, "blue".
    if (!record.Properties.Has("metadata"))
        record.Properties.Add("metadata", Dictionary());
    record.Properties["metadata"].AsDictionary().Set(key, std::move(value));
    return *this;
}

ClubPropertiesBuilder &ClubPropertiesBuilder::Add(std::string_view key, std::string_view text) {
    record.Properties.Add(key, text);
    return *this;
}

ModificationsBuilder &ModificationsBuilder::ReplaceRoot(const Value &value) {
    // Null needs its own check, since IsValidObject() lets it pass.
    if (value.IsNull())
        throw InvalidOperationError("A serializable Type is required");
    IsValidObject(value);
    // This goes around Change(), which refuses the root path.
    record.ModificationOperations.emplace_back(OperationType::Remove, Modifications::BasePath, value);
    return *this;
}

ModificationsBuilder &ModificationsBuilder::Change(OperationType type, std::string_view path, const Value &value) {
    // An empty path must be stopped here: ModificationOperation would turn it into "/", which
    // means all data. A path such as "level" is fine and becomes "/level".
    if (path.empty() || path == Modifications::BasePath)
        throw InvalidOperationError("Invalid path");
    record.ModificationOperations.emplace_back(type, path, value);
    return *this;
}

GiftRequestAnalyticsDataBuilder GiftRequestAnalyticsDataBuilder::Create(GiftResourceClassType resourceClass,
                                                                        GiftResourceUsageType resourceUsageType) {
    GiftRequestAnalyticsDataBuilder builder;
    builder.record = {std::nullopt, NameOf(resourceClass), NameOf(resourceUsageType)};
    return builder;
}

GiftRequestAttributesBuilder
GiftRequestAttributesBuilder::Create(std::string requestType, int32_t requestAmount,
                                     std::optional<GiftRequestAnalyticsData> giftRequestAnalyticsData) {
    GiftRequestAttributesBuilder builder;
    builder.record = {std::move(requestType), requestAmount, Dictionary(), std::move(giftRequestAnalyticsData)};
    return builder;
}

}
