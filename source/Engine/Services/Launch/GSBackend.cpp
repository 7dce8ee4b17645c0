#include "Engine/Services/Launch/GSBackend.h"

#include "CommonSdk/Settings/CommonSdkPrefs.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/ClientFuture.h"
#include "Engine/Services/Launch/LocalClient.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Norvex {

// What the client libraries log, until the live configuration says more.
static void SetLogLevels() {
    using namespace Kelvane::CommonSdk;
    const CommonSdkPrefs &prefs = CommonSdkPrefs::Instance();
    if (!prefs.disablePrefsLogConfig)
        prefs.SetLoggers(RuntimeEnvironment::Production);
}

GSBackend::GSBackend(const Config &config)
    : config(config), client(MakeLocalClient(*config.environmentData, config.baseConfig, config.baseState)) {
    SetLogLevels();
    Services::Blockade()->Add(*config.token);
    Services::Async()->OnNextFrame(Delegate(this, &GSBackend::OnClientReady));
}

void GSBackend::OnClientReady() {
    Services::Container().BindInstance<gs::Client>(client);
    ServiceRef<ClientFuture>()->SetValue(client.get());
    Services::Blockade()->Remove(*config.token);
}

void GSBackend::Describe(TypeDescription<GSBackend> type) {
    type.Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(GSBackend, "Norvex.GSBackend")

}
