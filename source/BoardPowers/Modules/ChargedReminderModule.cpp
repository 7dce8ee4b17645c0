/*
 * Counts the turns that leave a power fully charged and raises OnShowReminder once there have been
 * enough of them. While attached, the module listens to the board's resolve signal; a turn that
 * changed something is first counted and then checked for a due reminder. The charge itself is
 * read from the power's ChargingModule, and the manager's GameStateModule can hold the reminder
 * back.
 */
#include "BoardPowers/Modules/ChargedReminderModule.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/ChargingModule.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

void ChargedReminderModule::Attach() {
    counter.Reset();
    timesShownThisSession = 0;
    if (IPowersBoardCommunicator *board = BoardCommunicator())
        board->AddOnResolve(Delegate(this, &ChargedReminderModule::OnResolve));
}

void ChargedReminderModule::Detach() {
    if (IPowersBoardCommunicator *board = BoardCommunicator())
        board->RemoveOnResolve(Delegate(this, &ChargedReminderModule::OnResolve));
}

void ChargedReminderModule::OnResolve(bool didChange) {
    // Turns that changed nothing neither count nor show a reminder.
    if (!didChange)
        return;
    // Counting comes first, so the turn that empties the counter can also show the reminder. With
    // movesMadeInterval 2, it is due at the second charged turn, not the third.
    ConsumeReminder();
    TryShowReminder(false);
}

bool ChargedReminderModule::CanShow() const {
    // The check may ask the game's services. Games that the game doesn't hear run on other threads, where services
    // can't be used.
    const bool isAsked = definition.customCheck && Power().Manager().IsHeardByGame();
    // Without a check to ask, the reminder counts as allowed, and the null customCheck is never
    // called.
    const bool isAllowed = !isAsked || definition.customCheck->CanShow();
    return isAllowed && timesShownThisSession < definition.maxReminderPerRound && counter.IsEmpty();
}

void ChargedReminderModule::ConsumeReminder() {
    const auto *charging = Power().Modules().TryGetModule<ChargingModule>();
    // Once the reminder may be shown, there is nothing left to count. A power without a
    // ChargingModule never counts down here.
    if (!CanShow() && charging && charging->IsFull())
        counter.Consume();
}

void ChargedReminderModule::TryShowReminder(bool checkResolving) {
    const IPowersBoardCommunicator *board = BoardCommunicator();
    if (!CanShow() || (checkResolving && board && board->ResolveCount() > 0))
        return;
    const auto *state = Power().Manager().Modules().TryGetModule<GameStateModule>();
    // Returning before the count goes up keeps the reminder due, so a later turn tries again.
    if (state && !state->IsInputValid(&Power()))
        return;
    // The counter isn't refilled here. With movesMadeInterval 2 and maxReminderPerRound 2, the
    // reminder can come at the second charged turn and again at the next turn that changes
    // something.
    ++timesShownThisSession;
    OnShowReminder.Raise();
}

void ChargedReminderModuleDefinition::ChargedReminderModuleCustomCheck::Describe(
    TypeDescription<ChargedReminderModuleCustomCheck> type) {
    type.Base<DataAsset>();
}

std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> ChargedReminderModuleDefinition::Create() {
    // The module keeps a reference to this definition, which must therefore outlive it.
    return std::make_shared<ChargedReminderModule>(*this);
}

void ChargedReminderModuleDefinition::Describe(TypeDescription<ChargedReminderModuleDefinition> type) {
    using Self = ChargedReminderModuleDefinition;
    type.Base<PowerModuleDefinition>()
        .Fields<&Self::movesMadeInterval, &Self::maxReminderPerRound, &Self::customCheck, &Self::reminderRepeats,
                &Self::maxChargeReminders, &Self::roundReminderCooldown, &Self::initialReminderVersion,
                &Self::resetOnNewLevel, &Self::maxInitialReminders>();
}
DESCRIBED_TYPE(ChargedReminderModuleDefinition, "BoardPowers.ChargedReminderModuleDefinition")

}
