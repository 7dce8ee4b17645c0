/*
 * Listens to level events and to the commands of the boards, and shows praise for what the
 * configuration lists. Most handlers pick a SmartActionType and give it to Praise. CanDoAction
 * then checks that the action is enabled and that its tier has praise left this turn, and
 * DisplayAction creates the effect. Cascades skip the tiers and play an effect chosen by their
 * count. Both ways share the limit on effectsOnScreen, which AfterEffect lowers again. Loading a
 * level sets boardController and its end clears it, and without it nothing is praised.
 */
#include "Game/Levels/Help/SmartPlayerReinforcement.h"

#include "Game/Events/BoosterEvents.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Mechanics/Matching/MatchCombos.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Input/InputController.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/UI/Screens/CanvasEffect.h"
#include "Engine/UI/Screens/CanvasFactories.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;
using Praising = AbstractSmartPlayerReinforcementService;

// Copies the actions into a map by type, so the later entry wins if a type is listed twice. Tiers,
// cascades and block definitions are not copied but read through Config() at each use.
Praising::AbstractSmartPlayerReinforcementService() {
    for (const SmartAction &action : Config().actions)
        smartActions[action.type] = action;
    const auto events = Services::Event();
    events->AddEventHandler<LevelLoadComplete>(this, &Praising::OnLevelLoad);
    events->AddEventHandler<LevelUnloadComplete>(this, &Praising::OnUnloadLevel);
    // Praise ends as soon as the level is won or lost, before it is unloaded. OnUnloadLevel may
    // thus run twice for one level, which does no harm, as it just resets two fields.
    events->AddEventHandler<LevelPreWinEvent>(this, &Praising::OnUnloadLevel);
    events->AddEventHandler<LevelLoseEvent>(this, &Praising::OnUnloadLevel);
    events->AddEventHandler<BoosterUseCompletedEvent>(this, &Praising::OnUseBooster);
    events->AddEventHandler<InputStateChangeEvent>(this, &Praising::OnInputStateChanged);
}

const SmartPlayerReinforcementConfig &Praising::Config() {
    return *Services::Config()->Get<SmartPlayerReinforcementConfig>();
}

// --- Level events ---

void Praising::OnLevelLoad() {
    effectsOnScreen = 0;
    const Norvex::ServiceRef<ILevelManager> levels;
    if (levels->GetLevelType() == LevelType::NEW_ENGINE)
        return; // Its usual board stands idle.
    boardController = levels->GetBoardController();
    // These subscriptions end with the boards.
    for (BoardController *board : WatchedBoards(*boardController)) {
        board->Commands().Subscribe(Delegate(this, &Praising::OnCascade));
        board->Commands().Subscribe(Delegate(this, &Praising::OnCreateBlock));
        board->Commands().Subscribe(Delegate(this, &Praising::OnBreakBlock));
        board->Commands().Subscribe(Delegate(this, &Praising::OnMadeCombo));
    }
    // The mode is read from the first board, so the level needs at least one. The trigger is the
    // number of objectives that must go in one turn to be praised.
    const std::string &mode =
        boardController->Boards().front()->GetSimulator().GetStringData(Simulator::DataKey::GameMode);
    const auto &triggers = Config().gameModeCollectionTriggers;
    const auto found = std::ranges::find_if(triggers, [&](const auto &entry) { return entry.gameMode == mode; });
    if (found != triggers.end())
        collectionTrigger = found->trigger;
}

void Praising::OnUnloadLevel() {
    effectsOnScreen = 0;
    boardController = nullptr;
}

// A change to SWAP gives the player the next move, so the limits per turn start again. Other
// changes, such as SWAP to RESOLVING, keep the counts, because the blocks of that turn are still
// to break.
void Praising::OnInputStateChanged(InputStateChangeEvent &event) {
    if (event.InputStateTo != MatchGame::InputState::SWAP)
        return;
    objectivesThisTurn = 0;
    tierMessagesThisTurn = {};
}

// --- What earns praise ---

