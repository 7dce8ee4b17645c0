/*
 * Builds debug rows from an object's type description. Marked members are gathered along the class
 * chain; properties and fields get a reader and perhaps a writer that go by the member's name, and
 * AddControlForValue picks the control by the type of the present value. The rows hold a Source
 * rather than the object, so each read, write or call asks for it anew and copes with its being
 * gone. Quest dates take a separate path, as plain text.
 */
#include "Game/EventKit/Utilities/WidgetUtils.h"

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/EventKit/Utilities/WendalQuestUtil.h"

#include "Engine/Utilities/WidgetDebuggableAttribute.h"
#include "Foundation/Conversion.h"
#include "Foundation/Time.h"

namespace Tarrowby {

using Norvex::WidgetDebuggableAttribute;

// membersOf picks Properties, Fields or Methods, so that one walk serves all three kinds. The walk
// starts at the given class and goes up until BaseType gives null. A member without the mark is
// skipped; one whose mark has an empty label is shown under its own name.
template <typename M, typename F>
static void ForEachDebuggable(const Type &type, const std::vector<M> &(Type::*membersOf)() const, const F &add) {
    for (const Type *level = &type; level; level = level->BaseType())
        for (const M &member : (level->*membersOf)())
            if (const auto *mark = member.marks.template Find<WidgetDebuggableAttribute>())
                add(member, mark->ReadOnly, mark->Label.empty() ? member.name : mark->Label);
}

void WidgetUtils::AddDebuggableControlsForObject(const DebugForm &parent, const Source &object) {
    // This instance only tells the class; the rows get the Source itself. If the object is already
    // gone, no rows are added.
    const Instance now = object();
    if (!now)
        return;
    ForEachDebuggable(now.Class(), &Type::Properties,
                      [&](const Property &property, bool isReadOnly, const auto &label) {
                          AddControlForProperty(parent, object, property, isReadOnly, label);
                      });
    ForEachDebuggable(now.Class(), &Type::Fields, [&](const Field &field, bool isReadOnly, const auto &label) {
        AddControlForField(parent, object, field, isReadOnly, label);
    });
    // A button shows no value to edit, so the mark's ReadOnly plays no part here.
    ForEachDebuggable(now.Class(), &Type::Methods, [&](const Method &method, bool, const auto &label) {
        AddControlForMethod(parent, object, method, label);
    });
}

// Serves properties and fields alike, as both are read and written by name.
static void AddControlForMember(const DebugForm &parent, const WidgetUtils::Source &object, const std::string &name,
                                bool isReadOnly, const std::string &label) {
    // Stays empty for a read-only member, which makes AddControlForValue leave out editing.
    WidgetUtils::Writer write;
    if (!isReadOnly)
        write = [object, name](const Value &value) {
            if (const Instance now = object())
                now.Set(name, value);
        };
    WidgetUtils::AddControlForValue(
        parent, label,
        [object, name] {
            const Instance now = object();
            // A gone object reads as a null Value, which reaches the control as nullopt.
            return now ? now.Get(name) : Value();
        },
        write);
}

void WidgetUtils::AddControlForProperty(const DebugForm &parent, const Source &object, const Property &property,
                                        bool isReadOnly, const std::string &label) {
    // A property without a setter is read-only whatever its mark says.
    AddControlForMember(parent, object, property.name, isReadOnly || !property.set, label);
}

void WidgetUtils::AddControlForField(const DebugForm &parent, const Source &object, const Field &field, bool isReadOnly,
                                     const std::string &label) {
    AddControlForMember(parent, object, field.name, isReadOnly, label);
}

void WidgetUtils::AddControlForMethod(const DebugForm &parent, const Source &object, const Method &method,
                                      const std::string &label) {
    // The button has no way to ask for arguments.
    if (!method.parameters.empty())
        return;
    // The name is copied, so the button doesn't need the Method to live on.
    parent.Button(label, [object, name = method.name] {
        if (const Instance now = object())
            now.Call(name);
    });
}

void WidgetUtils::AddControlForValue(const DebugForm &parent, const std::string &label,
                                     const std::function<Value()> &read, const Writer &write) {
    // The argument serves only to choose T: as(bool()) makes a reader that returns
    // std::optional<bool>. The inner lambda copies read, because the reference must not be used
    // once this function has returned.
    const auto as = [&read]<typename T>(T) {
        return [read]() -> std::optional<T> {
            const Value value = read();
            return value.IsNull() ? std::nullopt : std::optional(Convert<T>(value));
        };
    };
    const DebugRowOptions atOnce{.counts = EditCounts::AtEveryKey};
    // This one reading settles the kind of control. A member that is null now gets no row, even if
    // it has a value later.
    const Value now = read();
    if (now.Is<bool>())
        write ? parent.Switch(label, as(bool()), write) : parent.Switch(label, as(bool()));
    else if (now.Is<int32_t>())
        write ? parent.Number(label, as(int32_t()), write, atOnce) : parent.Number(label, as(int32_t()));
    else if (now.Is<float>())
        write ? parent.Number(label, as(float()), write, atOnce) : parent.Number(label, as(float()));
    else if (now.IsText())
        write ? parent.Field(label, as(std::string()), write, atOnce) : parent.Field(label, as(std::string()));
}

void WidgetUtils::AddQuestRecurrenceDataFoldout(const DebugForm &parent, const BaseTBQuestModel *quest,
                                                std::string_view title) {
    if (!quest)
        return;
    const DebugForm dates = parent.Foldout(title);
    // Each date is worked out and formatted once, while the foldout is built, so the texts don't
    // follow the clock.
    const auto add = [&dates](std::string_view format, const std::optional<DateTime> &date) {
        dates.Text(Format(format, date));
    };
    add("Recurrence unlock period starts at: {0}", WendalQuestUtil::DebugGetCurrentRecurrencePeriodStartTime(*quest));
    add("Saved recurrence start time: {0}", DateTime::FromUnixMilliseconds(quest->StartTime()).ToLocal());
    add("Recurrence unlock period ends at: {0}", WendalQuestUtil::DebugGetCurrentRecurrencePeriodEndTime(*quest));
    add("Quest expires at: {0}",
        DateTime::FromUnixMilliseconds(ServersTime::Now().UnixMilliseconds() + quest->TimeLeft()).ToLocal());
    add("Next Recurrence unlock period starts at: {0}", WendalQuestUtil::DebugGetNextRecurrencePeriodStartTime(*quest));
}

}
