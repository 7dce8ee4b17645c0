/*
 * Builds two debug pages that start and stop timeboxes through ITimeboxService. The first steps
 * through a fixed table of reward names, the second offers a list of names set in data, and both
 * start a timebox from a name and a number of seconds. Each page shows its running timeboxes in a
 * named part, and its buttons name that part in `refreshes`, so the list is rebuilt after a click.
 * The names differ, "eventsContainer" and "eventContainer", and must match within a page.
 */
#include "Game/Configuration/Constants/BoosterNames.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"

#include <iterator>

namespace Tarrowby {

using Norvex::ITimeboxService;

// The arrows of the first page go through this table in its order, starting with the first entry.
// The entries are used as timebox ids, and the steps take the length from std::size, so a new
// entry needs no other change.
static constexpr std::string_view timedRewards[] = {WendalUnlimitedRewardsType::UNLIMITED_LIVES,
                                                    WendalUnlimitedRewardsType::DAILY_DOUBLE,
                                                    WendalUnlimitedRewardsType::UNLIMITED_BOMB,
                                                    WendalUnlimitedRewardsType::UNLIMITED_RAINBOW,
                                                    WendalUnlimitedRewardsType::UNLIMITED_SUPER_RAINBOW,
                                                    WendalUnlimitedRewardsType::UNLIMITED_CROSS,
                                                    WendalUnlimitedRewardsType::UNLIMITED_COLUMN,
                                                    WendalUnlimitedRewardsType::UNLIMITED_ROW,
                                                    WendalUnlimitedRewardsType::UNLIMITED_PLUS_5,
                                                    WendalUnlimitedRewardsType::UNLIMITED_PLUS_4,
                                                    WendalUnlimitedRewardsType::UNLIMITED_PLUS_3,
                                                    WendalUnlimitedRewardsType::UNLIMITED_PLUS_2,
                                                    WendalUnlimitedRewardsType::UNLIMITED_PLUS_1,
                                                    WendalUnlimitedRewardsType::UNLIMITED_BEES,
                                                    WendalUnlimitedRewardsType::UNLIMITED_NEW_MECHANIC_COLUMN,
                                                    WendalUnlimitedRewardsType::UNLIMITED_NEW_MECHANIC_ROW,
                                                    WendalUnlimitedRewardsType::UNLIMITED_NEW_MECHANIC_BOMB,
                                                    FeaturedUnlimitedRewardsType::DESPERATE_BUY};

// Removes timeboxes without an end time; with removeAll, running ones, too. Expired ones are left to the service.
static void Refresh(ITimeboxService &timeboxes, bool removeAll) {
    // With removeAll the clock isn't read, since the condition below then skips the comparison.
    // Otherwise an unexpired timebox whose end lies in the past is taken as one without an end: an
    // EndTime of 0 is below the current time, while a later end keeps the timebox.
    const int64_t now = removeAll ? 0 : Norvex::DateTimeUtil::GetUnixTime();
    for (const ITimeboxService::Timebox &event : timeboxes.GetEvents())
        if (!event->IsExpired() && (removeAll || event->EndTime() < now))
            timeboxes.RemoveEvent(event->Id());
}

static void ListEvents(const DebugFormOf<ITimeboxService> &rows) {
    // Without the service the loop runs over an empty list. Both branches give a temporary list,
    // which lives until the loop ends.
    for (const auto &event : rows.Get() ? rows.Get()->GetEvents() : std::vector<ITimeboxService::Timebox>()) {
        if (!event->IsActive())
            continue;
        const auto row = rows.Row();
        row.Text(event->Id());
        // The button keeps its own copy of the id, since a click comes long after the loop and its
        // list are gone.
        row.Button("Stop", [id = event->Id()](ITimeboxService &timeboxes) { timeboxes.RemoveEvent(id); },
                   {.refreshes = {"eventsContainer"}});
    }
}

// Starts timed rewards, such as unlimited lives, and stops timeboxes, one by one or all at once.
MENU_TOOL(TimeboxEventWidget, "Timeboxes") {
    const auto timeboxes = page.First<ITimeboxService>();
    // Shared by the arrows and the text between them. The handlers run after this function has
    // returned, so they hold the index together instead of referring to a local variable.
    const auto rewardIndex = std::make_shared<size_t>(0);
    const auto turn = [rewardIndex](size_t steps) {
        // Steps only go forward, and the remainder wraps them round. With 18 entries, "<" adds 17:
        // index 5 becomes 22 % 18 = 4, and 0 becomes 17, the last entry. Subtracting 1 from an
        // unsigned 0 would give a huge number instead.
        return [=] { *rewardIndex = (*rewardIndex + steps) % std::size(timedRewards); };
    };
    const auto spinner = page.Row();
    spinner.Button("<", turn(std::size(timedRewards) - 1), {.name = "reverseBtn", .refreshes = {"spinnerTF"}});
    const DebugRow reward =
        spinner.Text([rewardIndex] { return std::string(timedRewards[*rewardIndex]); }, {.name = "spinnerTF"});
    spinner.Button(">", turn(1), {.name = "forwardBtn", .refreshes = {"spinnerTF"}});
    const DebugRow duration = page.Number("Duration in seconds", 60, {.name = "durationTF"});
    // The name and the duration are read when the button is clicked, not when the page is built.
    timeboxes.Button(
        "Start",
        [=](ITimeboxService &service) { service.AddEvent({.Id = reward.Text(), .Duration = duration.Number()}); },
        {.name = "startBtn", .refreshes = {"eventsContainer"}});
    timeboxes.Button("Remove All", [](ITimeboxService &service) { Refresh(service, true); },
                     {.name = "removeAllBtn", .refreshes = {"eventsContainer"}});
    // Clears timeboxes without an end when the page is built, before the list is added, so that
    // they don't show up in it. The service may be absent here, unlike in the button handlers,
    // which receive it as a reference.
    if (ITimeboxService *const service = timeboxes.Get())
        Refresh(*service, false);
    timeboxes.Part(&ListEvents, "eventsContainer");
}

// Starts and removes timeboxes, as a tool of the debug canvas. It offers those that designers list in `names`.
class TimeboxEventDebug final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        const auto timeboxes = page.First<ITimeboxService>();
        const DebugRow id = timeboxes.Choice("Timebox", names, {.name = "spinner"});
        // The row reads and writes eventDuration through the tool itself, so these handlers and
        // the one of Start need the tool to outlive the page.
        timeboxes.Number(
            "Seconds", [this] { return eventDuration; }, [this](int32_t seconds) { eventDuration = seconds; },
            {.name = "timeText"});
        const DebugRowOptions lists{.refreshes = {"eventContainer"}};
        timeboxes.Button(
            "Start",
            [this, id](ITimeboxService &service) { service.AddEvent({.Id = id.Text(), .Duration = eventDuration}); },
            lists);
        const DebugPart running = timeboxes.Part(&ListEvents, "eventContainer");
        // Timeboxes may start or run out while the menu is closed, so the list is built anew
        // whenever it opens.
        page.On<DebugMenuOpen>(Action([running] { running.Rebuild(); }));
        timeboxes.Button("Remove All", &RemoveAll, lists);
    }

    static void Describe(TypeDescription<TimeboxEventDebug> type) {
        type.Base<AbstractCanvasTool>().Fields<&TimeboxEventDebug::names>();
    }

private:
    // The timeboxes that run; a click removes one.
    static void ListEvents(const DebugFormOf<ITimeboxService> &rows) {
        for (const auto &event : rows.Get() ? rows.Get()->GetEvents() : std::vector<ITimeboxService::Timebox>())
            if (event->IsActive())
                rows.Button("Remove " + event->Id(),
                            [id = event->Id()](ITimeboxService &service) { service.RemoveEvent(id); },
                            {.refreshes = {"eventContainer"}});
    }
    // Removes only what the list shows. A timebox that is neither active nor expired stays,
    // whereas "Remove All" on the other page takes it, too.
    static void RemoveAll(ITimeboxService &service) {
        for (const auto &event : service.GetEvents())
            if (event->IsActive())
                service.RemoveEvent(event->Id());
    }

    std::vector<std::string> names;
    // How long the next timebox lasts, in seconds. It isn't among the described fields, so it
    // starts at 60 and changes through the page's number row.
    int32_t eventDuration = 60;
};
DESCRIBED_TYPE(TimeboxEventDebug, "Tarrowby.TimeboxEventDebug")

}
