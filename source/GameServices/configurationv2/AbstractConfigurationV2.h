#pragma once

#include "GameServices/bootstrap/Bootstrap.h"
#include "GameServices/configurationv2/CacheNames.h"
#include "GameServices/configurationv2/ConfigCache.h"
#include "GameServices/configurationv2/ConfigResult.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/di/Service.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/net/Network.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/system/SystemServices.h"

#include <thread>

namespace gs::zip {
class ZipInputStream;
}

namespace gs::configurationv2 {

// The live configuration: a base that comes with the app, and downloaded changes to it. The server names them by a
// token, which stands for the player's version, and perhaps by a whitelist, which adds changes for chosen players.
//
// Subclasses receive the token and the whitelist, and call Redeem to download the changes. Starting and reading are in
// AbstractConfigurationV2.cpp, all downloads in ConfigDownloads.cpp.
class AbstractConfigurationV2 : public di::Service,
                                public ConfigurationV2,
                                public persist::Persistable,
                                public bootstrap::BootstrapDependency {
public:
    static constexpr std::string_view DEFAULT_BASE_SUBDIR = "config";
    static constexpr int32_t DEFAULT_TIMEOUT = 5000;

    AbstractConfigurationV2(system::SystemServices &sys, file::FileSystem &fs, ConfigCache &cache,
                            environment::Environment &env, persist::DeviceOnlyPersistence &persistence,
                            net::Network &network);
    void OnConstructed() override;
    // Opens the archives that an earlier run has cached, without the network. If one is missing, as in the first run,
    // opens only the base archive that comes with the app.
    void Bootstrap(Delegate<void(bool success)> callback) override;

    Dictionary Gs() const override { return gsConfig; }
    using ConfigurationV2::GetConfig;
    using ConfigurationV2::SetConfig;
    // Throws a MessagePackException if the root can't be decoded.
    Dictionary GetConfig(std::string_view root) override;
    // Throws an APIError unless "config.allowOverride" is set.
    void SetConfig(std::string_view root, const Dictionary &data) override;
    void ReleaseConfig(std::string_view, bool = false) override {}
    std::vector<std::string> RootNames() const override;
    std::vector<std::string> Labels() const override { return cachedLabels; }

    uint32_t PersistableVersion() const override { return 1; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override;

protected:
    using Archive = std::shared_ptr<zip::ZipInputStream>;
    using DownloadCallback = Delegate<void(const ConfigResult &result, const Archive &archive)>;

    // Names the archives that the server offers now; any field may be missing.
    struct Offer {
        OptionalText token;
        Value labels;
        OptionalText whitelist;
    };
    struct TransformThreadArgs {
        Stream &ins;
        Stream &xfms;
        Stream &outs;
        std::string_view root;
        // The archive that the transforms come from, for the log: "xform" or "whitelist".
        std::string_view what;
        // Set by the transform's thread, and read only after that thread has ended.
        bool &hasFailed;
    };

    // Downloads and activates those archives of the offer that are new. If anything fails, the current archives stay in
    // use. Calls the callback exactly once. The time-out is for each download.
    void Redeem(const Offer &offer, const PollCallback &callback, int32_t timeout);
    virtual void Download(const std::string &url, const std::string &path, const std::string &operation,
                          int32_t timeout, const DownloadCallback &callback);
    virtual void NotifyUpdate(const ConfigResult &result, const PollCallback &callback);
    virtual void SetIdle() { isBusy = false; }
    virtual void SetBusy() { isBusy = true; }
    virtual void SetAck() { isBusy = false; }
    // Returns whether a Redeem is already in progress. If so, calls the callback with the result Busy.
    bool RefuseIfBusy(const PollCallback &callback);
    // Calls the callback with the result. What the callback throws is only logged.
    void Answer(const PollCallback &callback, const ConfigResult &result) const;

    virtual void OnConfigurationChange();
    // Deletes the cached archives, as they can't be used any more.
    virtual void BeginAnew();
    // Returns the path or URL of the base that comes with the app.
    virtual std::string GetEmbeddedBaseSourcePath(const std::string &baseID) const;
    // Returns the URL of the server's current base configuration. The app falls back on it if its own version is no
    // longer on the server.
    virtual OptionalText GetResyncBaseSourcePath() const { return std::nullopt; }

    // MakePipelineStream and TransformStep let each transform of a root run on its own thread, which writes into a pipe
    // for the next one.
    virtual std::unique_ptr<Stream> MakePipelineStream() const;
    virtual std::jthread TransformStep(const TransformThreadArgs &args) const;
    virtual void Configure(Stream &stream, const msgpack::Slot &to, const msgpack::Template<void> *tmpl) const;
    // Applies the transforms of one archive to a root. Logs failures, unless `givenUp` tells that nobody needs the
    // result any more.
    void RunTransform(const TransformThreadArgs &args, const std::stop_token &givenUp = {}) const;

    // Returns `url` with a slash at its end. If `url` is missing, uses "config.defaultUrl" from the API descriptor, or
    // else the address of the game's own backend.
    std::string ServiceAddress(const OptionalText &url) const;
    // Returns the address of the token service in these settings, or `otherwise` if they have none.
    static OptionalText TokenServiceIn(const Dictionary &settings, const OptionalText &otherwise = std::nullopt);
    void Save();
    void OnDispose() override { CloseStreams(); }

    const log::DefaultLogger logger{"gs.configurationv2.AbstractConfigurationV2"};
    const Dictionary startupInfo;
    net::Network &network;
    std::string gameId;
    std::string redeemURL;
    bool cacheUseAsync = true;

    // The fingerprints of the base that the app wants, and of the one in the cache; 0 if there is none.
    int64_t baseFP = 0;
    int64_t cachedBaseFP = 0;
    OptionalText cachedToken;
    OptionalText cachedWhitelist;

private:
    struct Update;
    using Report = Delegate<void(bool success)>;

    bool ReadRoot(std::string_view root, const msgpack::Slot &to, const msgpack::Template<void> *tmpl) override;
    void OverrideRoot(std::string_view root, const msgpack::Slot &data, const msgpack::Template<void> *tmpl) override;
    bool ReadOverride(const std::string &root, const msgpack::Slot &to, const msgpack::Template<void> *tmpl);
    bool ReadThroughTransforms(std::string_view root, const msgpack::Slot &to, const msgpack::Template<void> *tmpl);

    void MoveXformOfOlderLayout();
    bool HasCachedArchives() const;
    bool OpenCachedArchives();
    Archive OpenArchive(const std::string &name);
    void CloseStreams();
    void SafeDelete(const OptionalText &name);

    void CacheEmbeddedBase(const Report &report);
    void CopyEmbeddedBase(const std::string &source, const std::string &name);
    void OnEmbeddedBase(const net::NetworkResponse &response, const std::string &source, const Report &report);
    void Resync(const std::string &url, const Report &report);
    bool AdoptCurrentBase(const net::NetworkResponse &response, const std::string &url);
    bool CheckBaseResponse(const net::NetworkResponse &response, const char *which, const std::string &name);
    net::NetworkRequest RequestInto(const std::string &name, net::NetworkRequest::Options options,
                                    net::NetworkRequest::ResponseCallback callback);
    ConfigResult DecodeErrorBody(int32_t status, const std::string &name, std::string_view operation);
    ConfigResult DownloadResult(const net::NetworkResponse &response, const std::string &path,
                                const std::string &operation, int32_t timeout);

    bool IsSound(const Offer &offer) const;
    void DownloadToken(Update update);
    void DownloadWhitelist(Update update, int64_t base, const std::string &token);
    void CheckCachedBaseAndUpdate(const Update &update);
    void DoUpdate(const Update &update, bool cachedOK);
    void Abandon(const Update &update, const ConfigResult &result);
    bool SetCachedBase();
    void SetCachedXform(const Update &update);
    void SetCachedWhitelist(const OptionalText &id, const Archive &archive);

    system::SystemServices &sys;
    file::FileSystem &fs;
    ConfigCache &cache;
    persist::DeviceOnlyPersistence &persistence;
    std::shared_ptr<persist::PersistenceHandle> handle;

    std::string baseSubDir;
    OptionalText startupRedeemURL;
    bool startupAllowOverride = false;
    bool allowOverride = false;
    bool isBusy = false;

    OptionalText cachedXformPath;
    std::vector<std::string> cachedLabels;
    Dictionary gsConfig;
    Archive baseStream;
    Archive xformStream;
    Archive whitelistStream;
};

}
