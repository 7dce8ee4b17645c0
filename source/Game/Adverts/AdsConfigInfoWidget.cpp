/*
 * Adds a debug panel that shows why adverts may or may not play at a placement. AddTo builds the
 * controls and a part that is rebuilt whenever the chosen placement or the force switch changes.
 * The part looks up the service, chooses the placement in it if forced, and then has AddPlacement
 * list the limits, the variations and the final data. If the handler hasn't got its rules, a
 * disclaimer takes their place. Forcing acts on the live service, not on a copy of its state.
 */
#include "Game/Adverts/AdsConfigInfoWidget.h"

#include "Game/Adverts/AbstractVideoAdService.h"
#include "Game/Adverts/BasePlacementHandler.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/Stats.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Conversion.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using Norvex::DateTimeUtil;

static constexpr Color warning{1, 0.604f, 0};
static constexpr Color matching{0, 0.6f, 0};

// Built on the first call and kept from then on, so the reference stays valid.
const std::vector<std::string> &AdsConfigInfoWidget::AdPlacements() {
    static const std::vector<std::string> placements{"OOL", "OOM",  "EXS", "EXS2", "EAB", "PIE",
                                                     "WIN", "RUDO", "PRG", "PTG",  "TA"};
    return placements;
}

// Calls itself for nested values. A dictionary whose key x holds a list of 1 and null becomes "{
// x: [ 1, null ] }".
std::string AdsConfigInfoWidget::FormatPropertyValue(const Value &value) {
    std::vector<std::string> parts;
    if (value.IsDictionary()) {
        for (const auto &[key, part] : value.AsDictionary())
            parts.push_back(Format("{0}: {1}", key, FormatPropertyValue(part)));
        return "{ " + Join(", ", parts) + " }";
    }
    if (value.IsList()) {
        for (const Value &part : value.AsList())
            parts.push_back(FormatPropertyValue(part));
        return "[ " + Join(", ", parts) + " ]";
    }
    return value.IsNull() ? "null" : Convert<std::string>(value);
}

// --- Why the placement has no rules yet ---

static std::string Disclaimer(const AbstractVideoAdService &service, const std::string &placement, bool isForced) {
    // Unless forced, a handler without rules may just not have been chosen yet, so the targeting
    // isn't examined.
    if (!isForced)
        return "This placement's handler has not yet been initialized. We do not initialize placement handlers until "
               "you reach their placements or force them with the toggle above. Please reach the placement in the game "
               "first or force the placement and then check the info in this widget.";
    // With forcing on, AddTo has already called SetPlacement, so the targeting can tell why the
    // handler still has no rules.
    const AbstractVideoAdService::TargetingDebugInfo info = service.GetTargetingDebugInfo(placement);
    const auto list = [](const std::vector<std::string> &names) { return names.empty() ? "None" : Join(", ", names); };
    std::string text =
        Format("This placement is not initialized because it does not match the current player's targeting criteria:\n"
               "• Default config matches: {0}\n• Matching variations: {1}\n• Non-matching variations: {2}",
               info.DefaultMatches ? "Yes" : "No", list(info.Matching), list(info.Failing));
    if (!info.Reasons.empty())
        text += "\n\nDetailed Failure Reasons:";
    for (const auto &[key, reasons] : info.Reasons) {
        text += "\n• " + key + ":";
        for (const std::string &reason : reasons)
            text += "\n  - " + reason;
    }
    return text;
}

// --- Limits ---

// The number of views in the current interval. Null if that interval is over: the next advert begins a new one.
static std::optional<int32_t> ViewsWithin(const AdViewRecords &views, const std::string &key,
                                          std::optional<int32_t> interval) {
    // ContainsKey comes first, so that only an existing record is read. With an interval of 3600,
    // a record stamped 3600 before now is over, while one at 3599 still counts. Without an
    // interval, a record never runs out.
    if (!views.ContainsKey(key) || (interval && DateTimeUtil::GetUnixTime() - views[key].Timestamp() >= *interval))
        return std::nullopt;
    return views[key].Views();
}

