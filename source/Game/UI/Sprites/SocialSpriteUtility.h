#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

class IGameUser;

// The pictures of players, kept for as long as the program runs.
class SocialSpriteUtility {
public:
    // Null if the picture hasn't been loaded yet.
    static Sprite *GetSpriteForGameUser(const std::string &gameUserId);
    // Loads a player's picture, and calls back when it is loaded or has failed. A failed picture can be requested
    // again. There is no callback for a player without an id or a picture, nor if another download of the picture was
    // faster.
    static void RegisterSocialSpriteFromGameUser(const IGameUser &gameUser, Action onComplete = {});
    // The ids of the players on the screen. Screens change this list themselves. When the picture of a listed player
    // has been downloaded, an event is dispatched.
    static std::vector<std::string> &OnScreenUserIds();
};

}
