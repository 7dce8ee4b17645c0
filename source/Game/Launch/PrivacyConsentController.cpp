/*
 * Passes the game's logo, with the server filled into its address, and the tracking choice to the
 * consent prompt.
 */
#include "Game/Launch/PrivacyConsentController.h"

#include "Engine/Native/KvUsercentrics.h"
#include "Hostside/Web/ServerRoot.h"

namespace Tarrowby {

void PrivacyConsentController::InitCmp(bool dontTrack) {
    Norvex::KvUsercentrics::InitAndShowFirstPrompt(ServerRoot::Fill("{server}/gameLogos/Tarrowby.png"), dontTrack);
}

}
