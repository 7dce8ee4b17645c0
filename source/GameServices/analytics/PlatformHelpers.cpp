#include "GameServices/analytics/PlatformHelpers.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/analytics/AnalyticsServerUrl.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/services/ClientInformation.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/system/SystemServices.h"
#include "GameServices/util/SocialUtils.h"

namespace gs::analytics {

using data::Data;
using data::JSON;
using net::NetworkResult;

namespace {

OptionalText FacebookIdIn(const OptionalText &socialId) {
    constexpr std::string_view prefix = util::SocialUtils::FACEBOOKID.Value;
    return socialId && socialId->starts_with(prefix) ? OptionalText(socialId->substr(prefix.size())) : std::nullopt;
}

bool IsFilled(const OptionalText &text) { return text && !text->empty(); }

void AddFilled(const Dictionary &target, std::string_view key, const OptionalText &text) {
    if (IsFilled(text))
        target.Set(key, *text);
}

// Decodes a receipt of the older format, which is JSON in Base64. Returns a newer one unchanged.
std::string TransactionData(const std::string &response) {
    try {
        const Bytes receipt = FromBase64(response);
        const std::string_view text = ByteView(receipt).Text();
        return Trim(text).starts_with("{") ? std::string(text) : response;
    } catch (const FormatError &) {
        return response;
    }
}

}

// --- Purchases ---

void PostingPlatformHelper::RecordTransaction(uint32_t, const MTXTrackingData &trackingData, Callback callback) {
    const Dictionary params = trackingData.GenerateRequestParams();
    Complete(params);
    Post(params, trackingData.CustomAnalyticsHeaders, callback, Resends() ? 2 : 1);
}

void PostingPlatformHelper::Post(const Dictionary &params, const Dictionary &headers, const Callback &callback,
                                 int32_t attempts) {
    const AnalyticsServerUrl serverUrl(system::Platform::Undefined, _baseMtxUrl);
    const auto answer = [this, params, headers, callback, attempts](const net::NetworkResponse &response) {
        const bool isLost =
            response.Result == NetworkResult::ConnectFailure || response.Result == NetworkResult::Unknown;
        if (isLost && attempts > 1)
            Post(params, headers, callback, attempts - 1);
        else
            callback(IsConfirmed(response, params));
    };
    network.Load(net::NetworkRequest({.url = AnalyticsServerUrl::Resolve(serverUrl.GetURL()),
                                      .method = net::NetworkRequestMethod::Post,
                                      .headers = headers,
                                      .contentType = std::string(net::NetworkRequest::ContentTypeWWWForm),
                                      .timeout = timeOut,
                                      .body = params,
                                      .callback = {this, answer},
                                      .compressBody = CompressRequests}));
}

bool PostingPlatformHelper::IsConfirmed(const net::NetworkResponse &response, const Dictionary &params) const {
    const Value body = response.Result == NetworkResult::Success ? response.GetJSONBody() : Value();
    const Value result = ValueAt(Data::As(body), "result");
    if (!result.IsText())
        return false;
    try {
        const auto answer = JSON::Parse<Dictionary>(result.AsText());
        const auto recorded = Lenient<std::string>(DictionaryAt(answer, "product"), "app_store_id");
        return recorded && recorded == Lenient<std::string>(params, "app_store_id");
    } catch (const Error &error) {
        logger.Debug("Record transaction call refused the purchase: - {0}. Parse error: {1}", result.AsText(),
                     error.Message());
        return false;
    }
}

// --- The user's first id ---

OptionalText StoredUserHelper::GetRealUserId() {
    if (!storedUserId && IsFilled(userId)) {
        storedUserId = userId;
        handle->Persist();
    }
    return storedUserId;
}

void StoredUserHelper::Recover(const std::string &, uint32_t, const Dictionary &data) {
    storedUserId = Lenient<std::string>(data, "storedUserId");
}

Dictionary StoredUserHelper::GetAllAtributes() const {
    return {{"deviceFamily", ToValue(deviceInfo.DeviceFamily())},
            {"deviceModel", ToValue(deviceInfo.DeviceModel())},
            {"os", ToValue(deviceInfo.OsVersion())}};
}

// --- Android ---

AndroidPlatformHelper::AndroidPlatformHelper(const environment::Environment &env, system::DeviceInfo &deviceInfo,
                                             const state::StateManager &stateMgr, net::Network &network,
                                             const services::ClientInformation &info, persist::Persistence &persistence)
    : MobilePlatformHelper(deviceInfo, stateMgr, network, persistence, AndroidTransactions),
      gameIDFA(Lenient<std::string>(env.StartupInfo(), "idfa")), androidId(info.GetIdentifier<OptionalText>("userId")) {
    const OptionalText &advertisingId = deviceInfo.AdvertisingIdentifier();
    userId = gameIDFA ? gameIDFA : IsFilled(advertisingId) ? advertisingId : androidId;
    deviceInfo.OnAdvertisingIDReady.Add(Delegate(this, &AndroidPlatformHelper::OnAdvertisingIDReady));
}

void AndroidPlatformHelper::OnAdvertisingIDReady() {
    if (!gameIDFA && IsFilled(deviceInfo.AdvertisingIdentifier()))
        userId = deviceInfo.AdvertisingIdentifier();
}

Dictionary AndroidPlatformHelper::GetQueryData() const {
    const Dictionary data = GetAllAtributes();
    data.Set("macAddress", ToValue(deviceInfo.MacAddress()));
    data.Set("facebookId", ToValue(FacebookIdIn(stateMgr.SocialId())));
    return data;
}

Dictionary AndroidPlatformHelper::GetAllUserId() const {
    const Dictionary ids{{"androidId", ToValue(androidId)},
                         {"macAddress", ToValue(deviceInfo.MacAddress())},
                         {"advertiser_id", deviceInfo.AdvertisingIdentifier().value_or("")}};
    if (const OptionalText facebookId = FacebookIdIn(stateMgr.SocialId()))
        ids.Set("facebookId", *facebookId);
    return ids;
}

void AndroidPlatformHelper::Describe(TypeDescription<AndroidPlatformHelper>) {}
DESCRIBED_TYPE(AndroidPlatformHelper, "gs.analytics.AndroidPlatformHelper")

// --- iOS ---

iOSPlatformHelper::iOSPlatformHelper(const system::DeviceInfo &deviceInfo, const state::StateManager &stateMgr,
                                     net::Network &network, persist::Persistence &persistence)
    : MobilePlatformHelper(deviceInfo, stateMgr, network, persistence, IOSTransactions) {
    userId =
        IsFilled(deviceInfo.VendorIdentifier()) ? deviceInfo.VendorIdentifier() : deviceInfo.AdvertisingIdentifier();
}

Dictionary iOSPlatformHelper::GetQueryData() const {
    return {{"deviceFamily", ToValue(deviceInfo.DeviceFamily())},
            {"os", ToValue(deviceInfo.OsVersion())},
            {"deviceModel", ToValue(deviceInfo.DeviceModel())},
            {"idfv", ToValue(deviceInfo.VendorIdentifier())},
            {"idfa", ToValue(deviceInfo.AdvertisingIdentifier())},
            {"facebookId", ToValue(FacebookIdIn(stateMgr.SocialId()))}};
}

Dictionary iOSPlatformHelper::GetAllUserId() const {
    const Dictionary ids;
    AddFilled(ids, "idfv", deviceInfo.VendorIdentifier());
    AddFilled(ids, "idfa", deviceInfo.AdvertisingIdentifier());
    AddFilled(ids, "facebookId", FacebookIdIn(stateMgr.SocialId()));
    return ids;
}

void iOSPlatformHelper::Complete(const Dictionary &params) const {
    params.Set("idfv", ToValue(deviceInfo.VendorIdentifier()));
    const OptionalText response = Lenient<std::string>(params, "response");
    params.Remove("response");
    if (IsFilled(response))
        params.Set("transaction_data", TransactionData(*response));
    else
        logger.Error("Response Code is empty");
}

void iOSPlatformHelper::Describe(TypeDescription<iOSPlatformHelper>) {}
DESCRIBED_TYPE(iOSPlatformHelper, "gs.analytics.iOSPlatformHelper")

// --- Desktops ---

StandalonePlatformHelper::StandalonePlatformHelper(const system::DeviceInfo &deviceInfo, net::Network &network,
                                                   const services::ClientInformation &info,
                                                   persist::Persistence &persistence)
    : StoredUserHelper(deviceInfo, network, persistence, AndroidTransactions), info(info) {
    userId = info.GetIdentifier<OptionalText>("userId");
}

Dictionary StandalonePlatformHelper::GetQueryData() const {
    return {{"deviceFamily", ToValue(deviceInfo.DeviceFamily())},
            {"os", ToValue(deviceInfo.OsVersion())},
            {"deviceModel", ToValue(deviceInfo.DeviceModel())},
            {"macAddress", ToValue(deviceInfo.MacAddress())}};
}

Dictionary StandalonePlatformHelper::GetAllUserId() const {
    return {{"macAddress", ToValue(deviceInfo.MacAddress())}, {"userId", ToValue(userId)}};
}

OptionalText StandalonePlatformHelper::GetSource() const { return info.GetIdentifier<OptionalText>("source"); }

void StandalonePlatformHelper::Complete(const Dictionary &params) const {
    params.Set("user_id", info.GetIdentifier("userId"));
}

void WindowsPlatformHelper::Describe(TypeDescription<WindowsPlatformHelper>) {}
DESCRIBED_TYPE(WindowsPlatformHelper, "gs.analytics.WindowsPlatformHelper")

void OSXPlatformHelper::Describe(TypeDescription<OSXPlatformHelper>) {}
DESCRIBED_TYPE(OSXPlatformHelper, "gs.analytics.OSXPlatformHelper")

void LinuxPlatformHelper::Describe(TypeDescription<LinuxPlatformHelper>) {}
DESCRIBED_TYPE(LinuxPlatformHelper, "gs.analytics.LinuxPlatformHelper")

// --- Web ---

WebPlatformHelper::WebPlatformHelper(const environment::Environment &env, net::Network &network,
                                     const services::ClientInformation &info)
    : PostingPlatformHelper(network, AndroidTransactions), info(info) {
    const auto socialId = Data::Get<OptionalText>(env.StartupInfo(), "socialId");
    userId = FacebookIdIn(Lenient<std::string>(env.StartupInfo(), "oldSocialId"));
    if (!userId)
        userId = FacebookIdIn(socialId);
}

OptionalText WebPlatformHelper::GetPlatformName() const { return info.GetIdentifier<OptionalText>("platformName"); }

Dictionary WebPlatformHelper::GetAllAtributes() const {
    const Dictionary attributes;
    for (const std::string_view name : {"platformName", "browserVersion", "browserName"})
        attributes.Set(name, info.GetIdentifier(name));
    return attributes;
}

OptionalText WebPlatformHelper::GetSource() const { return info.GetIdentifier<OptionalText>("source"); }

// --- Choosing the helper ---

std::unique_ptr<PlatformHelper> PlatformHelperFactory::CreatePlatformHelper(
    const environment::Environment &env, system::SystemServices &sys, state::StateManager &state, net::Network &network,
    const services::ClientInformation &info, persist::Persistence &persistence) {
    using system::Platform;
    system::DeviceInfo &device = sys.DeviceInfo();
    switch (sys.IsEditor() ? Platform::StandaloneOSX : device.Platform()) {
    case Platform::iOS:
        return di::MakeService<iOSPlatformHelper>(device, state, network, persistence);
    case Platform::Android:
        return di::MakeService<AndroidPlatformHelper>(env, device, state, network, info, persistence);
    case Platform::Web:
        return di::MakeService<WebPlatformHelper>(env, network, info);
    case Platform::StandaloneWindows:
        return di::MakeService<WindowsPlatformHelper>(device, network, info, persistence);
    case Platform::StandaloneOSX:
        return di::MakeService<OSXPlatformHelper>(device, network, info, persistence);
    case Platform::StandaloneLinux:
        return di::MakeService<LinuxPlatformHelper>(device, network, info, persistence);
    case Platform::Undefined:
        break;
    }
    throw APIError("Can't create PlatformHelper");
}

}
