/*
 * Turns the body of a refused request into an exception whose subtype callers can branch on.
 * CreateFromJson fills the details through the fields named in Describe, then looks up the title
 * in Subtypes. The enum description below works the other way: it gives each value one name, which
 * ToString prints.
 */
#include "LeaguesSdk/LeaguesException.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Format.h"

namespace Kelvane::LeaguesSdk {

// A new subtype needs an entry here for its name, and one in Subtypes if a title is to lead to it.
DESCRIBED_ENUM(SubtypeEnum, "Kelvane.LeaguesSdk.SubtypeEnum",
               {"UnknownServerException", SubtypeEnum::UnknownServerException},
               {"BadRequestException", SubtypeEnum::BadRequestException},
               {"ConfigNotComputedYetException", SubtypeEnum::ConfigNotComputedYetException},
               {"HmacHeaderMissingException", SubtypeEnum::HmacHeaderMissingException},
               {"HmacInvalidException", SubtypeEnum::HmacInvalidException},
               {"JwtHeaderMissingException", SubtypeEnum::JwtHeaderMissingException},
               {"RecurrenceRulesDefinitionException", SubtypeEnum::RecurrenceRulesDefinitionException},
               {"RecurrenceRulesResolverException", SubtypeEnum::RecurrenceRulesResolverException},
               {"SeasonEndedException", SubtypeEnum::SeasonEndedException},
               {"SeasonNotStartedException", SubtypeEnum::SeasonNotStartedException},
               {"UserIdMismatchException", SubtypeEnum::UserIdMismatchException},
               {"NotFoundException", SubtypeEnum::NotFoundException}, {"Other", SubtypeEnum::Other})

std::string LeaguesExceptionDetails::ToString() const {
    // Missing texts print as nothing, as in "ExceptionId: , Title: SeasonEndedException, Detail: ,
    // StatusCode: 409".
    return Format("ExceptionId: {0}, Title: {1}, Detail: {2}, StatusCode: {3}", Id.value_or(""), Title.value_or(""),
                  Detail.value_or(""), StatusCode);
}

void LeaguesExceptionDetails::Describe(TypeDescription<LeaguesExceptionDetails> type) {
    // The status code is the number inside the body, not the HTTP status of the answer. It is 0
    // when the body can't be read.
    type.Field<&LeaguesExceptionDetails::Id>("id")
        .Field<&LeaguesExceptionDetails::Title>("title")
        .Field<&LeaguesExceptionDetails::Detail>("detail")
        .Field<&LeaguesExceptionDetails::StatusCode>("status");
}

const std::map<std::string_view, SubtypeEnum> &LeaguesException::Subtypes() {
    using enum SubtypeEnum;
    // Several titles can share a subtype: "ValidationException" and two of the Jwt titles become
    // BadRequestException, while Title() still returns the exact text. The keys are views of
    // literals, so they stay valid.
    static const std::map<std::string_view, SubtypeEnum> subtypes{
        {"UnknownServerException", UnknownServerException},
        {"BadRequestException", BadRequestException},
        {"JwtPayloadFormatException", BadRequestException},
        {"JwtClaimMissingException", BadRequestException},
        {"ValidationException", BadRequestException},
        {"ConfigNotComputedYetException", ConfigNotComputedYetException},
        {"HmacHeaderMissingException", HmacHeaderMissingException},
        {"HmacInvalidException", HmacInvalidException},
        {"JwtHeaderMissingException", JwtHeaderMissingException},
        {"RecurrenceRulesDefinitionException", RecurrenceRulesDefinitionException},
        {"RecurrenceRulesResolverException", RecurrenceRulesResolverException},
        {"SeasonEndedException", SeasonEndedException},
        {"SeasonNotStartedException", SeasonNotStartedException},
        {"UserIdMismatchException", UserIdMismatchException},
        {"NotFoundException", NotFoundException},
    };
    return subtypes;
}

LeaguesException LeaguesException::CreateFromJson(std::string_view rawData) {
    LeaguesExceptionDetails details;
    try {
        CommonSdk::Populate(rawData, details);
    } catch (const Error &) {
        // Populate may have filled some fields before it threw, so empty details are passed
        // instead of the partly filled ones.
        return {std::string(rawData), {}, SubtypeEnum::UnknownServerException};
    }
    // Looked up before the details are moved away below. A missing title is searched as "", which
    // has no entry and so becomes Other, like an unknown title.
    const auto known = Subtypes().find(details.Title.value_or(""));
    return {"The leagues service has refused the request", std::move(details),
            known == Subtypes().end() ? SubtypeEnum::Other : known->second};
}

std::string LeaguesException::ToString() const {
    return Format("{0}, Subtype: {1}", details.ToString(), NameOf(subtype));
}

}
