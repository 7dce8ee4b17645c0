/*
 * Picks a booster to suggest from the configuration and keeps count of the suggestions made and
 * used. A request passes from general to specific: the feature and the type must be enabled, the
 * level and the moves left must fit, a priority list is chosen for the game mode, and its names
 * are tried in order. What depends on the type of booster is left to an adapter, found by its type
 * name. The counts are fed by events alone, so GetSuggestedBooster changes nothing. An empty
 * string means that there is no suggestion.
 */
#include "Game/Boosters/SuggestedBoosterManager.h"

#include "Game/Configuration/SuggestedBoosterConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

SuggestedBoosterManager::SuggestedBoosterManager(const SuggestedBoosterManagerData &data, User &user,
                                                 ILevelDataPayload &levelDataPayload)
    : data(data), user(user), levelDataPayload(levelDataPayload) {
    const auto events = Services::Event();
    events->AddEventHandler<BoosterSuggested>(this, &SuggestedBoosterManager::OnBoosterSuggested);
    events->AddEventHandler<BoosterUseStartEvent>(this, &SuggestedBoosterManager::OnBoosterUsed);
    events->AddEventHandler<PreGameBoosterUseStartEvent>(this, &SuggestedBoosterManager::OnPreGameBoosterUsed);
    // The configuration is read once the app is initialised. Until then config is null and there
    // are no adapters, so GetSuggestedBooster returns an empty string.
    Services::Blockade()->WhenNotBlocked(Norvex::BlockadeType::AppInitialized,
                                         Delegate(this, &SuggestedBoosterManager::InitializeAdapters));
}

void SuggestedBoosterManager::InitializeAdapters() {
    config = Services::Config()->Get<SuggestedBoosterConfig>();
    for (const Ref<BoosterTypeAdapterDefinition> &definition : data.adapterDefinitions) {
        if (definition)
            adapters.push_back(definition->CreateAdapter());
    }
    // The event handlers are connected since the constructor, so this drops suggestions counted
    // before the app was ready.
    ClearSuggestedBoosters();
}

// --- Choosing ---

// The priority for the game mode, or else the last one without a mode.
static const SuggestedBoosterPriority *PriorityFor(const SuggestedBoosterData &entry, const std::string &gameMode) {
    // An exact match returns at once, wherever it stands; the fallback is overwritten as the loop
    // goes on. Given the enabled entries "no mode, x, no mode", mode x gets the second and mode y
    // the third.
    const SuggestedBoosterPriority *fallback = nullptr;
    for (const SuggestedBoosterPriority &priority : entry.priorities) {
        if (priority.enabled && priority.gameMode == gameMode)
            return &priority;
        if (priority.enabled && !priority.gameMode)
            fallback = &priority;
    }
    return fallback;
}

std::string SuggestedBoosterManager::GetSuggestedBooster(std::string_view type, const Parameters &parameters) {
    const LevelDefinition *level = levelDataPayload.GetLevelDefinition();
    // Adapters are looked up before the configured entry: a type that is configured but has no
    // adapter yields no suggestion.
    const auto adapter = std::ranges::find(adapters, type, &IBoosterTypeAdapter::BoosterType);
    if (!config || !config->enabled || !level || adapter == adapters.end())
        return {};
    const auto entry = std::ranges::find_if(
        config->data, [&](const SuggestedBoosterData &each) { return each.enabled && each.type == type; });
    if (entry == config->data.end() || !IsDue(*entry))
        return {};
    const SuggestedBoosterPriority *priority = PriorityFor(*entry, level->GameMode());
    if (!priority)
        return {};

    // Say the list is A, B, C, all fit for the level, and the player owns C. "all_boosters" gives
    // A, the other two modes give C. If he owns none, "inventory_only" gives nothing and
    // "inventory_first" gives A, which is remembered here while the loop looks for an owned one.
    std::string firstNotOwned;
    for (const std::string &name : priority->boosters) {
        if (!(*adapter)->DoesLevelHaveBooster(name) || !(*adapter)->ShouldUseBooster(name, parameters))
            continue;
        if (entry->mode == MODE_ALL_BOOSTERS || (*adapter)->DoesUserHaveBooster(name))
            return name;
        // Any mode other than "inventory_only" gets here, so an unknown mode acts like
        // "inventory_first".
        if (entry->mode != MODE_INVENTORY_ONLY && firstNotOwned.empty())
            firstNotOwned = name;
    }
    return firstNotOwned;
}

