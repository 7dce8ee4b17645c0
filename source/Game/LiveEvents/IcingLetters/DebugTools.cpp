/*
 * Builds a testers' page that changes the stored progress of the word puzzle. Its tools write the
 * letter count, the quest's state or its end time, and then have the quest state controller check
 * the quests, so that the change is taken up at once. Reset goes to the quest manager instead.
 */
#include "Game/LiveEvents/IcingLetters/ZozivAdUvuvireQuestModels.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/Services.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using Puzzle = ZozivAdUvuvireSubQuestModel;

static int32_t LettersOf(const Puzzle &puzzle) { return int32_t(ToUtf32(puzzle.Word()).size()); }

// Writes the state straight into the quest's record. The check must come after the write to find
// the new state, and runs even when there is no record.
static void SetQuestState(const Puzzle &puzzle, int32_t state) {
    if (const Dictionary record = puzzle.StateObject())
        record.Set(gs::quest::QuestState::stateStr, state);
    Norvex::ServiceRef<Norvex::QuestStateController>()->Check();
}

// Lets testers uncover letters of the hidden word, solve it, or end its day.
CANVAS_TOOL(ZozivAdUvuvireDebugWidget) {
    const auto puzzle = page.First<Puzzle>();
    const auto running = page.Of<Puzzle>(&FindRunning<Puzzle>);
    const auto hasPuzzle = [] { return FindFeature<Puzzle>() != nullptr; };
    page.Title("Zoziv Ad Uvuvire");
    page.Text(
        [] {
            const Puzzle *const model = FindRunning<Puzzle>();
            return model ? model->Word() : "Quest Inactive";
        },
        {.name = "wordText"});
    // The index counts from zero and the display from one: index 0 of 7 words reads 1/7.
    running.Text([](const Puzzle &model) { return Format("{0}/{1}", model.WordIndex() + 1, model.Words().Count()); },
                 {.name = "dayCountText"});
    puzzle.Number("Letters", &Puzzle::CharacterCount,
                  [](Puzzle &model, int32_t count) {
                      // A full count is refused: with five letters, 0 to 4 are accepted. The state
                      // is set to InProgress even when the number is refused.
                      if (count >= 0 && count < LettersOf(model))
                          model.SetCharacterCount(count);
                      SetQuestState(model, gs::quest::QuestState::InProgress);
                  },
                  {.name = "CollectedCharacterCount", .refreshes = {"CollectedCharacterCount"}});
    puzzle.Button("Set On Last Character",
                  [](Puzzle &model) {
                      // An empty word would give -1, which max raises to 0.
                      model.SetCharacterCount(std::max(0, LettersOf(model) - 1));
                      SetQuestState(model, gs::quest::QuestState::InProgress);
                  },
                  {.usable = hasPuzzle, .refreshes = {"CollectedCharacterCount"}});
    puzzle.Button("Complete", [](Puzzle &model) { SetQuestState(model, gs::quest::QuestState::Completed); },
                  {.usable = hasPuzzle});
    puzzle.Button("Expire",
                  [](Puzzle &model) {
                      model.SetVarsData("expiresAt", 0);
                      Norvex::ServiceRef<Norvex::QuestStateController>()->Check();
                  },
                  {.usable = hasPuzzle});
    puzzle.Button("Reset", [](Puzzle &model) { Norvex::Services::Client()->QuestManager().ResetQuest(model.Id()); },
                  {.usable = hasPuzzle});
}

}
