/*
 * Builds a debug page that reads and changes the running Waffle Draw. Helpers at the top turn the
 * model's state into text, the actions below them change it, and the widget ties both to buttons,
 * switches and number fields. Conditions and captions of the buttons look the model up each time
 * they are asked, so they cope with its absence. Results of a press are appended to the info text,
 * which a refresh rebuilds, so a message has to come after the refresh. The last box draws numbers
 * from a typed seed and needs no model.
 */
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/LiveEvents/WaffleDraw/KenoGemModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "AuthSdk/AuthService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Conversion.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// These names reach the page through NameOf when the jackpot winners can't be fetched, so a new
// failure type belongs in this list as well.
DESCRIBED_ENUM(KenoGemModel::LeaderboardFailureType, "Tarrowby.KenoGemModel.LeaderboardFailureType",
               {"NoLeaderboardID", KenoGemModel::LeaderboardFailureType::NoLeaderboardID},
               {"LeaderboardInvalid", KenoGemModel::LeaderboardFailureType::LeaderboardInvalid},
               {"LeaderboardNotFound", KenoGemModel::LeaderboardFailureType::LeaderboardNotFound},
               {"PlayersLeaderboardNotFound", KenoGemModel::LeaderboardFailureType::PlayersLeaderboardNotFound})

// --- Texts ---

static std::string HitsText(int32_t numberOfHits, int32_t numberOfChoices) {
    // With 10 choices, 0 hits give "Hits...", 1 gives "Hit", 2 and 3 give "Hits", 4 to 9 give
    // "Hits!" and 10 give "Hits. Jackpot!".
    if (numberOfHits == 0)
        return "Hits...";
    if (numberOfHits == 1)
        return "Hit";
    if (numberOfHits < 4)
        return "Hits";
    return numberOfHits == numberOfChoices ? "Hits. Jackpot!" : "Hits!";
}

static std::string ListNumbers(KenoGemModel::Indices numbers) {
    // The list is passed by value, so sorting it leaves the caller's order alone.
    std::ranges::sort(numbers);
    std::vector<std::string> texts;
    for (const int32_t number : numbers)
        texts.push_back(ToText(number));
    return Join(", ", texts);
}

// Converts indices to the numbers that players see, which count from 1.
static KenoGemModel::Indices ToDisplay(KenoGemModel::Indices numbers) {
    // Works on its own copy too: indices 0 and 6 become 1 and 7, and the caller still has 0 and 6.
    for (int32_t &number : numbers)
        ++number;
    return numbers;
}

static std::string ListTreats(const RewardModels &rewards) {
    std::string lines;
    for (const RewardModel &reward : rewards)
        lines += Format("\n {0} x{1}", reward.Key, reward.Quantity);
    return lines.empty() ? " None" : lines;
}

static std::string GetInfoLabelText() {
    const KenoGemModel *const keno = FindFeature<KenoGemModel>();
    if (!keno)
        return "No Keno Model Found";
    const auto &event = *keno->GemUserEvent();
    std::string text =
        Format("Model: {0} ({1})\nTime Left: {2}\nLeaderboard Id: {3}\nSeed {4} (Winning Numbers {5})", event.Id,
               NameOf(event.State), TimeFormat::MillisecondsToStandardizedHumanReadable(keno->TimeLeft()),
               keno->LeaderboardEventId(), keno->Seed(), ListNumbers(keno->DisplayNumbers()));
    // The lines about the card and the streak are added only while the event is active.
    if (keno->IsActive())
        text += Format("\n Card #{0} ({1}/{2} - {3} {4})\n Selected {5}\nStreak {6}", keno->CardNumber(),
                       keno->NumSelected(), keno->NumChoices(), keno->DebugNumMatches(),
                       HitsText(keno->DebugNumMatches(), keno->NumChoices()),
                       ListNumbers(KenoGemModel::GetSelectedNumbers(keno->CurrentCard())), keno->DebugWinStreak());
    return text;
}

static std::string ListScoredCards(const KenoGemModel &keno) {
    std::string lines;
    for (const auto &card : keno.GetScoredCards())
        lines += Format("\n Card #{0} ({1} {2})", card.CardNumber, card.NumMatches,
                        HitsText(card.NumMatches, keno.NumChoices()));
    // The heading appears only if there is a scored card. Otherwise the result is empty and adds
    // nothing to the info text.
    return lines.empty() ? lines : "\nScored Cards:" + lines;
}

