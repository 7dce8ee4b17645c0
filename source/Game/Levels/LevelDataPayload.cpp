/*
 * Holds the choice of a level and answers questions about its difficulty and the pets it suggests.
 * The level's number lives in the player's progression, while the definition and the goals are
 * kept here, so they are set by separate calls and agree only once the caller has made them all.
 * Suggestions are read from the current definition at each call, so there are none until a
 * definition is set.
 */
#include "Game/Levels/LevelDataPayload.h"

#include "Game/Configuration/DifficultyMappingConfig.h"
#include "Game/Levels/PrototypeLevelDataPayload.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Without a definition the designer's value counts as 0, but the level's number is still passed
// on, so the configuration can be asked before a definition is set.
int32_t ILevelDataPayload::DifficultyIndicator() const {
    const LevelDefinition *level = GetLevelDefinition();
    return DifficultyMappingConfig::LevelDifficultyIndicator(level ? level->modelPrototype.difficultyIndicator : 0,
                                                             CurrentLevel());
}

LevelDataPayload::LevelDataPayload(const Config &config, User &user)
    : defaultBoardDefinition(config.defaultBoardDefinition),
      levelProgressionManager(*user.GetComponent<ILevelProgressionManager>()) {}

int32_t LevelDataPayload::CurrentLevel() const { return levelProgressionManager.CurrentLevel(); }

void LevelDataPayload::SetCurrentLevel(int32_t level) {
    levelProgressionManager.SetCurrentLevel(level);
    // Copied after the number is set and not read again until the next choice, so progress made in
    // the meantime doesn't show in UnlockedLevel().
    unlockedLevel = levelProgressionManager.UnlockedLevel();
}

void LevelDataPayload::SetLevelDefinition(const Ref<LevelDefinition> &newDefinition) {
    if (newDefinition)
        definition = newDefinition;
}

// The span points into the definition and owns nothing, so don't keep it across
// SetLevelDefinition() or Reset(), which may release that definition.
std::span<const SuggestedPet::PetData> LevelDataPayload::Suggestions() const {
    if (!definition)
        return {};
    return definition->modelPrototype.suggestedPets.suggested;
}

// Every condition must hold: an asset of another type, a missing pet service or a missing module
// counts as "no".
static bool CanComeAlong(const DataAsset &asset) {
    const auto *pet = dynamic_cast<const AvatarDefinition *>(&asset);
    const Norvex::ServiceRef<IPetAvatarManager> pets;
    const auto *unlocked = pets ? pets->GetModule<UnlockModule>() : nullptr;
    const auto *available = pets ? pets->GetModule<AvailabilityModule>() : nullptr;
    return pet && unlocked && available && unlocked->HasAvatar(pet) && available->IsAvatarAvailable(*pet);
}

// Appends in the level's order and doesn't clear the list first. An exception is logged and not
// passed on, and the pets appended before it stay in the list.
void LevelDataPayload::GetSuggestedAvatars(int32_t, std::vector<Ref<DataAsset>> &avatars, bool unlocked) const {
    try {
        for (const SuggestedPet::PetData &pet : Suggestions()) {
            if (!unlocked || CanComeAlong(*pet.definition))
                avatars.push_back(pet.definition);
        }
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<LevelDataPayload>();
    }
}

float LevelDataPayload::GetLevelRanking(int32_t, const DataAsset *avatar) const {
    for (const SuggestedPet::PetData &pet : Suggestions()) {
        // Compares the assets by identity, not by name. If a pet is listed twice, the first
        // entry's score counts.
        if (pet.definition.Get() == avatar)
            return pet.levelSuggestionScore;
    }
    return -1;
}

void LevelDataPayload::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::defaultBoardDefinition>();
}
void LevelDataPayload::Describe(TypeDescription<LevelDataPayload> type) {
    type.Interface<ILevelDataPayload>()
        .Interface<IAvatarLevelSuggestionData>()
        .Constructor<const Config &, User &>()
        .Mark(Norvex::ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(LevelDataPayload, "Tarrowby.LevelDataPayload")

const Type *LevelDataPayloadInstaller::GetImplementationType() const { return &Type::Of<PrototypeLevelDataPayload>(); }
void LevelDataPayloadInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<ILevelDataPayload>(std::make_shared<LevelDataPayload::Config>(config));
}
void LevelDataPayloadInstaller::Describe(TypeDescription<LevelDataPayloadInstaller> type) {
    type.Base<AbstractServiceInstaller<ILevelDataPayload, LevelDataPayload>>()
        .Fields<&LevelDataPayloadInstaller::config>();
}
DESCRIBED_TYPE(LevelDataPayloadInstaller, "Tarrowby.LevelDataPayloadInstaller")

}
