#include "Game/EventKit/Quests/AttachableQuest.h"

#include "Game/EventKit/Utilities/WendalQuestUtil.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

using namespace Norvex;
using Quest = BaseStandardizedQuestModel;

static const DebugRowOptions buildsAnew{.refreshes = {"AttachableQuest"}};

void Detail::AddEventPicking(const DebugForm &part, const std::vector<std::string> &ids,
                             const std::shared_ptr<std::string> &id) {
    if (ids.empty()) {
        part.Text("Events: None available");
        part.Button("Refresh", buildsAnew);
        return;
    }
    const DebugRow chosen = part.Choice("Events:", ids, {.name = "DropdownField"});
    part.Button(
        "Attach", [=] { *id = chosen.Text(); }, buildsAnew);
}

void Detail::AddAttachedEvent(const AttachedQuest &quest, const std::shared_ptr<std::string> &id) {
    const auto actions = quest.Row();
    actions.Button(
        "Detach", [id] { id->clear(); }, buildsAnew);
    actions.Button("UpdateUI", buildsAnew);

    quest.Text("Id: {0}", &Quest::Id);
    quest.Text("IsActive: {0}", &Quest::IsActive);
    quest.Text("FeatureServiceReady: {0}", &Quest::FeatureServiceReady);
    quest.Text("Quest State: {0}",
               [](const Quest &event) { return WendalQuestUtil::GetQuestStateName(event.State()); });
    quest.Text("Standardized State: {0}", &Quest::CurrentState);
    quest.Text("IsTerminated: {0}", &Quest::IsTerminated);

    const DebugRowOptions eachSecond{.reads = ReadAgain::EverySecond};
    quest.Text(
        "Time Left: {0}", [](const Quest &event) { return TimeFormat::MillisecondsToHumanReadable(event.TimeLeft()); },
        eachSecond);
    quest.Text(
        "Now Time: {0}", [] { return FormatDateTimeSeconds(DateTimeUtil::GetUnixTime()); }, eachSecond);
    quest.Text(
        "Start Time: {0}", [](const Quest &event) { return FormatDateTimeMs(event.StartTimeMs()); }, eachSecond);
    quest.Text(
        "End Time: {0}", [](const Quest &event) { return FormatDateTimeMs(event.EndTimeMs()); }, eachSecond);
}

std::string FormatDateTimeSeconds(int64_t seconds) {
    return ToText(DateTimeUtil::GetDateTimeOf(seconds), "MM/dd/yyyy HH:mm:ss");
}

}
