// Whatever message the store's native side sends, the next one is still understood. The input is a byte that chooses
// the entry point, and then the message's JSON.

#include "Foundation/Bytes.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Scene/SceneObject.h"
#include "StorekitSdk/KvStorekit.h"

using namespace Kelvane;
using namespace Kelvane::StorekitSdk;

static void Deliver(PluginCore::PluginContextManager &entryPoints, ByteView input) {
    using Manager = PluginCore::PluginContextManager;
    constexpr void (Manager::*methods[])(const std::string &) = {&Manager::OnEventReceived,
                                                                 &Manager::OnCallbackReceived, &Manager::OnLogReceived};
    try {
        (entryPoints.*methods[input[0] % std::size(methods)])(std::string(ByteView(input.subspan(1)).Text()));
    } catch (const std::exception &) {
        // A message may be refused with an error, which the game would log.
    }
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    if (size == 0)
        return 0;
    {
        KvStorekit store(nullptr, std::make_shared<NullAnalyticsProvider>(StorekitStore::Google),
                         {.gsProvider = std::make_shared<NullGSProvider>(), .disableContext = true});
        auto *entryPoints = SceneObject::New("Store")->AddComponent<PluginCore::PluginContextManager>();
        entryPoints->Listener = &store;
        Deliver(*entryPoints, ByteView(data, size));
        entryPoints->OnEventReceived(
            R"({"Event": "OnInitializeSuccess", "Data": "{\"StorekitProducts\": [{\"ProductId\": \"coins\"}]}"})");
        if (!store.GetStorekitProduct("coins") || store.GetAllProducts().size() != 1)
            abort();
    }
    ResetProcessState();
    return 0;
}