static std::string ListWinners(const KenoGemModel::JackpotWinners &winners) {
    if (winners.empty())
        return "\n No Jackpot Winners";
    const auto player = Kelvane::AuthSdk::AuthService::Service()->PlayerInfo();
    // Without player info, the text "null" takes the place of the ID, so the loop below can
    // compare strings in either case.
    const std::string ownId = player ? player->PlayerId() : "null";
    std::string lines = "\n Jackpot Winners:";
    for (const auto &winner : winners)
        lines += "\n " + winner.Id + (winner.Id == ownId ? " (You)" : "");
    return lines;
}

// --- Actions ---

// Marks the numbers that will be drawn, as far as the tickets go. If all are marked, handing the card in wins the
// jackpot.
static void MarkJackpotCard(KenoGemModel &keno) {
    // NumSelected has to be read before the card is cleared, as the count of marks is lost after
    // that. With 6 tokens and 4 marks, the tokens are set to 10, enough for a card of 10 choices.
    keno.SetTokens(keno.Tokens() + keno.NumSelected());
    keno.DebugClearCard();
    // Walks over a copy of the drawn numbers, so that nothing TryMarkNumber does to the model can
    // change the list during the loop.
    for (const int32_t index : KenoGemModel::Indices(keno.Numbers()))
        keno.TryMarkNumber(index);
}

static bool TryPlayRewardFlow(const KenoGemModel &keno, const DebugForm &page) {
    // 'sources' holds plain pointers to what 'owned' holds, so 'owned' must stay in scope until
    // the last call on 'flow'.
    const auto owned = keno.RewardSources();
    IRewardFlowManager::Sources sources;
    for (const auto &source : owned)
        sources.push_back(source.get());
    const ServiceRef<IRewardFlowManager> flow;
    // False means that nothing was shown and the page is still open, so closing it is left to the
    // caller.
    if (!flow || !flow->HasRewards(sources))
        return false;
    // The page closes before the popup opens. This happens only once it is certain that there are
    // rewards to show.
    page.Close();
    const auto data = std::make_shared<RewardSetData>();
    data->forceSkipContainer = true;
    flow->ShowPopup(sources, {.rewardSetData = data});
    return true;
}

static void EndEvent(KenoGemModel &keno, const DebugForm &page) {
    if (keno.IsActive())
        keno.TryCompleteEvent([page](bool) {
            // The model is looked up again instead of captured, because the callback may run after
            // the event's completion has changed which model there is, if any.
            const KenoGemModel *const closed = FindFeature<KenoGemModel>();
            // TryPlayRewardFlow has already closed the page if it returns true, so it is closed
            // here only when there were no rewards to play.
            if (closed && !TryPlayRewardFlow(*closed, page))
                page.Close();
        });
}

// Returns the index of a typed number, which may be out of range.
static int32_t IndexOf(const DebugRow &number) { return std::max(number.Number(), 0) - 1; }

