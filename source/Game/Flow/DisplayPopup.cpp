#include "Game/Flow/DisplayPopup.h"

#include "Game/Flow/GameController.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void DisplayPopup::PerformAction(Animator &animator) {
    const auto config = Require(Type::Find(popupConfig), popupConfig).Create<Norvex::PopupConfig>();
    config->type = popupType;
    const auto answer = [&animator](std::string_view trigger) {
        return Action(&animator, [&animator, trigger] { animator.SetTrigger(trigger); });
    };
    config->affirmativeActions.push_back(answer(GameControllerState::AFFIRMATIVE));
    config->closeActions.push_back(answer(GameControllerState::NEGATIVE));
    // An answer to an earlier state must not end this one.
    for (const std::string_view trigger : {GameControllerState::AFFIRMATIVE, GameControllerState::NEGATIVE})
        animator.ResetTrigger(trigger);
    watch.Begin(config, [negative = answer(GameControllerState::NEGATIVE)](bool wasShown) {
        if (!wasShown)
            negative();
    });
    Norvex::Services::Popup()->SetNextPopup(config);
}

void DisplayPopup::Describe(TypeDescription<DisplayPopup> type) {
    type.Base<AbstractStateAction>()
        .Field<&DisplayPopup::popupType>("popupType")
        .Field<&DisplayPopup::popupConfig>("popupConfig");
}
DESCRIBED_TYPE(DisplayPopup, "Tarrowby.DisplayPopup")

}
