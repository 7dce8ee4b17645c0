/*
 * Fills the rows of picture, name and score in two popups: the ranking of an island, and the
 * player beside the friend he has passed. Both binders fetch their data in Bind and hand it to
 * ChefOfTheIslandPlayer, which draws the picture through ShowPicture; Unbind resets the rows. The
 * ranking depends on a target island kept in the manager, which has to be set before Bind and is
 * cleared by Unbind.
 */
#include "Game/ChefOfTheIsland/ChefOfTheIslandPlayers.h"

#include "Game/Accounts/IGameFriends.h"
#include "Game/ChefOfTheIsland/IKingOfTheIslandManager.h"
#include "Game/Friends/Scores/TopLevelScoresUtil.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Player/User.h"
#include "Game/UI/PlainPopupConfigs.h"
#include "Game/UI/Sprites/SocialSpriteUtility.h"

#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

void ShowPicture(const std::string &id, Image &image, const Ref<Sprite> &unknown, const OwnProfile &ownProfile) {
    Sprite *picture = SocialSpriteUtility::GetSpriteForGameUser(id);
    // Falls back to the placeholder when there is no picture for the id.
    image.SetSprite(picture ? picture : unknown.Get());
    const auto network = Services::Facebook();
    // A missing network or ID is compared as "", so an empty id matches the player while he is
    // signed out.
    const bool isPlayer = id == (network ? network->ID().value_or("") : "");
    // A row may have shown the player before, so for anybody else the widgets must give up their
    // listeners.
    for (const Ref<IPlayerWidget> &widget : ownProfile)
        isPlayer ? widget->SetupWithLocalPlayer() : widget->CleanupListeners();
}

void ChefOfTheIslandPlayer::SetPlayerData(const IGameUser *user, int32_t score) {
    // A null user hides the row and leaves its old contents; a later call with a user shows it
    // again.
    Host()->SetActive(user != nullptr);
    if (!user)
        return;
    // Only the player himself can have no name, while he isn't signed in.
    const std::string name = user->FullName();
    SetPlayerData(user->ID(), name.empty() ? Services::Translation()->Translate("top_players_self") : name, score);
}

void ChefOfTheIslandPlayer::SetPlayerData(const std::string &id, std::string_view name, int32_t score) {
    ShowPicture(id, *playerImage, defaultPlayerSprite, ownProfile);
    playerName->SetText(name);
    // N0 gives a whole number with grouped thousands, such as 12,345.
    playerScore->SetText(Format("{0:N0}", score));
}

void ChefOfTheIslandPlayer::ClearPlayerData() {
    playerImage->SetSprite(defaultPlayerSprite.Get());
    playerName->SetText("");
    playerScore->SetText("");
}

// --- Island ranking ---

void ChefOfTheIslandTopPlayers::Bind() {
    const ServiceRef<IKingOfTheIslandManager> chefs;
    const AbstractWorld *world = ServiceRef<IslandManager>()->CurrentIsland();
    int32_t island = world ? world->Id() : 0;
    // A target island takes precedence over the one on the map. With neither, island 0 is queried
    // and the name label keeps its text.
    if (const auto &target = chefs->TargetIslandHeader()) {
        island = target->islandID;
        islandName->SetText(Services::Translation()->Translate(target->islandNameKey));
    } else if (world) {
        islandName->SetText(world->DisplayName());
    }
    const std::vector<IslandScore> ranking = chefs->GetTopPlayersOfTheIsland(island);
    for (size_t place = 0; place < topPlayers.size(); ++place) {
        // Places past the end of the ranking get an empty entry, whose null user hides the row.
        // With 3 rows and 2 scores, the third disappears.
        const IslandScore entry = place < ranking.size() ? ranking[place] : IslandScore();
        topPlayers[place]->SetPlayerData(entry.user.get(), entry.score);
    }
}

void ChefOfTheIslandTopPlayers::Unbind() {
    // Without this, the next Bind would show the same target again instead of the island on the
    // map.
    ServiceRef<IKingOfTheIslandManager>()->SetTargetIslandHeader({});
    for (const Ref<ChefOfTheIslandPlayer> &player : topPlayers)
        player->ClearPlayerData();
}