// Fills waffles for the Waffle Draw, also with the very numbers that will be drawn, and shows what they win.
MENU_TOOL(KenoWidget, "Gem/Vorid-Izevur (Keno)") {
    using Keno = KenoGemModel;
    using CaptionOf = std::function<std::string(const Keno &)>;
    constexpr std::string_view guides[] = {Keno::FTUE::Card, Keno::FTUE::Submit_Button, Keno::FTUE::Bonus_Rewards,
                                           Keno::FTUE::Previously_Marked, Keno::FTUE::Card_Results};
    constexpr double most = 1e9;
    const DebugForm controls = page.AddChildBox("Main Controls");
    const DebugRow info = controls.Text(&GetInfoLabelText);
    // Refreshes the page, then adds a message to the info text, which stays until the next refresh.
    const auto tell = [page, info](const std::string &more) {
        page.Refresh();
        info.Show(info.Text() + more);
    };
    const auto event = controls.First<Keno>();
    controls.Number(
        "Win Streak",
        [] {
            // The streak reads as 0 without an active event.
            const Keno *const keno = FindFeature<Keno>();
            return keno && keno->IsActive() ? keno->DebugWinStreak() : 0;
        },
        [](int32_t streak) {
            // The streak belongs to the coordinator, which may be null, and the typed value is
            // then dropped.
            if (const Keno *keno = FindFeature<Keno>(); keno && keno->ProgressCoordinator())
                keno->ProgressCoordinator()->DebugSetWinStreak(streak);
        },
        {.name = "winStreakTF", .from = 0, .to = most});
    controls.Number(
        "Tokens",
        [] {
            const Keno *const keno = FindFeature<Keno>();
            // Without an event the field shows -1, which can't be mistaken for a real count, as
            // typed values start at 0.
            return keno ? keno->Tokens() : -1;
        },
        [page](int32_t tokens) {
            Keno *const keno = FindFeature<Keno>();
            if (!keno)
                return;
            keno->SetTokens(tokens);
            // Whether "Auto Mark" and "Mark Jackpot" can be used depends on the tokens, so the
            // page has to follow the new count.
            page.Refresh();
            keno->DebugUpdateBadge();
        },
        {.name = "tokensTF", .from = 0, .to = most});

    // Adds a button whose caption is "N/A" without an event.
    const auto addButton = [](const DebugFormOf<Keno> &form, std::string_view name, auto usable, auto press,
                              AfterEdit then = AfterEdit::Refresh, CaptionOf caption = {}) {
        form.Button(name, press,
                    {.usable =
                         [usable] {
                             // 'usable' goes through std::invoke, so that callers can pass a
                             // member function such as &Keno::CardComplete as well as a lambda.
                             // Without a model the button can't be used.
                             const Keno *const keno = FindFeature<Keno>();
                             return keno && std::invoke(usable, *keno);
                         },
                     .then = then,
                     .caption = [name = std::string(name), caption]() -> std::string {
                         // The name was copied into a string, since this function lives on after
                         // addButton returns and a view doesn't keep its text alive. A button
                         // without a caption function shows its name.
                         const Keno *const keno = FindFeature<Keno>();
                         return !keno ? "N/A" : caption ? caption(*keno) : name;
                     }});
    };
    const auto always = [](const Keno &) { return true; };
    const auto isUnfinished = [](const Keno &keno) { return !keno.CardComplete(); };
    const auto numberLine = event.Row();
    // Each edit refreshes the "Mark" button, whose caption and condition depend on the typed
    // number.
    const DebugRow number = numberLine.Number("Number", 0, {.name = "numberTF", .refreshes = {"Mark"}});
    // The typed number counts from 1 and the model from 0: 7 asks about index 6, while 0 and
    // anything below it ask about index -1.
    const auto isMarked = [number](const Keno &keno) { return keno.IsNumberMarked(IndexOf(number)); };
    // One button does both jobs. A marked number can be unmarked even on a full card, but an
    // unmarked one needs room. On a full card the caption for an unmarked number is therefore
    // "N/A".
    addButton(
        numberLine, "Mark", [=](const Keno &keno) { return isMarked(keno) || isUnfinished(keno); },
        [=](Keno &keno) {
            isMarked(keno) ? keno.TryUnmarkNumber(IndexOf(number)) : keno.TryMarkNumber(IndexOf(number));
        },
        AfterEdit::Refresh,
        [=](const Keno &keno) { return isMarked(keno)        ? "Unmark"
                                       : keno.CardComplete() ? "N/A"
                                                             : "Mark"; });
    const auto buttons = event.Flow();
    // Needs both room on the card and at least one token.
    addButton(
        buttons, "Auto Mark", [=](const Keno &keno) { return isUnfinished(keno) && keno.Tokens() > 0; },
        [](Keno &keno) { keno.AutoMarkNumbers(); });
    // Only the open places have to be covered by tokens, because MarkJackpotCard adds one for each
    // number already marked. With 10 choices and 4 marks, 6 tokens are enough.
    addButton(
        buttons, "Mark Jackpot",
        [](const Keno &keno) { return keno.Tokens() >= keno.NumChoices() - keno.NumSelected(); }, &MarkJackpotCard);
    // Can be pressed only when the card is complete. AfterEdit::Nothing is needed here, since
    // 'tell' refreshes the page itself and another refresh afterwards would remove its message.
    addButton(
        buttons, "Submit", &Keno::CardComplete,
        [tell](Keno &keno) {
            RewardModels earned;
            Keno::Indices places;
            keno.TrySubmitCard(earned, places);
            // The banked rewards are read after the hand-in, so the list shows the state that the
            // hand-in leaves behind.
            tell("\nBonus Rewards Earned:" + ListTreats(earned) +
                 "\nBonus Rewards Banked:" + ListTreats(keno.BonusRewards()));
        },
        AfterEdit::Nothing);
    addButton(buttons, "Clear", [](const Keno &keno) { return keno.NumSelected() > 0; }, &Keno::DebugClearCard);
    // An empty current card isn't enough to rule this out: from card number 2 on, there may be
    // earlier cards to clear.
    addButton(
        buttons, "Clear All Cards", [](const Keno &keno) { return keno.NumSelected() >= 1 || keno.CardNumber() > 1; },
        &Keno::DebugClearAllCards);
    addButton(
        buttons, "Score Cards", always, [tell](const Keno &keno) { tell(ListScoredCards(keno)); }, AfterEdit::Nothing);
    addButton(
        buttons, "Display Banked Rewards", always,
        [tell](const Keno &keno) { tell("\nBonus Rewards Banked:" + ListTreats(keno.BonusRewards())); },
        AfterEdit::Nothing);
    // Shared by the condition and the caption of "End Event", so that the two can't disagree.
    const auto isOver = [](const Keno &keno) { return keno.GemUserEvent()->State == GemUserEventState::Completed; };
    addButton(
        buttons, "End Event", isOver, [page](Keno &keno) { EndEvent(keno, page); }, AfterEdit::Nothing,
        [isOver](const Keno &keno) { return isOver(keno) ? "End Event" : "End Event (Not Ready)"; });
    // The refresh at the start removes an older message while the request is under way. One
    // callback then lists the winners and the other names the failure, both through 'tell'.
    addButton(
        buttons, "Display Winners", always,
        [page, tell](Keno &keno) {
            page.Refresh();
            keno.GetJackpotWinners([tell](const Keno::JackpotWinners &winners) { tell(ListWinners(winners)); },
                                   [tell](Keno::LeaderboardFailureType failure) {
                                       tell("\n Failed to retrieve jackpot winners:\n " + NameOf(failure));
                                   });
        },
        AfterEdit::Nothing);
    // Refreshes again when the search reports back, as the refresh that follows the press may come
    // before the answer.
    addButton(buttons, "Try Find Leaderboard", always,
              [page](Keno &keno) { keno.TryFindLeaderboardEvent([page](bool) { page.Refresh(); }); });
    // Sets each guide back to not completed. The activity check is repeated in the press, so the
    // reset doesn't depend on the button's condition alone.
    addButton(buttons, "Reset All FTUE", &Keno::IsActive, [guides](const Keno &keno) {
        if (keno.IsActive())
            for (const std::string_view guide : guides)
                Keno::MarkFTUEComplete(guide, false);
    });

    // Reads as on only if the event is both active and in its start state. Changes are ignored
    // while it is inactive.
    event.Switch(
        "Show Start Popup", [](const Keno &keno) { return keno.IsActive() && keno.InStartState(); },
        [](Keno &keno, bool isShown) {
            if (!keno.IsActive())
                return;
            keno.SetInStartState(isShown);
            keno.DebugUpdateBadge();
        });
    event.Switch("Skip To Rewards", &Keno::SkipToRewards, [](Keno &keno, bool skips) {
        if (keno.IsActive())
            keno.SetSkipToRewards(skips);
    });
    // Makes one switch for each guide. The guide is captured by value, because the loop variable
    // is gone by the time a switch is used.
    for (const std::string_view guide : guides)
        event.Switch(
            std::string(guide) + " FTUE Completed", [guide](const Keno &) { return Keno::IsFTUECompleted(guide); },
            [guide](const Keno &keno, bool isCompleted) {
                if (keno.IsActive())
                    Keno::MarkFTUEComplete(guide, isCompleted);
            });

    const DebugForm checker = page.AddChildBox("Winning Number Checker");
    const DebugRowOptions drawsAgain{.refreshes = {"winningNumbers"}};
    // One set of options serves both rows, with only the name changed in between. Edits to either
    // row refresh the text with the result.
    DebugRowOptions options = drawsAgain;
    options.name = "seedTF";
    const DebugRow seed = checker.Number("Seed to Winners", 0, options);
    options.name = "numChoicesTF";
    const DebugRow amount = checker.Number("Seed to Winners Number Amount", 10, options);
    // The last numbers drawn, as text. They stay on the page while the typed amount is out of range.
    const auto drawn = std::make_shared<std::string>();
    checker.Text(
        [=] {
            // The amount can be from 0 up to and including the count of numbers there are. Outside
            // that range nothing is drawn.
            if (amount.Number() >= 0 && amount.Number() <= Keno::NumNumbers) {
                Keno::Indices numbers;
                // The amount comes first and the seed second, which is easy to swap as both are
                // numbers. The results are indices, so ToDisplay adds 1 before they are listed:
                // index 0 is shown as 1.
                Keno::GenerateNumbers(amount.Number(), seed.Number(), numbers);
                *drawn = "Winning Numbers: " + ListNumbers(ToDisplay(numbers));
            }
            return *drawn;
        },
        {.name = "winningNumbers"});
}

}