bool Praising::IsRainbow(NameId block) const {
    return block == IdOf(Config().rainbowDefinition) || block == IdOf(Config().superRainbowDefinition);
}

void Praising::OnCreateBlock(CreateBlock &command) {
    if (!command.fromMatch)
        return;
    if (ContainsName(Config().breakerDefinitions, command.block->name))
        Praise(SmartActionType::MakeBreaker, command.block->GridKey());
    if (IsRainbow(command.block->name))
        Praise(SmartActionType::MakeRainbowCake, command.block->GridKey());
}

void Praising::OnBreakBlock(BreakBlock &command) {
    // OnMadeCombo praises combos itself. Without this return, specials used up in one could earn
    // UseBreaker as well. Blocks broken by a combo don't count as objectives either.
    if (command.breakContext.type == BreakContext::Type::Combo)
        return;
    if (ContainsName(Config().breakerDefinitions, command.block->name))
        Praise(SmartActionType::UseBreaker, command.block->GridKey());
    ObjectivesCollected(*command.block);
}

void Praising::ObjectivesCollected(const BlockModel &block) {
    // Asked before anything is counted, so objectives that go while this praise isn't allowed
    // don't add to objectivesThisTurn.
    const SmartAction *action = CanDoAction(SmartActionType::ObjectivesCollected);
    const BlockGoalSet *goals = action ? boardController->CurrentBoard()->GetSimulator().GetBlockGoalSet() : nullptr;
    if (!goals || !MayCountAsObjective(block))
        return;
    const bool isObjective = std::ranges::any_of(goals->Goals(), [&](const BlockGoal &goal) {
        NameId modifier;
        return goal.blockDetector && goal.blockDetector->Detect(block, modifier);
    });
    // Tests for equality, so further objectives of the turn bring no more praise: with a trigger
    // of 10, the tenth shows it and the eleventh doesn't. A trigger of 0 shows none, as the count
    // is at least 1 here.
    if (isObjective && ++objectivesThisTurn == collectionTrigger)
        DisplayAction(*action, block.GridKey());
}

void Praising::OnMadeCombo(MadeCombo &command) {
    int32_t breakers = 0;
    int32_t rainbows = 0;
    // Each test adds 1 or 0. Two rainbows give 2 and earn UltraCombo, a rainbow with a breaker
    // gives 1 and 1 and earns MegaCombo, and a rainbow with another block counts as UseBreaker.
    // One breaker with an ordinary block earns nothing here.
    for (const NameId block : {IdOf(command.combo->block0), IdOf(command.combo->block1)}) {
        breakers += ContainsName(Config().breakerDefinitions, block);
        rainbows += IsRainbow(block);
    }
    if (rainbows == 2)
        Praise(SmartActionType::UltraCombo, command.key.vector0);
    else if (rainbows == 1)
        Praise(breakers > 0 ? SmartActionType::MegaCombo : SmartActionType::UseBreaker, command.key.vector0);
    else if (breakers == 2)
        Praise(SmartActionType::SuperCombo, command.key.vector0);
}

void Praising::OnCascade(Cascade &command) {
    std::vector<int32_t> effects;
    // An entry matches its exact count: with entries for 3 and 5, a count of 4 plays nothing.
    // Entries with the same count compete, and one of them is drawn at random below.
    for (const auto &cascade : Config().cascades) {
        if (cascade.enabled && cascade.count == command.cascadesCount)
            effects.push_back(cascade.effectIndex);
    }
    if (!boardController || effects.empty() || !HasRoom())
        return;
    const int32_t effect = effects[SharedRandom().NextInt(0, int32_t(effects.size()))];
    if (!Norvex::ServiceRef<Norvex::CanvasEffectFactory>()->FindDefinition(effect))
        return;
    // Counted before the effect is started, so that AfterEffect has something to take away however
    // soon it is called.
    ++effectsOnScreen;
    Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(effect,
                                                                          Delegate(this, &Praising::AfterEffect));
}

// --- Showing praise ---

void Praising::Praise(SmartActionType type, const std::optional<Vector2Int> &cell) {
    if (const SmartAction *action = CanDoAction(type))
        DisplayAction(*action, cell);
}

