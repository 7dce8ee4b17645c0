#pragma once

#include <string>

namespace Tarrowby {

// The popup in which the player picks friends for a life, as its rows see it.
class ISendLivesPopup {
public:
    virtual ~ISendLivesPopup() = default;
    virtual void AddSelectedFriend(const std::string &playerId) = 0;
    virtual void RemoveSelectedFriend(const std::string &playerId) = 0;
    // Explains why a friend can't be picked now.
    virtual void ShowCooldownMessage() = 0;
};

}
