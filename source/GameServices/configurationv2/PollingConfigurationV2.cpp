/*
 * Asks the token service, by its own HTTP request, which token and whitelist apply, and passes the
 * answer to Redeem. The request carries the fingerprint of the last publication that was taken
 * over, so cachedPushFP moves on only when an answer proves unchanged or its update is announced
 * through NotifyUpdate; until then the new one waits in newPushFP. The changed flag and
 * cachedPushFP are saved with the base class's data, so they outlast a restart. The service's
 * address comes from the startup settings, then from the live ones after a configuration change.
 */
#include "GameServices/configurationv2/PollingConfigurationV2.h"

#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"

#include "Foundation/Describe.h"

namespace gs::configurationv2 {

void PollingConfigurationV2::OnConstructed() {
    AbstractConfigurationV2::OnConstructed();
    clientInfo.InformationChanged.Add({this, &PollingConfigurationV2::OnInformationChange});
    serverInfo.InformationChanged.Add({this, &PollingConfigurationV2::OnInformationChange});
    startupServerURL = TokenServiceIn(startupInfo);
    serverURL = ServiceAddress(startupServerURL);
}

void PollingConfigurationV2::Poll(PollCallback callback, int32_t timeout) {
    if (RefuseIfBusy(callback))
        return;
    const Dictionary body = PollBody();
    logger.Debug("Poll: ids={0}", Json::WithSortedKeys(body));
    // The address must end in a slash, as the path is appended directly.
    net::NetworkRequest request(
        {.url = Format("{0}games/{1}/tokens", serverURL, gameId),
         .method = net::NetworkRequestMethod::Post,
         .timeout = timeout < 0 ? DEFAULT_TIMEOUT : timeout,
         .callback = {this, [=, this](const net::NetworkResponse &response) { OnPollResponse(response, callback); }}});
    request.SetJSONBody(body);
    network.Load(std::move(request));
}

Dictionary PollingConfigurationV2::PollBody() const {
    // The fingerprint goes out twice, as a number and as a name, under keys that differ only in
    // case.
    const Dictionary body{
        {"client", clientInfo.GetMap()}, {"server", serverInfo.GetMap()},
        {"pushId", cachedPushFP},        {"pushID", FingerprintName(cachedPushFP)},
        {"token", ToValue(cachedToken)}, {"whitelist", cachedWhitelist.value_or(std::string(ZERO_FPNAME))}};
    // Left out rather than sent as false. A base that differs from the cached one counts as a
    // change too.
    if (changed || baseFP != cachedBaseFP)
        body.Set("changed", true);
    return body;
}

void PollingConfigurationV2::OnPollResponse(const net::NetworkResponse &response, const PollCallback &callback) {
    logger.Debug("Poll: response.Result={0}", response.Result);
    if (response.Result == net::NetworkResult::Timeout) {
        logger.Error("Config poll error: timed out");
        return Answer(callback, {.Result = ConfigResult::Code::GetTokenTimeout, .Message = "Timed out"});
    }
    if (response.Result != net::NetworkResult::Success) {
        logger.Error("Config poll error: {0}", response.ErrorMessage);
        return Answer(callback, {.Result = ConfigResult::Code::GetTokenNetworkError, .Message = response.ErrorMessage});
    }
    const Dictionary body = data::Data::As(response.GetJSONBody());
    logger.Debug("Poll: responseBody={0}", body);
    if (response.Status == 200 || response.Status == 204)
        return RedeemAnswer(body, callback);

    logger.Error("Config poll error: {0} - {1}", response.Status, response.GetStringBody());
    // A code in the body takes precedence. If that gives NONE, status 0 becomes ERROR and status
    // 503 becomes HTTP_ERROR, with the message "503 - Unknown error" if the body has none.
    auto error = ConfigError(Lenient<int32_t>(body, "code").value_or(0));
    if (error == ConfigError::NONE)
        error = response.Status < 1 ? ConfigError::ERROR : ConfigError::HTTP_ERROR;
    const std::string message = Lenient<std::string>(body, "message").value_or("Unknown error");
    Answer(callback, {ConfigResult::Code::GetTokenHTTPError, error, response.Status,
                      Format("{0} - {1}", response.Status, message)});
}

void PollingConfigurationV2::RedeemAnswer(const Dictionary &body, const PollCallback &callback) {
    // An update that an earlier poll has begun must not be recorded under this poll's fingerprint.
    if (RefuseIfBusy(callback))
        return;
    const OptionalText pushName = Lenient<std::string>(body, "pushID");
    // The name wins over the number, which is read only if there is no name. An answer with
    // neither keeps the old fingerprint.
    newPushFP = (pushName ? FingerprintOfName(*pushName) : Lenient<int64_t>(body, "pushId")).value_or(cachedPushFP);
    const auto complete = [=, this](const ConfigResult &result) {
        // After a failure the old fingerprint stays, so the next poll reports it again. For a
        // change, NotifyUpdate takes over the new one.
        if (result.Result == ConfigResult::Code::Unchanged)
            cachedPushFP = newPushFP;
        changed = false;
        Save();
        Answer(callback, result);
    };
    // The poll's time-out covers only the token request; Redeem gets -1 instead.
    Redeem({Lenient<std::string>(body, "token"), ValueAt(body, "labels"), Lenient<std::string>(body, "whitelist")},
           complete, -1);
}

void PollingConfigurationV2::NotifyUpdate(const ConfigResult &result, const PollCallback &callback) {
    changed = false;
    // Set before the base class announces the update, so a poll begun during the announcement
    // sends the new fingerprint.
    cachedPushFP = newPushFP;
    AbstractConfigurationV2::NotifyUpdate(result, callback);
}

void PollingConfigurationV2::OnConfigurationChange() {
    AbstractConfigurationV2::OnConfigurationChange();
    serverURL = ServiceAddress(TokenServiceIn(Gs(), startupServerURL));
    logger.Debug("serverURL={0}", serverURL);
}

void PollingConfigurationV2::BeginAnew() {
    // The next poll reports 0, as on a first start.
    cachedPushFP = 0;
    AbstractConfigurationV2::BeginAnew();
}

void PollingConfigurationV2::OnInformationChange(const services::InformationChangedArgs &) {
    // Saved at once, so that a restart before the next poll doesn't lose the news.
    changed = true;
    Save();
}

void PollingConfigurationV2::Recover(const std::string &key, uint32_t storedVersion, const Dictionary &saved) {
    AbstractConfigurationV2::Recover(key, storedVersion, saved);
    if (storedVersion == 0)
        return;
    cachedPushFP = Lenient<int64_t>(saved, "p").value_or(0);
    changed = Lenient<bool>(saved, "c").value_or(false);
}

Dictionary PollingConfigurationV2::Persist(const std::string &key) {
    const Dictionary entry = AbstractConfigurationV2::Persist(key);
    entry.Set("p", cachedPushFP);
    entry.Set("c", changed);
    return entry;
}

void PollingConfigurationV2::Describe(TypeDescription<PollingConfigurationV2> type) {
    type.Constructor<system::SystemServices &, file::FileSystem &, ConfigCache &, environment::Environment &,
                     persist::DeviceOnlyPersistence &, net::Network &, services::ClientInformation &,
                     services::ServerInformation &>();
}
DESCRIBED_TYPE(PollingConfigurationV2, "gs.configurationv2.PollingConfigurationV2")

}
