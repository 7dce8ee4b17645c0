/*
 * Shows and resets the waiting times of the account link popup and of the guides for teams and
 * leagues. The popup and the teams guide share one formula, in which the wait grows by a
 * multiplier with each showing; the time already passed since the last showing is then taken off.
 * The popup counts in hours and seconds, the teams guide in milliseconds. Resetting sets the
 * stored counts and dates back to zero.
 */
#include "Game/Configuration/ClubsConfig.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"

#include <cmath>

// Tools for features that ask the player something now and then. They show how long the next question has to wait, and
// start the wait again.
namespace Tarrowby {

using Norvex::DateTimeUtil;

// How long the player isn't asked again. The pause grows with each time after the first.
static double CooldownAfter(int32_t timesAsked, double first, double multiplier) {
    // With a first pause of 24 and a multiplier of 2, being asked 0 times or once gives 24, and
    // three times gives 24 * 2 * 2 = 96. The max keeps a count of 0 from giving a negative
    // exponent, which would halve the pause.
    return first * std::pow(multiplier, std::max(0, timesAsked - 1));
}

// --- The link to an account ---

static SmallFeatureConfig::CooldownConstants LinkCooldown() {
    const auto *const config = FindConfig<SmallFeatureConfig>();
    // Falls back to the default constants if the config or its cooldown section is missing, so
    // callers needn't check.
    return config && config->cooldownConstants ? *config->cooldownConstants : SmallFeatureConfig::CooldownConstants();
}

static double GetRemainingPopupCooldownHours(const Sessions &sessions) {
    const auto cooldown = LinkCooldown();
    // The config counts in days and the result is in hours, hence the factor 24.
    const double hours = CooldownAfter(sessions.SocialConnectSurfaceCount(), cooldown.signInPopupDays * 24.0,
                                       cooldown.signInPopupCooldownMultiplier);
    // Whole hours, as the fraction is dropped: 5,400 seconds count as 1 hour. The time left is
    // therefore never too short, but up to an hour too long.
    const int64_t elapsed =
        (DateTimeUtil::GetUnixTime() - sessions.LastSocialConnectRequestDate()) / Norvex::TimeFormat::HourInSeconds;
    // Once the wait is over the difference turns negative, and 0 is shown instead.
    return std::max(0.0, hours - double(elapsed));
}

MENU_TOOL(LinkAccountPopupWidget, "Popups") {
    const auto sessions = page.First<Sessions>();
    if (!sessions.Get())
        return;
    page.Title("Link Account Popup");
    sessions.Text("Base cooldown: {0} days", [] { return LinkCooldown().signInPopupDays; });
    sessions.Text("Cooldown multiplier: {0}", [] { return LinkCooldown().signInPopupCooldownMultiplier; });
    sessions.Text("Current surface count: {0}", &Sessions::SocialConnectSurfaceCount);
    sessions.Text("Cooldown time left: {0} hours", &GetRemainingPopupCooldownHours);
    const auto reset = [](Sessions &player) {
        // A date of 0 lies so far back that the wait counts as over, and a count of 0 brings the
        // next wait back to its base length.
        player.SetLastSocialConnectRequestDate(0);
        player.SetSocialConnectSurfaceCount(0);
        FindFeature<User>()->ApplyChanges();
    };
    sessions.Button("Reset Popup Cooldown", reset, {.then = AfterEdit::Refresh});
}

// --- The guides of teams and leagues ---

CANVAS_TOOL(TeamsFTUEResetDebugWidget) {
    page.Title("Guide of Teams");
    const auto teams = page.First<Teams>();
    // Adds a line whose value is worked out from the config and the player. The outer lambda may
    // hold teams by reference, as it is used within this function alone; the inner one outlives it
    // and so captures just the value function. Without a config there is no value.
    const auto show = [&teams](std::string_view text, auto value) {
        teams.Text(std::string(text), [value](const Teams &player) {
            const auto *const config = FindConfig<ClubsConfig>();
            return config ? std::optional(value(*config, player)) : std::nullopt;
        });
    };
    show("Base Cooldown Hours: {0}", [](auto &config, auto &) { return config.ftueBaseCooldownHours; });
    show("Cooldown Multiplier: {0}", [](auto &config, auto &) { return config.ftueCooldownMultiplier; });
    show("Max Surface Count: {0}", [](auto &config, auto &) { return config.ftueMaxSurfaceCount; });
    show("Current Surface Count: {0}", [](auto &, auto &player) { return player.FTUESurfaceCount(); });
    show("Cooldown time left: {0} minutes", [](auto &config, auto &player) {
        // Hours become milliseconds here, to match the time stamp of the last showing.
        const double pause = CooldownAfter(player.FTUESurfaceCount(), double(config.ftueBaseCooldownHours) * 3600000,
                                           config.ftueCooldownMultiplier);
        const int64_t due = player.FTUELastShownTs() + int64_t(pause);
        // If the base is 24 hours and the guide was first shown an hour ago, 82,800,000 of
        // 86,400,000 milliseconds are left, which makes 1,380 minutes. A due time in the past
        // gives 0.
        return float(std::max<int64_t>(0, due - DateTimeUtil::GetUnixTimeInMilliseconds())) / 60000;
    });
    teams.Button("Reset", [](Teams &player) {
        player.SetFTUERequestTrackNumber(0);
        player.SetFTUEProcessTrackNumber(0);
        player.SetFTUESurfaceCount(0);
        // With no last showing on record, the due time falls far in the past and the wait is over.
        player.SetFTUELastShownTs(0);
    });
}

CANVAS_TOOL(TeamsLeaguesFTUEResetDebugWidget) {
    // The leagues have track numbers of their own, so this leaves the progress, count and wait of
    // the teams guide alone.
    page.First<Teams>().Button("Reset the guide of leagues", [](Teams &player) {
        player.SetFTUELeaguesRequestTrackNumber(0);
        player.SetFTUELeaguesProcessTrackNumber(0);
    });
}

}
