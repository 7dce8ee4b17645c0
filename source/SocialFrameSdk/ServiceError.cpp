#include "SocialFrameSdk/ServiceError.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Kelvane::SocialFrameSdk {

static std::optional<ExceptionDetails> TryReadDetails(std::string_view rawData) {
    try {
        return CommonSdk::FromJson<std::optional<ExceptionDetails>>(rawData);
    } catch (const Error &) {
        return std::nullopt;
    }
}

static std::string DetailsText(const ExceptionDetails &details, std::string_view subtype) {
    return Format("ExceptionId: {0}, Title: {1}, Detail: {2}, StatusCode: {3}, Subtype: {4}", details.Id.value_or(""),
                  details.Title.value_or(""), details.Detail.value_or(""), details.StatusCode, subtype);
}

std::string ExceptionDetails::ToString() const { return DetailsText(*this, std::to_string(Subtype)); }

void ExceptionDetails::Describe(TypeDescription<ExceptionDetails> type) {
    type.Field<&ExceptionDetails::Id>("id")
        .Field<&ExceptionDetails::Title>("title")
        .Field<&ExceptionDetails::Detail>("detail")
        .Field<&ExceptionDetails::StatusCode>("statusCode")
        .Field<&ExceptionDetails::Subtype>("subtype")
        .Field<&ExceptionDetails::ServerErrorCode>("serverErrorCode");
}

ServiceError::ServiceError(std::string_view rawData) : ServiceError(rawData, TryReadDetails(rawData)) {}

ServiceError::ServiceError(std::string_view rawData, std::optional<ExceptionDetails> read)
    : Error(std::string(read ? "The service has refused the request" : rawData)),
      details(read.value_or(ExceptionDetails())) {}

std::string ServiceError::ToString() const {
    return ToString(Subtype() == SubtypeEnum::Other ? "Other" : "UnknownServerError");
}

std::string ServiceError::ToString(std::string_view subtypeName) const {
    return Format("{0}, ServerErrorCode: {1}", DetailsText(details, subtypeName), details.ServerErrorCode);
}

}
