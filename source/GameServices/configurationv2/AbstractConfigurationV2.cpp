/*
 * Starts the configuration from cached archives and reads its roots. Bootstrap opens the base,
 * xform and whitelist archives that the recovered fields name, or has the embedded base cached
 * first. ReadRoot then takes an override if one is allowed and readable, and otherwise streams the
 * root from the base through one thread for each archive that has transforms for it. Opening the
 * archives and overriding a root both lead to OnConfigurationChange, which reads the settings in
 * "__gs" again. OnConstructed must run before Bootstrap, as it sets baseFP and the persistence
 * handle.
 */
#include "GameServices/configurationv2/AbstractConfigurationV2.h"

#include "Foundation/Lenient.h"
#include "GameServices/configurationv2/TypedRoots.h"
#include "GameServices/data/Data.h"
#include "GameServices/data/TextLists.h"
#include "GameServices/msgpack/MessagePack.h"
#include "GameServices/msgpack/templates/JSONTemplates.h"
#include "GameServices/net/PipelineStream.h"
#include "GameServices/xform/JXform.h"
#include "GameServices/zip/ZipInputStream.h"
#include "Hostside/Web/ServerRoot.h"

#include <deque>
#include <ranges>

namespace gs::configurationv2 {

namespace {

// The steps that transform a part of the configuration while it is read, each on its own thread. The destructor ends
// all threads, even waiting ones, so that none uses the configuration's archives afterwards.
struct Pipeline {
    struct Step {
        std::unique_ptr<Stream> output;
        bool hasFailed = false;
        std::jthread thread;
    };

    // Requests all stops before it closes a stream, so that RunTransform doesn't log the errors
    // that closing causes. Assigning an empty thread joins the old one; before the closing, that
    // could wait forever for a thread blocked on its pipe.
    ~Pipeline() {
        for (Step &step : steps)
            step.thread.request_stop();
        for (const Step &step : steps)
            step.output->Close();
        for (Step &step : steps)
            step.thread = {};
    }

    // Waits for all steps: a step can still fail after it has written a document that seems complete.
    void Finish() {
        // Goes from the last step to the first, since each step reads the output of the one before
        // it: draining an earlier output first would take data from a thread that still reads it.
        for (Step &step : steps | std::views::reverse) {
            step.output->ReadToEnd();
            // TransformStep is virtual and may return an empty thread, on which join would throw.
            if (step.thread.joinable())
                step.thread.join();
            if (step.hasFailed)
                throw msgpack::MessagePackException("A transform has failed");
        }
    }

