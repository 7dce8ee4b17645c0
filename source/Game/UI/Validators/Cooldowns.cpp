/*
 * Implements cooldowns as timeboxes. Reset replaces the timebox stored under the cooldown's id,
 * and IsDataValid later looks it up by the same id and asks CheckTimebox whether it is over.
 * LevelTimeboxCooldown overrides two steps: it stores the current level with the timebox, and
 * compares that with the level at the time of the check.
 */
#include "Game/UI/Validators/Cooldowns.h"

#include "Game/Player/ILevelProgression.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

using namespace Norvex;

// Without a service, a timebox or an active one, nothing holds the cooldown back, so it counts as
// over.
bool TimeboxCooldown::IsDataValid(const IContext *const &) {
    const auto timeboxes = FindService<ITimeboxService>();
    const auto timebox = timeboxes ? timeboxes->GetEvent(timeboxEventType) : nullptr;
    return !timebox || !timebox->IsActive() || CheckTimebox(*timebox);
}

bool TimeboxCooldown::CheckTimebox(const ITimeboxEventModel &eventState) const {
    // The end itself is already outside the cooldown: with an end of 1000, the result is false at
    // 999 and true at 1000.
    return DateTimeUtil::GetUnixTime() >= eventState.EndTime();
}

void TimeboxCooldown::Reset() {
    if (const auto timeboxes = FindService<ITimeboxService>()) {
        // Removes the old timebox first, so that a reset during a cooldown starts it anew with the
        // full duration and fresh data.
        timeboxes->RemoveEvent(timeboxEventType);
        timeboxes->AddEvent({timeboxEventType, duration, TimeboxData()});
    }
}

static int32_t LevelOfCooldown() {
    const auto progression = FindService<ILevelProgressionManager>();
    return progression ? progression->CurrentLevel() : 0;
}

Dictionary LevelTimeboxCooldown::TimeboxData() const {
    const Dictionary data;
    data.Set(TIMEBOX_DATA_LEVEL, LevelOfCooldown());
    return data;
}

bool LevelTimeboxCooldown::CheckTimebox(const ITimeboxEventModel &eventState) const {
    const Dictionary data = eventState.Data();
    const Value *level = data ? data.Find(TIMEBOX_DATA_LEVEL) : nullptr;
    // After a reset on level 12, the cooldown is over as soon as the level is 13, whatever time is
    // left. On level 12 the end time decides. A timebox without a stored level counts as over.
    return !level || Convert<int32_t>(*level) != LevelOfCooldown() || TimeboxCooldown::CheckTimebox(eventState);
}

void CooldownDefinition::Describe(TypeDescription<CooldownDefinition> type) { type.Base<ContextualAssetValidator>(); }
DESCRIBED_TYPE(CooldownDefinition, "Tarrowby.CooldownDefinition")

void TimeboxCooldown::Describe(TypeDescription<TimeboxCooldown> type) {
    type.Base<CooldownDefinition>().Fields<&TimeboxCooldown::timeboxEventType, &TimeboxCooldown::duration>();
}
DESCRIBED_TYPE(TimeboxCooldown, "Tarrowby.TimeboxCooldown")

void LevelTimeboxCooldown::Describe(TypeDescription<LevelTimeboxCooldown> type) { type.Base<TimeboxCooldown>(); }
DESCRIBED_TYPE(LevelTimeboxCooldown, "Tarrowby.LevelTimeboxCooldown")

}
