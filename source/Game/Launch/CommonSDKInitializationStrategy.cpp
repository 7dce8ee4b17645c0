/*
 * Builds the settings of the common client library from the launch parameters and the server's
 * address, then starts its host service with them.
 */
#include "Game/Launch/CommonSDKInitializationStrategy.h"

#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Foundation/Describe.h"
#include "Hostside/Web/ServerRoot.h"

namespace Tarrowby {

void CommonSDKInitializationStrategy::Initialize(const std::map<std::string, std::string> &parameters) {
    namespace Sdk = Kelvane::CommonSdk;
    // Both "gameID" and "locale" must be in the map, as at() throws for a missing key and Init is
    // then not reached.
    Sdk::HostCommonService::Init(Sdk::CommonSettingsBuilder::Create(parameters.at("gameID"))
                                     .ApplicationLocale(parameters.at("locale"))
                                     .ServiceUrlRoot(Uri(ServerRoot::Address()))
                                     .LogServiceEnable(true)
                                     .Build());
}

void CommonSDKInitializationStrategy::Describe(TypeDescription<CommonSDKInitializationStrategy> type) {
    type.Interface<Norvex::ICommonSDKInitializationStrategy>();
}
DESCRIBED_TYPE(CommonSDKInitializationStrategy, "Tarrowby.CommonSDKInitializationStrategy")

}
