/*
 * Carries JSON messages from a native plug-in to its client. The constructor of PluginContext
 * opens the native side, then puts a PluginContextManager on a new scene object, whose name is the
 * address for the messages. Events and logs go to the listener, and logs are also written to the
 * console. A callback goes to the action that was registered under its id.
 */
#include "PluginCoreSdk/PluginContext.h"

#include "CommonSdk/Utils/BuildInfo.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"

#include <cmath>

namespace Kelvane::PluginCore {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.PluginCore";
    static constexpr std::string_view Version = "1.3.0+00008";
    // Milliseconds since the Unix epoch.
    static constexpr int64_t BuildTime = 1752573600000;
};
static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> pluginCoreBuildInfo;

// --- Callbacks ---

int64_t PluginContextManager::Add(Callback callback) {
    constexpr int64_t highest = 1000;
    const auto isTaken = [this](int64_t id) { return std::ranges::count(callbacks, id, &Callback::Id) > 0; };
    // Starts at a random id from 0 to 1000. For instance, 0.4567 gives 456.7, which is rounded to
    // 457.
    callback.Id = std::lrint(SharedRandom().NextFloat() * float(highest));
    // A taken id moves on by one, and 1000 wraps round to 0. With more than 1000 callbacks all of
    // these ids can be in use, and wrapping would loop forever, so the search then counts on
    // upwards: the 1002nd callback gets 1001.
    while (isTaken(callback.Id))
        callback.Id = callbacks.size() > highest ? callback.Id + 1 : (callback.Id + 1) % (highest + 1);
    callbacks.push_back(std::move(callback));
    return callbacks.back().Id;
}

void PluginContextManager::Invoke(const PluginCallback &message) const {
    const auto found = std::ranges::find(callbacks, message.CallbackId, &Callback::Id);
    if (found == callbacks.end())
        throw MissingKeyError(Format("{0} has no callback {1}", PluginName, message.CallbackId));
    // A copy, as the callback may register others.
    const Callback callback = *found;
    // Empty data is read as an empty JSON object, so the action still gets a message of its own
    // type. That object has no text, so the outer message's text is copied in. With data present,
    // the payload keeps its own text.
    const std::shared_ptr<PluginMessage> payload = callback.Read(message.Data.empty() ? "{}" : message.Data);
    if (message.Data.empty())
        payload->Message = message.Message;
    // Read made the payload as the type that was given to Register, so the cast inside the action
    // succeeds.
    callback.Action(*payload);
}

// --- Messages from the native side ---

void PluginContextManager::OnEventReceived(const std::string &json) {
    const auto event = CommonSdk::FromJson<PluginEvent>(json);
    if (Listener)
        Listener->OnEventReceived(event);
}

void PluginContextManager::OnCallbackReceived(const std::string &json) {
    Invoke(CommonSdk::FromJson<PluginCallback>(json));
}

void PluginContextManager::OnLogReceived(const std::string &json) {
    const auto log = CommonSdk::FromJson<PluginLog>(json);
    const std::string text = CreateLogMessage(log);
    if (log.Severity == LogSeverity::WARNING)
        Console::Warning(text);
    else if (log.Severity == LogSeverity::ERROR)
        Console::Error(text);
    else if (log.Severity >= LogSeverity::VERBOSE && log.Severity <= LogSeverity::INFO)
        Console::Log(text);
    // The listener gets the whole record whatever its severity, not the text that was put together
    // for the console.
    if (Listener)
        Listener->OnLogReceived(log);
}

std::string PluginContextManager::CreateLogMessage(const PluginLog &log) const {
    std::string text = Format("GS Plugin Core - {0} - {1}", PluginName, log.Message);
    // Data and stack trace are only added to explain an exception. Without one, the text stays a
    // single line.
    if (log.Exception.empty())
        return text;
    if (log.Data != "{}")
        text += Format("\nData: {0}", log.Data);
    text += Format("\nNative Exception: {0}", log.Exception);
    if (!log.StackTrace.empty())
        text += Format("\nStack:\n{0}", log.StackTrace);
    return text;
}

void PluginContextManager::Describe(TypeDescription<PluginContextManager> type) {
    type.Base<Component>()
        .Methods<&PluginContextManager::OnEventReceived, &PluginContextManager::OnCallbackReceived,
                 &PluginContextManager::OnLogReceived>();
}
DESCRIBED_TYPE(PluginContextManager, "Kelvane.PluginCore.PluginContextManager")

// --- Creating the context ---

PluginContext::PluginContext(IPluginContextListener *listener, const std::string &sceneObjectName) {
    if (!listener)
        throw ArgumentMissingError("listener");
    if (sceneObjectName.empty())
        throw ArgumentMissingError("sceneObjectName");
    context = Require(Type::Find(IHostsidePluginContext::ClassName), IHostsidePluginContext::ClassName)
                  .Create<IHostsidePluginContext>();
    // Must stay the first call on the context, as the native side requires.
    context->open(sceneObjectName);
    // Removes the object of an earlier context with this name before the new one exists. Otherwise
    // two objects would share the name that the native side uses as its address.
    DestroyImmediate(SceneObject::Find(sceneObjectName));
    SceneObject *host = SceneObject::New(sceneObjectName);
    host->SurviveSceneLoads();
    manager = host->AddComponent<PluginContextManager>();
    manager->Listener = listener;
    manager->PluginName = sceneObjectName;
}

}
