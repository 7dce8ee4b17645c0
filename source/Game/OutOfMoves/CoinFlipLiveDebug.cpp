/*
 * Shows a panel with the state of the coin flip during a level, and lets a tester choose the coin
 * and its outcome. Each level load decides whether the panel appears, and notes the moves at the
 * start. Refresh then rebuilds the whole text from the service, the configuration and the level.
 * The inputs reach the service only through OnApply.
 */
#include "Game/OutOfMoves/CoinFlipLiveDebug.h"

#include "Game/Levels/GameMoves.h"
#include "Game/OutOfMoves/CoinFlipService.h"
#include "Game/Player/LevelUtil.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Text/Label.h"

#include <cmath>

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Rounds to two decimals of a percent: 0.125 becomes 1250, then 12.5%.
static std::string InPercent(float part) { return ToText(std::round(double(part) * 10000) / 100) + "%"; }

// 0.0625 becomes 63 after rounding, then 0.063.
static std::string ThreeDecimals(float number) { return ToText(std::round(double(number) * 1000) / 1000); }

std::string CoinFlipLiveDebug::LinesOf(const CoinFlipService &service, int32_t initialMoves) {
    const CoinFlipConfig &config = *Services::Config()->Get<CoinFlipConfig>();
    // This is the share of the goals that is left, not a number. The count shown is worked out
    // from it: 0.25 of 40 goals at the start gives 10.
    const float goals = LevelUtil::GetGoalsRemaining();
    const int32_t atStart = ServiceRef<MatchGame::ILevelManager>()->GameStartGoalCount();
    const int32_t limit = config.CoinFlipsPerLevelAttempt;
    std::vector<std::string> lines = {"Coin Flip Live Debug",
                                      Format("Feature Enabled: {0}", service.IsEnabled()),
                                      Format("CoinFlip Initial Moves: {0}", initialMoves),
                                      Format("Goals Remaining: {0}/{1} ({2})",
                                             int32_t(std::lround(goals * float(atStart))), atStart, InPercent(goals)),
                                      "Debug Coin Id Input: " + service.DebugCoinId(),
                                      Format("Debug Landed Heads Input: {0}", service.DebugLandedHeads()),
                                      Format("Total Coin Flip Attempts: {0}/{1}", service.CoinFlipAttempts(),
                                             limit < 0 ? "Unlimited" : ToText(limit)),
                                      Format("Total Awarded Coin Flip Moves: {0}", service.AwardedCoinFlipMoves()),
                                      "Coin Probabilities"};
    // The chance that no coin has been selected so far. It starts at 1 and shrinks with each coin.
    float none = 1;
    float expectedMoves = 0;
    // Goes from the last coin to the first, and a coin gets its turn only if those after it in the
    // list have failed. With rolls of 0.2 for the last coin and 0.5 for the one before, they are
    // selected with 0.2 and 0.5 * 0.8 = 0.4. That leaves 0.4 for no coin and 0.6 for any.
    for (auto coin = config.CoinDefinitions.rbegin(); coin != config.CoinDefinitions.rend(); ++coin) {
        // A disabled coin is still listed, but its roll of 0 takes nothing from the others. The
        // clamp keeps the remaining chance between 0 and 1.
        const float roll =
            coin->Enabled ? std::clamp(service.CalculateDisplayProbability(*coin, initialMoves, goals), 0.0f, 1.0f) : 0;
        const float selected = roll * none;
        none *= 1 - roll;
        // Heads and tails count as equally likely. A coin selected with 0.2 that gives 5 or 1
        // moves adds 0.2 * 6 / 2 = 0.6.
        expectedMoves += selected * float(coin->HeadsMoves + coin->TailsMoves) / 2;
        lines.push_back(Format("{0}: roll {1}, selected {2}, +{3}/+{4}, a={5} b={6}", coin->Id, InPercent(roll),
                               InPercent(selected), coin->HeadsMoves, coin->TailsMoves, ThreeDecimals(coin->A),
                               ThreeDecimals(coin->B)));
    }
    lines.push_back("Any Coin Probability: " + InPercent(1 - none));
    lines.push_back("No Coin Probability: " + InPercent(none));
    lines.push_back("Expected Moves From Coin Flip: " + ThreeDecimals(expectedMoves));
    return Join("\n", lines);
}

void CoinFlipLiveDebug::OnCreated() {
    // Hidden until a level load finds the debug switch on.
    panel->SetActive(false);
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &CoinFlipLiveDebug::OnLevelLoad);
}

void CoinFlipLiveDebug::OnLevelLoad() {
    // The switch is read only here, so a change during a level has no effect on the panel before
    // the next load.
    const bool isShown = ServiceRef<CoinFlipService>()->LiveDebugIsEnabled();
    panel->SetActive(isShown);
    if (!isShown)
        return;
    const ServiceRef<MatchGame::ILevelManager> levels;
    // Kept for the whole level, because the probabilities are worked out from the moves at its
    // start and not from those left at a later refresh.
    initialMoves = levels->GetModule<GameMoves>()->GetValue();
    // Subscribes to the commands of the board that is current now, which is why this is done at
    // each load and not in OnCreated.
    levels->GetBoardController()->CurrentBoard()->Commands().Subscribe<MatchGame::ResolveEnd>(
        Delegate(this, &CoinFlipLiveDebug::OnTurnEnd));
    Refresh();
}

void CoinFlipLiveDebug::Refresh() { text->SetText(LinesOf(*ServiceRef<CoinFlipService>(), initialMoves)); }

// The text is rebuilt at once, so that the new inputs show without waiting for the end of a turn.
void CoinFlipLiveDebug::OnApply() {
    ServiceRef<CoinFlipService>()->SetDebugInfo(coinIdInput->Text(), landedHeadsInput->IsOn());
    Refresh();
}

// Resets the inputs first and then applies them, so that the service and the panel agree.
void CoinFlipLiveDebug::OnClear() {
    coinIdInput->SetText("");
    landedHeadsInput->SetOn(false);
    OnApply();
}

// Leaves the debug switch and the applied inputs alone, so the panel returns with the next level
// if the switch is still on.
void CoinFlipLiveDebug::OnHide() { panel->SetActive(false); }

void CoinFlipLiveDebug::Describe(TypeDescription<CoinFlipLiveDebug> type) {
    using Self = CoinFlipLiveDebug;
    type.Base<Component>()
        .Fields<&Self::panel, &Self::text, &Self::coinIdInput, &Self::landedHeadsInput>()
        .Method<&Self::OnApply>("OnApply")
        .Method<&Self::OnClear>("OnClear")
        .Method<&Self::OnHide>("OnHide");
}
DESCRIBED_TYPE(CoinFlipLiveDebug, "Tarrowby.CoinFlipLiveDebug")

// Switches CoinFlipLiveDebug's panel on or off, from the next level on.
MENU_TOOL(CoinFlipDebugMenuWidget, "CoinFlip") {
    page.First<CoinFlipService>().Switch("In-Level Coin Flip Debug", &CoinFlipService::LiveDebugIsEnabled,
                                         &CoinFlipService::SetLiveDebugEnabled);
}

}
