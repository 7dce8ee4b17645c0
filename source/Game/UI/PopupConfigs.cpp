/*
 * Builds the standard message for trouble and describes the shared popup configurations under
 * their registered names. Trouble returns an ordinary configuration that the caller can still
 * change before it is displayed, as PopupManager does with hasCloseButton.
 */
#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

std::shared_ptr<BasicMessagePopupConfig> BasicMessagePopupConfig::Trouble(std::string mainText) {
    // If the connection is missing, the message says so, instead of blaming the servers.
    const Norvex::ServiceRef<Norvex::IConnectionService> connection;
    // Only this one text is exchanged; others stay as passed. It also stays if there is no
    // connection service to ask.
    if (mainText == "all_error_server" && connection && !connection->Connected())
        mainText = "network_unavailable_body";
    const auto message = std::make_shared<BasicMessagePopupConfig>();
    message->title = "dynamic_title_uhoh";
    message->mainText = std::move(mainText);
    message->affirmativeText = "ok";
    return message;
}

void BasicMessagePopupConfig::Describe(TypeDescription<BasicMessagePopupConfig> type) {
    using Self = BasicMessagePopupConfig;
    type.Base<GenericPopupConfig>().Fields<&Self::hasCloseButton, &Self::imageKey, &Self::buttonImageKey>();
}

void BasicYesNoPopupConfig::Describe(TypeDescription<BasicYesNoPopupConfig> type) {
    type.Base<GenericPopupConfig>()
        .Fields<&BasicYesNoPopupConfig::showTitleBanner, &BasicYesNoPopupConfig::negativeText>();
}

// The base has no data to describe. The field "data" is added by ScriptablePopupConfig<T>, which
// knows its type.
void ScriptablePopupConfig<>::Describe(TypeDescription<ScriptablePopupConfig> type) { type.Base<DataAsset>(); }

// The first four are aliases of PlainPopupConfig, whose Describe is in the header, so just their
// names are registered here.
DESCRIBED_TYPE(GDPRPopupConfig, "Tarrowby.GDPRPopupConfig")
DESCRIBED_TYPE(FacebookSessionExpiredPopupConfig, "Tarrowby.FacebookSessionExpiredPopupConfig")
DESCRIBED_TYPE(ConnectionIssuePopupConfig, "Tarrowby.ConnectionIssuePopupConfig")
DESCRIBED_TYPE(ClockIssuePopupConfig, "Tarrowby.ClockIssuePopupConfig")
DESCRIBED_TYPE(BasicMessagePopupConfig, "Tarrowby.BasicMessagePopupConfig")
DESCRIBED_TYPE(BasicYesNoPopupConfig, "Tarrowby.BasicYesNoPopupConfig")
DESCRIBED_TYPE(ScriptablePopupConfig<>, "Tarrowby.ScriptablePopupConfig")
DESCRIBED_TYPE(ScriptableBasicPopupConfig, "Tarrowby.ScriptableBasicPopupConfig")

}
