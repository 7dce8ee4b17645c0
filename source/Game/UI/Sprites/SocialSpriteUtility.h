#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

class IGameUser;

// The pictures of players, kept for as long as the program runs.
class SocialSpriteUtility {
public:
    // None where it has not come.
    static Sprite *GetSpriteForGameUser(const std::string &gameUserId);
    // Calls back when the picture is there or has failed; after a failure it may be asked for again. There is no call
    // for a user without an id or a picture, nor for a download that another one has overtaken.
    static void RegisterSocialSpriteFromGameUser(const IGameUser &gameUser, Action onComplete = {});
    // When the picture of one of these is downloaded, the bus is told. Screens keep the list.
    static std::vector<std::string> &OnScreenUserIds();
};

}
