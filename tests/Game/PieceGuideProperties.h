#pragma once

#include "Game/LiveEvents/FakeEvents.h"

#include "Game/Achievements/IFtueModPieceGameplayModel.h"

namespace Tarrowby {

// What every fake guide to the tappable pieces tells.
struct PieceGuideProperties : IFtueModPieceGameplayModel {
    FAKE_PROPERTY(std::string, Id)
    FAKE_PROPERTY(bool, IsActive)
    FAKE_PROPERTY(bool, IsBaseActive)
    FAKE_PROPERTY(bool, CanShowComponents)
    FAKE_PROPERTY(bool, CanShowFtuePopup)
    FAKE_PROPERTY(bool, CanShowPreLevelPopupDecorator)
    FAKE_PROPERTY(std::string, StateDataName)
    FAKE_PROPERTY(std::string, GetNextFtueForSurfacing)
};

}
