/*
 * Exchanges compliance options, privacy policy status, server time and geolocation restrictions
 * with the compliance server. Requests about a player are addressed by a primary identifier, so
 * one has to be set first. Results arrive as futures, whose handlers check the status code before
 * they use the body. Options and policy status go into the shared state, which is persisted when
 * they change it. Setting an option changes the state before the server has answered, and a
 * failure undoes that.
 */
#include "ComplianceSdk/ComplianceService.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Http/HttpServiceException.h"
#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "CommonSdk/Logging/Logger.h"

namespace Kelvane::ComplianceSdk {

using CommonSdk::AddPathParts;
using CommonSdk::AddQueryParam;
using CommonSdk::HttpRequestBuilder;
using CommonSdk::HttpRequestMethod;
using CommonSdk::HttpResponsePtr;
using CommonSdk::HttpServiceException;

struct ComplianceService::IdentifierData {
    static void Describe(TypeDescription<IdentifierData> type) {
        type.Field<&IdentifierData::idType>("idType").Field<&IdentifierData::value>("value");
    }
    IdentifierType idType{};
    std::string value;
};

// Callers leave both fields empty, since DoComplianceStatusServiceRequest fills them in.
struct ComplianceService::ServiceRequestData {
    static void Describe(TypeDescription<ServiceRequestData> type) {
        type.Field<&ServiceRequestData::identifiers>("identifiers").Field<&ServiceRequestData::gameName>("gameName");
    }
    std::vector<IdentifierData> identifiers;
    std::string gameName;
};

// True means permitted. The map carries all options known so far, not just the one that the player
// changed.
struct ComplianceService::PutServiceRequestData : ServiceRequestData {
    static void Describe(TypeDescription<PutServiceRequestData> type) {
        type.Base<ServiceRequestData>().Field<&PutServiceRequestData::options>("options");
    }
    std::map<ComplianceOption, bool> options;
};

struct ComplianceService::ServiceResponseData {
    static void Describe(TypeDescription<ServiceResponseData> type) {
        type.Field<&ServiceResponseData::options>("options");
    }
    std::map<ComplianceOption, bool> options;
};

struct ComplianceService::ServiceTimeResponseData {
    static void Describe(TypeDescription<ServiceTimeResponseData> type) {
        type.Field<&ServiceTimeResponseData::serverTime>("serverTime");
    }
    int64_t serverTime = 0;
};

struct ComplianceService::GeolocationRestrictionsResponseData {
    static void Describe(TypeDescription<GeolocationRestrictionsResponseData> type) {
        type.Field<&GeolocationRestrictionsResponseData::restrictions>("restrictions");
    }
    std::vector<Dictionary> restrictions;
};

// Builds a request without a body. This service wants a content type on all requests, while ITypedHttpService adds it
// only to those with a body.
static CommonSdk::HttpRequestPtr<> WithoutBody(HttpRequestMethod method, const Uri &address) {
    return HttpRequestBuilder<>::Get(address).Method(method).Header("Content-Type", "application/json").Build();
}

// The first of the three types that is present wins, so FacebookId is used only if Ostrel is
// missing. If none is set, this throws even when others such as AppleIdfa are known, and it throws
// straight at the caller instead of through a future.
ComplianceService::IdentifierData ComplianceService::PrimaryIdentifier() const {
    using enum IdentifierType;
    for (const IdentifierType type : {Ostrel, FacebookId, FacebookInstantId}) {
        if (identifiers.contains(type))
            return {type, identifiers.at(type)};
    }
    throw InvalidOperationError("No valid device identifiers for compliance service.");
}

Uri ComplianceService::AddressOfPlayer(const std::vector<std::optional<std::string>> &path) const {
    const IdentifierData primary = PrimaryIdentifier();
    UriBuilder address(parts.serviceUrl);
    // For the path {"options"} and the Ostrel identifier abc, the parts added are options, idType,
    // Ostrel, id and abc, in this order.
    return AddPathParts(AddPathParts(address, path), {"idType", NameOf(primary.idType), "id", primary.value}).Uri();
}

template <typename Body>
FuturePtr<StatePtr> ComplianceService::DoComplianceStatusServiceRequest(HttpRequestMethod method, Body body) {
    // The body was passed by value, so completing it here doesn't change the caller's copy.
    body.gameName = parts.analyticsGameName;
    for (const auto &[type, value] : identifiers) {
        // Ostrel can be left out: whenever it is set, it is the primary identifier and so already
        // in the address. A Facebook identifier that serves as the primary one is sent in both
        // places.
        if (type != IdentifierType::Ostrel)
            body.identifiers.push_back({type, value});
    }
    // Post starts the builder, and Method then replaces the verb, for example with PUT.
    const auto request = HttpRequestBuilder<Body>::Post(AddressOfPlayer({"options"})).Method(method).Body(body).Build();
    return httpService.Request<ServiceResponseData>(request)->Then(
        WhileAlive([this](const HttpResponsePtr<ServiceResponseData> &response) -> StatePtr {
            // Only 200 and 201 pass. Even a 204 fails here, as the options are read from the body
            // below.
            if (response->StatusCode() != 200 && response->StatusCode() != 201) {
                const std::string message = Format("Compliance service request failed with status code {0}. Body: {1}",
                                                   response->StatusCode(), response->BodyAsString());
                Log().Error(message);
                throw HttpServiceException(message);
            }
            MergeOptions(response->Body()->options);
            return state;
        }));
}

// Options that the answer doesn't mention keep their value. Only a real difference is written: if
// DataSharing is Permitted and the answer says true, nothing is stored.
void ComplianceService::MergeOptions(const std::map<ComplianceOption, bool> &options) {
    const OptionMap before = state->complianceStatus;
    for (const auto &[option, isPermitted] : options)
        state->complianceStatus[option] = isPermitted ? PermissionValue::Permitted : PermissionValue::Restricted;
    if (state->complianceStatus != before)
        PersistState();
}

FuturePtr<StatePtr> ComplianceService::RefreshComplianceStatus() {
    return DoComplianceStatusServiceRequest(HttpRequestMethod::POST, ServiceRequestData());
}

FuturePtr<StatePtr> ComplianceService::SetComplianceStatus(ComplianceOption option, ComplianceStatus status) {
    const OptionMap former = state->complianceStatus;
    OptionMap chosen = former;
    chosen[option] = status == ComplianceStatus::OptIn ? PermissionValue::Permitted : PermissionValue::Restricted;
    PutServiceRequestData body;
    // The whole set is sent. Conditional goes out as false, just like Restricted.
    for (const auto &[name, value] : chosen)
        body.options[name] = value == PermissionValue::Permitted;
    // The request is built before the state changes. If that throws for want of an identifier,
    // neither the state nor the listeners see the choice.
    const auto answer =
        DoComplianceStatusServiceRequest(HttpRequestMethod::PUT, body)->Then(WhileAlive([this](const StatePtr &merged) {
            // Needed although MergeOptions persists as well: the state already holds the choice,
            // so an answer that merely confirms it is no difference to MergeOptions and would not
            // be written.
            PersistState();
            return merged;
        }));
    state->complianceStatus = chosen;
    Raise(OnComplianceStatusSet, option, status);
    // Undone only while the state is still what this call made it; if something has changed it
    // since, the newer value stays. The caller gets the failure too, because answer itself is
    // returned.
    answer->Catch({this, [this, former, chosen](const std::exception_ptr &) {
                       if (state->complianceStatus == chosen)
                           state->complianceStatus = former;
                   }});
    return answer;
}

FuturePtr<PrivacyPolicyStatus> ComplianceService::DoPrivacyPolicyRequest(HttpRequestMethod method) {
    const auto request = WithoutBody(method, AddressOfPlayer({"privacy", "games", parts.analyticsGameName}));
    return httpService.Request<PrivacyPolicyStatus>(request)->Then(
        WhileAlive([this](const HttpResponsePtr<PrivacyPolicyStatus> &response) {
            if (!response->IsSuccess()) {
                Log().Error("Privacy policy request failed {0}. Body: {1}", response->StatusCode(),
                            response->BodyAsString());
                throw HttpServiceException("Privacy policy request failed");
            }
            PersistPrivacyPolicyStatus(*response->Body());
            return *response->Body();
        }));
}

void ComplianceService::PersistPrivacyPolicyStatus(const PrivacyPolicyStatus &status) {
    // The exchange puts the new status in place before the comparison, so PersistState finds it
    // there. An equal status costs no write.
    if (std::exchange(state->privacyPolicyStatus, status) != status)
        PersistState();
}

FuturePtr<PrivacyPolicyStatus> ComplianceService::GetPrivacyPolicyStatus() {
    // A failed request yields the last known status instead of an error. The handler holds the
    // state rather than this, so it doesn't need the service to be alive.
    return DoPrivacyPolicyRequest(HttpRequestMethod::GET)->Recover([stored = state](const std::exception_ptr &) {
        return stored->privacyPolicyStatus;
    });
}

FuturePtr<PrivacyPolicyStatus> ComplianceService::MarkReadPrivacyPolicy() {
    // There is no fallback here: a failure reaches the caller, who could otherwise take the policy
    // for marked as read.
    return DoPrivacyPolicyRequest(HttpRequestMethod::PUT);
}

FuturePtr<int64_t> ComplianceService::GetServerUtcEpochTime() {
    UriBuilder address(parts.serviceUrl);
    // Needs no identifier, unlike the other requests. The handler touches no member, so it does
    // without WhileAlive.
    const auto request = WithoutBody(HttpRequestMethod::GET, AddPathParts(address, {"serverTime"}).Uri());
    return httpService.Request<ServiceTimeResponseData>(request)->Then(
        [](const HttpResponsePtr<ServiceTimeResponseData> &response) {
            if (response->StatusCode() != 200)
                throw HttpServiceException("Failed to fetch server time. Status code: {0}", response->StatusCode());
            return response->Body()->serverTime;
        });
}

FuturePtr<std::vector<Dictionary>> ComplianceService::GetGeolocationRestrictions() {
    // A stored answer is reused without a request, even if the identifiers have changed since. An
    // empty list counts as an answer too, since the optional tells it apart from nothing fetched.
    if (geolocationRestrictions)
        return CompletedFuture(*parts.executor, *geolocationRestrictions);
    const IdentifierData primary = PrimaryIdentifier();
    UriBuilder address(parts.serviceUrl);
    AddPathParts(address, {"geoRestrictions", "games", parts.analyticsGameName});
    // The identifier goes into the query here, with its value under idValue, and not into the path
    // as in AddressOfPlayer.
    AddQueryParam(AddQueryParam(address, "idType", NameOf(primary.idType)), "idValue", primary.value);
    return httpService.Request<GeolocationRestrictionsResponseData>(WithoutBody(HttpRequestMethod::GET, address.Uri()))
        ->Then(WhileAlive([this](const HttpResponsePtr<GeolocationRestrictionsResponseData> &response) {
            // A failure stores nothing, so the next call asks the server again.
            if (response->StatusCode() != 200)
                throw HttpServiceException("Failed to get geolocation restrictions. Status code: {0}",
                                           response->StatusCode());
            return geolocationRestrictions.emplace(response->Body()->restrictions);
        }));
}

}
