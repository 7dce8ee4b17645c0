/*
 * Builds a debug page that shows the card event's state and lets a tester set the spins, draw,
 * choose a wild number, and end or regenerate the card. The controls look the model up when they
 * read or act, so the page holds no pointer to an event that may have ended. Drawing and choosing
 * change the model, refresh the page and then try to show the rewards, whose popup replaces the
 * menu.
 */
#include "Game/LiveEvents/Bingo/BingoV2GemModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using Bingo = BingoV2GemModel;

static std::string AlmostBingoSpaceTexts(const BingoV2Card &card) {
    std::vector<std::string> numbers;
    for (const auto &space : card.AlmostBingoSpaces())
        numbers.push_back(ToText(space.Number()));
    return Join(", ", numbers);
}

// Describes the event's state, even while the event isn't running.
static std::string GetInfoLabelText() {
    // Unlike FindRunning, which most controls use, this also finds an event that isn't running.
    // The card is therefore read only after the IsActive check below.
    const Bingo *const model = FindFeature<Bingo>();
    if (!model)
        return "No Bingo V2 Model Found";
    std::string text = Format("Model: {0} ({1})\nTier {2} (Max Number {3}, Score Per Bingo {4})",
                              model->GemUserEvent()->Id, NameOf(model->GemUserEvent()->State), model->Tier(),
                              model->MaxBoardNumber(), model->RewardPointsPerBingo());
    if (model->IsActive())
        text += Format("\n {0}\n Num Bingos {1}, Score {2}\n Almost Bingos {3}\n Max Spins Left {4}",
                       Replace(Replace(model->Card().ToString(), "<mspace=0.75em>", ""), "</mspace>", ""),
                       model->Card().NumBingos(), model->Score(), AlmostBingoSpaceTexts(model->Card()),
                       model->MaxSpinsRemaining());
    return text;
}

// Closes the debug menu and shows the rewards of a draw. Returns false if there are none.
static bool TryPlayRewardFlow(const DebugForm &page, Bingo &model) {
    auto *const flow = FindFeature<Norvex::IRewardFlowManager>();
    // The page stays open on this path. The caller decides whether to close it, as "End Card"
    // does.
    if (!flow || !flow->HasRewards(model.DebugRewardSources()))
        return false;
    page.Close();
    flow->ShowPopup(model.DebugRewardSources());
    return true;
}

static std::string TextOf(const std::vector<Bingo::SpinResult> &results) {
    std::vector<std::string> balls, treats;
    for (const Bingo::SpinResult &ball : results) {
        // Relies on the order of MarkResult, where the values above Hit are bingos. It is tested
        // before IsHit, so a ball numbered 17 that completes a bingo reads "17 (Bingo!)" and not
        // "17 (Hit!)".
        const bool isBingo = ball.Result > BingoV2Card::MarkResult::Hit;
        balls.push_back(ToText(ball.Number) + (isBingo ? " (Bingo!)" : ball.IsHit() ? " (Hit!)" : ""));
        if (ball.BonusReward)
            treats.push_back(Format("{0} ({1} x{2})", ball.Number, ball.BonusReward->Key, ball.BonusReward->Quantity));
    }
    // Trim removes the space after the colon when a list is empty, so a draw without extras ends
    // in plain "Bonus:".
    return Trim("Balls: " + Join(", ", balls)) + "\n" + Trim("Bonus: " + Join(", ", treats));
}

// Used for both the button's action and its caption, so that the two agree.
static bool IsOver(const Bingo &model) {
    return model.GemUserEvent()->State == Kelvane::GemSdk::GemUserEventState::Completed;
}

MENU_TOOL(BingoV2Widget, "Gem/BingoV2") {
    page.Text(&GetInfoLabelText, {.name = "infoLabel"});
    const auto bingo = page.Of<Bingo>(&FindRunning<Bingo>);
    page.Number(
        "Spins",
        [] {
            const Bingo *const model = FindRunning<Bingo>();
            // Here -1 means that no event is running, since the field accepts only values from 0.
            return model ? model->Spins() : -1;
        },
        [](int32_t spins) {
            Bingo *const model = FindRunning<Bingo>();
            if (!model)
                return false;
            model->SetSpins(spins);
            model->DebugUpdateBadge();
            return true;
        },
        {.name = "spinsTF", .from = 0, .then = AfterEdit::Refresh});
    // Shared, because the closures outlive this function: the label reads what the buttons "Spin"
    // and "Regenerate Card" write.
    const auto balls = std::make_shared<std::string>("Balls:");
    bingo.Button("Spin",
                 [page, balls](Bingo &model) {
                     *balls = TextOf(model.Spin());
                     // Refreshed before the rewards are tried, since showing them closes the page.
                     page.Refresh();
                     TryPlayRewardFlow(page, model);
                 },
                 {.name = "spinButton", .caption = [] {
                      const Bingo *const model = FindRunning<Bingo>();
                      // With 12 spins left and a maximum of 5 the caption is "Spin x5". Without a
                      // running event it is "Spin x0".
                      return "Spin x" + ToText(model ? std::min(model->Spins(), model->MaxSpins()) : 0);
                  }});
    page.Text([balls] { return *balls; }, {.name = "spinsLabel"});

    page.Text([] {
        const Bingo *const model = FindRunning<Bingo>();
        return model ? Format("Wild: {0}/{1}", model->WildMeter(), model->WildMeterMax()) : "Wild:";
    });
    const auto wild = bingo.Row();
    const DebugRow number = wild.Number("Wild Choice", 0, {.name = "wildTF"});
    wild.Button("Choose", [page, number](Bingo &model) {
        const auto space = model.Card().TryGetNumberData(number.Number());
        // The choice is ignored unless the meter is ready and the number belongs to a space that
        // is still unmarked. The space is tested for existence before it is read.
        if (!model.WildMeterReady() || !space || space->IsMarked())
            return;
        model.ApplyWildMeter(space->Row(), space->Col());
        page.Refresh();
        TryPlayRewardFlow(page, model);
    });

    bingo.Button("End Card",
                 [page](Bingo &model) {
                     if (IsOver(model))
                         model.TryCompleteEvent([page](bool) {
                             // The event may no longer be running when this callback comes, so the
                             // model is looked up again instead of being captured. The page closes
                             // in either case, as TryPlayRewardFlow closes it before showing
                             // rewards.
                             Bingo *const ended = FindFeature<Bingo>();
                             if (!ended || !TryPlayRewardFlow(page, *ended))
                                 page.Close();
                         });
                 },
                 {.caption = [] {
                     const Bingo *const model = FindRunning<Bingo>();
                     return model && IsOver(*model) ? "End Card (Ready)" : "End Card (Not Ready)";
                 }});
    // Also clears the text of the last draw, which belonged to the old card.
    page.First<Bingo>().Button("Regenerate Card", [page, balls](Bingo &model) {
        model.DebugRegenerateCard();
        *balls = "Balls:";
        page.Refresh();
    });
    // The switch is the inverse of the stored flag: turning it on marks the FTUE as not yet shown.
    bingo.Switch(
        "FTUE Active", [] { return !Bingo::FTUEShown(); }, [](bool isActive) { Bingo::SetFTUEShown(!isActive); });
    bingo.Switch("Show Start Popup", &Bingo::InStartState, [](Bingo &model, bool isStart) {
        model.SetInStartState(isStart);
        model.DebugUpdateBadge();
    });
}

}