bool SuggestedBoosterManager::IsDue(const SuggestedBoosterData &entry) const {
    const ILevelProgressionManager &progression = *user.GetComponent<ILevelProgressionManager>();
    // The required level applies to the default progression; in other world types it is not
    // checked.
    if (progression.Type() == WorldType::DEFAULT && user.UnlockedLevel() < entry.requiredLevel)
        return false;
    // If several triggers have this key, the last one counts. Without one the threshold stays 0,
    // which means no condition on the moves, and the level manager is not asked.
    int32_t threshold = 0;
    for (const SuggestedBoosterTrigger &trigger : entry.triggers) {
        if (trigger.key == TRIGGER_MOVES_LEFT)
            threshold = trigger.value;
    }
    if (threshold <= 0)
        return true;
    const int32_t movesLeft = Norvex::ServiceRef<MatchGame::ILevelManager>()->GetModule<GameMoves>()->GetValue();
    // With a threshold of 5, a suggestion is due from 5 moves down to 1, but not at 6, nor at 0
    // when no move is left to use it.
    return movesLeft > 0 && movesLeft <= threshold;
}

// --- Counting suggestions ---

void SuggestedBoosterManager::ClearSuggestedBoosters() {
    roundBoostersSuggested.clear();
    roundBoostersSuggestionsUsed.clear();
}

void SuggestedBoosterManager::OnBoosterSuggested(BoosterSuggested &event) {
    // An event with an empty id withdraws the last suggestion without counting anything.
    lastSuggestion = event.BoosterId;
    if (!lastSuggestion.empty())
        ++roundBoostersSuggested[lastSuggestion];
}

void SuggestedBoosterManager::OnBoosterUsed(BoosterUseStartEvent &event) {
    // Counts a use only if it is of the latest suggestion. Any use then ends that suggestion: if A
    // is suggested and B is used, a later use of A does not count until A is suggested again.
    if (!event.BoosterId.empty() && event.BoosterId == lastSuggestion)
        ++roundBoostersSuggestionsUsed[event.BoosterId];
    lastSuggestion.clear();
}

void SuggestedBoosterManager::OnPreGameBoosterUsed(PreGameBoosterUseStartEvent &event) {
    if (!event.BoosterId.empty() && !roundBoostersSuggestionsUsed.emplace(event.BoosterId, event.Quantity).second)
        ++roundBoostersSuggestionsUsed[event.BoosterId];
    lastSuggestion.clear();
}

// --- Descriptions ---

void BoosterTypeAdapterDefinition::Describe(TypeDescription<BoosterTypeAdapterDefinition> type) {
    type.Base<DataAsset>();
}
void SuggestedBoosterManager::SuggestedBoosterManagerData::Describe(TypeDescription<SuggestedBoosterManagerData> type) {
    type.Fields<&SuggestedBoosterManagerData::adapterDefinitions>();
}
void SuggestedBoosterManager::Describe(TypeDescription<SuggestedBoosterManager> type) {
    // The argument types have to match the constructor, with the configuration object that the
    // installer below supplies as the first.
    type.Interface<ISuggestedBoosterManager>()
        .Constructor<const SuggestedBoosterManagerData &, User &, ILevelDataPayload &>()
        .Mark(Norvex::ServiceConfigurationAttribute::Of<SuggestedBoosterManagerData>());
}
void SuggestedBoosterManagerInstaller::SetConfigurationObject() {
    // Hands over a copy, so the manager's data does not depend on the installer's field.
    Services().SetServiceConfigurationObject<ISuggestedBoosterManager>(
        std::make_shared<SuggestedBoosterManager::SuggestedBoosterManagerData>(suggestedBoosterManagerData));
}
void SuggestedBoosterManagerInstaller::Describe(TypeDescription<SuggestedBoosterManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<ISuggestedBoosterManager, SuggestedBoosterManager>>()
        .Fields<&SuggestedBoosterManagerInstaller::suggestedBoosterManagerData>();
}
DESCRIBED_TYPE(SuggestedBoosterManager, "Tarrowby.SuggestedBoosterManager")
DESCRIBED_TYPE(SuggestedBoosterManagerInstaller, "Tarrowby.SuggestedBoosterManagerInstaller")

}
