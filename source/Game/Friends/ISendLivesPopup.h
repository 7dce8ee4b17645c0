#pragma once

#include <string>

namespace Tarrowby {

// What the rows call in their popup, in which the player picks friends to send lives to or to ask for lives.
class ISendLivesPopup {
public:
    virtual ~ISendLivesPopup() = default;
    virtual void AddSelectedFriend(const std::string &playerId) = 0;
    virtual void RemoveSelectedFriend(const std::string &playerId) = 0;
    // Explains why a friend can't be picked now.
    virtual void ShowCooldownMessage() = 0;
};

}
