#pragma once

#include "Game/UI/Guides/FtueBuilder.h"

namespace Tarrowby {

// Plays a guide of the game's popup if the game, which may be gone, can show it now. The popup remembers when the
// player has seen it.
template <typename TPopup, typename TGame>
bool TryPlayGuide(TPopup &popup, const TGame *game, FtueBuilder &guides, std::string_view ftueId, Action onComplete) {
    if (!popup.IsShowing() || !game || !game->CanShowFTUE(ftueId))
        return false;
    const std::string id(ftueId);
    const auto end = [&popup, id, onComplete = std::move(onComplete)] {
        popup.MarkFtueComplete(id);
        onComplete();
    };
    guides.PlayFtue({&popup, end}, id);
    return true;
}

}
