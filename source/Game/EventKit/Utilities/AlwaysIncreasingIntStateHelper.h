#pragma once

#include <cstdint>
#include <string_view>

namespace Tarrowby {

class IBaseQuestModel;

// A number in a quest's state that may go up and down, although stored numbers must only grow: it is the distance
// between two of them, under the key with "Start" and with "End" behind it. Without a model nothing is stored.
struct AlwaysIncreasingIntStateHelper {
    static int64_t Get(const IBaseQuestModel *model, std::string_view key, int64_t defaultStart = 0,
                       int64_t defaultEnd = 0);
    // Raises one of the two, by no more than it must.
    static void Set(IBaseQuestModel *model, std::string_view key, int64_t value, int64_t defaultStart = 0,
                    int64_t defaultEnd = 0);
    // For values within these limits: both move on, past all that they have been.
    static void SetFixedRange(IBaseQuestModel *model, std::string_view key, int64_t value, int64_t minimum,
                              int64_t maximum, int64_t defaultStart = 0, int64_t defaultEnd = 0);

    static int64_t GetStart(const IBaseQuestModel &model, std::string_view key, int64_t defaultStart);
    static int64_t GetEnd(const IBaseQuestModel &model, std::string_view key, int64_t defaultEnd);
    static void SetStart(IBaseQuestModel &model, std::string_view key, int64_t start);
    static void SetEnd(IBaseQuestModel &model, std::string_view key, int64_t end);
};

}
