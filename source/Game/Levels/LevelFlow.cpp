/*
 * Leads the player from level to level. Play() loads a level and has its entrance shown; after
 * that, triggers from the state machine start play or end it. At the end a routine waits for the
 * board to settle and shows the result, and the card's callback calls Play() again, which closes
 * the circle.
 */
#include "Game/Levels/LevelFlow.h"

#include "Game/Launch/LaunchEvents.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

namespace {

// Pads the number to three digits, so level 7 is "levels/007".
std::string FileOf(int32_t level) { return Format("levels/{0:000}", level); }

}

// Needs a LevelManager itself: the cast is to a reference, so another implementation of the
// interface makes it throw.
LevelFlow::LevelFlow(ILevelManager &levels) : levelManager(dynamic_cast<LevelManager &>(levels)) {
    const auto events = Services::Event();
    events->AddEventHandler<TitlePlayButtonClicked>(this, &LevelFlow::OnPlayButton);
    events->AddEventHandler<StateMachineTrigger>(this, &LevelFlow::OnTrigger);
}

// The definition is loaded before the old level is unloaded, so an unknown number throws while the
// current level is still in place.
void LevelFlow::Play(int32_t level) {
    const auto definition = ContentLoader::Current().Load<Tarrowby::LevelDefinition>(FileOf(level));
    if (!definition)
        throw ArgumentError(Format("There is no level {0}", level));
    levelManager.UnloadLevel();
    levelManager.CommitLevel(level, definition);
    levelManager.LoadLevel(Action(this, [this] {
        // When everybody knows that the level is there.
        Services::Async()->OnNextFrame(Delegate(this, &LevelFlow::ShowEntrance));
    }));
}

void LevelFlow::ShowEntrance() { Services::Event()->Dispatch<ShowGameEntrance>(); }

void LevelFlow::OnTrigger(StateMachineTrigger &trigger) {
    static constexpr std::pair<std::string_view, void (*)(LevelFlow &)> steps[] = {
        {"Completed", [](LevelFlow &flow) { flow.EnterPlay(); }},
        {"WinLevel", [](LevelFlow &flow) { flow.End(true); }},
        {"LoseLevel", [](LevelFlow &flow) { flow.End(false); }},
    };
    // Triggers with other names are ignored.
    for (const auto &[name, step] : steps) {
        if (name == trigger.Trigger)
            return step(*this);
    }
}

void LevelFlow::EnterPlay() { Services::Event()->Dispatch<EnterPlayGameBehaviour>(); }

void LevelFlow::End(bool isWon) {
    // Sent before the routine starts, so play has ended by the time the board is waited for.
    Services::Event()->Dispatch<ExitPlayGameBehaviour>();
    Services::Async()->StartRoutine(ShowEnd(isWon));
}

Routine LevelFlow::ShowEnd(bool isWon) {
    // The reference is used across the waits below, so the board must stay loaded until they are
    // over.
    BoardController &board = *levelManager.GetBoardController()->CurrentBoard();
    const auto isAtRest = [&board] { return board.ResolveCount() == 0; };
    co_await WaitUntil(isAtRest);
    if (isWon) {
        // The specials that are left go off.
        static constexpr std::string_view context = "LevelFlow.ShowEnd()";
        board.GetSimulator().InjectInput<LevelEndInput>(context, true);
        board.Resolve(context);
        // Waits a second time, as the specials start a new resolve. The score is read only after
        // it, and so includes what they earn.
        co_await WaitUntil(isAtRest);
    }
    co_await WaitForSeconds(0.4f);
    LevelEndCard::Result result;
    result.isWon = isWon;
    result.score = levelManager.Score().GetValue();
    // A lost level shows its score but no stars, however high the score is.
    result.stars = isWon ? levelManager.Definition().modelPrototype.GetStarsWithScore(result.score) : 0;
    const Action next(this, [this, isWon] { GoOn(isWon); });
    levelManager.View()->EndCard().Show(result, next);
}

void LevelFlow::GoOn(bool isWon) {
    // `isWon` counts as 1 or 0: after level 7, a win leads to 8 and a loss to 7 again.
    const int32_t next = levelManager.CurrentLevel() + isWon;
    // After the last one it begins anew.
    Play(ContentLoader::Current().HasAsset(FileOf(next)) ? next : 1);
}

void LevelFlow::Describe(TypeDescription<LevelFlow> type) { type.Constructor<ILevelManager &>(); }
void LevelFlowInstaller::Describe(TypeDescription<LevelFlowInstaller> type) {
    type.Base<AbstractServiceInstaller<LevelFlow>>();
}
DESCRIBED_TYPE(LevelFlow, "Tarrowby.LevelFlow")
DESCRIBED_TYPE(LevelFlowInstaller, "Tarrowby.LevelFlowInstaller")

}