    // A deque, because adding a step leaves references to the earlier ones valid, and their
    // threads hold a reference to hasFailed.
    std::deque<Step> steps;
};

// Reads from the nested "config" dictionary, which has the same place in the API descriptor and in
// the "__gs" root.
template <typename T>
std::optional<T> ConfigSetting(const Dictionary &settings, std::string_view key) {
    return Lenient<T>(DictionaryAt(settings, "config"), key);
}

}

AbstractConfigurationV2::AbstractConfigurationV2(system::SystemServices &sys, file::FileSystem &fs, ConfigCache &cache,
                                                 environment::Environment &env,
                                                 persist::DeviceOnlyPersistence &persistence, net::Network &network)
    : startupInfo(env.StartupInfo()), network(network), sys(sys), fs(fs), cache(cache), persistence(persistence) {}

void AbstractConfigurationV2::OnConstructed() {
    // A missing or malformed baseID becomes 0, the mark for "no base", and is refused.
    baseFP = FingerprintOfName(ConfigSetting<std::string>(startupInfo, "baseID").value_or("")).value_or(0);
    if (baseFP == 0)
        throw APIError("Missing or invalid config.baseID in API descriptor");
    gameId = data::Data::Get<std::string>(startupInfo, "gameId");
    baseSubDir = ConfigSetting<std::string>(startupInfo, "baseSubDir").value_or(std::string(DEFAULT_BASE_SUBDIR));
    // The startup values are kept apart, as OnConfigurationChange returns to them when the
    // configuration has no such setting.
    startupRedeemURL = ConfigSetting<std::string>(startupInfo, "redeemUrl");
    redeemURL = ServiceAddress(startupRedeemURL);
    allowOverride = startupAllowOverride = ConfigSetting<bool>(startupInfo, "allowOverride").value_or(false);
    handle = persistence.Register(*this);
    sys.OnQuit.Add({this, &AbstractConfigurationV2::CloseStreams});
}

void AbstractConfigurationV2::Bootstrap(Delegate<void(bool)> callback) {
    if (cachedBaseFP != 0) {
        // The path isn't persisted but derived here: the base's name followed by the token. So the
        // same token under another base has another path.
        if (cachedToken)
            cachedXformPath = FingerprintName(cachedBaseFP) + *cachedToken;
        // Must precede the check below, which looks for the xform only at its derived path.
        MoveXformOfOlderLayout();
        if (HasCachedArchives())
            return callback(OpenCachedArchives());
        logger.Warn("An archive of the configuration is missing: beginning anew from the embedded base");
        BeginAnew();
    }
    // Refuses updates during the caching, since an update would fetch the base a second time.
    isBusy = true;
    CacheEmbeddedBase({this, [=, this](bool isCached) {
                           // Cleared before the callback, so that an update begun from within it
                           // isn't refused.
                           isBusy = false;
                           callback(isCached && OpenCachedArchives());
                       }});
}

// Handles an xform that is cached under the bare token. It is moved only if the derived path is
// still free and the token isn't also a fingerprint's name, since a base or whitelist archive
// could have that name.
void AbstractConfigurationV2::MoveXformOfOlderLayout() {
    if (!cachedToken || cache.Exists(*cachedXformPath) || !cache.Exists(*cachedToken) ||
        FingerprintOfName(*cachedToken))
        return;
    try {
        // Only a test: the opened archive is released again before the move.
        OpenArchive(*cachedToken);
    } catch (const Error &) {
        // The file is no archive of the configuration, so it isn't moved.
        return;
    }
    logger.Info("onCachedCB: Moving {0} to {1}", cachedToken, cachedXformPath);
    cache.Move(*cachedToken, *cachedXformPath);
}

// An xform or whitelist that isn't named counts as present, since the base can be used alone.
// Needs cachedXformPath, so Bootstrap derives that first.
bool AbstractConfigurationV2::HasCachedArchives() const {
    return cache.Exists(FingerprintName(cachedBaseFP)) && (!cachedXformPath || cache.Exists(*cachedXformPath)) &&
           (!cachedWhitelist || cache.Exists(*cachedWhitelist));
}

bool AbstractConfigurationV2::OpenCachedArchives() {
    const auto open = [this](const std::string &name) {
        logger.Debug("onCachedCB: Opening {0}", name);
        return OpenArchive(name);
    };
    try {
        // With 0, no base is recorded yet, so the one just cached is recorded as baseFP, without
        // labels.
        if (cachedBaseFP == 0) {
            logger.Debug("onCachedCB: Flushing...");
            cachedBaseFP = baseFP;
            cachedLabels.clear();
            Save();
        }
        baseStream = open(FingerprintName(cachedBaseFP));
        xformStream = cachedXformPath ? open(*cachedXformPath) : nullptr;
        whitelistStream = cachedWhitelist ? open(*cachedWhitelist) : nullptr;
        // Inside the try block, so a "__gs" root that can't be decoded counts like an archive that
        // can't be opened. What the change handlers throw is only logged.
        OnConfigurationChange();
        return true;
    } catch (const Error &error) {
        logger.Error("Error caching base config: {0}", error.Message(), std::current_exception());
        // Deletes the archives, as otherwise every later start would fail in the same way.
        BeginAnew();
        return false;
    }
}

// Closes the streams before it deletes their files. If the app ends before the Save, the old
// record names a deleted base, which HasCachedArchives notices at the next start.
void AbstractConfigurationV2::BeginAnew() {
    CloseStreams();
    SafeDelete(FingerprintName(std::exchange(cachedBaseFP, 0)));
    SafeDelete(std::exchange(cachedXformPath, std::nullopt));
    SafeDelete(std::exchange(cachedWhitelist, std::nullopt));
    cachedToken.reset();
    cachedLabels.clear();
    Save();
}

auto AbstractConfigurationV2::OpenArchive(const std::string &name) -> Archive {
    return std::make_shared<zip::ZipInputStream>(cache.OpenRead(name, true));
}

// Without a baseStream, ReadRoot finds nothing but overrides.
void AbstractConfigurationV2::CloseStreams() { baseStream = xformStream = whitelistStream = nullptr; }

// Only logs a failure, so that BeginAnew still reaches the other files and the Save.
void AbstractConfigurationV2::SafeDelete(const OptionalText &name) {
    logger.Debug("safeDelete: {0}", name);
    try {
        if (name && !name->empty())
            cache.Delete(*name);
    } catch (const Error &error) {
        logger.Error("Failed to delete {0}: {1}", name, error.Message(), std::current_exception());
    }
}

void AbstractConfigurationV2::OnConfigurationChange() {
    const Dictionary settings = GetConfig("__gs");
    gsConfig = settings ? settings : Dictionary();
    logger.Debug("gsConfig={0}", gsConfig);
    RaiseConfigChanged(std::make_shared<configuration::ConfigChangedArgs>(), [this](const std::exception_ptr &error) {
        logger.Error("fireConfigChanged(): Handler threw exception: {0}", MessageOf(error), error);
    });
    // A setting that the new configuration lacks falls back to its startup value, not to that of
    // the previous configuration.
    const OptionalText url = ConfigSetting<std::string>(gsConfig, "redeemUrl");
    redeemURL = ServiceAddress(url ? url : startupRedeemURL);
    logger.Debug("redeemURL={0}", redeemURL);
    allowOverride = ConfigSetting<bool>(gsConfig, "allowOverride").value_or(startupAllowOverride);
}

// An empty url counts as missing. The slash is checked after Fill, so "{server}/1/dev" gains one
// and "{server}/1/dev/" stays as it is.
std::string AbstractConfigurationV2::ServiceAddress(const OptionalText &url) const {
    const std::string address = Hostside::ServerRoot::Fill(
        url && !url->empty() ? *url
                             : ConfigSetting<std::string>(startupInfo, "defaultUrl").value_or("{server}/1/dev/"));
    return address.ends_with('/') ? address : address + '/';
}

OptionalText AbstractConfigurationV2::TokenServiceIn(const Dictionary &settings, const OptionalText &otherwise) {
    // The order sets the precedence: if both keys are present, "url" wins.
    for (const std::string_view key : {"url", "getTokenUrl"})
        if (OptionalText url = ConfigSetting<std::string>(settings, key))
            return url;
    return otherwise;
}

// With the default subdirectory, the baseID "abc" gives a path that ends in "/config/abc.zip".
std::string AbstractConfigurationV2::GetEmbeddedBaseSourcePath(const std::string &baseID) const {
    return Format("{0}/{1}/{2}.zip", sys.StreamingAssetsPath().string(), baseSubDir, baseID);
}

Dictionary AbstractConfigurationV2::GetConfig(std::string_view root) {
    return data::Data::As(GetConfig<Value>(root, &msgpack::JSONValueTemplate::instance()));
}

void AbstractConfigurationV2::SetConfig(std::string_view root, const Dictionary &data) {
    const msgpack::JSONObjectTemplate tmpl(msgpack::JSONValueTemplate::instance());
    SetConfig(root, data, &tmpl);
}

// Includes roots that only a transform archive has, since ReadThroughTransforms can build them
// from an empty map. A name in several archives is listed once, and roots that exist only as
// overrides are left out.
std::vector<std::string> AbstractConfigurationV2::RootNames() const {
    std::vector<std::string> names;
    for (const Archive &archive : {baseStream, xformStream, whitelistStream})
        for (const std::string &name : archive ? archive->EntryNames() : std::vector<std::string>())
            if (std::ranges::find(names, name) == names.end())
                names.push_back(name);
    return names;
}

// An override replaces the whole root, and no transform is applied to it. False means that the
// root wasn't found; undecodable data throws.
bool AbstractConfigurationV2::ReadRoot(std::string_view root, const msgpack::Slot &to,
                                       const msgpack::Template<> *tmpl) {
    if (allowOverride && ReadOverride(std::string(root), to, tmpl))
        return true;
    // Called only within the handlers below, where current_exception still yields the cause.
    const auto failure = [&](const Error &error) {
        return msgpack::MessagePackException(Format("Root {0}: {1}", root, error.Message()), std::current_exception());
    };
    try {
        return baseStream && ReadThroughTransforms(root, to, tmpl);
    } catch (const msgpack::MessagePackException &error) {
        throw failure(error);
    } catch (const EndOfStreamError &error) {
        // The data may be cut off, or a transform has failed and so ended the stream too early.
        throw failure(error);
    }
}

bool AbstractConfigurationV2::ReadOverride(const std::string &root, const msgpack::Slot &to,
                                           const msgpack::Template<> *tmpl) {
    // The root serves as a file name, so it is checked before the cache is asked.
    if (!IsOverrideName(root) || !cache.Exists(root))
        return false;
    try {
        Configure(Require(cache.OpenRead(root, true)), to, tmpl);
        return true;
    } catch (const Error &error) {
        // An unreadable override counts as none, and ReadRoot goes on with the archives.
        logger.Warn("Error loading override config {0}: {1}", root, error.Message(), std::current_exception());
        return false;
    }
}

bool AbstractConfigurationV2::ReadThroughTransforms(std::string_view root, const msgpack::Slot &to,
                                                    const msgpack::Template<> *tmpl) {
    // A root that the base lacks begins as an empty map, which transforms can fill.
    MemoryStream emptyMap(Bytes{msgpack::head::fixMap});
    // GetEntry also selects the entry that the stream yields from here on.
    Stream *input = baseStream->GetEntry(root) ? static_cast<Stream *>(baseStream.get()) : &emptyMap;
    // Declared after emptyMap and so destroyed before it, as a thread may still be reading the
    // map.
    Pipeline pipeline;
    // If all three archives have the root, data flows from the base through the xform thread and
    // its pipe, then through the whitelist thread and its pipe, to Configure. So the whitelist
    // changes what the xform has produced. An archive without the root adds no step.
    for (const auto &[archive, what] : {std::pair(xformStream, "xform"), std::pair(whitelistStream, "whitelist")}) {
        if (!archive || !archive->GetEntry(root))
            continue;
        Pipeline::Step &step = pipeline.steps.emplace_back(Pipeline::Step{MakePipelineStream()});
        step.thread = TransformStep({*input, *archive, *step.output, root, what, step.hasFailed});
        input = step.output.get();
    }
    if (input == &emptyMap) {
        logger.Warn("Cannot find config root {0}", root);
        return false;
    }
    // Decodes on this thread while the steps still write. If it throws, the destructor of the
    // pipeline ends them.
    Configure(*input, to, tmpl);
    // Can throw although `to` is already filled, so its content counts only if this method returns
    // true.
    pipeline.Finish();
    return true;
}

std::unique_ptr<Stream> AbstractConfigurationV2::MakePipelineStream() const {
    return std::make_unique<net::PipelineStream>(4096);
}

// The copy of args still refers to the caller's streams, text and flag, which must therefore
// outlive the thread.
std::jthread AbstractConfigurationV2::TransformStep(const TransformThreadArgs &args) const {
    return std::jthread([this, args](const std::stop_token &givenUp) { RunTransform(args, givenUp); });
}

void AbstractConfigurationV2::RunTransform(const TransformThreadArgs &args, const std::stop_token &givenUp) const {
    const OptionalText failure = xform::JXform::transform(args.ins, args.xfms, args.outs);
    if (givenUp.stop_requested())
        return;
    args.hasFailed = failure.has_value();
    if (failure)
        logger.Error("Error transforming config root {0} by {1}: {2}", args.root, args.what, failure);
    // Flushes after a failure too, so that the reader gets what was written; Finish then turns
    // hasFailed into an exception.
    args.outs.Flush();
}

void AbstractConfigurationV2::Configure(Stream &stream, const msgpack::Slot &to,
                                        const msgpack::Template<> *tmpl) const {
    msgpack::MessagePackUnpacker unpacker(stream);
    msgpack::MessagePack::globalMessagePack().readInto(unpacker, to, tmpl);
}

void AbstractConfigurationV2::OverrideRoot(std::string_view root, const msgpack::Slot &data,
                                           const msgpack::Template<> *tmpl) {
    if (!allowOverride)
        throw APIError("config.allowOverride is not enabled");
    if (!IsOverrideName(root))
        throw APIError("The root {0} cannot be overridden", root);
    const std::string name(root);
    // Missing data removes the override, so the root comes from the archives again.
    if (!data.IsMissing()) {
        // Encodes the data in memory first, so that the earlier override stays if that fails.
        msgpack::MessagePackBufferPacker packer;
        msgpack::MessagePack::globalMessagePack().writeFrom(packer, data, tmpl);
        const std::shared_ptr<Stream> target = cache.OpenWrite(name, true);
        Require(target).Write(packer.takeBytes());
        // Closed before OnConfigurationChange, whose handlers may read this root at once.
        cache.CloseWrite(name, *target);
    } else if (cache.Exists(name)) {
        cache.Delete(name);
    }
    OnConfigurationChange();
}

void AbstractConfigurationV2::Recover(const std::string &, uint32_t storedVersion, const Dictionary &saved) {
    // The fields keep their defaults, so Bootstrap begins with the embedded base.
    if (storedVersion == 0)
        return;
    cachedBaseFP = Lenient<int64_t>(saved, "b").value_or(0);
    cachedToken = Lenient<std::string>(saved, "t");
    cachedWhitelist = Lenient<std::string>(saved, "w");
    cachedLabels = data::TextsOf(ValueAt(saved, "l"));
    // The names lead to files in the cache, so malformed ones are dropped, each without affecting
    // the other. Without a token, Bootstrap derives no xform path.
    if (cachedToken && !IsToken(*cachedToken))
        cachedToken.reset();
    if (cachedWhitelist && FingerprintOfName(*cachedWhitelist).value_or(0) == 0)
        cachedWhitelist.reset();
}

// The keys must match those that Recover reads.
Dictionary AbstractConfigurationV2::Persist(const std::string &) {
    return {{"b", cachedBaseFP},
            {"t", ToValue(cachedToken)},
            {"w", ToValue(cachedWhitelist)},
            {"l", data::ListOf(cachedLabels)}};
}

void AbstractConfigurationV2::Save() {
    if (IsAlive())
        handle->Persist();
}

}
