#pragma once

#include "Game/Profile/IPlayerWidgets.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

// The popups that compare the player with his friends.
namespace Tarrowby {

class IGameUser;

// The widgets that show the player himself, as on his profile.
using OwnProfile = std::vector<Ref<IPlayerWidget>>;

// Shows a user's picture, by his id in the social network. For the player himself, whose id is empty while he isn't
// signed in, this also sets up the widgets in `ownProfile`.
void ShowPicture(const std::string &id, Image &image, const Ref<Sprite> &unknown, const OwnProfile &ownProfile);

// Somebody's picture, name and score.
class ChefOfTheIslandPlayer final : public Component {
public:
    // Hides itself if the user is null.
    void SetPlayerData(const IGameUser *user, int32_t score);
    void SetPlayerData(const std::string &id, std::string_view name, int32_t score);
    void ClearPlayerData();

    static void Describe(TypeDescription<ChefOfTheIslandPlayer> type);

protected:
    void OnCreated() override { defaultPlayerSprite = playerImage->Sprite(); }

private:
    Ref<Image> playerImage;
    Ref<Label> playerName;
    Ref<Label> playerScore;
    OwnProfile ownProfile;

    Ref<Sprite> defaultPlayerSprite;
};

// The best players of the island that was asked for, or else of the one that the map shows.
class ChefOfTheIslandTopPlayers final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<ChefOfTheIslandTopPlayers> type);

private:
    std::vector<Ref<ChefOfTheIslandPlayer>> topPlayers;
    Ref<Label> islandName;
};

// Shows the player, who has just won a level, and the friend right behind him in the ranking of that level.
class PassedAFriendBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<PassedAFriendBinder> type);

private:
    Ref<ChefOfTheIslandPlayer> localPlayer;
    Ref<ChefOfTheIslandPlayer> friendPlayer;
    Ref<Label> localPlayerRankText;
    Ref<Label> friendRankText;
    Ref<Label> bodyText;
    // The keys of the texts for a player who is the first now, and for others.
    std::string topScoreKey;
    std::string passedKey;
};

}
