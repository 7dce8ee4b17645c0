#pragma once

#include "ClubsSdk/Documents/Gifts.h"
#include "ClubsSdk/Operations/ClubOperation.h"
#include "ClubsSdk/Operations/RecordBuilder.h"

// The builders of new clubs, changes and gift requests.
namespace Kelvane::ClubsSdk {

// Builds the attributes of a new club. By default, it is visible and open to all.
class ClubAttributesArgsBuilder : public RecordBuilder<ClubAttributesArgsBuilder, ClubAttributes> {
public:
    // Throws an ArgumentMissingError for an empty name.
    static ClubAttributesArgsBuilder Create(std::string clubName);

    auto &Motto(std::string motto) { return With(record.Motto, std::move(motto)); }
    auto &Image(std::string image) { return With(record.Image, std::move(image)); }
    auto &Description(std::string description) { return With(record.Description, std::move(description)); }
    auto &Language(std::string language) { return With(record.Language, std::move(language)); }
    auto &Country(std::string country) { return With(record.Country, std::move(country)); }
    auto &Visibility(ClubsSdk::Visibility visibility) { return With(record.Visibility, visibility); }
    auto &JoinPermission(JoinPermissionType joinPermission) { return With(record.JoinPermission, joinPermission); }
    auto &Region(ClubsSdk::Region region) { return With(record.Region, region); }
    auto &Data(Value data) { return With(record.Data, std::move(data)); }
    auto &Metadata(std::string_view key, Value value) { return With(record.Metadata.Slot(key), std::move(value)); }
};

// Setting an attribute twice throws a DuplicateKeyError; for metadata, the later value counts.
class ClubPropertiesBuilder : public RecordBuilder<ClubPropertiesBuilder, ClubProperties> {
public:
    ClubPropertiesBuilder &Name(std::string_view name) { return Add("name", name); }
    ClubPropertiesBuilder &Image(std::string_view image) { return Add("image", image); }
    ClubPropertiesBuilder &Motto(std::string_view motto) { return Add("motto", motto); }
    ClubPropertiesBuilder &Description(std::string_view description) { return Add("description", description); }
    ClubPropertiesBuilder &Visibility(ClubsSdk::Visibility visibility) { return Add("visibility", NameOf(visibility)); }
    ClubPropertiesBuilder &JoinPermission(JoinPermissionType type) { return Add("joinPermission", NameOf(type)); }
    ClubPropertiesBuilder &Language(std::string_view language) { return Add("language", language); }
    ClubPropertiesBuilder &Country(std::string_view country) { return Add("country", country); }
    ClubPropertiesBuilder &Region(ClubsSdk::Region region) { return Add("region", NameOf(region)); }
    ClubPropertiesBuilder &Metadata(std::string_view key, Value value);

private:
    ClubPropertiesBuilder &Add(std::string_view key, std::string_view text);
};

// Builds changes to the data of a club or a member. An empty path or "/" throws an InvalidOperationError.
class ModificationsBuilder : public RecordBuilder<ModificationsBuilder, Modifications> {
public:
    ModificationsBuilder &Add(std::string_view path, const Value &value) {
        return Change(OperationType::Add, path, value);
    }
    ModificationsBuilder &Replace(std::string_view path, const Value &value) {
        return Change(OperationType::Replace, path, value);
    }
    ModificationsBuilder &Remove(std::string_view path) { return Change(OperationType::Remove, path, {}); }
    // Replaces all data by a list or dictionary. The service expects this as a "Remove" operation with a value.
    ModificationsBuilder &ReplaceRoot(const Value &value);

private:
    ModificationsBuilder &Change(OperationType type, std::string_view path, const Value &value);
};

class GiftRequestAnalyticsDataBuilder
    : public RecordBuilder<GiftRequestAnalyticsDataBuilder, GiftRequestAnalyticsData> {
public:
    static GiftRequestAnalyticsDataBuilder Create(GiftResourceClassType resourceClass,
                                                  GiftResourceUsageType resourceUsageType);
    auto &ItemUuid(std::string itemUuid) { return With(record.ItemUuid, std::move(itemUuid)); }
};

class GiftRequestAttributesBuilder : public RecordBuilder<GiftRequestAttributesBuilder, GiftRequestAttributes> {
public:
    static GiftRequestAttributesBuilder Create(std::string requestType, int32_t requestAmount,
                                               std::optional<GiftRequestAnalyticsData> giftRequestAnalyticsData);
    auto &RequestData(Value requestData) { return With(record.RequestData, std::move(requestData)); }
};

}
