#pragma once

#include <string>

namespace Tarrowby {

// The popup in which the player picks friends to send lives to or to ask for lives, as the friends' rows see it.
class ISendLivesPopup {
public:
    virtual ~ISendLivesPopup() = default;
    virtual void AddSelectedFriend(const std::string &playerId) = 0;
    virtual void RemoveSelectedFriend(const std::string &playerId) = 0;
    // Explains why a friend can't be picked now.
    virtual void ShowCooldownMessage() = 0;
};

}
