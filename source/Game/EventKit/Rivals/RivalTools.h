#pragma once

#include "Game/UI/DebugTools/DebugForm.h"

namespace Norvex {
class IEventModel;
}

// Functions for testers' tools that show the state of an event.
namespace Tarrowby {

// Calls `redraw` when the tool opens and, while it is shown, whenever the quest may have changed. If `quest` returns
// null, changes of all quests count.
void FollowQuest(const DebugForm &page, const std::function<const Norvex::IEventModel *()> &quest,
                 const Action &redraw);

// Adds a number that is shown in a format, such as "0.00".
template <typename T, typename Read, typename Write>
void AddFormattedNumber(const DebugFormOf<T> &rival, std::string_view caption, std::string_view format, Read read,
                        Write write, const DebugRowOptions &options = {}) {
    rival.Field(
        caption,
        [read, format = std::string(format)](T &model) { return ToText(float(std::invoke(read, model)), format); },
        [write](T &model, const std::string &text) {
            const std::optional<float> number = TryParse<float>(text);
            if (number)
                std::invoke(write, model, *number);
            return number.has_value();
        },
        options);
}

}
