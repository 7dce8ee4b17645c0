/*
 * Puts an advert, if one can play, between running out of moves and the step that follows. While
 * moves are left, that step runs at once.
 */
#include "Game/OutOfMoves/TryAgainAdvert.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Levels/GameMoves.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

bool TryAgainAdvert::HasNoMovesLeft() {
    return Norvex::ServiceRef<MatchGame::ILevelManager>()->GetModule<GameMoves>()->GetValue() <= 0;
}

void TryAgainAdvert::PlayThen(const Action &goOn) {
    if (!HasNoMovesLeft())
        return goOn();
    const Norvex::ServiceRef<IVideoAdService> ads;
    // The placement is set first, so that CanPlay and Play work with it.
    ads->SetPlacement(WendalVideoAdsPlacements::TA, true);
    if (ads->CanPlay())
        ads->Play([goOn](bool) { goOn(); });
    else
        goOn();
}

}
