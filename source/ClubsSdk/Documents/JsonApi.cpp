/*
 * Binds the links of a document and the body of a request without data to their JSON keys; the
 * templates in the header describe themselves, since their content type varies.
 */
#include "ClubsSdk/Documents/JsonApi.h"

namespace Kelvane::ClubsSdk {

void SelfLink::Describe(TypeDescription<SelfLink> type) { type.Field<&SelfLink::Self>("self"); }

void PaginationLinks::Describe(TypeDescription<PaginationLinks> type) {
    type.Field<&PaginationLinks::Self>("self")
        .Field<&PaginationLinks::Next>("next")
        .Field<&PaginationLinks::Prev>("prev")
        .Field<&PaginationLinks::First>("first")
        .Field<&PaginationLinks::Last>("last");
}

void BaseRequest::Describe(TypeDescription<BaseRequest> type) { type.Field<&BaseRequest::Data>("data"); }

}
