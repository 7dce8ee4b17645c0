/*
 * Builds small debug tools for the theme, timeboxes, the store and the live configuration. Most of
 * them ask the page for a service and hand it functions that read or change that service, so the
 * state stays in the service. Two keep state of their own: the timebox tool holds the duration for
 * the next start, and the purchasable counter holds a count that an event raises. Parts that must
 * follow a change are refreshed by name, by their row or by an event.
 */
#include "Game/Debug/IDebugService.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Player/ThemeStateData.h"
#include "Game/Store/ConfigRootWatchers.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Store/IStoreService.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"

// Tools of the canvas that show what a service is at, and switch what it offers to testers.
namespace Tarrowby {

using namespace Norvex;

// --- The theme ---

static std::string LocalTime(int64_t unixSeconds) { return ToText(DateTime::FromUnixSeconds(unixSeconds).ToLocal()); }

// Without player data the start counts as 0 and is printed as the local time of that moment. The
// raw numbers stand in brackets after the texts, so they can be read even behind "Default" or
// "Never".
static std::string ThemeDetails(const IThemeService &themes) {
    constexpr int32_t usualStart = 1541401200;
    const auto *player = FindFeature<ThemeStateData>();
    const int32_t start = player ? player->LastKnownThemeStart() : 0;
    // The largest 32-bit value stands for a theme without an end and is printed as "Never", not as
    // a date.
    const int32_t end = themes.ThemeEndTime();
    std::string text =
        Format("Last Known Theme Start {0} ({1})\nTheme End {2} ({3})\nTheme Data Ready: {4}\n",
               start == usualStart ? "Default" : LocalTime(start), start,
               end == std::numeric_limits<int32_t>::max() ? "Never" : LocalTime(end), end, themes.IsThemeDataReady());
    text += "Bundles Download Status:";
    // Each bundle gets a line of its own, with its download state before its name.
    for (const auto &[bundle, isDownloaded] : themes.CurrentThemeBundleStatus())
        text += Format("\n{0} {1}", isDownloaded, bundle);
    return text;
}

CANVAS_TOOL(ThemeDebugWidget) {
    const auto themes = page.First<IThemeService>();
    themes.Text([](const IThemeService &service) {
        return Format("Theme: {0} is {1}", service.ThemeName(), service.IsThemeActive() ? "active" : "NOT active");
    });
    themes.Text(&ThemeDetails);
}

// --- Timeboxes ---

// Starts timeboxes, and ends them.
class TimeboxEventDebug final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        const auto timeboxes = page.First<ITimeboxService>();
        // The row is kept so that the Start button can read the choice at the moment of the click.
        const DebugRow id = timeboxes.Choice("Timebox", names, {.name = "spinner"});
        // The functions hold this object, so it must live as long as the rows that call them.
        timeboxes.Number(
            "Seconds", [this] { return eventDuration; }, [this](int32_t seconds) { eventDuration = seconds; },
            {.name = "timeText"});
        // Shared by Start and Remove All, as both change which timeboxes run. The name has to
        // match that of the part below.
        const DebugRowOptions lists{.refreshes = {"eventContainer"}};
        timeboxes.Button(
            "Start",
            [this, id](ITimeboxService &service) { service.AddEvent({.Id = id.Text(), .Duration = eventDuration}); },
            lists);
        const DebugPart running = timeboxes.Part(&ListEvents, "eventContainer");
        // The set of active timeboxes can change while the menu is closed, so the list is built
        // anew when the menu opens.
        page.On<DebugMenuOpen>(Action([running] { running.Rebuild(); }));
        timeboxes.Button("Remove All", &RemoveAll, lists);
    }

    static void Describe(TypeDescription<TimeboxEventDebug> type) {
        type.Base<AbstractCanvasTool>().Fields<&TimeboxEventDebug::names>();
    }

private:
    // Those that run; a click removes one.
    static void ListEvents(const DebugFormOf<ITimeboxService> &rows) {
        // Without the service an empty list is used, and no buttons appear.
        for (const auto &event : rows.Get() ? rows.Get()->GetEvents() : std::vector<ITimeboxService::Timebox>())
            if (event->IsActive())
                rows.Button("Remove " + event->Id(),
                            [id = event->Id()](ITimeboxService &service) { service.RemoveEvent(id); },
                            {.refreshes = {"eventContainer"}});
    }
    static void RemoveAll(ITimeboxService &service) {
        for (const auto &event : service.GetEvents())
            if (event->IsActive())
                service.RemoveEvent(event->Id());
    }

    // Nothing in this class fills the names; they are registered in Describe as a field of the
    // type, so renaming the member affects that registration too.
    std::vector<std::string> names;
    // In seconds; used for a start until the tester enters another number.
    int32_t eventDuration = 60;
};
DESCRIBED_TYPE(TimeboxEventDebug, "Tarrowby.TimeboxEventDebug")

// --- The store ---

CANVAS_TOOL(PurchasableUiSeenDebugWidget) {
    // Shared by the text and the event handler, which both outlive this function. It starts at 0
    // when the tool is built, so earlier events are not counted.
    const auto counter = std::make_shared<int32_t>(0);
    const DebugRow label = page.Text("Purchasable Ui Seen This Session: {0}", [counter] { return *counter; });
    // The count goes up before the refresh, as the label reads it again at that point.
    page.On<PurchasableUiSeenEvent>(Action([counter, label] {
        ++*counter;
        label.Refresh();
    }));
}

// Purchases that are paid then fail to be granted.
CANVAS_TOOL(StoreDisableConsumptionDebugWidget) {
    page.First<IStoreService>().Switch("Fail purchases when they are granted",
                                       &IStoreService::FakePurchaseFulfillmentExceptionOnDebugBuilds,
                                       &IStoreService::SetFakePurchaseFulfillmentExceptionOnDebugBuilds,
                                       {.usable = [] { return IStoreService::CAN_FAKE_PURCHASES; }});
}

// Can be used only where CAN_FAKE_PURCHASES is true, like the switch above, but sets a separate
// flag: this one is about making a purchase, the other about granting it.
CANVAS_TOOL(StoreFakePurchaseDebugWidget) {
    page.First<IStoreService>().Switch("Purchases without the store", &IStoreService::AllowFakePurchasesOnDebugBuilds,
                                       &IStoreService::SetAllowFakePurchasesOnDebugBuilds,
                                       {.usable = [] { return IStoreService::CAN_FAKE_PURCHASES; }});
}

// --- The live configuration ---

// What it has done to the roots that are watched.
CANVAS_TOOL(ConfigWatcherDebugWidget) {
    page.First<IDebugService>().Text([](const IDebugService &debug) {
        std::vector<std::string> lines;
        bool hasChanged = false;
        // Goes through all watchers even after a change was found. If one of two has changed, both
        // get a line, and the unchanged one appears as an empty dictionary, so the lines keep the
        // order of the watchers.
        for (const auto &watcher : debug.ConfigRootWatchers()) {
            hasChanged = hasChanged || !watcher->MetadataDict().IsEmpty();
            lines.push_back(Json::Stringify(watcher->MetadataDict()));
        }
        return hasChanged ? Join("\n", lines) : "Nothing has changed.";
    });
}

}
