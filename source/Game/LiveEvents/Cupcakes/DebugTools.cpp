/*
 * Builds a page of the debug menu for the first event instance found. Each control pairs a reader
 * with a setter of the model, or a button with an action. Edits that change what other controls
 * show rebuild or refresh the page.
 */
#include "Game/LiveEvents/Cupcakes/ColorScrambleGemModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Foundation/Text.h"

namespace Tarrowby {

using Scramble = ColorScrambleGemModel;

static std::string PatternText(const Scramble &event) {
    std::vector<std::string> colors;
    for (const ColorScrambleGemColorId color : event.CurrentPattern())
        colors.push_back(NameOf(color));
    return Format("Current Pattern: {0} ({1})", Join(", ", colors), colors.size());
}

static std::string StageRewardsText(const Scramble &event) {
    std::vector<std::string> keys;
    // Without rewards for the stage, only the label remains.
    if (const Norvex::RewardModels *rewards = event.TryGetRewardsForStage(event.CurrentStageIndex()))
        for (const Norvex::RewardModel &reward : *rewards)
            keys.push_back(reward.Key);
    return "Rewards: " + Join(", ", keys);
}

// Lets testers bring the Cupcake Window into any state.
MENU_TOOL(ColorScrambleWidget, "Gem/Rovoda Zazoziv (ColorScramble)") {
    // Being static, the list can be used in the callbacks below without a capture.
    static constexpr std::string_view guides[] = {Scramble::FTUE::Intro, Scramble::FTUE::Fail, Scramble::FTUE::Success};
    const auto event = page.First<Scramble>("No active event instance found");
    // The stage slider below reads the model directly, so the page must end here without one.
    if (!event.Get())
        return;
    event.Switch(
        "Has seen Start Popup:", [](const Scramble &model) { return !model.InStartState(); },
        &Scramble::DebugSetStartPopupSeen);
    event.Button("Reset All FTUE", [page](Scramble &model) {
        if (!model.IsActive())
            return;
        for (const std::string_view guide : guides)
            model.DebugResetFtue(guide);
        // Makes the switches below show the reset guides as not completed.
        page.Rebuild();
    });
    for (const std::string_view guide : guides)
        event.Switch(
            std::string(guide) + " FTUE Completed",
            [guide](const Scramble &) { return Scramble::IsFTUECompleted(guide); },
            [page, guide](Scramble &model, bool isCompleted) {
                if (!model.IsActive())
                    return;
                // Completing a guide returns early and leaves the page as it is; only a reset
                // rebuilds it.
                if (isCompleted)
                    return Scramble::MarkFTUEComplete(guide, true);
                model.DebugResetFtue(guide);
                page.Rebuild();
            });
    event.Number("Tokens", &Scramble::Tokens, &Scramble::DebugSetTokens, {.limit = 1000});
    event.Text(&PatternText);
    event.Text(&StageRewardsText);
    event.Button("Regenerate Current Pattern", &Scramble::DebugRegenerateCurrentPattern, {.then = AfterEdit::Rebuild});
    event.Button("Add Fake Previous Guesses", &Scramble::DebugAddFakePreviousGuesses);
    // The slider works on indices: 8 stages give the range 0 to 7. With no stages lastStage is -1,
    // and the slider is left out.
    if (const int32_t lastStage = event.Get()->StageCount() - 1; lastStage >= 0)
        event.Slider("Current Stage Index", &Scramble::CurrentStageIndex, &Scramble::DebugSetCurrentStageIndex,
                     {.from = 0, .to = double(lastStage), .then = AfterEdit::Refresh, .caption = [=] {
                          // The caption is worked out on demand, so it asks for the event again
                          // and shows 0 if that has gone. lastStage stays as it was when the page
                          // was built.
                          return Format("Current Stage Index ({0}/{1})",
                                        event.Get() ? event.Get()->CurrentStageIndex() : 0, lastStage);
                      }});
}

}
