/*
 * Prepares the screen of the walk's world: it activates the event badge when the components are
 * bound, and registers the social pictures whenever the friends have been processed.
 */
#include "Game/LiveEvents/IslandStroll/BiscaneWalkCanvas.h"

#include "Game/Accounts/IGameFriends.h"
#include "Game/Accounts/IGameUser.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Map/Badges/IMapBadge.h"
#include "Game/UI/Sprites/SocialSpriteUtility.h"
#include "Game/Welcome/IWelcomeScreenBadge.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void BiscaneWalkCanvas::OnCreated() {
    CanvasView::OnCreated();
    Norvex::Services::Event()->AddEventHandler<GameFriendsHandlerProcessed>(
        this, &BiscaneWalkCanvas::OnGameFriendsHandlerProcessed);
}

void BiscaneWalkCanvas::BindComponents() {
    CanvasView::BindComponents();
    // A badge that is left out of the layout, has no active events or is disabled isn't activated
    // here.
    if (eventBadge && eventBadge->HasActiveEvents() && !eventBadge->IsDisabled())
        dynamic_cast<IMapBadge &>(*eventBadge).Activate();
}

void BiscaneWalkCanvas::OnGameFriendsHandlerProcessed() {
    const Norvex::ServiceRef<IGameFriends> social;
    if (!social)
        return;
    SocialSpriteUtility::RegisterSocialSpriteFromGameUser(*social->LocalGameUser());
    for (const auto &[id, gameFriend] : social->Friends())
        SocialSpriteUtility::RegisterSocialSpriteFromGameUser(*gameFriend);
}

void BiscaneWalkCanvas::Describe(TypeDescription<BiscaneWalkCanvas> type) {
    type.Base<CanvasView>().Fields<&BiscaneWalkCanvas::eventBadge>();
}
DESCRIBED_TYPE(BiscaneWalkCanvas, "Tarrowby.BiscaneWalkCanvas")

}
