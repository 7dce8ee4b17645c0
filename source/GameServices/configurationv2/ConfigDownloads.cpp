#include "GameServices/configurationv2/AbstractConfigurationV2.h"

#include "Foundation/FileStream.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/data/TextLists.h"
#include "GameServices/zip/ZipInputStream.h"

namespace gs::configurationv2 {

// An update of the configuration that Redeem has begun. Its archives have names of their own, so the old ones stay
// readable until they are replaced.
struct AbstractConfigurationV2::Update {
    Offer offer;
    PollCallback callback;
    int32_t timeout;
    // The names under which this update has cached its archives, and the archives, if they could be opened.
    OptionalText xformPath;
    Archive xform;
    OptionalText whitelistPath;
    Archive whitelist;
};

void AbstractConfigurationV2::CacheEmbeddedBase(const Report &report) {
    const std::string name = FingerprintName(baseFP);
    const std::string source = GetEmbeddedBaseSourcePath(name);
    logger.Debug("cacheEmbeddedBase: baseStoreName=\"{0}\", srcPathOrURL=\"{1}\"", name, source);
    net::NetworkRequest request;
    try {
        if (Contains(source, "://"))
            request = RequestInto(name, {.url = source, .streamUseAsync = cacheUseAsync, .ignoreConnectivity = true},
                                  [=, this](const auto &response) { OnEmbeddedBase(response, source, report); });
        else
            CopyEmbeddedBase(source, name);
    } catch (const Error &error) {
        SafeDelete(name);
        logger.Error("Error caching embedded base config {0}: {1}", name, error.Message(), std::current_exception());
        return report(false);
    }
    request.DownloadStream ? network.Load(std::move(request)) : report(true);
}

void AbstractConfigurationV2::CopyEmbeddedBase(const std::string &source, const std::string &name) {
    const std::shared_ptr<Stream> target = cache.OpenWrite(name, true);
    Require(fs.OpenRead(source, false, true), "embedded base").CopyTo(Require(target, "cache"));
    logger.Debug("Copied {0} to {1}", source, name);
    cache.CloseWrite(name, *target);
}

void AbstractConfigurationV2::OnEmbeddedBase(const net::NetworkResponse &response, const std::string &source,
                                             const Report &report) {
    const std::string name = FingerprintName(baseFP);
    if (CheckBaseResponse(response, "embedded", name)) {
        logger.Debug("Downloaded {0} to {1}", source, name);
        return report(true);
    }
    const bool isUnknown = response.Result == net::NetworkResult::Success && response.Status == 404;
    const OptionalText url = isUnknown ? GetResyncBaseSourcePath() : std::nullopt;
    url ? Resync(*url, report) : report(false);
}

void AbstractConfigurationV2::Resync(const std::string &url, const Report &report) {
    baseFP = 0;
    net::NetworkRequest request;
    try {
        request = RequestInto(std::string(RESYNC_NAME),
                              {.url = url, .streamUseAsync = cacheUseAsync, .ignoreConnectivity = true},
                              [=, this](const auto &response) { report(AdoptCurrentBase(response, url)); });
    } catch (const Error &error) {
        logger.Error("Error downloading current base: {0}", error.Message(), std::current_exception());
        return report(false);
    }
    network.Load(std::move(request));
}

bool AbstractConfigurationV2::AdoptCurrentBase(const net::NetworkResponse &response, const std::string &url) {
    const std::string downloaded(RESYNC_NAME);
    if (!CheckBaseResponse(response, "current", downloaded))
        return false;
    const std::string name = response.Header("x-gs-fingerprint").value_or("");
    baseFP = name == cachedWhitelist ? 0 : FingerprintOfName(name).value_or(0);
    if (baseFP == 0 || baseFP == cachedBaseFP)
        SafeDelete(downloaded);
    else
        cache.Move(downloaded, name, true);
    if (baseFP == 0)
        logger.Error("No X-GS-Fingerprint header found when downloading current base");
    else
        logger.Debug("Downloaded {0} to {1}", url, name);
    return baseFP != 0;
}

// Whether the download of the base has succeeded. If not, deletes the file of this name.
bool AbstractConfigurationV2::CheckBaseResponse(const net::NetworkResponse &response, const char *which,
                                                const std::string &name) {
    if (response.Result == net::NetworkResult::Timeout)
        logger.Error("Timed out downloading {0} base", which);
    else if (response.Result != net::NetworkResult::Success)
        logger.Error("Error downloading {0} base: {1}", which, response.ErrorMessage);
    else if (response.Status != 200)
        DecodeErrorBody(response.Status, name, Format("caching {0} base", which));
    else
        return true;
    SafeDelete(name);
    return false;
}

// Returns a request whose response body is written to the cache under this name. The file is closed before the callback
// is called. If it couldn't be written, the response counts as failed.
net::NetworkRequest AbstractConfigurationV2::RequestInto(const std::string &name, net::NetworkRequest::Options options,
                                                         net::NetworkRequest::ResponseCallback callback) {
    const std::shared_ptr<Stream> target = cache.OpenWrite(name, true);
    Require(target, "cache");
    options.downloadStream = target;
    options.callback = {this, [=, this](net::NetworkResponse response) {
                            try {
                                cache.CloseWrite(name, *target);
                            } catch (const Error &error) {
                                response.Result = net::NetworkResult::Unknown;
                                response.ErrorMessage = error.Message();
                            }
                            callback(response);
                        }};
    return net::NetworkRequest(std::move(options));
}

ConfigResult AbstractConfigurationV2::DecodeErrorBody(int32_t status, const std::string &name,
                                                      std::string_view operation) {
    OptionalText text;
    Dictionary body = nullptr;
    try {
        text = cache.ReadAllText(name);
        if (text && text->starts_with('{'))
            body = Json::Parse(*text).AsDictionary();
    } catch (const Error &) {
        // The body isn't JSON, so its whole text is used as the message.
    }
    const auto code = ConfigError(Lenient<int32_t>(body, "code").value_or(0));
    const std::string message = Lenient<std::string>(body, "message").value_or(text.value_or("Unknown error"));
    logger.Error("Error {0}: {1}{2}: {3}", operation, status, code == ConfigError::NONE ? "" : ": " + ToText(code),
                 message);
    return {ConfigResult::Code::RedeemHTTPError, code, status, message};
}

void AbstractConfigurationV2::Download(const std::string &url, const std::string &path, const std::string &operation,
                                       int32_t timeout, const DownloadCallback &callback) {
    logger.Debug("download: url=\"{0}\", path=\"{1}\", operation=\"{2}\")", url, path, operation);
    const auto answer = [=, this](const ConfigResult &result, const Archive &archive = nullptr) {
        try {
            callback(result, archive);
        } catch (...) {
            logger.Error("ExecCallback(3): Callback threw an exception: ", std::current_exception());
        }
    };
    const auto onResponse = [=, this](const net::NetworkResponse &response) {
        if (const ConfigResult result = DownloadResult(response, path, operation, timeout); result.IsError())
            return answer(result);
        logger.Debug("Downloaded {0} to {1}", url, path);
        try {
            answer({ConfigResult::Code::Changed}, OpenArchive(path));
        } catch (const Error &error) {
            logger.Error("Error opening zip stream {0}: {1}", path, error.Message());
            answer({.Result = ConfigResult::Code::RedeemError, .Message = error.Message()});
        }
    };

    net::NetworkRequest request;
    try {
        request = RequestInto(path, {.url = url, .timeout = timeout}, onResponse);
    } catch (const SharingViolationError &error) {
        logger.Warn("Sharing violation (download already in progress?) on path {0}", path);
        return answer({.Result = ConfigResult::Code::Busy, .Message = error.Message()});
    } catch (const Error &error) {
        logger.Error("Exception: {0}", error.Message());
        return answer({.Result = ConfigResult::Code::RedeemError, .Message = error.Message()});
    }
    network.Load(std::move(request));
}

ConfigResult AbstractConfigurationV2::DownloadResult(const net::NetworkResponse &response, const std::string &path,
                                                     const std::string &operation, int32_t timeout) {
    logger.Debug("download: response.Result={0}", response.Result);
    if (response.Result == net::NetworkResult::Timeout) {
        logger.Error("Timed out {0}", operation);
        return {.Result = ConfigResult::Code::RedeemTimeout, .Message = Format("Timed out after {0}ms", timeout)};
    }
    if (response.Result != net::NetworkResult::Success) {
        logger.Error("Error {0}: {1}", operation, response.ErrorMessage);
        return {.Result = ConfigResult::Code::RedeemNetworkError, .Message = response.ErrorMessage};
    }
    return response.Status == 200 ? ConfigResult{ConfigResult::Code::Changed}
                                  : DecodeErrorBody(response.Status, path, operation);
}

void AbstractConfigurationV2::Redeem(const Offer &offer, const PollCallback &callback, int32_t timeout) {
    logger.Debug("redeem: newToken=\"{0}\", cachedToken=\"{1}\"", offer.token, cachedToken);
    logger.Debug("redeem: newWhitelist=\"{0}\", cachedWhitelist=\"{1}\"", offer.whitelist, cachedWhitelist);
    logger.Debug("redeem: baseFP={0}, cachedBaseFP={1}", baseFP, cachedBaseFP);
    logger.Debug("redeem: isBusy={0}", isBusy);
    const auto refuse = [&](const char *reason) {
        logger.Warn(reason);
        Answer(callback, {.Result = ConfigResult::Code::RedeemError, .Message = reason});
    };
    if (baseFP == 0)
        return refuse("Redeem with invalid embedded base");
    if (RefuseIfBusy(callback))
        return;
    if (!IsSound(offer))
        return refuse("Redeem with invalid token or whitelist");

    const Update update{offer, callback, timeout < 0 ? DEFAULT_TIMEOUT : timeout};
    if (offer.token && (offer.token != cachedToken || baseFP != cachedBaseFP)) {
        SetBusy();
        DownloadToken(update);
    } else if (offer.whitelist && offer.whitelist != cachedWhitelist) {
        SetBusy();
        DownloadWhitelist(update, cachedBaseFP, cachedToken.value_or(""));
    } else {
        offer.token || offer.whitelist ? SetAck() : SetIdle();
        if (baseFP == cachedBaseFP)
            return Answer(callback, {ConfigResult::Code::Unchanged});
        // Marks the update as in progress before the check, since the check may fetch the base, which must not begin
        // twice.
        isBusy = true;
        CheckCachedBaseAndUpdate(update);
    }
}

bool AbstractConfigurationV2::IsSound(const Offer &offer) const {
    if (offer.token && !IsToken(*offer.token))
        return false;
    if (!offer.whitelist || offer.whitelist == ZERO_FPNAME)
        return true;
    const std::optional<int64_t> whitelist = FingerprintOfName(*offer.whitelist);
    return whitelist && whitelist != baseFP && whitelist != cachedBaseFP;
}

void AbstractConfigurationV2::DownloadToken(Update update) {
    const std::string base = FingerprintName(baseFP);
    const std::string token = *update.offer.token;
    Download(Format("{0}games/{1}/xforms/{2}/{3}", redeemURL, gameId, base, token), base + token, "redeeming token",
             update.timeout, [=, this](const ConfigResult &result, const Archive &archive) mutable {
                 if (!result.IsBusy())
                     update.xformPath = base + token;
                 update.xform = archive;
                 archive ? DownloadWhitelist(update, baseFP, token) : Abandon(update, result);
             });
}

// Downloads the offer's whitelist if there is a new one, then goes on with the update.
void AbstractConfigurationV2::DownloadWhitelist(Update update, int64_t base, const std::string &token) {
    const OptionalText id = update.offer.whitelist;
    if (!id || id == cachedWhitelist || id == ZERO_FPNAME)
        return CheckCachedBaseAndUpdate(update);
    Download(Format("{0}games/{1}/xforms/{2}/{3}/wl/{4}", redeemURL, gameId, FingerprintName(base), token, id), *id,
             "redeeming whitelist xforms", update.timeout,
             [=, this](const ConfigResult &result, const Archive &archive) mutable {
                 if (!result.IsBusy())
                     update.whitelistPath = id;
                 update.whitelist = archive;
                 archive ? CheckCachedBaseAndUpdate(update) : Abandon(update, result);
             });
}

void AbstractConfigurationV2::CheckCachedBaseAndUpdate(const Update &update) {
    logger.Debug("checkCachedBaseAndUpdate: baseFP={0}, cachedBaseFP={1}", baseFP, cachedBaseFP);
    if (baseFP == cachedBaseFP)
        DoUpdate(update, true);
    else
        CacheEmbeddedBase([=, this](bool cachedOK) { DoUpdate(update, cachedOK); });
}

void AbstractConfigurationV2::DoUpdate(const Update &update, bool cachedOK) {
    logger.Debug("doUpdate: baseFP={0}, cachedBaseFP={1}", baseFP, cachedBaseFP);
    if (!cachedOK || (baseFP != cachedBaseFP && !SetCachedBase())) {
        logger.Debug("doUpdate: cachedOK == false, cleaning up");
        return Abandon(update,
                       {ConfigResult::Code::RedeemError, ConfigError::ERROR, 0,
                        Format("Error caching embedded base config {0} ({1})", baseFP, FingerprintName(baseFP))});
    }
    if (update.xform)
        SetCachedXform(update);
    if (update.whitelist)
        SetCachedWhitelist(update.offer.whitelist, update.whitelist);
    else if (update.offer.whitelist == ZERO_FPNAME && cachedWhitelist)
        SetCachedWhitelist(std::nullopt, nullptr);
    NotifyUpdate({ConfigResult::Code::Changed}, update.callback);
}

void AbstractConfigurationV2::Abandon(const Update &update, const ConfigResult &result) {
    for (const Archive &archive : {update.xform, update.whitelist})
        if (archive)
            archive->Close();
    SafeDelete(update.xformPath);
    SafeDelete(update.whitelistPath);
    SetIdle();
    Answer(update.callback, result);
}

// Replaces the old base only once the new one has turned out to be an archive.
bool AbstractConfigurationV2::SetCachedBase() {
    logger.Debug("setCachedBase: baseFP=\"{0}\", cachedBaseFP=\"{1}\"{2}", baseFP, cachedBaseFP,
                 baseStream ? ", opened" : "");
    try {
        baseStream = OpenArchive(FingerprintName(baseFP));
    } catch (const Error &error) {
        logger.Error("Error opening zip stream {0}: {1}", FingerprintName(baseFP), error.Message());
        SafeDelete(FingerprintName(baseFP));
        return false;
    }
    SafeDelete(FingerprintName(std::exchange(cachedBaseFP, baseFP)));
    return true;
}

void AbstractConfigurationV2::SetCachedXform(const Update &update) {
    logger.Debug("setCachedXform: newToken=\"{0}\", cachedToken=\"{1}\"{2}", update.offer.token, cachedToken,
                 xformStream ? ", opened" : "");
    xformStream = update.xform;
    if (cachedXformPath != update.xformPath)
        SafeDelete(std::exchange(cachedXformPath, update.xformPath));
    cachedToken = update.offer.token;
    if (update.offer.labels.IsList())
        cachedLabels = data::TextsOf(update.offer.labels);
}

void AbstractConfigurationV2::SetCachedWhitelist(const OptionalText &id, const Archive &archive) {
    logger.Debug("setCachedWhitelist: newWhitelist=\"{0}\", cachedWhitelist=\"{1}\"{2}", id, cachedWhitelist,
                 whitelistStream ? ", opened" : "");
    whitelistStream = archive;
    SafeDelete(std::exchange(cachedWhitelist, id));
}

void AbstractConfigurationV2::NotifyUpdate(const ConfigResult &result, const PollCallback &callback) {
    SetAck();
    Save();
    try {
        OnConfigurationChange();
    } catch (const Error &error) {
        logger.Error("Exception: {0}", error.Message(), std::current_exception());
        return Answer(callback, {.Result = ConfigResult::Code::RedeemError, .Message = error.Message()});
    }
    Answer(callback, result);
}

bool AbstractConfigurationV2::RefuseIfBusy(const PollCallback &callback) {
    if (!isBusy)
        return false;
    logger.Warn("Redeem already in progress");
    Answer(callback, {.Result = ConfigResult::Code::Busy, .Message = "Redeem already in progress"});
    return true;
}

void AbstractConfigurationV2::Answer(const PollCallback &callback, const ConfigResult &result) const {
    try {
        callback(result);
    } catch (...) {
        logger.Error("ExecCallback(2): Callback threw an exception: ", std::current_exception());
    }
}

}
