/*
 * Replaces the steps of the configuration classes that need threads or local files, and builds the
 * two web variants on that. Each transform runs to its end within TransformStep and leaves its
 * output in a memory stream, which the next step, or Configure at the end, rewinds and reads. The
 * base is addressed by URL instead of by file path.
 */
#pragma once

#include "GameServices/configurationv2/OOBConfigurationV2.h"
#include "GameServices/configurationv2/PollingConfigurationV2.h"

namespace gs::configurationv2 {

// Adapts a configuration class to the web, which has neither threads nor files that came with the app: the base
// configuration is fetched from the server, and transforms run one after the other in memory.
template <typename Variant>
class ThreadFree : public Variant {
public:
    using Variant::Variant;

    void OnConstructed() override {
        Variant::OnConstructed();
        // Comes after the base class's start, so it overrides a value set there.
        this->cacheUseAsync = false;
    }

protected:
    std::string CurrentBaseAt(const std::string &server) const {
        // The server address must end in a slash. For the game "g1", "games/g1/bases/current" is
        // appended to it.
        return Format("{0}games/{1}/bases/current", server, this->gameId);
    }

private:
    std::string GetEmbeddedBaseSourcePath(const std::string &baseID) const override {
        return Format("{0}bases/{1}", this->redeemURL, baseID);
    }
    std::unique_ptr<Stream> MakePipelineStream() const override { return std::make_unique<MemoryStream>(); }
    std::jthread TransformStep(const typename Variant::TransformThreadArgs &args) const override {
        // Writing left the position at the end; without the rewind, the transform would find
        // nothing to read.
        args.ins.SetPosition(0);
        this->RunTransform(args);
        // An empty thread: the work is done, so there is nothing to join.
        return {};
    }
    void Configure(Stream &stream, const msgpack::Slot &to, const msgpack::Template<void> *tmpl) const override {
        stream.SetPosition(0);
        Variant::Configure(stream, to, tmpl);
    }
};

class WebOOBConfigurationV2 final : public ThreadFree<OOBConfigurationV2> {
public:
    WebOOBConfigurationV2(system::SystemServices &sys, file::FileSystem &fs, ConfigCache &cache,
                          environment::Environment &env, persist::DeviceOnlyPersistence &persistence,
                          net::Network &network, oob::OOBManager &oob, connection::Connection &conn);

    static void Describe(TypeDescription<WebOOBConfigurationV2> type);

private:
    void OnConfigurationChange() override;
    OptionalText GetResyncBaseSourcePath() const override;

    const OptionalText startupServerURL;
    // Empty until an address is known.
    OptionalText serverURL;
};

class WebPollingConfigurationV2 final : public ThreadFree<PollingConfigurationV2> {
public:
    using ThreadFree::ThreadFree;

    static void Describe(TypeDescription<WebPollingConfigurationV2> type);

private:
    OptionalText GetResyncBaseSourcePath() const override { return CurrentBaseAt(serverURL); }
};

}
