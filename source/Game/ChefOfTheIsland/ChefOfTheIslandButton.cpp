/*
 * Shows the leading player of the current island on a map button and opens a matching popup on a
 * tap. OnCreated saves the placeholder picture and subscribes to two events, both of which rebind
 * the button through RefreshButton. Bind settles the visibility before it looks up the player, and
 * Unbind restores the placeholder.
 */
#include "Game/ChefOfTheIsland/ChefOfTheIslandButton.h"

#include "Game/Accounts/IGameUser.h"
#include "Game/Accounts/IPlayerInfo.h"
#include "Game/ChefOfTheIsland/IKingOfTheIslandManager.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Player/User.h"
#include "Game/UI/Sprites/SocialSpriteUtility.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void ChefOfTheIslandButton::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Subscribed here and not in Bind, so that a button that Bind has hidden can still be
    // refreshed and appear.
    Services::Event()->AddEventHandler<KingOfTheIslandReadyEvent>(this, &ChefOfTheIslandButton::RefreshButton);
    Services::Event()->AddEventHandler<PlayerProfileDisplayEdited>(this, &ChefOfTheIslandButton::RefreshButton);
    // Has to be read before the first Bind puts a player's picture in its place.
    defaultMugSprite = mugshot->Sprite();
}

void ChefOfTheIslandButton::Bind() {
    const ServiceRef<IKingOfTheIslandManager> chefs;
    const ServiceRef<IslandManager> islands;
    // Both the island shown and the player's progress must have reached the start. With a start of
    // 3, island 5 on the map and episode 2 unlocked, the smaller value is 2 and the button stays
    // hidden.
    const bool isVisible = chefs && std::min(islands->CurrentEpisodeId(), ServiceRef<User>()->UnlockedEpisode()) >=
                                        chefs->StartingEpisode();
    Host()->SetActive(isVisible);
    if (!isVisible)
        return;
    const AbstractWorld *world = islands->CurrentIsland();
    // A user is required here, even for island 0, which stands in when there is no current world.
    const std::string id = chefs->GetKingOfTheIsland(world ? world->Id() : 0).user->ID();
    SocialSpriteUtility::OnScreenUserIds().push_back(id);
    ShowPicture(id, *mugshot, defaultMugSprite, ownProfile);
}

void ChefOfTheIslandButton::Unbind() {
    mugshot->SetSprite(defaultMugSprite.Get());
    SocialSpriteUtility::OnScreenUserIds().clear();
}

void ChefOfTheIslandButton::RefreshButton() {
    Unbind();
    Bind();
}

// True only for a player who has connected before and is now signed out. One who has never
// connected gets the normal scores.
static bool HasLoggedOutOfNetwork() {
    const auto network = Services::Facebook();
    const ServiceRef<IPlayerInfo> links;
    return !(network && network->LoggedIn()) && links && links->HasConnectedWithFacebook();
}

void ChefOfTheIslandButton::OnPointerClick(PointerEvent &) {
    const AbstractWorld *world = ServiceRef<IslandManager>()->CurrentIsland();
    const int32_t unlocked = ServiceRef<User>()->UnlockedEpisode();
    if (Services::Blockade()->IsBlocked(BlockadeType::Input) || !world || unlocked < world->Id())
        return;
    // With episode 7 unlocked, island 7 opens the top scores, island 5 the other scores, and
    // island 8 was refused above. Being logged out takes precedence over both.
    const auto &scores = unlocked == world->Id() ? topScorePopupConfig : scoresPopupConfig;
    Services::Popup()->DisplayImmediate((HasLoggedOutOfNetwork() ? connectPopupConfig : scores)->Config());
}

void ChefOfTheIslandButton::Describe(TypeDescription<ChefOfTheIslandButton> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&ChefOfTheIslandButton::mugshot, &ChefOfTheIslandButton::ownProfile,
                &ChefOfTheIslandButton::topScorePopupConfig, &ChefOfTheIslandButton::scoresPopupConfig,
                &ChefOfTheIslandButton::connectPopupConfig>();
}
DESCRIBED_TYPE(ChefOfTheIslandButton, "Tarrowby.ChefOfTheIslandButton")

}
