#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Hostside/Scene/Component.h"
#include "PluginCoreSdk/PluginMessages.h"

// How the phone's native plug-ins call the game. The client of a plug-in creates a PluginContext, and passes its
// Context() to the native classes.
namespace Kelvane::PluginCore {

// The native side of a context. PluginContext finds its class by ClassName, and creates it.
class IHostsidePluginContext {
public:
    static constexpr std::string_view ClassName = "com.kelvane.gs.plugin.core.hostside.HostsidePluginContext";

    virtual ~IHostsidePluginContext() = default;
    // Connects the context with the scene object. Must be called first.
    virtual void open(const std::string &sceneObjectName) = 0;
    // Calls the entry point of the scene object that open() named, on the main thread, after this call has ended.
    virtual void sendMessage(const std::string &entryPoint, const std::string &json) = 0;
};

class PluginContextManager final : public Component {
public:
    struct Callback {
        int64_t Id;
        // Reads the JSON into a new message.
        Delegate<std::shared_ptr<PluginMessage>(const std::string &json)> Read;
        Delegate<void(const PluginMessage &message)> Action;
    };

    static void Describe(TypeDescription<PluginContextManager> type);

    // Returns the id by which the native side calls the action, as often as it likes. The data of its messages is read
    // as a T.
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

    // --- Messages from the native side. A malformed one throws a FormatError. ---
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

// Lets a native plug-in call its client. A second context with the same name replaces the first one.
class PluginContext {
public:
    // Throws an ArgumentMissingError if the listener is null or the name empty.
    PluginContext(IPluginContextListener *listener, const std::string &sceneObjectName);

    // To be passed to the plug-in's native classes.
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
