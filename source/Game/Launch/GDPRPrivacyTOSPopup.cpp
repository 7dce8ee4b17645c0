/*
 * Gives the popup's canvas its own sorting layer, records the player's acceptance and opens the
 * two legal pages. Acceptance is kept among the user's completed tutorials.
 */
#include "Game/Launch/GDPRPrivacyTOSPopup.h"

#include "Game/Configuration/Constants/EUTOSCountries.h"
#include "Game/Player/User.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Web/ServerRoot.h"

namespace Tarrowby {

void GDPRPrivacyTOSPopup::OnCreated() {
    BasePopup::OnCreated();
    Hostside::Canvas &own = Require(GetComponent<Hostside::Canvas>(), "canvas");
    // Comes before the layer is set, so that the canvas already has a sorting of its own by then.
    own.SetOverridesSorting(true);
    own.SetSortingLayer(SORTING_LAYER);
}

void GDPRPrivacyTOSPopup::Affirmative() {
    // Ignores further taps while the popup closes.
    if (!IsOpen() || Hiding())
        return;
    const Norvex::ServiceRef<User> user;
    user->Tutorials().MarkCompleted(std::string(EUTOSCountries::GDPR_ACCEPTED));
    // The mark is applied before the base class handles the answer, so acceptance is recorded by
    // the time the popup goes on to close.
    user->ApplyChanges();
    BasePopup::Affirmative();
}

// The address is filled in at each tap, and the field keeps its placeholder.
void GDPRPrivacyTOSPopup::OnTOS() const { Device::OpenAddress(ServerRoot::Fill(tosURL)); }
void GDPRPrivacyTOSPopup::OnPrivacy() const { Device::OpenAddress(ServerRoot::Fill(privacyURL)); }

void GDPRPrivacyTOSPopup::Describe(TypeDescription<GDPRPrivacyTOSPopup> type) {
    type.Base<BasePopup>()
        .Fields<&GDPRPrivacyTOSPopup::tosURL, &GDPRPrivacyTOSPopup::privacyURL>()
        .Methods<&GDPRPrivacyTOSPopup::OnTOS, &GDPRPrivacyTOSPopup::OnPrivacy>();
}
DESCRIBED_TYPE(GDPRPrivacyTOSPopup, "Tarrowby.GDPRPrivacyTOSPopup")

}
