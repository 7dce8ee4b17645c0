#pragma once

#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"
#include "Game/UI/DebugTools/DebugForm.h"

#include "Engine/LiveEvents/IQuestModelManager.h"

// Parts of testers' tools for events of which there may be several: the tester picks one, attaches the tool to it, and
// sees its state.
namespace Tarrowby {

namespace Detail {

using AttachedQuest = DebugFormOf<BaseStandardizedQuestModel>;

// Adds the rows for picking an event. AddAttachedEvent adds those for the event that was picked. "id" is that event's
// id; empty for none.
void AddEventPicking(const DebugForm &part, const std::vector<std::string> &ids,
                     const std::shared_ptr<std::string> &id);
void AddAttachedEvent(const AttachedQuest &quest, const std::shared_ptr<std::string> &id);

}

// Adds a tool for events of the class T. addRows adds the rows for this class, which stand below the rows for all
// events.
template <std::derived_from<BaseStandardizedQuestModel> T>
void AddAttachableQuest(const DebugForm &page, const std::function<void(const DebugFormOf<T> &quest)> &addRows) {
    const auto attached = std::make_shared<std::string>();
    const auto build = [attached, addRows](const DebugForm &part) {
        part.Title(Type::Of<T>().Name());
        if (attached->empty()) {
            std::vector<std::string> ids;
            if (const Norvex::ServiceRef<Norvex::IQuestModelManager> quests; quests)
                for (const T *quest : quests->GetQuestsByType<T>())
                    ids.push_back(quest->Id());
            return Detail::AddEventPicking(part, ids, attached);
        }
        const auto find = [id = *attached]() -> T * {
            const Norvex::ServiceRef<Norvex::IQuestModelManager> quests;
            return quests ? quests->GetQuestById<T>(id) : nullptr;
        };
        Detail::AddAttachedEvent(part.Of<BaseStandardizedQuestModel>(find), attached);
        addRows(part.Of<T>(find));
    };
    page.Part(build, "AttachableQuest");
}

// Adds a number that takes effect when the button beside it is pressed.
template <typename T, typename Read>
void AddNumberToApply(const DebugFormOf<T> &quest, const std::string &name, std::string_view caption,
                      std::string_view button, Read read, const std::function<void(T &quest, int32_t number)> &apply) {
    const auto row = quest.Row();
    const DebugRow number = row.Number(caption, read, [](int32_t) {}, {.name = name});
    row.Button(button, [=](T &model) { apply(model, number.Number()); }, {.then = AfterEdit::Refresh});
}

// Returns a text such as "12/28/2026 17:05:00", in UTC.
std::string FormatDateTimeSeconds(int64_t seconds);
inline std::string FormatDateTimeMs(int64_t milliseconds) { return FormatDateTimeSeconds(milliseconds / 1000); }
// Returns a text such as "1.02:30:00", for a day and two and a half hours.
inline std::string FormatRunningTimeSeconds(int64_t seconds) { return ToText(TimeSpan::FromSeconds(seconds)); }
inline std::string FormatRunningTimeMs(int64_t milliseconds) {
    return ToText(TimeSpan::FromMilliseconds(milliseconds));
}

}
