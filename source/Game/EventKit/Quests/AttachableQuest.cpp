/*
 * Builds the rows of a testers' tool that is either picking an event or showing the attached one.
 * Both halves share one id: "Attach" fills it, "Detach" clears it, and the button's refresh
 * rebuilds the part, which then chooses its rows by whether the id is empty.
 */
#include "Game/EventKit/Quests/AttachableQuest.h"

#include "Game/EventKit/Utilities/WendalQuestUtil.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

using namespace Norvex;
using Quest = BaseStandardizedQuestModel;

// The options of the buttons that attach an event, detach it, or refresh the list of events.
static const DebugRowOptions mainButton{.name = "EventMainButtonBox", .refreshes = {"AttachableQuest"}};

void Detail::AddEventPicking(const DebugForm &part, const std::vector<std::string> &ids,
                             const std::shared_ptr<std::string> &id) {
    if (ids.empty()) {
        part.Text("Events: None available", {.name = "NoEventLabel"});
        part.Button("Refresh", mainButton);
        return;
    }
    const DebugRow chosen = part.Choice("Events:", ids, {.name = "DropdownField"});
    // Copies the row and the shared pointer, as the press comes after this function has returned;
    // the choice is read at that moment.
    part.Button("Attach", [=] { *id = chosen.Text(); }, mainButton);
}

void Detail::AddAttachedEvent(const AttachedQuest &quest, const std::shared_ptr<std::string> &id) {
    const auto actions = quest.Row();
    actions.Button("Detach", [id] { id->clear(); }, mainButton);
    // Has no action of its own and only refreshes the part.
    actions.Button("UpdateUI", {.name = "EventSecondaryButtonBox", .refreshes = mainButton.refreshes});

    // Rows are not read again by default, so they keep their text until a refresh; the times below
    // are read every second.
    const auto row = [&quest](std::string name, std::string_view title, auto read, ReadAgain reads = ReadAgain::Never) {
        quest.Text(std::string(title) + " {0}", read, {.name = std::move(name), .reads = reads});
    };
    row("Id", "Id:", &Quest::Id);
    row("IsActive", "IsActive:", &Quest::IsActive);
    row("FeatureServiceReady", "FeatureServiceReady:", &Quest::FeatureServiceReady);
    row("QuestState",
        "Quest State:", [](const Quest &event) { return WendalQuestUtil::GetQuestStateName(event.State()); });
    row("StandardizedState", "Standardized State:", &Quest::CurrentState);
    row("IsTerminated", "IsTerminated:", &Quest::IsTerminated);

    const auto time = [&row](std::string name, std::string_view title, auto read) {
        row(std::move(name), title, read, ReadAgain::EverySecond);
    };
    time("TimeLeft",
         "Time Left:", [](const Quest &event) { return TimeFormat::MillisecondsToHumanReadable(event.TimeLeft()); });
    // The clock counts in seconds but the event's times are in milliseconds, hence the two
    // formatting functions.
    time("NowTime", "Now Time:", [] { return FormatDateTimeSeconds(DateTimeUtil::GetUnixTime()); });
    time("StartTime", "Start Time:", [](const Quest &event) { return FormatDateTimeMs(event.StartTimeMs()); });
    time("EndTime", "End Time:", [](const Quest &event) { return FormatDateTimeMs(event.EndTimeMs()); });
}

// For example, 86400 gives "01/02/1970 00:00:00".
std::string FormatDateTimeSeconds(int64_t seconds) {
    return ToText(DateTimeUtil::GetDateTimeOf(seconds), "MM/dd/yyyy HH:mm:ss");
}

}
