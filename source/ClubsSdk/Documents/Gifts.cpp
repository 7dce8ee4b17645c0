/*
 * Names the gift enumerators and binds the gift structs to their JSON keys. A request appears in
 * three forms that share the keys requestType, requestAmount and requestData: what the client
 * sends, the answer to its creation, and the full request with its state and the gifts made so
 * far. A change to one of the shared keys therefore has to be made in all three Describe
 * functions.
 */
#include "ClubsSdk/Documents/Gifts.h"

namespace Kelvane::ClubsSdk {

// Pairs each enumerator with its text, here spelled like the enumerator itself.
// GiftRequestAnalyticsData holds its class and usage as text, not as these enums.
DESCRIBED_ENUM(GiftResourceClassType, "Kelvane.ClubsSdk.GiftResourceClassType",
               {"HardCurrency", GiftResourceClassType::HardCurrency},
               {"SoftCurrency", GiftResourceClassType::SoftCurrency}, {"Consumable", GiftResourceClassType::Consumable},
               {"Durable", GiftResourceClassType::Durable})
DESCRIBED_ENUM(GiftResourceUsageType, "Kelvane.ClubsSdk.GiftResourceUsageType",
               {"Immediate", GiftResourceUsageType::Immediate}, {"Deferrable", GiftResourceUsageType::Deferrable})

void GiftResponse::Describe(TypeDescription<GiftResponse> type) {
    type.Field<&GiftResponse::GiftedBy>("giftedBy")
        .Field<&GiftResponse::GiftedAmount>("giftedAmount")
        .Field<&GiftResponse::GiftedAt>("giftedAt");
}

void ClubGiftRequestMeta::Describe(TypeDescription<ClubGiftRequestMeta> type) {
    // The member ETag is bound to "Etag", the same spelling as in ClubMeta, but here it is a
    // number and there an optional text.
    type.Field<&ClubGiftRequestMeta::CreatedBy>("createdBy")
        .Field<&ClubGiftRequestMeta::CreatedAt>("createdAt")
        .Field<&ClubGiftRequestMeta::UpdatedBy>("updatedBy")
        .Field<&ClubGiftRequestMeta::UpdatedAt>("updatedAt")
        .Field<&ClubGiftRequestMeta::ETag>("Etag");
}

void ClubGiftRequestAttributes::Describe(TypeDescription<ClubGiftRequestAttributes> type) {
    // The first four keys are those that the client sends in GiftRequestAttributes; state,
    // giftedAmount and giftResponses are found in this form alone.
    type.Field<&ClubGiftRequestAttributes::RequestType>("requestType")
        .Field<&ClubGiftRequestAttributes::RequestAmount>("requestAmount")
        .Field<&ClubGiftRequestAttributes::RequestData>("requestData")
        .Field<&ClubGiftRequestAttributes::Metadata>("metadata")
        .Field<&ClubGiftRequestAttributes::State>("state")
        .Field<&ClubGiftRequestAttributes::GiftedAmount>("giftedAmount")
        .Field<&ClubGiftRequestAttributes::GiftResponses>("giftResponses");
}

void ClubGiftRequest::Describe(TypeDescription<ClubGiftRequest> type) {
    type.Field<&ClubGiftRequest::Type>("type")
        .Field<&ClubGiftRequest::Id>("id")
        .Field<&ClubGiftRequest::Meta>("meta")
        .Field<&ClubGiftRequest::Attributes>("attributes");
}

void GiftRequestAnalyticsData::Describe(TypeDescription<GiftRequestAnalyticsData> type) {
    // ItemUuid is optional, yet bound without CommonSdk::OmitNull, unlike the optional members of
    // the club resources.
    type.Field<&GiftRequestAnalyticsData::ItemUuid>("itemUuid")
        .Field<&GiftRequestAnalyticsData::ResourceClass>("resourceClass")
        .Field<&GiftRequestAnalyticsData::ResourceUsageType>("resourceUsageType");
}

void GiftRequestAttributes::Describe(TypeDescription<GiftRequestAttributes> type) {
    // Metadata is described by GiftRequestAnalyticsData here, while ClubGiftRequestAttributes
    // takes the same key as a plain Dictionary.
    type.Field<&GiftRequestAttributes::RequestType>("requestType")
        .Field<&GiftRequestAttributes::RequestAmount>("requestAmount")
        .Field<&GiftRequestAttributes::RequestData>("requestData")
        .Field<&GiftRequestAttributes::Metadata>("metadata");
}

void CreatedRequestAttributes::Describe(TypeDescription<CreatedRequestAttributes> type) {
    // The answer to a creation binds no metadata, so the analytics data has to be taken from what
    // was sent or from the full request.
    type.Field<&CreatedRequestAttributes::RequestType>("requestType")
        .Field<&CreatedRequestAttributes::RequestAmount>("requestAmount")
        .Field<&CreatedRequestAttributes::RequestData>("requestData");
}

}