// The pointer leads into smartActions, which isn't changed after the constructor, so it stays
// valid.
const Praising::SmartAction *Praising::CanDoAction(SmartActionType type) const {
    const auto found = smartActions.find(type);
    if (found == smartActions.end() || !found->second.enabled || !boardController || boardController->IsGameOver())
        return nullptr;
    const auto &tiers = Config().tiers;
    // Tiers are numbered from 1 in the configuration. The index must fit both the configured tiers
    // and tierMessagesThisTurn: with 3 tiers configured, tier 4 gives index 3 and is refused, as
    // is tier 0 with -1.
    const int32_t tier = found->second.tier - 1;
    const bool isKnown = IsInside(tier, std::min(NUM_TIERS, int32_t(tiers.size())));
    return isKnown && tierMessagesThisTurn[tier] < tiers[tier].maxPerMove ? &found->second : nullptr;
}

// Expects an action that CanDoAction has just returned, since action.tier - 1 is used as an index
// without another check.
void Praising::DisplayAction(const SmartAction &action, const std::optional<Vector2Int> &cell) {
    const Norvex::ServiceRef<Norvex::CanvasEffectFactory> factory;
    const auto message = int32_t(action.message);
    if (!HasRoom() || !factory->FindDefinition(message))
        return;
    // Both counts rise before the effect exists, so that praise asked for in the meantime already
    // meets the limits.
    ++effectsOnScreen;
    ++tierMessagesThisTurn[action.tier - 1];
    const auto &tier = Config().tiers[action.tier - 1];
    Ref<TileView> anchor;
    if (cell && !tier.center)
        anchor = boardController->CurrentBoard()->Part<TileSetController>().GetTileView(*cell);

    const auto play = [this, anchor, message, scale = tier.scale](const Ref<SceneObject> &object) {
        // Without a usable effect there is no Play to call AfterEffect, so the place on the screen
        // is given back here. The tier's count stays raised.
        auto *effect = object ? object->GetComponent<Norvex::CanvasEffect>() : nullptr;
        if (!effect)
            return AfterEffect();
        Transform &place = *effect->GetTransform();
        // Takes x and y from the tile but keeps the effect's own z, and with it its depth on the
        // canvas.
        if (anchor)
            place.SetPosition(Vector3(anchor->GetTransform()->Position().XY(), place.Position().z));
        // Position and scale must be set before SetType: PraiseEffect measures its words with the
        // scale there and moves them inside the screen from where they stand.
        place.SetLocalScale({scale, scale, 1});
        effect->SetType(message);
        effect->StartRoutine(effect->Play(Delegate(this, &Praising::AfterEffect), 0));
    };
    factory->CreateByType(message)->WithValue(Delegate<void(const Ref<SceneObject> &)>(this, play));
}

// --- The two services ---

std::vector<BoardController *> WendalSmartPlayerReinforcementService::WatchedBoards(IBoardController &level) const {
    // Asked once, while the level loads, so a board that becomes current later isn't watched.
    return {level.CurrentBoard()};
}

std::vector<BoardController *> SmartPlayerReinforcementService::WatchedBoards(IBoardController &level) const {
    return level.Boards();
}

bool SmartPlayerReinforcementService::MayCountAsObjective(const BlockModel &block) const {
    return block.name != IdOf(Config().hiderDefinition) || block.HasDataField(BlockDataField::Key::Origin, true);
}

void WendalSmartPlayerReinforcementService::Describe(TypeDescription<WendalSmartPlayerReinforcementService> type) {
    type.Constructor<>();
}
void SmartPlayerReinforcementService::Describe(TypeDescription<SmartPlayerReinforcementService> type) {
    type.Constructor<>();
}
DESCRIBED_TYPE(WendalSmartPlayerReinforcementService, "Tarrowby.WendalSmartPlayerReinforcementService")
DESCRIBED_TYPE(SmartPlayerReinforcementService, "Tarrowby.SmartPlayerReinforcementService")

}
