#include "PluginCoreSdk/PluginContext.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"

namespace StandIns {

using Kelvane::PluginCore::IHostsidePluginContext;

// Passes on what native classes have to say, a frame later.
class HostPluginContext final : public IHostsidePluginContext {
public:
    void open(const std::string &sceneObjectName) override { name = sceneObjectName; }
    void sendMessage(const std::string &entryPoint, const std::string &json) override {
        Norvex::Services::Async()->OnNextFrame(
            [name = name, entryPoint, json] { Guarded([&] { Deliver(name, entryPoint, json); }); });
    }

    static void Describe(TypeDescription<HostPluginContext> type) { type.Interface<IHostsidePluginContext>(); }

private:
    static void Deliver(const std::string &name, const std::string &entryPoint, const std::string &json) {
        const SceneObject *receiver = SceneObject::Find(name);
        if (!receiver)
            return;
        const Value arguments[] = {json};
        for (Component *component : receiver->GetComponents<Component>())
            if (Type::OfObject(*component).FindMethod(entryPoint))
                return void(Instance::Of(*component).Call(entryPoint, arguments));
    }

    std::string name;
};
DESCRIBED_TYPE(HostPluginContext, IHostsidePluginContext::ClassName)

}
