/*
 * Answers whether the conditions of tutorials hold at the moment of the call. The validators look
 * up the player, the level or the events anew and store no result, so the same validator can
 * change its answer during a session. What they compare with comes from the fields that the
 * Describe methods list. Those with a list of ids ask one small test per entry and join the
 * answers by "all" or "any".
 */
#include "Game/Tutorials/TutorialValidators.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/RewardBoost/IBoostARewardManager.h"
#include "Game/Tutorials/TutorialLookups.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// Works in three stages: the player's progression must be that of the default world, the played
// level must fit the list of bundles, and then the chosen level number is compared. With
// UnlockedLevel, level 20 and Equals, a player whose unlocked level is 20 passes, even if there is
// no payload.
bool LevelTutorialValidator::IsValid() {
    const ServiceRef<BaseUser> user;
    const ILevelProgressionManager *progression = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
    if (!progression || progression->Type() != WorldType::DEFAULT)
        return false;
    const ServiceRef<ILevelDataPayload> payload;
    const LevelDefinition *played = payload ? payload->GetLevelDefinition() : nullptr;
    // Filters only if a level definition is there and the list has entries. Outside a level the
    // list is therefore ignored.
    if (played && !validLevelBundles.empty() && std::ranges::count(validLevelBundles, played->Name()) == 0)
        return false;

    // If level 12 is replayed while 20 is unlocked, CurrentLevelPlayed compares 12, UnlockedLevel
    // compares 20, and CurrentAndUnlockedLevelPlayed fails without comparing.
    switch (type) {
    case LevelType::CurrentLevelPlayed:
        return payload && Compare(payload->CurrentLevel());
    case LevelType::UnlockedLevel:
        return Compare(progression->UnlockedLevel());
    case LevelType::CurrentAndUnlockedLevelPlayed:
        return payload && payload->CurrentLevel() == progression->UnlockedLevel() && Compare(payload->CurrentLevel());
    }
    // Reached only if type holds a number that is none of the enumerators. With Equals and level 0
    // this fails, as -1 isn't 0.
    return Compare(-1);
}

// A booster that isn't found fails for both values of isLocked, so "not locked" also means that
// the booster exists.
bool BoosterLockedTutorialValidator::IsValid() {
    const ServiceRef<BaseUser> user;
    const IBooster *booster = user ? user->GetComponent<Inventory>()->Boosters()[boosterName] : nullptr;
    return booster && booster->IsLocked() == isLocked;
}

// The flag changes two things at once: how the answers are joined, and whether IsBaseActive or
// IsActive is asked of each model.
bool AchievementEventIsRunningValidator::IsValid() {
    const auto runs = [this](const std::string &id) {
        const ServiceRef<IAchievementModelManager> achievements;
        const IAchievementModel *model = achievements ? achievements->GetById<IAchievementModel>(id) : nullptr;
        return model && (allEventsMustBeRunning ? model->IsBaseActive() : model->IsActive());
    };
    // With an empty list, all_of gives true and any_of gives false.
    return allEventsMustBeRunning ? std::ranges::all_of(achievementEventID, runs)
                                  : std::ranges::any_of(achievementEventID, runs);
}

// As with achievements, an empty list is valid only with allEventsMustBeRunning; the event manager
// isn't asked then.
bool TimeboxEventIsRunningValidator::IsValid() {
    const auto runs = [this](const std::string &name) {
        const ServiceRef<Norvex::IEventModelManager> events;
        if (!events)
            return false;
        // The flag also decides how an entry is read, so switching it in an asset means rewriting
        // the list: class names with it, ids without it. An entry that finds no event counts as
        // not running.
        const auto *model = allEventsMustBeRunning ? events->GetFirstEventByTypeName(name) : events->GetEventById(name);
        return model && model->IsActive();
    };
    return allEventsMustBeRunning ? std::ranges::all_of(timeboxEventID, runs)
                                  : std::ranges::any_of(timeboxEventID, runs);
}

// One active power is enough.
bool ActiveAvatarPowersTutorialValidator::IsValid() { return !ActivePowersOfPet(petDefinition.Get()).empty(); }

// Has no settings of its own: the manager decides alone, and without it the answer is no.
bool BoostARewardTutorialValidator::IsValid() {
    const ServiceRef<IBoostARewardManager> manager;
    return manager && manager->CanShowTutorial();
}

// In files the field for the type of the level is "levelType".
void LevelTutorialValidator::Describe(TypeDescription<LevelTutorialValidator> type) {
    type.Base<AssetValidator>()
        .Fields<&LevelTutorialValidator::level>()
        .Field<&LevelTutorialValidator::type>("levelType")
        .Fields<&LevelTutorialValidator::op, &LevelTutorialValidator::validLevelBundles>();
}
void BoosterLockedTutorialValidator::Describe(TypeDescription<BoosterLockedTutorialValidator> type) {
    type.Base<AssetValidator>()
        .Fields<&BoosterLockedTutorialValidator::boosterName, &BoosterLockedTutorialValidator::isLocked>();
}
void AchievementEventIsRunningValidator::Describe(TypeDescription<AchievementEventIsRunningValidator> type) {
    using Self = AchievementEventIsRunningValidator;
    type.Base<AssetValidator>().Fields<&Self::achievementEventID, &Self::allEventsMustBeRunning>();
}
void TimeboxEventIsRunningValidator::Describe(TypeDescription<TimeboxEventIsRunningValidator> type) {
    using Self = TimeboxEventIsRunningValidator;
    type.Base<AssetValidator>().Fields<&Self::timeboxEventID, &Self::allEventsMustBeRunning>();
}
void ActiveAvatarPowersTutorialValidator::Describe(TypeDescription<ActiveAvatarPowersTutorialValidator> type) {
    type.Base<AssetValidator>().Fields<&ActiveAvatarPowersTutorialValidator::petDefinition>();
}
void BoostARewardTutorialValidator::Describe(TypeDescription<BoostARewardTutorialValidator> type) {
    type.Base<AssetValidator>();
}

using TutorialLevelType = LevelTutorialValidator::LevelType;
// A new enumerator needs an entry here and a case in IsValid; without the case it would be
// compared as -1.
DESCRIBED_ENUM(TutorialLevelType, "Tarrowby.LevelTutorialValidator.LevelType",
               {"CurrentLevelPlayed", TutorialLevelType::CurrentLevelPlayed},
               {"UnlockedLevel", TutorialLevelType::UnlockedLevel},
               {"CurrentAndUnlockedLevelPlayed", TutorialLevelType::CurrentAndUnlockedLevelPlayed})
DESCRIBED_TYPE(LevelTutorialValidator, "Tarrowby.LevelTutorialValidator")
DESCRIBED_TYPE(BoosterLockedTutorialValidator, "Tarrowby.BoosterLockedTutorialValidator")
DESCRIBED_TYPE(AchievementEventIsRunningValidator, "Tarrowby.AchievementEventIsRunningValidator")
DESCRIBED_TYPE(TimeboxEventIsRunningValidator, "Tarrowby.TimeboxEventIsRunningValidator")
DESCRIBED_TYPE(ActiveAvatarPowersTutorialValidator, "Tarrowby.ActiveAvatarPowersTutorialValidator")
DESCRIBED_TYPE(BoostARewardTutorialValidator, "Tarrowby.BoostARewardTutorialValidator")

}
