/*
 * Turns checks and reports into single HTTP requests, and the responses into results. The public
 * checks choose wording and path and meet in Check, and the public reports gather their fields and
 * meet in Report. Arguments are tested before anything is sent, so an empty one throws from the
 * call itself, whereas a bad status or an unknown result shows up in the continuation. No state is
 * kept between calls.
 */
#include "ProfanityFilterSdk/ProfanityFilterService.h"

#include "CommonSdk/Utils/BuildInfo.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

namespace Kelvane::ProfanityFilterSdk {

DESCRIBED_ENUM(ValidationResultType, "Kelvane.ProfanityFilterSdk.ValidationResultType",
               {"Valid", ValidationResultType::Valid}, {"Invalid", ValidationResultType::Invalid},
               {"Fallback", ValidationResultType::Fallback})

using CommonSdk::HttpRequestBuilder;

// How results and failures name the checked text, such as "description".
struct ProfanityFilterService::Subject {
    // These point to literals, which last as long as the program. A copied Subject therefore stays
    // valid in a continuation that runs after the call has ended.
    const char *label;
    const char *argument;
    const char *failure;
};

namespace {

const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

// The failure text for checks of chat messages, and for all reports.
constexpr const char *CHAT_FAILURE = "Error while checking chat message";

struct CheckNameResponse {
    // Optional, so that a response without one of the members can still be told from one with an
    // empty text.
    std::optional<std::string> Result;
    std::optional<std::string> Message;

