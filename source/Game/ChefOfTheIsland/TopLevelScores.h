#pragma once

#include "Game/ChefOfTheIsland/ChefOfTheIslandPlayers.h"
#include "Game/Friends/Scores/TopLevelScoresUtil.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

// Rankings of the player and his friends, for the popups before a level and after a win.
namespace Tarrowby {

// The ranking in the player's current level, on the map or on the Island Stroll. The component's object holds the
// entries, and is hidden if there is no ranking.
class TopLevelScoresBinder : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    const std::optional<TopLevelScoresUtil::Ranking> &LevelFriendScores() const { return levelFriendScores; }

    static void Describe(TypeDescription<TopLevelScoresBinder> type);

protected:
    std::optional<TopLevelScoresUtil::Ranking> levelFriendScores;
};

// The ranking by total score on the Island Stroll, with a button that invites friends.
class FakeBiscaneWalkTopLevelScoresBinder final : public TopLevelScoresBinder {
public:
    static constexpr std::string_view CONNECT = "connectFB_button_blue";
    static constexpr std::string_view INVITE = "endofcontent_button";

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<FakeBiscaneWalkTopLevelScoresBinder> type);

private:
    void Rebind();

    Ref<Label> buttonText;
    Norvex::BusHandlers handlers;
};

// One entry of the ranking. Hidden if the ranking is shorter, or the player has no score.
class TopLevelScorePlayer final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<TopLevelScorePlayer> type);

protected:
    void OnCreated() override;

private:
    void Rebind();

    Ref<TopLevelScoresBinder> topPlayers;
    int32_t index = 0;
    Ref<Label> nameText;
    Ref<Label> scoreText;
    Ref<Image> profilePicture;
    // The widgets that show the player's own picture. Without any, he gets his picture from the social network, like
    // his friends.
    OwnProfile ownProfile;

    Ref<Sprite> defaultProfileSprite;
    Norvex::BusHandlers handlers;
};

}
