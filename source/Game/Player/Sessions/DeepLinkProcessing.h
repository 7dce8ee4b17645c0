#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// The link that brought the player to install the game, and whether it still waits to be acted on.
class DeepLinkProcessing final : public StateComponent {
public:
    DeepLinkProcessing() : StateComponent("deepLinkProcessing") {}

    STORED_KEY(DeepLinkValueOnInstall, "deepLinkValueOnInstall", std::string, "", WriteBack);
    STORED_KEY(HasDeepLinkInstallToProcess, "hasDeepLinkInstallToProcess", bool, false, WriteBack);
};

}
