#include "PluginCoreSdk/PluginContext.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "StandIns/Phone/SceneMessage.h"

namespace StandIns {

using Kelvane::PluginCore::IHostsidePluginContext;

// Passes on what native classes have to say, a frame later.
class HostPluginContext final : public IHostsidePluginContext {
public:
    void open(const std::string &sceneObjectName) override { name = sceneObjectName; }
    void sendMessage(const std::string &entryPoint, const std::string &json) override {
        Norvex::Services::Async()->OnNextFrame(
            [name = name, entryPoint, json] { SceneMessage::Send(name, entryPoint, json); });
    }

    static void Describe(TypeDescription<HostPluginContext> type) { type.Interface<IHostsidePluginContext>(); }

private:
    std::string name;
};
DESCRIBED_TYPE(HostPluginContext, IHostsidePluginContext::ClassName)

}
