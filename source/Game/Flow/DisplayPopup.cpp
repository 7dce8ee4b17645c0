/*
 * Shows a popup as one state of the flow and turns its outcome into a trigger. PerformAction
 * stores the animator and Open hands the config to the popup service. The player's answer comes
 * back through the config's actions, and a popup that was never shown through the watch. All of
 * these end in SetTrigger, which works once per visit.
 */
#include "Game/Flow/DisplayPopup.h"

#include "Game/Flow/IGameController.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

std::string_view DisplayPopup::AffirmativeTrigger() const {
    return affirmativeTrigger.empty() ? GameControllerState::AFFIRMATIVE : affirmativeTrigger;
}

void DisplayPopup::PerformAction(Animator &animator) {
    asker = &animator;
    // Resets the triggers, so that no answer to an earlier state ends this one.
    for (const std::string_view trigger :
         {GameControllerState::AFFIRMATIVE, AffirmativeTrigger(), GameControllerState::NEGATIVE})
        animator.ResetTrigger(trigger);
    try {
        Open(animator);
    } catch (...) {
        // An exception while the popup is being made or queued counts as a no, so the flow can
        // still leave the state.
        Norvex::CaughtExceptionLogger::Error<DisplayPopup>();
        SetTrigger(GameControllerState::NEGATIVE);
    }
}

void DisplayPopup::Open(Animator &animator) {
    const std::shared_ptr<Norvex::PopupConfig> config = CreatePopupConfig(animator);
    config->affirmativeActions = {Delegate(this, &DisplayPopup::Affirmative)};
    config->closeActions = {Delegate(this, &DisplayPopup::Close)};
    const Norvex::AbstractPopup *current = Norvex::Services::Popup()->CurrentPopup();
    // The watch isn't begun here, but asker stays set, so a later Affirmative or Close still
    // reaches the flow.
    if (current && current->Config() && current->Config()->type == config->type)
        return;
    watch.Begin(config, {this, [this](bool wasShown) {
                             // A popup that was shown answers through its actions, so only the
                             // other case is handled here.
                             if (!wasShown)
                                 SetTrigger(GameControllerState::NEGATIVE);
                         }});
    Norvex::Services::Popup()->SetNextPopup(config);
}

std::shared_ptr<Norvex::PopupConfig> DisplayPopup::CreatePopupConfig(Animator &) {
    const auto config = Require(popupConfig, "popupConfig").Create<Norvex::PopupConfig>();
    config->type = popupType;
    return config;
}

void DisplayPopup::Close() { SetTrigger(GameControllerState::NEGATIVE); }

void DisplayPopup::SetTrigger(std::string_view trigger) {
    // Ends the watch first, so that it can't report on a popup that has been answered.
    watch.Cancel();
    if (const Ref<Animator> animator = std::exchange(asker, {}))
        animator->SetTrigger(trigger);
}

void DisplayPopup::Describe(TypeDescription<DisplayPopup> type) {
    type.Base<AbstractStateAction>()
        .Fields<&DisplayPopup::popupType, &DisplayPopup::popupConfig, &DisplayPopup::affirmativeTrigger>();
}
DESCRIBED_TYPE(DisplayPopup, "Tarrowby.DisplayPopup")

}
