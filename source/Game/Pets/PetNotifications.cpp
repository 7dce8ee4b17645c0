/*
 * Decides when two notifications about pets may be queued: a reminder for players at low levels
 * and one about the next pet, both of which need the PetUnlockModule and hold back while it is
 * missing.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Pets/PetModules.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

static PetUnlockModule *PetUnlocks() {
    const auto *pets = FindService<IPetAvatarManager>();
    return pets ? pets->GetModule<PetUnlockModule>() : nullptr;
}

REMINDER(NuxFirstPetUnlockNotification) {
    const PetUnlockModule *unlocks = PetUnlocks();
    // With the default of 5, a player at level 4 still counts as ahead and one at level 5 no
    // longer does.
    const bool isAhead = unlocks && PlayersUnlockedLevel() < unlocks->levelsUntilEpicTokenBooster;
    return isAhead ? Seconds(0) : std::nullopt;
}

// Tells the player about the next pet on the weekday dayOfWeek of the current week, which begins on Sunday. If that day
// has passed, nothing is sent.
class PetAvailableNotification final : public BaseLocalNotification {
public:
    bool CanQueue() override {
        // NextPetUnlock also stores its result in the module, so this check is not a plain query.
        PetUnlockModule *unlocks = BaseLocalNotification::CanQueue() ? PetUnlocks() : nullptr;
        return unlocks && unlocks->IsAnyPetUnlocked() && unlocks->NextPetUnlock(PlayersUnlockedLevel(), false).pet;
    }
    DateTime GetInitialQueueTime(const DateTime &now) override {
        // The difference is negative for a day that has passed: Wednesday, asked for on a Friday,
        // gives a date two days ago.
        return now.Date().AddDays(int(dayOfWeek) - int(now.DayOfWeek())) + TimeSpan::FromSeconds(timeInSeconds);
    }
    static void Describe(TypeDescription<PetAvailableNotification> type) {
        type.Base<BaseLocalNotification>()
            .Fields<&PetAvailableNotification::timeInSeconds, &PetAvailableNotification::dayOfWeek>();
    }

private:
    int64_t timeInSeconds = 0;
    DayOfWeek dayOfWeek = DayOfWeek::Sunday;
};
DESCRIBED_TYPE(PetAvailableNotification, "Tarrowby.PetAvailableNotification")
DESCRIBED_ENUM(DayOfWeek, "Foundation.DayOfWeek", {"Sunday", DayOfWeek::Sunday}, {"Monday", DayOfWeek::Monday},
               {"Tuesday", DayOfWeek::Tuesday}, {"Wednesday", DayOfWeek::Wednesday}, {"Thursday", DayOfWeek::Thursday},
               {"Friday", DayOfWeek::Friday}, {"Saturday", DayOfWeek::Saturday})

}
