#pragma once

#include "Game/Accounts/IGameFriends.h"

namespace Tarrowby {

// What is known of the player's friends, sorted as the screens ask for it. GameFriendsHandler fills it.
class GameFriends final : public IGameFriends {
public:
    GameUserPtr LocalGameUser() const override;
    const std::map<std::string, GameUserPtr> &Friends() const override { return friends; }
    const std::map<int32_t, std::map<std::string, int32_t>> &ScoresByLevel() const override { return scoresByLevel; }
    const std::map<std::string, Dictionary> &FriendQuests() const override { return friendQuests; }
    std::vector<const IGameUser *> UnlockedByLevel(int32_t level) const override;

    void Populate(const Dictionary &progressById) override;

    static void Describe(TypeDescription<GameFriends> type);

private:
    void Add(const std::string &id, const Value &progress);

    // The friends' progress as the backend has sent it, by their ids.
    Dictionary knownProgress;
    std::map<std::string, GameUserPtr> friends;
    std::map<int32_t, std::map<std::string, int32_t>> scoresByLevel;
    std::map<std::string, Dictionary> friendQuests;
    std::map<int32_t, std::vector<const IGameUser *>> unlockedByLevel;
};

}
