#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Types.h"

#include <optional>

namespace Kelvane::SocialFrameSdk {

enum class SubtypeEnum : int32_t { UnknownServerError, Other };

// The body with which a social service refuses a request.
struct ExceptionDetails {
    std::optional<std::string> Id;
    std::optional<std::string> Title;
    std::optional<std::string> Detail;
    int32_t StatusCode = 0;
    int32_t Subtype = 0;
    int32_t ServerErrorCode = 0;

    std::string ToString() const;
    static void Describe(TypeDescription<ExceptionDetails> type);
};

// The service has refused a request. If the body is malformed, its text is the message, and all else is empty.
class ServiceError : public Error {
public:
    explicit ServiceError(std::string_view rawData);

    const std::optional<std::string> &Id() const { return details.Id; }
    const std::optional<std::string> &Title() const { return details.Title; }
    const std::optional<std::string> &Detail() const { return details.Detail; }
    int32_t StatusCode() const { return details.StatusCode; }
    int32_t ServerErrorCode() const { return details.ServerErrorCode; }
    SubtypeEnum Subtype() const { return details.Subtype == 0 ? SubtypeEnum::UnknownServerError : SubtypeEnum::Other; }

    std::string ToString() const;

protected:
    // For derived classes whose service has more subtypes than SubtypeEnum.
    int32_t SubtypeNumber() const { return details.Subtype; }
    std::string ToString(std::string_view subtypeName) const;

private:
    ServiceError(std::string_view rawData, std::optional<ExceptionDetails> read);

    ExceptionDetails details;
};

// Each library has a class of its own: using GenericException = GenericExceptionOf<KelvaneBuildInfo>;
template <typename Library>
class GenericExceptionOf final : public ServiceError {
public:
    using ServiceError::ServiceError;
    static GenericExceptionOf CreateFromJson(std::string_view rawData) { return GenericExceptionOf(rawData); }
};

}
