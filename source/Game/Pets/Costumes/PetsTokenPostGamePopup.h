/*
 * Declares the popup on top of a base with two layouts, each a group of token cards. Setup fills
 * them, OnShowComplete starts PlayCards, and OnHideComplete or a turn of the screen stops it.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Pets/Costumes/PetsTokenCard.h"
#include "Game/UI/AutoRotatingPopup.h"

namespace Tarrowby {

class IPetsTokenQuestModel;

using PetsTokenPostGamePopupConfig = PlainEventPopupConfig<CanvasViewType::PET_TOKEN_POST_GAME_POPUP>;

// Shows the player's new pet tokens after a level. Closes by itself, or when the screen is turned.
class PetsTokenPostGamePopup final : public AutoRotatingPopup<PetsTokenPostGamePopupConfig, PetsTokenCardGroup> {
public:
    void Display() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<PetsTokenPostGamePopup> type);

protected:
    bool Setup() override;
    void OnScreenOrientationChange(Norvex::ScreenOrientationChangeEvent &event) override;
    // Left empty, so that the back button does not cut the cards short.
    void OnAndroidBackButton() override {}

private:
    IPetsTokenQuestModel *FindEvent() const;
    void SetupCards(IPetsTokenQuestModel &event) const;
    Routine PlayCards();

    // Set while the cards play, otherwise empty. Whoever ends the show clears it first.
    Routine RoutineInstance;
};

}
