#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <map>

// Tuning by a server (DTS): an adapter writes a request about the player and the level, and reads the answer. Nothing
// sends the requests yet, so the wrapper that the game binds is disabled.
namespace Tarrowby {

class AbstractDTSAdapter : public DataAsset {
public:
    using Callback = Delegate<void(const Value &response)>;

    // The request's id. Nothing sends requests yet: the code that does will have to set it and call externalCallback.
    std::string currentUuid;
    Dictionary functionSpecificConfig = nullptr;
    Callback externalCallback;

    // The name under which the server knows the request.
    virtual std::string DTSFunctionName() const = 0;
    // The data about the player and the level that the request sends to the tuning server.
    const Dictionary &DTSDefaultValues() const { return defaultValues; }
    void SetDTSDefaultValues(Dictionary values) { defaultValues = std::move(values); }
    // The identifier with which Execute was called last.
    const std::string &CurrentIdentifier() const { return currentIdentifier; }

    virtual bool CanExecute(const std::string &identifier) const { return true; }
    // Sends the request. If that isn't possible, calls back immediately with null.
    void Execute(const std::string &identifier, const Callback &callback = {});

    virtual void ParseResponse(const Dictionary &response);
    const Dictionary &GetResponse() const { return parsedResponse; }
    // Whether the current response is valid. The next request makes it invalid.
    bool IsResponseValid() const { return isResponseValid; }
    void InvalidateResponse() { isResponseValid = false; }

    static void Describe(TypeDescription<AbstractDTSAdapter> type);

protected:
    virtual void PopulateDTSDefaultValues() { defaultValues = Dictionary(); }
    virtual void Process() {}

    bool isResponseValid = false;

private:
    Dictionary defaultValues = nullptr;
    Dictionary parsedResponse = nullptr;
    std::string currentIdentifier;
};

class IDTSWrapper {
public:
    // The adapters by their own classes.
    using AdapterMap = std::map<const Type *, Ref<AbstractDTSAdapter>>;

    virtual ~IDTSWrapper() = default;
    virtual bool Enabled() const = 0;
    virtual const AdapterMap &Adapters() const = 0;
    // Null for an adapter that isn't in use.
    virtual AbstractDTSAdapter *GetAdapter(const Type &type) = 0;
    template <std::derived_from<AbstractDTSAdapter> T>
    T *GetAdapter() {
        return dynamic_cast<T *>(GetAdapter(Type::Of<T>()));
    }
    // Null if there is nothing to report.
    virtual Dictionary GetRoundEndAnalyticsData() const = 0;
};

class DTSWrapper final : public IDTSWrapper, public Target {
public:
    struct Config {
        AdapterMap Adapters;
    };

    explicit DTSWrapper(const Config &config);
    static void Describe(TypeDescription<DTSWrapper> type);

    bool Enabled() const override { return false; }
    const AdapterMap &Adapters() const override { return config.Adapters; }
    using IDTSWrapper::GetAdapter;
    AbstractDTSAdapter *GetAdapter(const Type &type) override;
    Dictionary GetRoundEndAnalyticsData() const override { return nullptr; }

    // Called when the app is initialised, or earlier if an adapter is asked for.
    void Initialize() { initialized = true; }
    bool IsInitialized() const { return initialized; }

private:
    const Config config;
    bool initialized = false;
};

}
