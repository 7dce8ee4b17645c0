#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Types.h"

#include <map>
#include <optional>

namespace Kelvane::LeaguesSdk {

enum class SubtypeEnum : int32_t {
    UnknownServerException,
    BadRequestException,
    ConfigNotComputedYetException,
    HmacHeaderMissingException,
    HmacInvalidException,
    JwtHeaderMissingException,
    RecurrenceRulesDefinitionException,
    RecurrenceRulesResolverException,
    SeasonEndedException,
    SeasonNotStartedException,
    UserIdMismatchException,
    NotFoundException,
    Other = 100
};

// The body with which the leagues service refuses a request.
struct LeaguesExceptionDetails {
    std::optional<std::string> Id;
    // The name of the error's class in the service.
    std::optional<std::string> Title;
    std::optional<std::string> Detail;
    int32_t StatusCode = 0;

    std::string ToString() const;
    static void Describe(TypeDescription<LeaguesExceptionDetails> type);
};

// The leagues service has refused a request.
class LeaguesException final : public Error {
public:
    // If the text isn't the JSON of a refusal, it becomes the message, and all other members are empty.
    static LeaguesException CreateFromJson(std::string_view rawData);
    // The subtypes by title. An unknown title is Other.
    static const std::map<std::string_view, SubtypeEnum> &Subtypes();

    const std::optional<std::string> &Id() const { return details.Id; }
    const std::optional<std::string> &Title() const { return details.Title; }
    const std::optional<std::string> &Detail() const { return details.Detail; }
    int32_t StatusCode() const { return details.StatusCode; }
    SubtypeEnum Subtype() const { return subtype; }

    std::string ToString() const;

private:
    LeaguesException(std::string message, LeaguesExceptionDetails details, SubtypeEnum subtype)
        : Error(std::move(message)), details(std::move(details)), subtype(subtype) {}

    LeaguesExceptionDetails details;
    SubtypeEnum subtype;
};

}
