#pragma once

#include "BoardPowers/Modules/PowerModule.h"

#include "Engine/Utilities/Counter.h"

namespace BoardPowers {

class ChargedReminderModuleDefinition final : public PowerModuleDefinition {
public:
    // A further condition for the reminder.
    class ChargedReminderModuleCustomCheck : public DataAsset {
    public:
        virtual bool CanShow() const = 0;
        static void Describe(TypeDescription<ChargedReminderModuleCustomCheck> type);
    };

    std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> Create() override;
    static void Describe(TypeDescription<ChargedReminderModuleDefinition> type);

    // For how many turns a power must be charged before the reminder.
    int32_t movesMadeInterval = 1;
    int32_t maxReminderPerRound = 1;
    Ref<ChargedReminderModuleCustomCheck> customCheck;
    // These settings have no effect.
    int32_t reminderRepeats = 2;
    int32_t maxChargeReminders = 1;
    int32_t roundReminderCooldown = 1;
    int32_t initialReminderVersion = 1;
    bool resetOnNewLevel = true;
    int32_t maxInitialReminders = 1;
};

// Reminds the player of a charged power that isn't used.
class ChargedReminderModule final : public PowerModule {
public:
    explicit ChargedReminderModule(const ChargedReminderModuleDefinition &definition)
        : PowerModule(definition.Name()), definition(definition), counter(definition.movesMadeInterval) {}

    float Progress() const { return counter.Progress(); }
    int32_t Count() const { return counter.Count(); }
    bool CanShow() const;
    // Counts a turn in which the power was charged.
    void ConsumeReminder();
    // Shows the reminder if it is time for it. If checkResolving is true, it isn't shown while a turn is running.
    void TryShowReminder(bool checkResolving);
    void Reset(bool updateViews) { counter.Reset(); }

    Signal<ChargedReminderModule> OnShowReminder;

    void Attach() override;
    void Detach() override;

private:
    void OnResolve(bool didChange);

    const ChargedReminderModuleDefinition &definition;
    Norvex::Counter counter;
    int32_t timesShownThisSession = 0;
};

}
