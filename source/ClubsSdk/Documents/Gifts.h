/*
 * Holds the shapes of a gift request on its way to the service and back. GiftRequestAttributes is
 * wrapped by ClubGiftRequestPostApi and then by IJsonApi to form the body of a creation, which is
 * answered by a CreateClubRequestResponse. Requests that are fetched arrive as ClubGiftRequest,
 * one or a page of them, and carry who made them, their state and the single gifts.
 */
#pragma once

#include "ClubsSdk/Documents/JsonApi.h"

// Requests for gifts: a member asks the club for something, others give, and the asker redeems it.
namespace Kelvane::ClubsSdk {

enum class GiftResourceClassType : int32_t { HardCurrency, SoftCurrency, Consumable, Durable };
enum class GiftResourceUsageType : int32_t { Immediate, Deferrable };

struct GiftResponse {
    std::string GiftedBy;
    // One giver's amount has 64 bits, while the request's own GiftedAmount has 32, so adding these
    // up into the latter needs a narrowing.
    int64_t GiftedAmount = 0;
    int64_t GiftedAt = 0;

    static void Describe(TypeDescription<GiftResponse> type);
};

struct ClubGiftRequestMeta {
    std::string CreatedBy;
    int64_t CreatedAt = 0;
    std::string UpdatedBy;
    int64_t UpdatedAt = 0;
    int64_t ETag = 0;

    static void Describe(TypeDescription<ClubGiftRequestMeta> type);
};

struct ClubGiftRequestAttributes {
    std::string RequestType;
    int32_t RequestAmount = 0;
    Dictionary RequestData = nullptr;
    // The GiftRequestAnalyticsData with which the request was made.
    Dictionary Metadata = nullptr;
    // "active", "completed" or "redeemed".
    std::string State;
    // Read from its own key; nothing here derives it from GiftResponses.
    int32_t GiftedAmount = 0;
    std::vector<GiftResponse> GiftResponses;

    static void Describe(TypeDescription<ClubGiftRequestAttributes> type);
};

struct ClubGiftRequest {
    std::string Type;
    std::string Id;
    ClubGiftRequestMeta Meta;
    ClubGiftRequestAttributes Attributes;

    static void Describe(TypeDescription<ClubGiftRequest> type);
};

using FetchClubGiftRequestsResponse = LinkedDocument<std::vector<ClubGiftRequest>, PaginationLinks>;
using GetSingleClubGiftRequestResponse = LinkedDocument<ClubGiftRequest>;

struct GiftRequestAnalyticsData {
    // Left as nullopt when the request concerns no particular item.
    std::optional<std::string> ItemUuid;
    std::string ResourceClass;
    std::string ResourceUsageType;

    static void Describe(TypeDescription<GiftRequestAnalyticsData> type);
};

// What the client sends to request a gift.
struct GiftRequestAttributes {
    std::string RequestType;
    int32_t RequestAmount = 0;
    // A Value, so it can hold more than a dictionary, whereas the forms that come back hold a
    // Dictionary.
    Value RequestData;
    std::optional<GiftRequestAnalyticsData> Metadata;

    static void Describe(TypeDescription<GiftRequestAttributes> type);
};

// Fixes the resource type at "request" and gives no id. IJsonApiData describes the id with
// OmitNull, so it is left out of the body.
struct ClubGiftRequestPostApi : IJsonApiData<GiftRequestAttributes> {
    explicit ClubGiftRequestPostApi(GiftRequestAttributes attributes)
        : IJsonApiData{"request", std::nullopt, std::move(attributes)} {}
    // Hands everything to the base, so this type adds no keys of its own.
    static void Describe(TypeDescription<ClubGiftRequestPostApi> type) { type.Base<IJsonApiData>(); }
};

using ClubGiftRequestPost = ClubGiftRequestPostApi;
using CreateGiftRequestBody = IJsonApi<ClubGiftRequestPostApi>;

struct CreatedRequestAttributes {
    std::string RequestType;
    // Wider than the 32-bit amount in GiftRequestAttributes, so copying it back there narrows it.
    int64_t RequestAmount = 0;
    Dictionary RequestData = nullptr;

    static void Describe(TypeDescription<CreatedRequestAttributes> type);
};

using CreatedRequestData = IJsonApiData<CreatedRequestAttributes>;
using CreateClubRequestResponse = IJsonApi<CreatedRequestData>;
using SingleClubData = IJsonApiData<ClubGiftRequestAttributes>;

}
