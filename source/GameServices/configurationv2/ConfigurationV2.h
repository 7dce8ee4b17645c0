#pragma once

#include "GameServices/configuration/ConfigChangedArgs.h"
#include "GameServices/util/GuardedSignal.h"

#include "Foundation/Value.h"

namespace gs::msgpack {
struct Slot;
template <typename T>
class Template;
}

namespace gs::configurationv2 {

struct ConfigResult;

// The live configuration as named documents, its roots.
class ConfigurationV2 {
public:
    using PollCallback = Delegate<void(const ConfigResult &result)>;
    // May be null. All handlers share the same object.
    using ChangeArgs = std::shared_ptr<configuration::ConfigChangedArgs>;

    virtual ~ConfigurationV2() = default;

    // The root "__gs", with the client's own settings.
    virtual Dictionary Gs() const = 0;
    // Null if the root is missing or not a dictionary.
    virtual Dictionary GetConfig(std::string_view root) = 0;
    // Overrides a root on this device; null ends the override.
    virtual void SetConfig(std::string_view root, const Dictionary &data) = 0;
    // Reads a root as any type. Without a template, uses that of the type. To call these functions, include
    // TypedRoots.h.
    template <typename T>
    T GetConfig(std::string_view root, const msgpack::Template<void> *tmpl);
    template <typename T>
    T GetConfig(std::string_view root, T instance, const msgpack::Template<void> *tmpl);
    template <typename T>
    void SetConfig(std::string_view root, const T &data, const msgpack::Template<void> *tmpl);
    virtual void ReleaseConfig(std::string_view root, bool recompute = false) = 0;
    virtual std::vector<std::string> RootNames() const = 0;
    virtual std::vector<std::string> Labels() const = 0;
    util::GuardedSignal<ConfigurationV2, const ChangeArgs &> ConfigChanged;

    // The time-out is in milliseconds; a negative one means the default.
    virtual void Poll(PollCallback callback, int32_t timeout = -1) = 0;

protected:
    // Returns false if there is no such root.
    virtual bool ReadRoot(std::string_view root, const msgpack::Slot &to, const msgpack::Template<void> *tmpl) = 0;
    virtual void OverrideRoot(std::string_view root, const msgpack::Slot &data,
                              const msgpack::Template<void> *tmpl) = 0;
    void RaiseConfigChanged(const ChangeArgs &args, const Delegate<void(const std::exception_ptr &)> &onError) const {
        ConfigChanged.Raise(onError, args);
    }
};

}
