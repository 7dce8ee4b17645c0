#pragma once

#include "GameServices/OptionalText.h"
#include "GameServices/configuration/ConfigChangedArgs.h"
#include "GameServices/util/GuardedSignal.h"

namespace gs::configuration {

struct ClientPollConfigResult {
    enum class Code { Success, Timeout, RequestFailed, RateLimitedReached };

    bool Error;
    std::string Message;
    Code ResultCode;
};

// The live configuration as one tree, which the backend keeps current.
class Configuration {
public:
    using PollCallback = Delegate<void(const ClientPollConfigResult &result)>;
    // May be null. All handlers share the same object.
    using ChangeArgs = std::shared_ptr<ConfigChangedArgs>;

    virtual ~Configuration() = default;

    // Returns the configuration with the overlay, if there is one. Each change makes a new tree.
    virtual Dictionary Data() const = 0;
    util::GuardedSignal<Configuration, const ChangeArgs &> OnChange;

    // The groups that the backend has put the player into.
    virtual std::vector<std::string> Labels() const = 0;
    util::GuardedSignal<Configuration> OnLabelsChange;

    virtual OptionalText ConfigFingerprint() const = 0;
    Signal<Configuration> OnConfigFingerprintChange;
    // Whether the backend has answered yet. Only then does ConfigSourceBridgeEnabled tell if there is a
    // ConfigFingerprint.
    virtual bool ConfigSourceReady() const = 0;
    virtual bool ConfigSourceBridgeEnabled() const = 0;

    // A developer's changes to the configuration, or null.
    virtual Dictionary Overlay() const = 0;
    virtual void SetOverlay(const Dictionary &overlay) = 0;

    // Asks the backend for changes at once, in a request of its own. The time-out is in milliseconds; a negative one
    // means the default.
    virtual void Poll(PollCallback callback, int32_t timeout = -1) = 0;

protected:
    // RaiseChange and RaiseLabelsChange log exceptions of the handlers.
    void RaiseChange(const ChangeArgs &args) const;
    void RaiseLabelsChange() const;
    void RaiseFingerprintChange() const { OnConfigFingerprintChange.Raise(); }
};

}
