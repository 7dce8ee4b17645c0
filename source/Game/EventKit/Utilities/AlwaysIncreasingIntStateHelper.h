#pragma once

#include <cstdint>
#include <string_view>

namespace Tarrowby {

class IBaseQuestModel;

// Keeps a number that may go up and down in a quest's state, where stored numbers must only grow. So it stores two
// numbers, whose difference is the value, under the key with "Start" and with "End" behind it. If the model is null,
// nothing is stored.
struct AlwaysIncreasingIntStateHelper {
    static int64_t Get(const IBaseQuestModel *model, std::string_view key, int64_t defaultStart = 0,
                       int64_t defaultEnd = 0);
    // Sets the value by raising the stored "Start" or "End", so that "End" minus "Start" becomes `value`.
    static void Set(IBaseQuestModel *model, std::string_view key, int64_t value, int64_t defaultStart = 0,
                    int64_t defaultEnd = 0);
    // Sets a value between `minimum` and `maximum`. It is stored as "End" minus "Start", and both are raised so far
    // that "End" never falls, even for a negative value.
    static void SetFixedRange(IBaseQuestModel *model, std::string_view key, int64_t value, int64_t minimum,
                              int64_t maximum, int64_t defaultStart = 0, int64_t defaultEnd = 0);

    static int64_t GetStart(const IBaseQuestModel &model, std::string_view key, int64_t defaultStart);
    static int64_t GetEnd(const IBaseQuestModel &model, std::string_view key, int64_t defaultEnd);
    static void SetStart(IBaseQuestModel &model, std::string_view key, int64_t start);
    static void SetEnd(IBaseQuestModel &model, std::string_view key, int64_t end);
};

}
