/*
 * Runs the invite button from visibility to answer. OnCreated() shows or hides the host, and a
 * click sends Invitation() to the Facebook SDK if CanClickButton() allows it. The alreadyClicked
 * flag then blocks further clicks until OnAnswer() clears it. MapInviteButton changes only the two
 * conditions.
 */
#include "Game/Invites/InviteButtons.h"

#include "Game/Accounts/IPlayerInfo.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Services.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// Decided once, at creation; a later change of CanShowButton() has no effect by itself.
void InviteButton::OnCreated() { Host()->SetActive(CanShowButton()); }

bool InviteButton::CanClickButton() const { return Services::Facebook() && Services::Facebook()->LoggedIn(); }

void InviteButton::OnPointerClick(PointerEvent &) {
    const std::shared_ptr<IFacebookSdk> requests = FB::Sdk();
    // The exchange has to stay last: it sets the flag, and a click refused by the earlier tests
    // must not leave the button locked.
    if (!requests || !CanClickButton() || std::exchange(alreadyClicked, true))
        return;
    requests->AppRequest(Invitation(), {this, [this](const FacebookResult &result) { OnAnswer(result.RawResult); }});
}

IFacebookSdk::Request InviteButton::Invitation() {
    const FacebookUserPtr player = ServiceRef<IFacebookProfileService>()->User();
    ITranslationService &texts = *Services::Translation();
    // Without a loaded profile the name in the message is empty.
    return {.message =
                texts.Translate("request_body_37bde4807b54156bb7bc1fec3c40ed6c", player ? player->FullName() : ""),
            .title = texts.Translate("select_friend_invite"),
            .filters = {"app_non_users"}};
}

void InviteButton::OnAnswer(const std::string &rawResult) {
    Console::Log(rawResult);
    // The result isn't examined, so a cancelled or failed request frees the button as well.
    alreadyClicked = false;
}

bool MapInviteButton::CanShowButton() const { return Platform::IsWeb; }
// Replaces the login test of the base class with a test for blocked input.
bool MapInviteButton::CanClickButton() const { return !Blockade().IsBlocked(BlockadeType::Input); }

void InviteButton::Describe(TypeDescription<InviteButton> type) { type.Base<Component>(); }
void MapInviteButton::Describe(TypeDescription<MapInviteButton> type) { type.Base<InviteButton>(); }
DESCRIBED_TYPE(InviteButton, "Tarrowby.InviteButton")
DESCRIBED_TYPE(MapInviteButton, "Tarrowby.MapInviteButton")

}
