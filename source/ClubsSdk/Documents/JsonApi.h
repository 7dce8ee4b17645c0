#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Describe.h"

// What all documents of the service are built from.
namespace Kelvane::ClubsSdk {

struct SelfLink {
    std::string Self;

    static void Describe(TypeDescription<SelfLink> type);
};

// The URLs of pages; empty if there is no such page.
struct PaginationLinks {
    std::string Self;
    std::string Next;
    std::string Prev;
    std::string First;
    std::string Last;

    static void Describe(TypeDescription<PaginationLinks> type);
};

// The body of a request that sends no data.
struct BaseRequest {
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<BaseRequest> type);
};

// A resource in a request.
template <typename Content>
struct IJsonApiData {
    std::optional<std::string> Type;
    std::optional<std::string> Id;
    Content Attributes;

    static void Describe(TypeDescription<IJsonApiData> type) {
        type.template Field<&IJsonApiData::Type>("type", CommonSdk::OmitNull())
            .template Field<&IJsonApiData::Id>("id", CommonSdk::OmitNull())
            .template Field<&IJsonApiData::Attributes>("attributes", CommonSdk::OmitNull());
    }
};

// A document whose only member is "data".
template <typename Content>
struct IJsonApi {
    Content Data;

    static void Describe(TypeDescription<IJsonApi> type) { type.template Field<&IJsonApi::Data>("data"); }
};

// The usual form of an answer.
template <typename Content, typename LinkSet = SelfLink>
struct LinkedDocument {
    LinkSet Links;
    Content Data;

    static void Describe(TypeDescription<LinkedDocument> type) {
        type.template Field<&LinkedDocument::Links>("links").template Field<&LinkedDocument::Data>("data");
    }
};

}
