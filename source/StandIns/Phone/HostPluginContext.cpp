#include "PluginCoreSdk/PluginContext.h"

#include "Foundation/Describe.h"
#include "StandIns/Phone/SceneMessage.h"
#include "StandIns/Phone/SlowAnswers.h"

namespace StandIns {

using Kelvane::PluginCore::IHostsidePluginContext;

// Passes the messages of native classes on to the game, a frame later.
class HostPluginContext final : public IHostsidePluginContext {
public:
    void open(const std::string &sceneObjectName) override { name = sceneObjectName; }
    void sendMessage(const std::string &entryPoint, const std::string &json) override {
        // The prefix of the name decides under which heading SlowAnswers queues the message. The
        // name is copied now, so a later `open` doesn't redirect messages that are still waiting.
        SlowAnswers::SendLater(name.starts_with("GSStorekit") ? "store" : "notifications",
                               [name = name, entryPoint, json] { SceneMessage::Send(name, entryPoint, json); });
    }

    static void Describe(TypeDescription<HostPluginContext> type) { type.Interface<IHostsidePluginContext>(); }

private:
    std::string name;
};
DESCRIBED_TYPE(HostPluginContext, IHostsidePluginContext::ClassName)

}