// The handler must have both its properties and a global limit, since they are dereferenced
// unchecked. AddPlacement makes sure of that.
static void AddLimits(const DebugForm &rows, const AbstractVideoAdPropertyHandler &handler) {
    const VideoAdsConfigV2::Properties &rules = *handler.Properties();
    const VideoAdsConfigV2::GlobalLimit &limit = *handler.GlobalLimit();
    const auto add = [&rows](const std::string &line, bool passes = true) {
        rows.Text(line, {.color = passes ? DebugColor() : DebugColor("red")});
    };
    // Red once the limit is reached: with a limit of 3, 2 views pass and 3 don't. A missing limit
    // counts as 1. If no interval is running, the row shows 0 and passes whatever the limit.
    const auto addViews = [&add](const std::string &type, std::optional<int32_t> views, std::optional<int32_t> most) {
        add(Format("{0}Views Per Interval: {1}/{2}", type, views.value_or(0), most),
            !views || *views < most.value_or(1));
    };
    const auto *stats = FindFeature<Stats>();
    const auto *sessions = FindFeature<Sessions>();
    if (!stats || !sessions)
        return;
    add(Format("Active: {0}", rules.Active), rules.Active.value_or(false));
    add(Format("{0}Time Interval: {1}", handler.VideoType(), limit.TimeInterval));
    // These views are counted by video type, across placements. The ones further down are counted
    // for this placement alone.
    addViews(handler.VideoType(), ViewsWithin(stats->GlobalAdViews(), handler.VideoType(), limit.TimeInterval),
             limit.ViewsPerInterval);
    add(Format("Time Interval: {0}", rules.TimeInterval));
    addViews("", ViewsWithin(stats->AdViews(), handler.Placement(), rules.TimeInterval), rules.ViewsPerInterval);
    // Whole spans of 24 hours between the starts of the last session and the current one, not
    // calendar days: 80000 seconds give 0 even across midnight, 90000 give 1.
    const int64_t days = (sessions->CurrentStartAt() - sessions->LastStartAt()) / 86400;
    // Red only if the rule is 0 and at least one such span has passed.
    add(Format("Allow On 1st Session Of Day: {0}, Session Count is {1}", rules.AllowOnFirstSessionOfTheDay, days),
        rules.AllowOnFirstSessionOfTheDay != 0 || days <= 0);
    // An unset probability shows as 100%. The cast drops the fraction, so 0.125 shows as 12%.
    add(Format("Probability: {0}%", int32_t(rules.Probability.value_or(1) * 100)));
    // A handler of another base class gives null here, and the row then says that sequences are
    // off.
    const auto *base = dynamic_cast<const BasePlacementHandler *>(&handler);
    add(Format("Sequence Enabled: {0}", base && base->IsSequenceEnabled()));
}

// --- Variations for certain players ---

static void AddTargeting(const DebugForm &rows, const VideoAdsConfigV2::Target &target) {
    // Equal to a freshly made target, so nothing in it has been set.
    if (target == VideoAdsConfigV2::Target())
        return void(rows.Text("    No targeting", {.color = Color::Gray}));
    auto *const player = FindFeature<User>();
    // Without a player, the level and the age are shown as 0. The age is in whole days since the
    // install.
    const int32_t level = player ? player->UnlockedLevel() : 0;
    const int64_t age = player ? (DateTimeUtil::GetUnixTime() - player->Sessions().InstallDate()) / 86400 : 0;
    bool hasAny = false;
    const auto add = [&](std::string_view format, std::optional<int32_t> bound, int64_t now) {
        // A bound that is missing, zero or negative gets no row. If that goes for all four, the
        // gray line at the end appears, even though the target differs from an empty one.
        if (bound.value_or(0) <= 0)
            return;
        rows.Text("    " + Format(format, *bound, now));
        hasAny = true;
    };
    add("After Level: {0} (Current: {1})", target.AfterLevel, level);
    add("Before Level: {0} (Current: {1})", target.BeforeLevel, level);
    add("Min Age: {0} days (Current: {1})", target.MinAge, age);
    add("Max Age: {0} days (Current: {1})", target.MaxAge, age);
    if (!hasAny)
        rows.Text("    No targeting restrictions", {.color = Color::Gray});
}

