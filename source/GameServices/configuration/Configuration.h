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
    // May be none. All handlers share them.
    using ChangeArgs = std::shared_ptr<ConfigChangedArgs>;

    virtual ~Configuration() = default;

    // With the overlay, if there is one. A change brings a new tree.
    virtual Dictionary Data() const = 0;
    util::GuardedSignal<Configuration, const ChangeArgs &> OnChange;

    // The groups that the backend has put the player into.
    virtual std::vector<std::string> Labels() const = 0;
    util::GuardedSignal<Configuration> OnLabelsChange;

    virtual OptionalText ConfigFingerprint() const = 0;
    Signal<Configuration> OnConfigFingerprintChange;
    // Whether the backend has said if there is a fingerprint, and whether there is one.
    virtual bool ConfigSourceReady() const = 0;
    virtual bool ConfigSourceBridgeEnabled() const = 0;

    // A developer's changes; may be none.
    virtual Dictionary Overlay() const = 0;
    virtual void SetOverlay(const Dictionary &overlay) = 0;

    // Asks for news without waiting for other requests. Milliseconds; a negative time-out is the usual one.
    virtual void Poll(PollCallback callback, int32_t timeout = -1) = 0;

protected:
    // Both log what a handler throws.
    void RaiseChange(const ChangeArgs &args) const;
    void RaiseLabelsChange() const;
    void RaiseFingerprintChange() const { OnConfigFingerprintChange.Raise(); }
};

}
