/*
 * Builds a debug menu page for the V2 spinner, with rows that show its state and buttons that
 * change its cooldown, spin it and keep the prize. Whether a saved reward exists decides most of
 * the behaviour: it turns Spin into a respin and gives the keep button something to grant. Most
 * edits refresh the page so that the texts are read again.
 */
#include "Game/DailySpinner/DailySpinnerV2Manager.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Utilities/TimeFormat.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using Norvex::TimeFormat;
using Spinner = DailySpinnerV2Manager;

static std::string GetInfoLabelText(const Spinner &spinner) {
    if (!spinner.Enabled())
        return "Inactive";
    bool isClockIssue = false;
    // The flag is filled in by the call and matters only when the result is invalid.
    if (spinner.IsValid(isClockIssue))
        return "Active (Valid)";
    return Format("Active (Invalid: {0})", isClockIssue ? "Clock Issue" : "Connection Issue");
}

static std::string GetSpinLabelText(const Spinner &spinner) {
    if (spinner.FreeSpinAvailable())
        return "Free Spin available";
    return "Next Free Spin available in: " +
           TimeFormat::SecondsToStandardizedHumanReadable(spinner.SecondsUntilNextFreeSpin());
}

static std::string GetRewardLabelText(const Spinner &spinner) {
    const Spinner::Reward saved = spinner.DebugGetSavedReward();
    return saved ? Format("Saved Reward: {0} x{1}", saved->Key, saved->Quantity) : "Saved Reward: None";
}

static void SetSpinCooldown(Spinner &spinner, int64_t seconds) {
    // Zero takes the separate reset path; other values set the remaining seconds.
    seconds == 0 ? spinner.DebugResetCooldown() : spinner.DebugSetCooldownToSeconds(seconds);
    Norvex::Services::Client()->Update();
}

static void SpinOnce(Spinner &spinner, const DebugForm &page) {
    if (spinner.DebugGetSavedReward()) {
        // The respin reports through a callback, so the page is refreshed from there as well as
        // after the click.
        spinner.TryRespin([page](bool, int32_t, const Spinner::Reward &) { page.Refresh(); });
        return;
    }
    // Needed only as the output argument; the page reads the saved reward from the spinner
    // instead.
    Spinner::Reward reward;
    spinner.Spin(true, reward);
}

// Grants the prize that was won, and shows it over the map.
static void KeepSavedReward(Spinner &spinner, DebugForm page) {
    // Held until the function ends, because the flow manager is handed plain pointers to it.
    const auto source = spinner.GrantSavedReward(false);
    auto *const flow = FindFeature<Norvex::IRewardFlowManager>();
    // The page stays open when there is nothing to show. The grant has been made by then, whatever
    // this test finds.
    if (!source || !flow || !flow->HasRewards({source.get()}))
        return;
    // Closed first so that the page doesn't cover the popup.
    page.Close();
    flow->ShowPopup({source.get()});
}

MENU_TOOL(DailySpinnerV2Widget, "DailySpinnerV2") {
    const DebugRowOptions refreshes{.then = AfterEdit::Refresh};
    const auto spinner = page.First<Spinner>();
    const auto captionOf = [spinner](std::string_view withReward, std::string_view without) {
        // Evaluated afresh on each call, so the caption follows the saved reward. With no spinner
        // present it falls back to the second text.
        return [=] {
            const Spinner *const now = spinner.Get();
            return std::string(now && now->DebugGetSavedReward() ? withReward : without);
        };
    };
    spinner.Text(&GetInfoLabelText);
    spinner.Switch("FTUE Completed", &Spinner::FTUECompleted, &Spinner::SetFTUECompleted, refreshes);
    spinner.Text(&GetSpinLabelText);
    for (const auto &[caption, seconds] :
         {std::pair("Reset Free Spin Cooldown", 0), std::pair("Set Free Spin Cooldown to 30s", 30),
          std::pair("Set Free Spin Cooldown to 10s", 10)})
        spinner.Button(caption, [seconds = seconds](Spinner &now) { SetSpinCooldown(now, seconds); }, refreshes);
    spinner.Text(&GetRewardLabelText);
    spinner.Button("Spin", [page](Spinner &now) { SpinOnce(now, page); },
                   {.name = "spinButton", .then = AfterEdit::Refresh, .caption = captionOf("Respin", "Spin")});
    spinner.Button(
        "Keep Reward", [page](Spinner &now) { KeepSavedReward(now, page); },
        {.name = "keepButton", .then = AfterEdit::Refresh, .caption = captionOf("Keep Reward", "No Saved Reward")});
}

}