// --- Passing a friend ---

void PassedAFriendBinder::Bind() {
    constexpr int32_t noLimit = std::numeric_limits<int32_t>::max();
    // The level that has just been won: the next one is unlocked already, even if the map doesn't show it yet.
    const int32_t level = ServiceRef<User>()->UnlockedLevel() - 1;
    // Asks for all scores, since the player's rank may lie anywhere in the list.
    const auto scores = TopLevelScoresUtil::GetTopLevelScores(level, noLimit);
    const int32_t index = ServiceRef<IKingOfTheIslandManager>()->LocalPlayerLevelRank(level);
    // There must be an entry behind the player: of 3 scores, index 0 and 1 pass and 2 fails. The
    // size is cast before the subtraction, so an empty list gives -1 and not a huge unsigned
    // number. The largest integer, which stands for no ranking, is caught here as well.
    if (!scores || index >= int32_t(scores->size()) - 1) {
        Services::GetLogger<PassedAFriendBinder>().Error(
            "Passed a friend: topPlayerData count {0} was too small for index {1}",
            scores ? ToText(scores->size()) : "", index);
        return;
    }
    const auto &[ownId, ownScore] = (*scores)[size_t(index)];
    // The list is in order of rank, so the friend just passed is the next entry.
    const auto &[friendId, friendScore] = (*scores)[size_t(index) + 1];
    const ServiceRef<IFacebookProfileService> network;
    const FacebookUserPtr own = network ? network->User() : nullptr;
    const auto &friends = ServiceRef<IGameFriends>()->Friends();
    const auto passed = friends.find(friendId);
    // Ranks count from 0 but are shown from 1: index 0 gives 1 for the player and 2 for the
    // friend.
    localPlayerRankText->SetText(ToText(index + 1));
    friendRankText->SetText(ToText(index + 2));
    localPlayer->SetPlayerData(ownId, own ? own->FirstName() : "", ownScore);
    // A friend who isn't in the list gets an empty name but keeps his score and picture.
    friendPlayer->SetPlayerData(friendId, passed == friends.end() ? "" : passed->second->FirstName(), friendScore);
    bodyText->SetText(Services::Translation()->Translate(index == 0 ? topScoreKey : passedKey));
}

void PassedAFriendBinder::Unbind() {
    localPlayer->ClearPlayerData();
    friendPlayer->ClearPlayerData();
}

void ChefOfTheIslandPlayer::Describe(TypeDescription<ChefOfTheIslandPlayer> type) {
    using Self = ChefOfTheIslandPlayer;
    type.Base<Component>().Fields<&Self::playerImage, &Self::playerName, &Self::playerScore, &Self::ownProfile>();
}
void ChefOfTheIslandTopPlayers::Describe(TypeDescription<ChefOfTheIslandTopPlayers> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&ChefOfTheIslandTopPlayers::topPlayers, &ChefOfTheIslandTopPlayers::islandName>();
}
void PassedAFriendBinder::Describe(TypeDescription<PassedAFriendBinder> type) {
    // friendPlayer is registered as "friend", a C++ keyword that no member can be called. Renaming
    // the member leaves that name as it is.
    type.Base<AbstractBindableComponent>()
        .Fields<&PassedAFriendBinder::localPlayer>()
        .Field<&PassedAFriendBinder::friendPlayer>("friend")
        .Fields<&PassedAFriendBinder::localPlayerRankText, &PassedAFriendBinder::friendRankText,
                &PassedAFriendBinder::bodyText, &PassedAFriendBinder::topScoreKey, &PassedAFriendBinder::passedKey>();
}
DESCRIBED_TYPE(ChefOfTheIslandPlayer, "Tarrowby.ChefOfTheIslandPlayer")
DESCRIBED_TYPE(ChefOfTheIslandTopPlayers, "Tarrowby.ChefOfTheIslandTopPlayers")
DESCRIBED_TYPE(PassedAFriendBinder, "Tarrowby.PassedAFriendBinder")

}
