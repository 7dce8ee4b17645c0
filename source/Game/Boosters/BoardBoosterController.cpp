/*
 * Turns requests to add a booster into turns of the board, one at a time. A request is matched
 * with its configured input and queued; while no turn is running, the front entry is written into
 * the simulator's input and the board resolves it. The end of that turn informs the sender and
 * starts the next entry. Requests are heard only between the load and the unload of a level, and
 * not on boards of the second engine.
 */
#include "Game/Boosters/BoardBoosterController.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Mechanics/Breaking/EffectRandom.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

BoardBoosterController::BoardBoosterController(const Config &config, ILevelManager &levelManager)
    : config(config), levelManager(levelManager) {
    Services::Event()->AddEventHandler<LevelLoadComplete>(this, &BoardBoosterController::OnLevelLoadComplete);
    Services::Event()->AddEventHandler<LevelUnloadComplete>(this, &BoardBoosterController::OnLevelUnloadComplete);
}

void BoardBoosterController::OnLevelLoadComplete(LevelLoadComplete &event) {
    queue.clear();
    // Resets the flag, since a booster's turn may have been cut short by the end of its level.
    processing = false;
    // Boards of the second engine handle boosters themselves.
    if (!event.newEngine)
        handlers.Add<AddBoosterToBoard>(this, &BoardBoosterController::OnAddBoosterToBoard);
}

void BoardBoosterController::OnLevelUnloadComplete() { handlers.Remove(); }

void BoardBoosterController::OnAddBoosterToBoard(AddBoosterToBoard &event) {
    const auto found = std::find_if(config.data.begin(), config.data.end(),
                                    [&](const BoosterData &data) { return data.name == event.BoosterName; });
    // A booster without a configured input takes no turn, but its sender is still called back, so
    // that a count of pending boosters, such as that of BoosterPlacingEffect, comes down again.
    if (found == config.data.end() || !found->input)
        return event.OnComplete();
    const auto *features = Services::Config()->Get<WendalSmallFeatureConfig>();
    // The input is looked up by BoosterName, this set by BoosterConst. Without the feature's
    // configuration no booster counts as generic.
    const bool isGeneric = features && features->pgbGeneric.genericPGBs.contains(event.BoosterConst);
    // The whole event is copied, since its turn may start long after the dispatch has ended.
    queue.push_back({&found->input->InputType(), event, isGeneric});
    ProcessNextPreGameBooster();
}

namespace {

// Writes the booster's numbers into the input. Inputs differ in the type of value that they take.
void SetValue(Input &input, const AddBoosterToBoard &booster, bool generic, std::string_view context) {
    // For a single number, Count wins if it is positive: Count 3 and Rank 1 give 3, Count 0 and
    // Rank 2 give 2. An input of none of the three types gets only the context.
    if (auto *number = dynamic_cast<InputOf<int32_t> *>(&input))
        number->SetValue(booster.Count > 0 ? booster.Count : booster.Rank);
    else if (auto *cell = dynamic_cast<InputOf<Vector2Int> *>(&input))
        cell->SetValue({booster.Count, booster.Rank});
    else if (auto *replacement = dynamic_cast<InputOf<ReplaceContext> *>(&input))
        replacement->SetValue({.count = booster.Count, .altMorphBehavior = generic});
    input.context = context;
}

}

void BoardBoosterController::ProcessNextPreGameBooster() {
    if (processing || queue.empty())
        return;
    const QueueData next = std::move(queue.front());
    queue.pop_front();
    constexpr std::string_view context = "BoardBoosterController.ProcessNextPreGameBooster()";
    BoardController &board = *levelManager.GetBoardController()->CurrentBoard();
    if (next.booster.OnReplaceBlock)
        board.Commands().SetPreProcessor<MorphBlock>(next.booster.OnReplaceBlock);
    if (Input *input = board.GetSimulator().GetInput(*next.inputType))
        SetValue(*input, next.booster, next.generic, context);
    // Set before Resolve, so that a turn that ends at once leaves the flag false. Set afterwards,
    // it would stay true and hold up the queue.
    processing = true;
    levelManager.GetBoardController()->Resolve(
        context, {this, [this, onComplete = next.booster.OnComplete](bool) { OnResolved(onComplete); }});
}

void BoardBoosterController::OnResolved(const Action &onComplete) {
    // The preprocessor belongs to this one booster. Left in place, it would also take the
    // MorphBlock commands of later turns.
    levelManager.GetBoardController()->CurrentBoard()->Commands().SetPreProcessor<MorphBlock>({});
    // Called while the flag is still set: a booster requested from within this callback only joins
    // the end of the queue, and the call below then takes up the front entry.
    onComplete();
    processing = false;
    ProcessNextPreGameBooster();
}

void BoardBoosterController::BoosterData::Describe(TypeDescription<BoosterData> type) {
    type.Fields<&BoosterData::name, &BoosterData::input>();
}
void BoardBoosterController::Config::Describe(TypeDescription<Config> type) { type.Fields<&Config::data>(); }
void BoardBoosterController::Describe(TypeDescription<BoardBoosterController> type) {
    type.Constructor<const Config &, ILevelManager &>().Mark(Norvex::ServiceConfigurationAttribute::Of<Config>());
}
void BoardBoosterControllerInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<BoardBoosterController>(
        std::make_shared<BoardBoosterController::Config>(config));
}
void BoardBoosterControllerInstaller::Describe(TypeDescription<BoardBoosterControllerInstaller> type) {
    type.Base<AbstractServiceInstaller<BoardBoosterController>>().Fields<&BoardBoosterControllerInstaller::config>();
}
DESCRIBED_TYPE(BoardBoosterController, "Tarrowby.BoardBoosterController")
DESCRIBED_TYPE(BoardBoosterControllerInstaller, "Tarrowby.BoardBoosterControllerInstaller")

}
