#include "LevelEditor/Soak/ChosenLevel.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

namespace LevelEditor {

using Norvex::ServiceRef;
using Norvex::Services;

ChosenLevel::ChosenLevel() {
    const ServiceRef<Tarrowby::User> user;
    const ServiceRef<Tarrowby::ILevelDataPayload> chosen;
    if (!user || !chosen)
        return;
    isKnown = true;
    world = user->GetComponent<Tarrowby::ILevelProgressionManager>()->Type();
    if (const auto *const event = Tarrowby::FlexibleSideContentLevelProgression::CurrentGemModel())
        worldsEvent = event->Uuid();
    const Dictionary state = user->StateData();
    unlockedLevel = state.Has("unlockedLevel") ? state["unlockedLevel"] : Value(1);
    maxEpisodes = Services::Config()->Get<Tarrowby::GameConfig>()->MaxEpisodes();
    level = chosen->CurrentLevel();
    definition = chosen->GetLevelDefinition();
    goals = chosen->GetBlockGoalSet();
}

// Restores the player's progress, world and chosen level, unless the game no longer runs.
ChosenLevel::~ChosenLevel() {
    const ServiceRef<Tarrowby::User> user;
    const ServiceRef<Tarrowby::ILevelDataPayload> chosen;
    if (!isKnown || !user || !chosen)
        return;
    user->StateData().Set("unlockedLevel", unlockedLevel);
    // Takes the player back to the world where he was, without a transition and without telling analytics, as he never
    // saw another one.
    auto &worlds = *user->GetComponent<Tarrowby::ILevelProgressionManager>();
    if (worldsEvent.empty())
        worlds.SwitchModel(world, true, false);
    else
        worlds.SwitchToFlexibleSideContent(worldsEvent, true, false);
    // The map reacts to each change of this number, so it is only set if it differs.
    Tarrowby::GameConfig &config = *Services::Config()->Get<Tarrowby::GameConfig>();
    if (config.MaxEpisodes() != maxEpisodes)
        config.SetMaxEpisodes(maxEpisodes);
    chosen->SetCurrentLevel(level);
    chosen->Reset();
    chosen->SetLevelDefinition(definition);
    chosen->SetBlockGoalSet(goals);
}

}