static void AddVariations(const DebugForm &rows, const AbstractVideoAdService &service,
                          const VideoAdsConfigV2::Placement &placement) {
    // Both boxes are made before the loop, so that one pass over the variations can fill them: the
    // first gets each variation, the second only those that match.
    const DebugForm all = rows.AddChildBox("All Available Variations");
    const DebugForm applied = rows.AddChildBox("Applied Variations (Matching Player Context)");
    if (placement.Variations.empty()) {
        for (const DebugForm &box : {all, applied})
            box.Text("No variations defined", {.color = Color::Gray});
        return;
    }
    bool hasMatch = false;
    for (const auto &[key, variation] : placement.Variations) {
        // Asks the service, so the panel applies the same test as the choice of a placement does.
        const bool matches = service.DoesConfigMatchPlayer(variation);
        all.Title("• Key: " + key, {.color = matches ? DebugColor(matching) : DebugColor()});
        AddTargeting(all, variation.Targeting);
        if (matches)
            applied.Title("✓ " + key, {.color = matching});
        hasMatch = hasMatch || matches;
    }
    if (!hasMatch)
        applied.Text("No variations match current player context", {.color = Color::Gray});
}

static void AddPlacement(const DebugForm &rows, AbstractVideoAdService &service, const std::string &placement,
                         bool isForced) {
    // Found by name, whether or not it is the current handler. A placement that was chosen earlier
    // therefore still shows the rules it got then.
    const AbstractVideoAdPropertyHandler *handler = service.GetHandler(placement);
    if (!handler || !handler->Properties() || !handler->GlobalLimit())
        return void(rows.Text(Disclaimer(service, placement, isForced), {.color = "red"}));
    AddLimits(rows, *handler);
    const auto *settings = FindFeature<Norvex::ConfigService>();
    const auto *config = settings ? settings->Get<VideoAdsConfigV2>() : nullptr;
    const VideoAdsConfigV2::Placement *configured = config ? config->TryGetPlacement(placement) : nullptr;
    if (!configured)
        return;
    AddVariations(rows, service, *configured);
    // This is the handler's own copy, merged when its properties were last refreshed. The boxes
    // above test the player as of now, so the two can differ once the player has moved on.
    const DebugForm data = rows.Foldout("Final Data");
    const Dictionary &properties = handler->Properties()->Data;
    if (!properties || properties.IsEmpty())
        return void(data.Text("No data properties defined", {.color = Color::Gray}));
    for (const auto &[key, value] : properties)
        data.Text(Format("{0}: {1}", key, AdsConfigInfoWidget::FormatPropertyValue(value)));
}

void AdsConfigInfoWidget::AddTo(const DebugForm &box) {
    // Looks the service up anew on each call instead of keeping a pointer in the closures. Gives
    // null if there is no service or if it is of another kind.
    const auto find = [] { return dynamic_cast<AbstractVideoAdService *>(FindFeature<IVideoAdService>()); };
    const DebugRow current = box.Text([find] {
        AbstractVideoAdService *service = find();
        const AbstractVideoAdPropertyHandler *handler = service ? service->GetHandler() : nullptr;
        return "Current Placement: " + (handler ? handler->Placement() : "None");
    });
    // Both controls name the part below, so changing either one rebuilds it.
    const DebugRowOptions refresh{.refreshes = {"placement"}};
    const DebugRow placement = box.Choice("Placement", AdPlacements(), refresh);
    // Shared by the switch's closures and the part's. Each holds a copy of the pointer, so the
    // flag outlives this call.
    const auto isForced = std::make_shared<bool>(false);
    box.Switch(
        "Force set current placement to read debug info", [isForced] { return *isForced; },
        [isForced](bool is) { *isForced = is; }, refresh);
    box.Text("Do NOT enable when testing SequentialAds!", {.color = warning});
    box.Part(
        [=](const DebugForm &rows) {
            AbstractVideoAdService *service = find();
            if (!service)
                return;
            // Comes before AddPlacement, which reads what SetPlacement has the handler store. It
            // runs at each rebuild of the part, and each time it resets the handler's granted
            // rewards and drops a pending callback.
            if (*isForced)
                service->SetPlacement(placement.Text(), true);
            // The row at the top asks the service for its current handler, which forcing may just
            // have changed.
            current.Refresh();
            AddPlacement(rows, *service, placement.Text(), *isForced);
        },
        "placement");
}

}
