/*
 * Lets a test set what a guide to a piece answers. TutorialsShown hands out the public list
 * itself, so whatever a test adds to tutorialsShown shows in the next call.
 */
#pragma once

#include "Game/Achievements/FakeAchievements.h"

#include "Game/Achievements/IFtueModPieceGameplayModel.h"

namespace Tarrowby {

// The properties that all fake guides to the tappable pieces share.
struct PieceGuideProperties : FakeAchievement, IFtueModPieceGameplayModel {
    FAKE_PROPERTY(bool, CanShowFtuePopup)
    FAKE_PROPERTY(bool, CanShowPreLevelPopupDecorator)
    FAKE_PROPERTY(bool, ShouldShowComponent)
    FAKE_PROPERTY(std::string, StateDataName)
    FAKE_PROPERTY(std::string, GetNextFtueForSurfacing)
    const std::vector<std::string> &TutorialsShown() const override { return tutorialsShown; }

    std::vector<std::string> tutorialsShown;
};

}
