/*
 * Sends the requests for tiers, seasons, scores and user data. Each operation hands Send a
 * function that builds the request, and for the operations about a user that function receives the
 * player's id. Answers with a document pass through AcceptedBody, which throws on a refusal, and
 * AttributesIn, which unwraps the envelope. The two operations that change data also sign their
 * request through the validator, and the score update checks the signature of the answer. Failures
 * are noted in the log at the end of each chain.
 */
#include "LeaguesSdk/LeaguesService.h"

#include "CommonSdk/Utils/BuildInfo.h"
#include "Foundation/Text.h"
#include "LeaguesSdk/HmacValidator.h"
#include "SocialFrameSdk/ServiceAddress.h"

namespace Kelvane::LeaguesSdk {

using namespace CommonSdk;

namespace {

const RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

constexpr std::string_view MEDIA_TYPE = "application/vnd.api+json";

using PatchBuilder = HttpRequestBuilder<LeaguePatchContainer>;

// Unix time in milliseconds as decimal text. It stays text, because the same characters go into
// the header and serve as the key for the answer's signature.
std::string RequestTime() { return std::to_string(Clock::Current().UnixMilliseconds()); }

std::string FlagText(bool flag) { return flag ? "true" : "false"; }

// A copy, so that later changes by the caller are not sent.
Dictionary SnapshotOf(const Dictionary &tree) {
    // Null stays null and doesn't become an empty dictionary.
    return tree ? Value(tree).Clone().AsDictionary() : Dictionary(nullptr);
}

HttpRequestPtr<> Reading(const Uri &address) {
    return HttpRequestBuilder<>::Get(address).Header("Accept", MEDIA_TYPE).Build();
}

// Just 200 is accepted; the text of another answer goes to CreateFromJson. The result refers into
// the response, so it must not outlive it.
template <typename Body>
const Body &AcceptedBody(const HttpResponse<Body> &response) {
    if (response.StatusCode() != 200)
        throw LeaguesException::CreateFromJson(response.RawBody() ? ByteView(*response.RawBody()).Text() : "");
    return *response.Body();
}

// Returns a copy, so the result stays valid after the response is gone.
template <typename Document>
auto AttributesIn(const Document &document) {
    if (!document.Data.Attributes)
        throw FormatError("The answer has no attributes");
    return *document.Data.Attributes;
}

// Generic, so that one object serves for each document type: a GetTierResponse gives
// TierAttributes, a GetSeasonResponse gives SeasonAttributes.
constexpr auto attributesOfAnswer = [](const auto &response) { return AttributesIn(AcceptedBody(*response)); };

}

Uri LeaguesSettings::Endpoint() const {
    // Generated once and then kept, so a later change to the common settings doesn't move the
    // endpoint.
    if (knownEndpoint)
        return knownEndpoint;
    using enum RuntimeEnvironment;
    const CommonSdk::CommonSettings &common = Require(CommonSettings(), "common settings");
    // An environment other than Production, whichever it is, leads to Staging.
    const RuntimeEnvironment environment = common.runtimeEnvironment == Production ? Production : Staging;
    return knownEndpoint = GenerateServiceUrl("leagues", "v1", environment, common.gsGameId, common.serviceUrlRoot);
}

void LeaguesPrefs::Describe(TypeDescription<LeaguesPrefs> type) {
    type.Field<&LeaguesPrefs::exampleTimespan>("exampleTimespan", ResourceAttribute())
        .Field<&LeaguesPrefs::exampleBool>("exampleBool", ResourceAttribute());
}

LeaguesInjector::LeaguesInjector(std::shared_ptr<Settings> settings) : SocialInjector(std::move(settings)) {
    // The game id and version are read when the lambda runs, and it must not run after this
    // injector is gone.
    Validator = [this] {
        return std::make_shared<HmacValidator>(CommonSettings()->gsGameId, CommonSettings()->applicationVersion);
    };
}

std::shared_ptr<ILeaguesService> LeaguesInjector::CreateService() {
    // Checked before the parts are taken, so that no client is made without a login.
    if (!AuthService.Value())
        throw Error("Auth failed");
    return std::make_shared<LeaguesService>(Parts(), Validator.Value());
}

void LeaguesService::Init(const std::shared_ptr<Settings> &settings) {
    EntryPoints::Init(settings ? settings : LeaguesSettingsBuilder::Create().Build());
}

LeaguesService::LeaguesService(SocialFrameSdk::ClientParts parts, std::shared_ptr<IValidator> validator)
    : SocialClient(std::move(parts), "Kelvane.LeaguesSdk.LeaguesService"), validator(std::move(validator)) {}

IFuture<>::ErrorHandler LeaguesService::Noting(std::string whatFailed) const {
    // The log is held by reference and has to outlive the future; the text is moved in. The
    // handler just writes a debug entry: it neither throws again nor supplies a substitute result.
    return [&log = Log(), whatFailed = std::move(whatFailed)](const std::exception_ptr &error) {
        log.Log(LogLevel::Debug, error, whatFailed + ": " + MessageOf(error));
    };
}

FuturePtr<TierAttributes> LeaguesService::GetCurrentTier(const std::string &teamId) {
    // Captures copies, because the function may run after this method has returned. It takes no
    // player, since the path has just the team.
    return Send<GetTierResponse>([=, this] { return Reading(Address({"teams", teamId, "tier"})); })
        ->Then(attributesOfAnswer)
        ->Catch(Noting("Unable to get the current tier for team with id " + teamId));
}

FuturePtr<SeasonAttributes> LeaguesService::GetSeason(const std::string &seasonId) {
    const auto request = [=, this](const std::string &player) {
        return Reading(Address({"users", player, "seasons", seasonId}));
    };
    return Send<GetSeasonResponse>(request)
        ->Then(attributesOfAnswer)
        ->Catch(Noting("Unable to get the current season with id " + seasonId));
}

FuturePtr<LeagueGroup> LeaguesService::UpdateUserScore(const std::string &seasonId, const std::string &teamId,
                                                       int32_t score) {
    // Set when the request is made, which may have to wait for a login.
    const auto requestTime = std::make_shared<std::string>();
    // The function and the answer's handler share the string behind requestTime; [=] copies only
    // the pointer.
    const auto request = [=, this](const std::string &player) {
        const LeaguePatchContainer body{{"score", Dictionary{{"score", score}}}};
        auto builder = PatchBuilder::Patch(Address({"users", player, "seasons", seasonId, "teams", teamId, "score"}));
        builder.Header("Content-Type", MEDIA_TYPE).Header("Accept", MEDIA_TYPE).Body(body);
        // Stores the time and signs with it in one step, so the answer is later checked against
        // the time that was really sent.
        validator->AttachValidationHeaders(builder, body, player, *requestTime = RequestTime());
        return builder.Build();
    };
    // Asks for the plain tree instead of a LeagueGroupResponse. The signature covers the whole
    // JSON, and fields that the record doesn't know would be lost in a conversion.
    return Send<Value>(request)
        ->Then([validator = validator, requestTime](const HttpResponsePtr<Value> &response) {
            // The status comes first, so that a refusal is reported as a LeaguesException and not
            // as missing validation data. The record is filled only after the signature has
            // matched.
            const Value &body = AcceptedBody(*response);
            validator->ValidateResponse(*response, *requestTime);
            LeagueGroupResponse document;
            PopulateFromTree(body, document);
            return AttributesIn(document);
        })
        ->Catch(Noting(Format("Unable to update user score for season {0} and team {1}", seasonId, teamId)));
}

FuturePtr<bool> LeaguesService::SetUserData(const std::string &seasonId, const Dictionary &blob) {
    // Copied here and not in the function below, which may run later, after the caller has changed
    // the blob.
    const LeaguePatchContainer body{{"blob", SnapshotOf(blob)}};
    const auto request = [=, this](const std::string &player) {
        auto builder = PatchBuilder::Put(Address({"users", player, "seasons", seasonId, "blob"}));
        builder.Header("Content-Type", MEDIA_TYPE).Body(body);
        validator->AttachValidationHeaders(builder, body, player, RequestTime());
        return builder.Build();
    };
    // A status other than 204 gives false here, not a LeaguesException. The answer's signature
    // isn't checked, so the request time isn't kept.
    return Send(request)
        ->Then([](const HttpResponsePtr<> &response) { return response->StatusCode() == 204; })
        ->Catch(Noting("Unable to set user data blob for season with id " + seasonId));
}

FuturePtr<UserSeasons> LeaguesService::GetUserSeasons(const std::string &teamId, bool includeNextSeason,
                                                      bool includeCurrentSeason, int32_t previousSeasonsLimit,
                                                      const std::string &configIdentifier,
                                                      const Dictionary &additionalContext,
                                                      bool previousSeasonsForTeam) {
    const SocialFrameSdk::QueryParameters query{{"includeNextSeason", FlagText(includeNextSeason)},
                                                {"includeCurrentSeason", FlagText(includeCurrentSeason)},
                                                {"previousSeasonsLimit", std::to_string(previousSeasonsLimit)},
                                                {"previousSeasonsForTeam", FlagText(previousSeasonsForTeam)}};
    // Null is replaced by an empty dictionary, because keys are added below. The snapshot also
    // keeps those keys out of the caller's dictionary.
    const Dictionary context = additionalContext ? SnapshotOf(additionalContext) : Dictionary();
    const auto request = [=, this](const std::string &player) {
        context.Add("currentTeamId", teamId);
        // An identifier of blanks alone is left out. Otherwise it is sent untrimmed.
        if (!Trim(configIdentifier).empty())
            context.Add("configIdentifier", configIdentifier);
        // Address({}) gives the base, to which the path and the query are added. The post carries
        // the context for a lookup and isn't signed.
        return PatchBuilder::Post(SocialFrameSdk::AddressBelow(Address({}), {"users", player, "seasons"}, query))
            .Header("Content-Type", MEDIA_TYPE)
            .Header("Accept", MEDIA_TYPE)
            .Body(LeaguePatchContainer{{"context", context}})
            .Build();
    };
    return Send<UserSeasonsResponse>(request)
        ->Then(attributesOfAnswer)
        ->Catch(Noting("Unable to get user seasons for user with teamId " + teamId));
}

}