    static void Describe(TypeDescription<CheckNameResponse> type) {
        type.Field<&CheckNameResponse::Result>("result").Field<&CheckNameResponse::Message>("message");
    }
};

// Stops at the first empty text, so the order of the pairs decides which name the error gives. If
// both "text" and "reason" are empty, it says "text cannot be null or empty".
void RequireTexts(std::initializer_list<std::pair<std::string_view, std::string_view>> namedTexts) {
    for (const auto &[name, text] : namedTexts) {
        if (text.empty())
            throw Error(Format("{0} cannot be null or empty", name));
    }
}

// A 403 gets its own exception type, so callers can tell refused access from other failures. Only
// 200 passes: 204 throws just as 500 does.
void RequireGoodStatus(int32_t status, const char *failure) {
    if (status == 403)
        throw CommonSdk::HttpServiceUnauthorizedException();
    if (status != 200)
        throw Error(failure);
}

// Reads the name or the number of a result type. Any other text counts as Valid.
ValidationResultType KindOf(const std::string &result) {
    // The cast accepts numbers that no enumerator has. "2" becomes Fallback, while "7" stays an
    // unknown value, which ParseResult turns into an exception.
    if (const std::optional<int32_t> number = TryParse<int32_t>(result))
        return ValidationResultType(*number);
    if (EqualsIgnoringCase(result, "Invalid"))
        return ValidationResultType::Invalid;
    return EqualsIgnoringCase(result, "Fallback") ? ValidationResultType::Fallback : ValidationResultType::Valid;
}

ValidationResult ParseResult(const CheckNameResponse &response, std::string_view label, std::string_view text) {
    // Trimmed first, as the comparison needs the whole text: " invalid " counts as Invalid.
    switch (const ValidationResultType kind = KindOf(Trim(response.Result.value_or("")))) {
    case ValidationResultType::Valid:
        return {kind, Format("The {0} {1} valid", label, text)};
    case ValidationResultType::Invalid:
        return {kind, Format("The {0} {1} it not valid", label, text)};
    case ValidationResultType::Fallback:
        return {kind, response.Message.value_or("")};
    }
    // Only a number outside 0 to 2 gets here, since names end up as one of the three kinds. Such a
    // number was parsed from the response's result, so the optional has a value and may be
    // dereferenced.
    throw OutOfRangeError("There is no such result: " + *response.Result);
}

}

std::shared_ptr<IProfanityFilterService> ProfanityFilterInjector::CreateService() {
    return std::make_shared<ProfanityFilterService>(Parts());
}

ProfanityFilterService::ProfanityFilterService(SocialFrameSdk::ClientParts parts)
    : SocialClient(std::move(parts), "Kelvane.ProfanityFilterSdk.ProfanityFilterService") {}

template <typename MakeRequest>
FuturePtr<ValidationResult> ProfanityFilterService::Check(const Subject &subject, const std::string &text,
                                                          MakeRequest makeRequest) {
    RequireTexts({{subject.argument, text}});
    // The request makers capture by reference, so they may only run while this call lasts. The
    // continuation runs later, and so it copies the subject and the text.
    return SendAtOnce<CheckNameResponse>(makeRequest)
        ->Then([subject, text](const CommonSdk::HttpResponsePtr<CheckNameResponse> &response) {
            // The status comes first, so the body is only dereferenced after a 200.
            RequireGoodStatus(response->StatusCode(), subject.failure);
            return ParseResult(*response->Body(), subject.label, text);
        });
}

FuturePtr<ValidationResult> ProfanityFilterService::CheckValidName(const std::string &name, bool guildName) {
    // The name itself is the last segment of the path: "Bob" gives usernames, Bob for a player,
    // and guilds, name, Bob for a guild.
    const Path path = guildName ? Path{"guilds", "name", name} : Path{"usernames", name};
    return Check({"name", "Name", "Error while checking name"}, name,
                 [&] { return HttpRequestBuilder<>::Get(Address(path)).Build(); });
}

FuturePtr<ValidationResult> ProfanityFilterService::CheckLongText(const Subject &subject, const Path &path,
                                                                  const std::string &text) {
    return Check(subject, text, [&] {
        // The text travels in the body, unlike a name, so its length and its characters don't
        // affect the address.
        return HttpRequestBuilder<Dictionary>::Post(Address(path)).Body(Dictionary{{"content", text}}).Build();
    });
}

FuturePtr<ValidationResult> ProfanityFilterService::CheckUserName(const std::string &userName) {
    return CheckValidName(userName, false);
}

FuturePtr<ValidationResult> ProfanityFilterService::CheckGuildName(const std::string &guildName) {
    return CheckValidName(guildName, true);
}

FuturePtr<ValidationResult> ProfanityFilterService::CheckGuildDescription(const std::string &guildDescription) {
    return CheckLongText({"description", "Guild description", "Error while checking guild description"},
                         {"guilds", "description"}, guildDescription);
}

FuturePtr<ValidationResult> ProfanityFilterService::CheckChatMessage(const std::string &message) {
    return CheckLongText({"message", "Chat message", CHAT_FAILURE}, {"chats", "message"}, message);
}

FuturePtr<> ProfanityFilterService::Report(const Path &path, const Dictionary &report) {
    // The response's body is not read. A status of 200 alone completes the report, and the
    // returned true carries no further meaning.
    return SendAtOnce([&] { return HttpRequestBuilder<Dictionary>::Post(Address(path)).Body(report).Build(); })
        ->Then([](const CommonSdk::HttpResponsePtr<> &response) {
            RequireGoodStatus(response->StatusCode(), CHAT_FAILURE);
            return true;
        });
}

FuturePtr<> ProfanityFilterService::ReportUsername(const std::string &text, const std::string &reason,
                                                   const std::string &offenderPlayerId) {
    // Errors name the C++ argument, but the JSON calls the same value "playerId". The two
    // spellings must not be made equal, as the second one belongs to the service.
    RequireTexts({{"text", text}, {"reason", reason}, {"offenderPlayerId", offenderPlayerId}});
    return Report({"reports", "users", "names"}, {{"text", text}, {"reason", reason}, {"playerId", offenderPlayerId}});
}

FuturePtr<> ProfanityFilterService::ReportChatMessage(const std::string &text, const std::string &reason,
                                                      const std::string &messageId, const std::string &channelId,
                                                      const std::string &offenderPlayerId) {
    // All five texts are needed. If one is empty, nothing is sent.
    RequireTexts({{"text", text},
                  {"reason", reason},
                  {"messageId", messageId},
                  {"channelId", channelId},
                  {"offenderPlayerId", offenderPlayerId}});
    return Report({"reports", "chats"}, {{"text", text},
                                         {"reason", reason},
                                         {"channelId", channelId},
                                         {"messageId", messageId},
                                         {"playerId", offenderPlayerId}});
}

// The category becomes the last segment of the path, such as reports, guilds, names. It isn't
// tested, since both callers pass a literal.
FuturePtr<> ProfanityFilterService::ReportGuild(const std::string &text, const std::string &reason,
                                                const std::string &offenderGuildId, const std::string &category) {
    RequireTexts({{"text", text}, {"reason", reason}, {"offenderGuildId", offenderGuildId}});
    return Report({"reports", "guilds", category}, {{"text", text}, {"reason", reason}, {"guildId", offenderGuildId}});
}

FuturePtr<> ProfanityFilterService::ReportGuildName(const std::string &text, const std::string &reason,
                                                    const std::string &offenderGuildId) {
    return ReportGuild(text, reason, offenderGuildId, "names");
}

FuturePtr<> ProfanityFilterService::ReportGuildDescription(const std::string &text, const std::string &reason,
                                                           const std::string &offenderGuildId) {
    return ReportGuild(text, reason, offenderGuildId, "descriptions");
}

}
