#pragma once

#include "Game/UI/Guides/FtueBuilder.h"

namespace Tarrowby {

// Plays a guide in a small game's popup. At its end, the popup marks the guide as seen. Returns false if the game is
// gone, or can't show the guide now.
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
