#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Hostside/Scene/Component.h"
#include "PluginCoreSdk/PluginMessages.h"

// How a native plug-in and its client find each other. The client has a context: a scene object of a name of its own,
// which lives for the whole app. The plug-in's native classes get the native context of the same name, and answer
// through it to the entry points of the PluginContextManager on that object.
namespace Kelvane::PluginCore {

// The native side of a context. It is found by the name of its class.
class IHostsidePluginContext {
public:
    static constexpr std::string_view ClassName = "com.kelvane.gs.plugin.core.hostside.HostsidePluginContext";

    virtual ~IHostsidePluginContext() = default;
    // Comes first.
    virtual void open(const std::string &sceneObjectName) = 0;
    // Has the entry point of that object called on the main thread, never within this call.
    virtual void sendMessage(const std::string &entryPoint, const std::string &json) = 0;
};

class PluginContextManager final : public Component {
public:
    struct Callback {
        int64_t Id;
        // A new payload, read from the JSON.
        Delegate<std::shared_ptr<PluginMessage>(const std::string &json)> Read;
        Delegate<void(const PluginMessage &message)> Action;
    };

    static void Describe(TypeDescription<PluginContextManager> type);

    // The native side quotes the id in its callback messages, as often as it likes. T is what their data is read into.
    template <std::derived_from<PluginMessage> T>
    int64_t Register(Delegate<void(const T &message)> action) {
        return Add(
            {0,
             [](const std::string &json) -> std::shared_ptr<PluginMessage> {
                 return std::make_shared<T>(CommonSdk::FromJson<T>(json));
             },
             [action = std::move(action)](const PluginMessage &message) { action(dynamic_cast<const T &>(message)); }});
    }
    void Invoke(const PluginCallback &message) const;

    // --- The entry points. What is no such message is a FormatError. ---
    void OnEventReceived(const std::string &json);
    void OnCallbackReceived(const std::string &json);
    void OnLogReceived(const std::string &json);

    Ref<IPluginContextListener> Listener;
    std::string PluginName;

private:
    int64_t Add(Callback callback);
    std::string CreateLogMessage(const PluginLog &log) const;

    std::vector<Callback> callbacks;
};

// Belongs to the client of the plug-in. A second one of the same name takes the place of the first.
class PluginContext {
public:
    // Both are needed: an ArgumentMissingError names the one that isn't there.
    PluginContext(IPluginContextListener *listener, const std::string &sceneObjectName);

    // For the native classes.
    const std::shared_ptr<IHostsidePluginContext> &Context() const { return context; }
    template <std::derived_from<PluginMessage> T>
    int64_t RegisterCallback(Delegate<void(const T &message)> action) const {
        return manager->Register<T>(std::move(action));
    }

private:
    std::shared_ptr<IHostsidePluginContext> context;
    Ref<PluginContextManager> manager;
};

}
